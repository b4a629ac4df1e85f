using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Engine;

// A* over the cells. A step costs 5, a slanting one 7, so the estimate of a whole way grows by at most 14 from a cell to
// its neighbour: 16 stacks, one for each estimate, take the place of a heap. The eight neighbours of a cell are judged at
// once, one bit each: a processor cannot guess which are worth opening. The way found is then pulled straight wherever
// the line is free.
public sealed partial class PathGrid
{
    private const int Straight = 5, Slanting = 7, Stacks = 16, Ways = 8;
    private const float MostAside = 5; // metres from a point to the cell that is taken for it
    private const float MostApart = 1; // metres between two points
    private const int WidestGap = 3; // cells from a body to the nearest ones that are free
    private const int Unreached = int.MaxValue;

    // The ways from a cell to its neighbours, in the order of Around.
    private static readonly Vector256<int> WayX = Vector256.Create(-1, 1, 0, -1, 1, 0, -1, 1);
    private static readonly Vector256<int> WayZ = Vector256.Create(0, 0, -1, -1, -1, 1, 1, 1);
    private static readonly Vector256<int> WayCosts = Estimate(WayX, WayZ);

    /// <summary>For each set of free neighbours, those that can be stepped to.</summary>
    private static readonly uint[] OpenWays = MakeOpenWays();

    private readonly List<int> _turns = [];
    private readonly int[] _tops = new int[Stacks]; // entry numbers; 0 is the bottom
    private int[] _costs = [], _before = []; // by cell; between two searches all costs are Unreached
    private OpenCell[] _open = new OpenCell[1024];
    private int _openCount;

    /// <param name="suits">Whether the way may end at a point. Where it can reach none that does, it ends at the nearest.</param>
    internal bool Search(Vector3 from, Vector3 to, List<Vector3> points, float radius = 0, Func<Vector3, bool>? suits = null)
    {
        Survey();
        return Search(from, to, points, radius, suits, FreeFor(radius));
    }

    private bool Search(Vector3 from, Vector3 to, List<Vector3> points, float radius, Func<Vector3, bool>? suits, FreeCells free)
    {
        var (feet, target) = (Flat(from), Flat(to));
        var (first, last) = (Nearest(feet, MostAside, free), Nearest(target, MostAside, free));
        if (first < 0 || last < 0)
            return false;

        var isCutOff = first != CellAt(feet) && !HasRoom(feet, first, radius);
        var isStraight = !isCutOff && IsInSight(PointIn(first, feet), PointIn(last, target), free);
        if (isCutOff || !isStraight && free.RegionOf(first) != free.RegionOf(last))
            (first, last) = StepOut(feet, target, first, isCutOff, radius, free);

        // A push may have put it where only the ways of narrower bodies lead.
        if (first < 0)
            return Search(from, to, points, radius, suits, _free);

        if (last < 0)
            return false;

        if (suits?.Invoke(Lift(PointIn(last, target), last)) == false
            && Nearest(target, MostAside, free, free.RegionOf(first), suits) is >= 0 and var better)
        {
            (last, isStraight) = (better, false);
        }

        var start = PointIn(first, feet);
        points.Add(Lift(start, first));
        if (!isStraight)
        {
            Explore(first, last, free.Regions);
            start = AddTurns(points, start, first, last, free);
        }

        AddLine(points, start, PointIn(last, target));
        return true;
    }

    /// <summary>
    /// Between others a body may stand on closed cells, or in a pocket of free ones, since cells leave out gaps that it just
    /// fits through. Its way begins where it can step straight to, in the region that leads nearest to the target.
    /// </summary>
    /// <param name="isCutOff">It cannot step to the first cell.</param>
    /// <returns>The first cell of the way and its last one. One is -1 if it cannot step out, or if no region leads near.</returns>
    private (int First, int Last) StepOut(Vector2 feet, Vector2 target, int first, bool isCutOff, float radius, FreeCells free)
    {
        var region = free.RegionOf(first);
        var last = Nearest(target, MostAside, free, region);
        var best = (First: isCutOff && free != _free ? -1 : first, Last: last);
        var shortest = isCutOff ? float.PositiveInfinity : DistanceTo(last, target);
        var (row, column) = PlaceOf(feet);
        for (var z = Math.Max(row - WidestGap, 1); z <= Math.Min(row + WidestGap, _rows - 2); z++)
        {
            for (var x = Math.Max(column - WidestGap, 1); x <= Math.Min(column + WidestGap, _columns - 2); x++)
            {
                var cell = z * _columns + x;
                if (!free[cell])
                    continue;

                // Most of these cells lie in one region, and it is far to look from the target for its nearest cell.
                if (free.RegionOf(cell) is var own && own != region)
                    (region, last) = (own, Nearest(target, MostAside, free, own));

                var length = Vector2.Distance(feet, CenterOf(cell)) + DistanceTo(last, target);
                if (length < shortest && HasRoom(feet, cell, radius))
                    (best, shortest) = ((cell, last), length);
            }
        }

        return best;
    }

    private float DistanceTo(int cell, Vector2 point) =>
        cell < 0 ? float.PositiveInfinity : Vector2.Distance(PointIn(cell, point), point);

    /// <summary>For a body on its straight way to a cell, whatever the cells between say.</summary>
    private bool HasRoom(Vector2 from, int cell, float radius)
    {
        const int Samples = 8;
        const float Pressed = 0.02f; // metres that it may be inside another
        var to = CenterOf(cell);
        var near = ObstaclesNear(Vector2.Min(from, to), Vector2.Max(from, to), radius);
        for (var i = 1; i <= Samples; i++)
        {
            var point = from + (to - from) * i / Samples;
            if (Space.TouchesSphere(Lift(point, cell), radius - Pressed, near))
                return false;
        }

        return true;
    }

