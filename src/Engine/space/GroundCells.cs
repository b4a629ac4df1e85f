namespace Engine;

using System.Runtime.Intrinsics;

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
    private Footprint[] _found = []; // has room for all
    private Link[] _links = new Link[1024];
    private int _linkCount = 1, _spareLink;
    private long _question;

    public void Add(Footprint thing)
    {
        thing.Place = _all.Count;
        _all.Add(thing);
        if (_found.Length < _all.Count)
            _found = new Footprint[2 * _all.Count];

        thing.Owner.Node.Watch(thing);
        NoteMove(thing);
    }

    public void Remove(Footprint thing)
    {
        if (thing.Place < 0)
            return;

        Unfile(thing);
        thing.Owner.Node.Unwatch(thing);
        _all[thing.Place] = _all[^1];
        _all[thing.Place].Place = thing.Place;
        _all.RemoveAt(_all.Count - 1);
        thing.Place = -1;
        if (_all.Count > 0)
            return;

        // Lets go of the last ones.
        CatchUp();
        _found = [];
    }

    public void NoteMove(Footprint thing)
    {
        if (thing.HasMoved || thing.Place < 0)
            return;

        thing.HasMoved = true;
        _moved.Add(thing);
    }

    /// <summary>The things whose boxes touch this one, each once. The answer holds until the next question.</summary>
    public ReadOnlySpan<Footprint> Touching(Vector3 low, Vector3 high)
    {
        CatchUp();
        var cells = CellsOf(low, high);
        var found = _found.AsSpan();
        var count = 0;
        foreach (var thing in cells.IsLarge ? _all : _large)
        {
            if (thing.Touches(low, high))
                found[count++] = thing;
        }

        var question = ++_question;
        var links = _links;
        for (var z = cells.LowZ; z <= cells.HighZ; z++)
        {
            for (var x = cells.LowX; x <= cells.HighX; x++)
            {
                for (var link = FirstOf(x, z); link != 0; link = links[link].Next)
                {
                    var thing = links[link].Thing!;
                    if (thing.LastQuestion == question || !thing.Touches(low, high))
                        continue;

                    thing.LastQuestion = question;
                    found[count++] = thing;
                }
            }
        }

        return found[..count];
    }

    private void CatchUp()
    {
        foreach (var thing in _moved)
        {
            thing.HasMoved = false;
            if (thing.Place < 0)
                continue;

            thing.Measure();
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
                _links[link] = new Link { Thing = thing, Next = FirstOf(x, z) };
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
                ref var way = ref FirstOf(x, z);
                while (_links[way].Thing != thing)
                    way = ref _links[way].Next;

                var link = way;
                way = _links[link].Next;
                _links[link] = new Link { Next = _spareLink };
                _spareLink = link;
            }
        }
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

    private static CellRange CellsOf(Vector3 low, Vector3 high)
    {
        const float Farthest = 1e6f; // cells; keeps the numbers whole
        var corners = Vector128.Floor(Vector128.Create(low.X, low.Z, high.X, high.Z) / CellSize).AsVector4();
        var count = (corners.Z - corners.X + 1) * (corners.W - corners.Y + 1);
        return count <= MostCells && MathF.Abs(corners.X) + MathF.Abs(corners.Y) < Farthest
            ? new CellRange((int)corners.X, (int)corners.Y, (int)corners.Z, (int)corners.W)
            : CellRange.None with { IsLarge = true };
    }

    private struct Link
    {
        public Footprint? Thing;
        public int Next;
    }
}

/// <summary>Both ends included.</summary>
internal readonly record struct CellRange(int LowX, int LowZ, int HighX, int HighZ, bool IsLarge = false)
{
    public static readonly CellRange None = new(0, 0, -1, -1);
}
