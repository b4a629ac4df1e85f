using System.Diagnostics;

namespace Engine;

/// <summary>
/// The cells of a grid that are free for bodies of one width. Those that can be reached from each other form a region.
/// In a fight many goals are walled in by those who stand, and a search would look at the whole board to learn that.
/// A region gets its number when it is first asked for; numbers only grow, so after a change all are out of date at once.
/// </summary>
/// <param name="count">Row by row, with a rim that is never free.</param>
/// <param name="room">Metres from the middle of a free cell to any obstacle, at least.</param>
internal sealed class FreeCells(int count, int columns, float room = 0)
{
    private readonly bool[] _isFree = new bool[count];
    private readonly Stack<int> _waiting = new();
    private int _lastRegion, _lastOldRegion;

    public float Room => room;

    /// <summary>By cell. Only numbers that <see cref="RegionOf"/> has given since the last change mean anything.</summary>
    public int[] Regions { get; } = new int[count];

    public bool this[int cell]
    {
        get => _isFree[cell];
        set
        {
            Debug.Assert(!value || !IsOnRim(cell), "A free rim: regions would run over the grid's edge");
            if (value != _isFree[cell])
                _lastOldRegion = _lastRegion;

            _isFree[cell] = value;
        }
    }

    public int RegionOf(int freeCell)
    {
        if (Regions[freeCell] <= _lastOldRegion)
            Flood(freeCell, ++_lastRegion);

        return Regions[freeCell];
    }

    private bool IsOnRim(int cell) =>
        cell < columns || cell >= _isFree.Length - columns || cell % columns == 0 || cell % columns == columns - 1;

    /// <summary>Fills a row to both sides, then goes on with the stretches above and below it.</summary>
    private void Flood(int first, int region)
    {
        _waiting.Push(first);
        while (_waiting.TryPop(out var cell))
        {
            if (Regions[cell] == region)
                continue;

            var (start, end) = (_isFree.AsSpan(..cell).LastIndexOf(false) + 1, EndOfStretch(cell));
            Regions.AsSpan(start..end).Fill(region);
            AddStretches(start - columns, end - columns, region);
            AddStretches(start + columns, end + columns, region);
        }
    }

    private void AddStretches(int cell, int end, int region)
    {
        while (cell < end && _isFree.AsSpan(cell..end).IndexOf(true) is >= 0 and var closed)
        {
            cell += closed;
            if (Regions[cell] != region)
                _waiting.Push(cell);

            cell = EndOfStretch(cell);
        }
    }

    /// <summary>The next cell of the row that is not free.</summary>
    private int EndOfStretch(int cell) => cell + _isFree.AsSpan(cell).IndexOf(false);
}