    /// <summary>Notes for each cell of the best way the one before it. The two lie in one region, so there is a way.</summary>
    private void Explore(int first, int last, int[] regions)
    {
        Debug.Assert(!_costs.ContainsAnyExcept(Unreached), "An earlier search has left its costs");
        var (columns, costs) = (_columns, _costs);
        var region = Vector256.Create(regions[first]);
        var start = new OpenCell(first, first % columns - last % columns, first / columns - last / columns, Cost: 0);
        var estimate = Estimate(Vector256.Create(start.X), Vector256.Create(start.Z))[0];
        Array.Clear(_tops);
        _openCount = 1;
        Open(start, estimate, before: first);

        var emptyStacks = 0; // in a row
        while (true)
        {
            ref var top = ref _tops[estimate & Stacks - 1];
            if (top == 0)
            {
                if (++emptyStacks == Stacks)
                {
                    ForgetCosts();
                    throw new InvalidOperationException($"Cells {first} and {last} are in one region, but there is no way");
                }

                estimate++;
                continue;
            }

            emptyStacks = 0;
            var (cell, x, z, cost) = _open[top];
            top = _open[top].Below;
            if (cell == last)
                break;

            if (cost != costs[cell])
                continue; // it was reached more cheaply since

            var newCosts = Vector256.Create(cost) + WayCosts;
            var estimates = newCosts + Estimate(Vector256.Create(x) + WayX, Vector256.Create(z) + WayZ);
            var free = Vector256.Equals(Around(regions, cell, columns), region).ExtractMostSignificantBits();
            var cheaper = Vector256.LessThan(newCosts, Around(costs, cell, columns)).ExtractMostSignificantBits();
            for (var ways = OpenWays[free] & cheaper; ways != 0; ways &= ways - 1)
            {
                var way = BitOperations.TrailingZeroCount(ways);
                var next = new OpenCell(cell + WayZ[way] * columns + WayX[way], x + WayX[way], z + WayZ[way], newCosts[way]);
                Open(next, estimates[way], before: cell);
            }
        }

        ForgetCosts();
    }

    private void ForgetCosts()
    {
        foreach (ref var open in _open.AsSpan(1.._openCount))
            _costs[open.Cell] = Unreached;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static Vector256<int> Around(int[] values, int cell, int columns)
    {
        var (south, north) = (cell - columns, cell + columns);
        return Vector256.Create(
            values[cell - 1], values[cell + 1],
            values[south], values[south - 1], values[south + 1],
            values[north], values[north - 1], values[north + 1]);
    }

    private static uint[] MakeOpenWays()
    {
        var table = new uint[1 << Ways];
        for (var free = 0; free < table.Length; free++)
            table[free] = WaysThatCutNoCorner(free);

        return table;
    }

    /// <summary>A slanting step needs the cells on both sides of it.</summary>
    private static uint WaysThatCutNoCorner(int free)
    {
        var ways = (uint)free;
        for (var side = 0; side < Ways; side++)
        {
            if ((free & 1 << side) != 0 || WayCosts[side] == Slanting)
                continue;

            var towardsIt = Vector256.GreaterThan(WayX * WayX[side] + WayZ * WayZ[side], Vector256<int>.Zero);
            ways &= ~towardsIt.ExtractMostSignificantBits();
        }

        return ways;
    }

    /// <summary>The cost of so many cells along x and z with nothing in the way.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static Vector256<int> Estimate(Vector256<int> x, Vector256<int> z)
    {
        (x, z) = (Vector256.Abs(x), Vector256.Abs(z));
        return Straight * Vector256.Max(x, z) + (Slanting - Straight) * Vector256.Min(x, z);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private void Open(OpenCell open, int estimate, int before)
    {
        if (_openCount == _open.Length)
            Array.Resize(ref _open, 2 * _openCount);

        _costs[open.Cell] = open.Cost;
        _before[open.Cell] = before;
        ref var top = ref _tops[estimate & Stacks - 1];
        _open[_openCount] = open with { Below = top };
        top = _openCount++;
    }

    /// <summary>Adds the way up to the last cell, leaving out each turn that can be seen past. Returns where it ends.</summary>
    private Vector2 AddTurns(List<Vector3> points, Vector2 start, int first, int last, FreeCells free)
    {
        _turns.Clear();
        for (int cell = last, heading = 0; cell != first; cell = _before[cell])
        {
            if (cell - _before[cell] != heading)
                _turns.Add(cell);

            heading = cell - _before[cell];
        }

        _turns.Add(first);
        for (var i = _turns.Count - 1; i >= 0; i--)
        {
            if (i > 0 && IsInSight(start, CenterOf(_turns[i - 1]), free))
                continue;

            AddLine(points, start, CenterOf(_turns[i]));
            start = CenterOf(_turns[i]);
        }

        return start;
    }

    /// <summary>Without its first point.</summary>
    private void AddLine(List<Vector3> points, Vector2 from, Vector2 to)
    {
        var count = (int)MathF.Ceiling(Vector2.Distance(from, to) / MostApart);
        for (var i = 1; i <= count; i++)
        {
            var point = i == count ? to : from + (to - from) * i / count;
            var height = HeightAt(point);
            points.Add(new Vector3(point.X, float.IsNaN(height) ? points[^1].Y : height, point.Y));
        }
    }

    /// <summary>X and Z are counted from the last cell.</summary>
    private readonly record struct OpenCell(int Cell, int X, int Z, int Cost)
    {
        /// <summary>The next entry of its stack.</summary>
        public int Below { get; init; }
    }
}
