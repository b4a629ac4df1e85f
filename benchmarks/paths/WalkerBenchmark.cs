/*
 * Compares one move of all walkers with a bare sum over neighbours at fixed positions. LineUp sets
 * two groups on either side of Z = 0, gives each walker the mirrored place as its goal, and runs
 * 150 steps before it copies the positions for BareLoop. Step changes positions and _goals, so
 * each run goes on from where the last one stopped.
 */
namespace Benchmarks;

/// <summary>
/// One step of two groups that cross each other to and fro. Goals: 0.15 ms for 200 and 0.7 ms for 1,000, and 0 bytes. The
/// bare loop sorts the same walkers by cell and only steps away from its neighbours.
/// </summary>
[MemoryDiagnoser]
public class WalkerBenchmark
{
    private const float Radius = 0.35f, Stride = 0.066f, Apart = 1.4f;
    private const int Cells = 64; // of 2 m, each way

    private readonly int[] _cellEnds = new int[Cells * Cells + 1];
    private BenchWorld _world = null!;
    private Walker[] _walkers = [];
    private Vector3[] _goals = [];
    private Vector2[] _places = [], _sorted = [];

    [Params(200, 1000)]
    public int Walkers { get; set; }

    [GlobalSetup]
    public void LineUp()
    {
        _world = new BenchWorld();
        var half = new Vector3(60, 0, 60);
        new Node("Ground") { Layer = 8 }.Add<BoxVolume>().Size = 2 * half;
        var grid = new Node("Grid").Add<PathGrid>();
        grid.Area = new Bounds(Vector3.Zero, half);
        grid.GroundLayers = 1 << 8;

        var side = (int)MathF.Ceiling(MathF.Sqrt(Walkers / 2));
        _walkers = new Walker[Walkers];
        _goals = new Vector3[Walkers];
        for (var i = 0; i < Walkers; i++)
        {
            var (row, column) = Math.DivRem(i / 2, side);
            // Even walkers get negative Z, odd ones positive: i = 0 and 1 stand at -1.4 and 1.4.
            var place = new Vector3(column - side / 2f, 0, (row + 1) * (i % 2 * 2 - 1)) * Apart;
            _walkers[i] = new Node("Walker") { Position = place }.Add<Walker>();
            _walkers[i].Radius = Radius;
            _goals[i] = place with { Z = -place.Z };
        }

        for (var step = 0; step < 150; step++)
            Step();

        _places = Array.ConvertAll(_walkers, walker => new Vector2(walker.Node.Position.X, walker.Node.Position.Z));
        _sorted = new Vector2[Walkers];
    }

    [GlobalCleanup]
    public void Close() => _world.Dispose();

    [Benchmark(Baseline = true)]
    public Vector2 BareLoop()
    {
        Array.Clear(_cellEnds);
        // A counting sort. With two walkers in cell 0 and one in cell 1 the array begins 0, 2, 1;
        // the sums make it 0, 2, 3, the start of each cell; placing them leaves 2, 3, 3, the end
        // of each.
        foreach (var place in _places)
            _cellEnds[CellOf(place) + 1]++;
        for (var cell = 1; cell < _cellEnds.Length; cell++)
            _cellEnds[cell] += _cellEnds[cell - 1];
        foreach (var place in _places)
            _sorted[_cellEnds[CellOf(place)]++] = place;

        var steps = Vector2.Zero;
        foreach (var place in _sorted)
        {
            for (var cell = CellOf(place) - Cells; cell <= CellOf(place) + Cells; cell += Cells)
            {
                // The end of cell - 2 is the start of cell - 1, so one span covers three cells
                // side by side. It includes the place itself, which adds zero, as Radius keeps the
                // divisor above zero.
                foreach (var other in _sorted.AsSpan(_cellEnds[cell - 2].._cellEnds[cell + 1]))
                    steps += (place - other) / (Vector2.DistanceSquared(place, other) + Radius);
            }
        }

        return steps;
    }

    [Benchmark]
    public void Step()
    {
        Clock.BeginFrame(Clock.StepLength);
        for (var i = 0; i < _walkers.Length; i++)
        {
            var way = _goals[i] - _walkers[i].Node.Position;
            // The goal jumps to the other side from the next step on, as way is already taken.
            if (way.Length() < Apart)
                _goals[i].Z *= -1;

            _walkers[i].Move(Vector3.Normalize(way) * Stride);
        }
    }

    private static int CellOf(Vector2 place) => (int)(place.Y / 2 + Cells / 2) * Cells + (int)(place.X / 2 + Cells / 2);
}
