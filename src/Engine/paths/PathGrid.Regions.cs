namespace Engine;

using System.Runtime.CompilerServices;

// Free cells that can be reached from each other form a region. In a fight many goals are walled in by those who stand, and
// a search would look at the whole board to learn that. A region gets its number when it is first asked for; numbers only
// grow, so after an update all are out of date at once.
public sealed partial class PathGrid
{
    private int[] _regions = [], _wideRegions = [], _flood = [];
    private int _lastRegion, _lastOldRegion;

    /// <summary>By cell, for the body that searches.</summary>
    private int[] Regions => _isForWideBody ? _wideRegions : _regions;

    private void MakeRegions()
    {
        _regions = new int[_cells.Length];
        _wideRegions = new int[_cells.Length];
        _flood = new int[_cells.Length];
    }

    private void ForgetRegions() => _lastOldRegion = _lastRegion;

    private int RegionOf(int freeCell)
    {
        if (Regions[freeCell] <= _lastOldRegion)
            Flood(freeCell, ++_lastRegion);

        return Regions[freeCell];
    }

    /// <summary>Fills a row to both sides, then goes on with the stretches above and below it.</summary>
    private void Flood(int first, int region)
    {
        var regions = Regions;
        var waiting = 0;
        regions[_flood[waiting++] = first] = region;
        while (waiting > 0)
        {
            var west = _flood[--waiting];
            var east = west;
            while (IsLeft(west - 1))
                regions[--west] = region;

            while (IsLeft(east + 1))
                regions[++east] = region;

            for (var side = -_columns; side <= _columns; side += 2 * _columns)
            {
                var isInStretch = false;
                for (var cell = west + side; cell <= east + side; cell++)
                {
                    var isLeft = IsLeft(cell);
                    if (isLeft && !isInStretch)
                        regions[_flood[waiting++] = cell] = region;

                    isInStretch = isLeft;
                }
            }
        }

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        bool IsLeft(int cell) => regions[cell] != region && IsFree(cell);
    }
}
