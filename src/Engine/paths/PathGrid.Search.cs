namespace Engine;

using System.Runtime.CompilerServices;

// A* over the cells. A step costs 5, a slanting one 7, so the estimate of a whole way grows by at most 14 from a cell to
// its neighbour: 16 stacks, one for each estimate, take the place of a heap. A cell belongs to the search whose number it
// carries, so nothing is ever cleared. The way found is then pulled straight wherever the line is free.
public sealed partial class PathGrid
{
    private const int Straight = 5, Slanting = 7, Stacks = 16;
    private const float MostAside = 5; // metres from where a path was asked to begin or end
    private const float MostApart = 1; // metres between two points

    private readonly List<int> _turns = [];
    private readonly int[] _tops = new int[Stacks]; // entry numbers; 0 is the bottom
    private Visit[] _visits = [];
    private OpenCell[] _open = new OpenCell[1024];
    private int _search, _openCount;
    private bool _isForWideBody; // during a search

    internal bool Search(Vector3 from, Vector3 to, List<Vector3> points, float radius = 0)
    {
        Survey();
        _isForWideBody = radius > Clearance + CellSize / 4;
        var isFound = FindWay(from, to, points);
        _isForWideBody = false;
        return isFound;
    }

    /// <summary>A wide body needs the four cells around, too.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private bool IsFree(int cell) => _cells[cell] == Ground.Free && (!_isForWideBody || HasFreeNeighbours(cell));

    private bool HasFreeNeighbours(int cell) =>
        _cells[cell - 1] == Ground.Free && _cells[cell + 1] == Ground.Free
        && _cells[cell - _columns] == Ground.Free && _cells[cell + _columns] == Ground.Free;

    private bool FindWay(Vector3 from, Vector3 to, List<Vector3> points)
    {
        var target = Flat(to);
        var (first, last) = (Nearest(Flat(from), MostAside, Ground.Free), Nearest(target, MostAside, Ground.Free));
        if (first < 0 || last < 0)
            return false;

        var start = PointIn(first, Flat(from));
        points.Add(Lift(start, first));
        if (!IsInSight(start, PointIn(last, target)))
        {
            last = Nearest(target, MostAside, Ground.Free, RegionOf(first));
            if (last < 0)
                return false;

            Explore(first, last);
            start = AddTurns(points, start, first, last);
        }

        AddLine(points, start, PointIn(last, target));
        return true;
    }

    /// <summary>The two lie in one region, so there is a way.</summary>
    private void Explore(int first, int last)
    {
        var (lastRow, lastColumn) = Math.DivRem(last, _columns);
        var (columns, regions) = (_columns, Regions);
        var region = regions[first];
        Array.Clear(_tops);
        _search++;
        _openCount = 1;
        _visits[first] = new Visit { Search = _search, Before = first };
        Open(first, Estimate(first % columns - lastColumn, first / columns - lastRow));

        var estimate = Estimate(first % columns - lastColumn, first / columns - lastRow);
        while (true)
        {
            ref var top = ref _tops[estimate & Stacks - 1];
            if (top == 0)
            {
                estimate++;
                continue;
            }

            var cell = _open[top].Cell;
            top = _open[top].Below;
            if (cell == last)
                return;

            var (row, column) = Math.DivRem(cell, columns);
            var (x, z, cost) = (column - lastColumn, row - lastRow, _visits[cell].Cost);
            if (cost + Estimate(x, z) != estimate)
                continue; // it was reached more cheaply since

            var west = Reach(cell, cell - 1, cost + Straight, x - 1, z);
            var east = Reach(cell, cell + 1, cost + Straight, x + 1, z);
            for (var side = -1; side <= 1; side += 2)
            {
                var next = cell + side * columns;
                if (!Reach(cell, next, cost + Straight, x, z + side))
                    continue;

                if (west)
                    Reach(cell, next - 1, cost + Slanting, x - 1, z + side);
                if (east)
                    Reach(cell, next + 1, cost + Slanting, x + 1, z + side);
            }
        }

        // Tells whether the cell is free; x and z are counted from the last cell.
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        bool Reach(int before, int cell, int cost, int x, int z)
        {
            if (regions[cell] != region)
                return false;

            ref var visit = ref _visits[cell];
            if (visit.Search != _search || cost < visit.Cost)
            {
                visit = new Visit { Search = _search, Cost = cost, Before = before };
                Open(cell, cost + Estimate(x, z));
            }

            return true;
        }
    }

    private static int Estimate(int x, int z)
    {
        (x, z) = (Math.Abs(x), Math.Abs(z));
        return Straight * Math.Max(x, z) + (Slanting - Straight) * Math.Min(x, z);
    }

    private void Open(int cell, int estimate)
    {
        if (_openCount == _open.Length)
            Array.Resize(ref _open, 2 * _openCount);

        ref var top = ref _tops[estimate & Stacks - 1];
        _open[_openCount] = new OpenCell(cell, top);
        top = _openCount++;
    }

    /// <summary>Adds the way up to the last cell, leaving out each turn that can be seen past. Returns where it ends.</summary>
    private Vector2 AddTurns(List<Vector3> points, Vector2 start, int first, int last)
    {
        _turns.Clear();
        for (int cell = last, heading = 0; cell != first; cell = _visits[cell].Before)
        {
            if (cell - _visits[cell].Before != heading)
                _turns.Add(cell);

            heading = cell - _visits[cell].Before;
        }

        _turns.Add(first);
        for (var i = _turns.Count - 1; i >= 0; i--)
        {
            if (i > 0 && IsInSight(start, CenterOf(_turns[i - 1])))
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
            var point = i == count ? to : Vector2.Lerp(from, to, (float)i / count);
            var height = HeightAt(point);
            points.Add(new Vector3(point.X, float.IsNaN(height) ? points[^1].Y : height, point.Y));
        }
    }

    private struct Visit
    {
        public int Search, Cost, Before;
    }

    private readonly record struct OpenCell(int Cell, int Below);
}
