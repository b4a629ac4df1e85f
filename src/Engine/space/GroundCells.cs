using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Engine;

/// <summary>
/// Finds the things near a place without looking at all of them. The ground is cut into squares, and each thing is filed
/// under those that its box covers; the squares repeat, so a far place shares its file with a near one. A thing that
/// moves only says so, and is filed anew before the next question: answers are never behind, and what rests costs nothing.
/// </summary>
internal sealed class GroundCells
{
    private const float CellSize = 2; // metres
    private const int Side = 64; // cells, before they repeat
    private const int MostCells = 64; // what covers more is in every answer's first choice

    private readonly int[] _first = new int[Side * Side]; // link numbers; 0 ends a chain
    private readonly List<Footprint> _all = [], _large = [], _moved = [];
    private Filed[] _filed = []; // in the order of all; a question reads nothing of the things that it passes over
    private int[] _found = []; // places; has room for all and one more
    private Link[] _links = new Link[1024];
    private int _linkCount = 1, _spareLink;
    private long _question;

    /// <summary>A place is a number in the list of all things, as <see cref="Touching"/> gives it.</summary>
    public Footprint this[int place] => _all[place];

    public void Add(Footprint thing)
    {
        thing.Place = _all.Count;
        _all.Add(thing);
        if (_filed.Length < _all.Count)
        {
            Array.Resize(ref _filed, 2 * _all.Count);
            _found = new int[_filed.Length + 1];
        }

        thing.Owner.Node.Watch(thing);
        NoteMove(thing);
    }

    public void Remove(Footprint thing)
    {
        if (thing.Place < 0)
            return;

        Unfile(thing);
        thing.Owner.Node.Unwatch(thing);
        Renumber(_all[^1], thing.Place);
        _all.RemoveAt(_all.Count - 1);
        thing.Place = -1;
        if (_all.Count == 0)
            CatchUp(); // lets go of the last ones
    }

    public void NoteMove(Footprint thing)
    {
        if (thing.HasMoved || thing.Place < 0)
            return;

        thing.HasMoved = true;
        _moved.Add(thing);
    }

    /// <summary>
    /// The places of the things on these layers whose boxes touch this one, each once. They hold until a question or change.
    /// </summary>
    public ReadOnlySpan<int> Touching(Vector3 low, Vector3 high, int layers = ~0)
    {
        CatchUp();
        var cells = CellsOf(low, high);
        var (filed, found, links) = (_filed, _found, _links);
        var (asked, question) = (new Filed(low, high, layers), ++_question);
        var count = 0;
        foreach (var thing in cells.IsLarge ? _all : _large)
        {
            if (filed[thing.Place].Touches(asked))
                found[count++] = thing.Place;
        }

        for (var z = cells.LowZ; z <= cells.HighZ; z++)
        {
            for (var x = cells.LowX; x <= cells.HighX; x++)
            {
                for (var link = FirstOf(x, z); link != 0; link = links[link].Next)
                {
                    // Each is written down and only a hit is counted: a processor cannot guess which ones touch.
                    found[count] = links[link].Place;
                    ref var thing = ref filed[found[count]];
                    count += Unsafe.BitCast<bool, byte>(thing.LastQuestion != question & thing.Touches(asked));
                    thing.LastQuestion = question;
                }
            }
        }

        return found.AsSpan(0, count);
    }

    private void CatchUp()
    {
        foreach (var thing in _moved)
        {
            thing.HasMoved = false;
            if (thing.Place < 0)
                continue;

            thing.Measure();
            _filed[thing.Place] = new Filed(thing.Low, thing.High, thing.LayerMask);
            var cells = CellsOf(thing.Low, thing.High);
            if (cells == thing.Cells)
                continue;

            Unfile(thing);
            File(thing, cells);
        }

        _moved.Clear();
    }

    private void File(Footprint thing, CellRange cells)
    {
        thing.Cells = cells;
        if (cells.IsLarge)
            _large.Add(thing);

        for (var z = cells.LowZ; z <= cells.HighZ; z++)
        {
            for (var x = cells.LowX; x <= cells.HighX; x++)
            {
                var link = NewLink();
                _links[link] = new Link { Place = thing.Place, Next = FirstOf(x, z) };
                FirstOf(x, z) = link;
            }
        }
    }

    private void Unfile(Footprint thing)
    {
        var cells = thing.Cells;
        thing.Cells = CellRange.None;
        if (cells.IsLarge)
            _large.Remove(thing);

        for (var z = cells.LowZ; z <= cells.HighZ; z++)
        {
            for (var x = cells.LowX; x <= cells.HighX; x++)
            {
                ref var way = ref WayTo(thing, x, z);
                var link = way;
                way = _links[link].Next;
                _links[link] = new Link { Next = _spareLink };
                _spareLink = link;
            }
        }
    }

    private void Renumber(Footprint thing, int place)
    {
        var cells = thing.Cells;
        for (var z = cells.LowZ; z <= cells.HighZ; z++)
        {
            for (var x = cells.LowX; x <= cells.HighX; x++)
                _links[WayTo(thing, x, z)].Place = place;
        }

        _filed[place] = _filed[thing.Place];
        _all[place] = thing;
        thing.Place = place;
    }

    /// <summary>Where the number of its link in this cell is kept.</summary>
    private ref int WayTo(Footprint thing, int x, int z)
    {
        ref var way = ref FirstOf(x, z);
        while (_links[way].Place != thing.Place)
        {
            way = ref _links[way].Next;
            Debug.Assert(way != 0, "A thing is not filed under a cell that it covers");
        }

        return ref way;
    }

    private int NewLink()
    {
        if (_spareLink is > 0 and var link)
        {
            _spareLink = _links[link].Next;
            return link;
        }

        if (_linkCount == _links.Length)
            Array.Resize(ref _links, 2 * _linkCount);

        return _linkCount++;
    }

    private ref int FirstOf(int x, int z) => ref _first[(z & Side - 1) * Side + (x & Side - 1)];

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static CellRange CellsOf(Vector3 low, Vector3 high)
    {
        const float Farthest = 1e6f; // cells; keeps the numbers whole
        var corners = Vector128.Floor(Vector128.Create(low.X, low.Z, high.X, high.Z) / CellSize).AsVector4();
        var count = (corners.Z - corners.X + 1) * (corners.W - corners.Y + 1);
        var whole = Vector128.ConvertToInt32(corners.AsVector128());
        return count <= MostCells && MathF.Abs(corners.X) + MathF.Abs(corners.Y) < Farthest
            ? new CellRange(whole[0], whole[1], whole[2], whole[3])
            : CellRange.None with { IsLarge = true };
    }

    private struct Link
    {
        public int Place, Next;
    }

    private struct Filed(Vector3 low, Vector3 high, int layers)
    {
        public long LastQuestion;
        private readonly int _layers = layers;
        private readonly Vector128<float> _low = new Vector4(low, 0).AsVector128(), _high = new Vector4(high, 0).AsVector128();

        public readonly bool Touches(in Filed other) =>
            (_layers & other._layers) != 0
            & (Vector128.LessThanOrEqual(_low, other._high) & Vector128.LessThanOrEqual(other._low, _high))
            .ExtractMostSignificantBits() == 0b1111;
    }
}

/// <summary>Both ends included.</summary>
internal readonly record struct CellRange(int LowX, int LowZ, int HighX, int HighZ, bool IsLarge = false)
{
    public static readonly CellRange None = new(0, 0, -1, -1);
}
