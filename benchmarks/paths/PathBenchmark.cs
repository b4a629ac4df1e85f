/*
 * Compares PathGrid.Search with a plain A* search over the same rocks and the same 200 trips. Lay
 * draws the rocks with a fixed seed, as nodes for the grid and as flags for the bare loop, then
 * collects trips of about the wanted length that CostOf can solve. CostOf uses 16 stacks in place
 * of a heap and reuses its arrays from search to search.
 */
namespace Benchmarks;

/// <summary>
/// Searches on 255 x 255 cells, a fifth of them blocked. Goals: 3 µs for 5 m and 300 µs across the map, with snapping and
/// straightening, and 0 bytes. The bare loop only counts the cost of the best way.
/// </summary>
[MemoryDiagnoser]
public class PathBenchmark
{
    /// <summary>
    /// Stride adds a border cell on each side. The border is never set free, so a step from a free
    /// cell needs no bounds check.
    /// </summary>
    private const int Side = 255, Stride = Side + 2, Searches = 200;
    private const float Cell = 0.5f;

    private static readonly (int X, int Z)[] Ways = [(1, 0), (-1, 0), (0, 1), (0, -1), (1, 1), (1, -1), (-1, 1), (-1, -1)];

    private readonly bool[] _isFree = new bool[Stride * Stride];
    /// <summary>
    /// A cost counts only where _seenIn holds the number of the current search, which spares
    /// clearing both arrays.
    /// </summary>
    private readonly int[] _seenIn = new int[Stride * Stride], _costs = new int[Stride * Stride];
    private readonly Stack<int>[] _stacks = [.. Enumerable.Range(0, 16).Select(_ => new Stack<int>())];
    private readonly List<(int From, int To)> _trips = [];
    private readonly List<Vector3> _points = [];
    private BenchWorld _world = null!;
    private PathGrid _grid = null!;
    private int _search;

    [Params(5, 120)]
    public int Metres { get; set; }

    [GlobalSetup]
    public void Lay()
    {
        _world = new BenchWorld();
        var random = new Random(1);
        var middle = new Vector3(Side, 0, Side) * Cell / 2;
        new Node("Ground") { Position = middle, Layer = 8 }.Add<BoxVolume>().Size = 2 * middle;
        for (var i = 0; i < Side * Side; i++)
        {
            var cell = (i / Side + 1) * Stride + i % Side + 1;
            _isFree[cell] = random.Next(5) > 0;
            if (!_isFree[cell])
                new Node("Rock") { Position = PlaceOf(cell), Layer = 9 }.Add<BoxVolume>().Size = new Vector3(Cell);
        }

        _grid = new Node("Grid").Add<PathGrid>();
        _grid.Area = new Bounds(middle, middle);
        _grid.GroundLayers = 1 << 8;
        _grid.ObstacleLayers = 1 << 9;
        _world.Frame();

        while (_trips.Count < Searches)
        {
            var (from, to) = (random.Next(_isFree.Length), random.Next(_isFree.Length));
            var isAsFar = MathF.Abs(Vector3.Distance(PlaceOf(from), PlaceOf(to)) - Metres) < Cell;
            if (_isFree[from] && _isFree[to] && isAsFar && CostOf(from, to) >= 0)
                _trips.Add((from, to));
        }
    }

    [GlobalCleanup]
    public void Close() => _world.Dispose();

    [Benchmark(Baseline = true, OperationsPerInvoke = Searches)]
    public int BareLoop()
    {
        var sum = 0;
        foreach (var (from, to) in _trips)
            sum += CostOf(from, to);

        return sum;
    }

    [Benchmark(OperationsPerInvoke = Searches)]
    public void Grid()
    {
        foreach (var (from, to) in _trips)
        {
            _points.Clear();
            _grid.Search(PlaceOf(from), PlaceOf(to), _points);
        }
    }

    /// <summary>
    /// The centre of a cell: the first inner cell, 258, is column 1 and row 1, so it lies at 0.25 m
    /// each way.
    /// </summary>
    private static Vector3 PlaceOf(int cell) => new Vector3(cell % Stride - 0.5f, 0, cell / Stride - 0.5f) * Cell;

    private int CostOf(int from, int to)
    {
        foreach (var stack in _stacks)
            stack.Clear();

        _seenIn[from] = ++_search;
        _costs[from] = 0;
        var estimate = Rest(from, to);
        _stacks[estimate & 15].Push(from);
        for (var open = 1; open > 0; open--)
        {
            int cell;
            // Estimates never fall along a way, and one step adds at most 7 to the cost and 7 to
            // the rest. Open entries thus lie within 14 of the current estimate, and 16 stacks
            // keep them apart.
            while (!_stacks[estimate & 15].TryPop(out cell))
                estimate++;

            if (cell == to)
                return _costs[cell];

            // A cheaper way found later pushes the cell again; the older entry no longer matches
            // its cost and is dropped.
            if (_costs[cell] + Rest(cell, to) != estimate)
                continue;

            foreach (var (x, z) in Ways)
            {
                var (next, cost) = (cell + z * Stride + x, _costs[cell] + (x * z == 0 ? 5 : 7));
                // A diagonal step needs both cells beside it free; for a straight one these are
                // the cell itself and next.
                if (!_isFree[next] || !_isFree[cell + x] || !_isFree[cell + z * Stride])
                    continue;
                if (_seenIn[next] == _search && _costs[next] <= cost)
                    continue;

                _seenIn[next] = _search;
                _costs[next] = cost;
                _stacks[cost + Rest(next, to) & 15].Push(next);
                open++;
            }
        }

        return -1;
    }

    private static int Rest(int cell, int to)
    {
        var (x, z) = (Math.Abs(cell % Stride - to % Stride), Math.Abs(cell / Stride - to / Stride));
        // The cost with no rocks: 3 by 1 cells give 15 + 2 = 17, which is one diagonal step at 7
        // and two straight ones at 5.
        return 5 * Math.Max(x, z) + 2 * Math.Min(x, z);
    }
}
