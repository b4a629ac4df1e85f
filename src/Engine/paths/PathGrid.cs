using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// The ground of a scene as cells. A cell is free when a ray from above finds ground and no obstacle touches it. An
/// obstacle with a <see cref="Body"/> only turns paths aside; walkers may come as close to it as its own walker lets them.
/// </summary>
public sealed partial class PathGrid : Component
{
    private const int MostCells = 1 << 22;
    private const float Berth = 2 * Walker.Gap; // a way between two cells comes nearer to an obstacle than they are

    private static readonly List<Action<PathGrid>> Listeners = [], Told = [];

    /// <summary>In the world; rays come from its top.</summary>
    public Bounds Area;

    public float CellSize = 0.5f;
    public int GroundLayers, ObstacleLayers;

    /// <summary>Metres from the middle of a free cell to any obstacle, so that no path leads through too narrow a gap.</summary>
    public float Clearance;

    private readonly List<Bounds> _updates = [];

    // Row by row, with a rim of closed cells all round: no walk over neighbours has to test for the edge.
    private readonly List<FreeCells> _freeByRoom = []; // a set for each width that has asked; the first is _free
    private FreeCells _bearing = null!, _free = null!;
    private float[] _heights = []; // NaN: no ground
    private float[] _room = []; // metres from the middle of a cell to the nearest obstacle, if that is less than MostRoom
    private int _columns, _rows;
    private Vector2 _corner;
    private float _cellsPerMetre;

    /// <summary>After a batch of updates. A handler may leave, and may ask for more.</summary>
    public static event Action<PathGrid>? Updated
    {
        // A list, since every unit joins and leaves, and a delegate would be copied each time.
        add => Listeners.Add(value!);
        remove => Listeners.Remove(value!);
    }

    /// <summary>Before a batch of updates looks at its cells.</summary>
    public static event Action<PathGrid>? Updating;

    /// <summary>The one that began to run last.</summary>
    public static PathGrid? Active { get; private set; }

    public static void ClearPools() => GridPath.DropSpares();

    /// <summary>Looks at these cells again in the next path pass.</summary>
    /// <param name="erosion">Also at the cells around them.</param>
    public void RequestUpdate(Bounds region, bool erosion = false) =>
        _updates.Add(region with { Extents = Vector3.Abs(region.Extents) + new Vector3(MostRoom + (erosion ? CellSize : 0)) });

    /// <summary>The nearest point of a free cell, at the height of the ground.</summary>
    public Vector3? NearestFree(Vector3 point, float within = MostAside)
    {
        Survey();
        var cell = Nearest(Flat(point), within, _free);
        return cell < 0 ? null : Lift(PointIn(cell, Flat(point)), cell);
    }

    /// <summary>A walker may stand there, whoever else does.</summary>
    public bool Bears(Vector2 point)
    {
        Survey();
        return _bearing[CellAt(point)];
    }

    /// <summary>The nearest point where a walker may stand.</summary>
    public Vector2? NearestThatBears(Vector2 point)
    {
        Survey();
        return Nearest(point, MostAside, _bearing) is >= 0 and var cell ? PointIn(cell, point) : null;
    }

    /// <summary>A cell after the first one of the straight line is not free.</summary>
    public bool IsBlocked(Vector3 from, Vector3 to)
    {
        Survey();
        return !IsInSight(Flat(from), Flat(to), _free);
    }

    protected override void OnStarted() => Survey();

    internal override void Entered() => Active = this;

    internal override void Left()
    {
        if (Active == this)
            Active = null;
    }

    internal static void Reset()
    {
        Listeners.Clear();
        Updating = null;
        ClearPools();
    }

    internal void ApplyUpdates()
    {
        if (_updates.Count == 0)
            return;

        Survey();
        Guard.Call(this, static grid => Updating?.Invoke(grid));
        foreach (var region in _updates)
            LookForObstacles(region);

        _updates.Clear();
        Told.AddRange(Listeners);
        foreach (var listener in Told)
            Guard.Call((listener, grid: this), static told => told.listener(told.grid));

        Told.Clear();
    }

    /// <summary>NaN where there is no ground.</summary>
    internal float HeightAt(Vector2 point) => _heights[CellAt(point)];

    internal static Vector2 Flat(Vector3 point) => new(point.X, point.Z);

    /// <summary>Waits for the first question, when all volumes of the scene are there.</summary>
    private void Survey()
    {
        if (_heights.Length == 0)
            MakeCells();
    }

    private void MakeCells()
    {
        var size = 2 * Flat(Area.Extents) / CellSize;
        if (!(size.X >= 0 && size.Y >= 0 && (size.X + 3) * (size.Y + 3) <= MostCells))
        {
            EngineLog.Write(LogKind.Error, $"Path grid {Name} has no cells: {Area} cannot be cut into cells of {CellSize}");
            (size, CellSize) = (Vector2.Zero, 1);
        }

        _columns = (int)MathF.Ceiling(size.X) + 2;
        _rows = (int)MathF.Ceiling(size.Y) + 2;
        _corner = Flat(Area.Center - Area.Extents) - new Vector2(CellSize);
        _cellsPerMetre = 1 / CellSize;

        var count = _columns * _rows;
        _bearing = new FreeCells(count, _columns);
        _free = new FreeCells(count, _columns, LeastRoom);
        _freeByRoom.Add(_free);
        _before = new int[count];
        _costs = new int[count];
        _heights = new float[count];
        _room = new float[count];
        Array.Fill(_costs, Unreached);
        Array.Fill(_heights, float.NaN);
        for (var row = 1; row < _rows - 1; row++)
        {
            for (var column = 1; column < _columns - 1; column++)
                LookForGround(row * _columns + column);
        }

        LookForObstacles(Area);
    }

    private void LookForGround(int cell)
    {
        const float Leeway = 1; // an area without height still finds the ground that it lies on
        var center = CenterOf(cell);
        var top = new Vector3(center.X, Area.Center.Y + Area.Extents.Y + Leeway, center.Y);
        if (Space.CastRay(new Ray(top, -Vector3.UnitY), out var hit, 2 * (Area.Extents.Y + Leeway), GroundLayers))
            _heights[cell] = hit.Point.Y;
    }

    private void LookForObstacles(Bounds region)
    {
        var (low, high) = (PlaceOf(Flat(region.Center - region.Extents)), PlaceOf(Flat(region.Center + region.Extents)));
        for (var row = low.Row; row <= high.Row; row++)
            LookForObstacles(row * _columns + low.Column, row * _columns + high.Column);
    }

    /// <summary>At the cells of a row from the first to the last. What stands near them is looked up once for all.</summary>
    private void LookForObstacles(int first, int last)
    {
        var most = MostRoom;
        var near = ObstaclesNear(CenterOf(first), CenterOf(last), most);
        for (var cell = first; cell <= last; cell++)
        {
            if (float.IsNaN(_heights[cell]))
                continue;

            var center = Lift(CenterOf(cell), cell) + HalfCell * Vector3.UnitY;
            _room[cell] = Space.DistanceToNearest(center, near, most);
            foreach (var free in _freeByRoom)
                free[cell] = _room[cell] >= free.Room;

            _bearing[cell] = _free[cell] || !Space.TouchesSphere(center, HalfCell, near, movingToo: false);
        }
    }

    /// <summary>At any height, so many metres round the box between two corners.</summary>
    private ReadOnlySpan<int> ObstaclesNear(Vector2 low, Vector2 high, float metres) =>
        Space.Cells.Touching(
            new Vector3(low.X - metres, float.NegativeInfinity, low.Y - metres),
            new Vector3(high.X + metres, float.PositiveInfinity, high.Y + metres),
            ObstacleLayers);

    /// <summary>The cells that a body of that radius fits on, with a little to spare.</summary>
    private FreeCells FreeFor(float radius)
    {
        var room = MathF.Min(radius + Berth, MostRoom);
        if (room <= _free.Room)
            return _free;

        foreach (var known in _freeByRoom)
        {
            if (known.Room == room)
                return known;
        }

        var free = new FreeCells(_room.Length, _columns, room);
        for (var cell = 0; cell < _room.Length; cell++)
            free[cell] = _room[cell] >= room;

        _freeByRoom.Add(free);
        return free;
    }

    /// <summary>All that lies outside, or is no number, falls on the rim.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private (int Row, int Column) PlaceOf(Vector2 point)
    {
        var place = (point - _corner) * _cellsPerMetre;
        return (Math.Clamp((int)place.Y, 0, _rows - 1), Math.Clamp((int)place.X, 0, _columns - 1));
    }

    /// <summary>A little less: what ends at a cell's edge leaves it free.</summary>
    private float HalfCell => 0.49f * CellSize;

    /// <summary>Metres that the narrowest bodies need to any obstacle.</summary>
    private float LeastRoom => MathF.Max(Clearance, HalfCell);

    /// <summary>Farther off nobody looks. A body that needs more makes do with it.</summary>
    private float MostRoom => MathF.Max(LeastRoom, 1);

    private int CellAt(Vector2 point)
    {
        var (row, column) = PlaceOf(point);
        return row * _columns + column;
    }

    private Vector2 CenterOf(int cell)
    {
        var (row, column) = Math.DivRem(cell, _columns);
        return _corner + new Vector2(column + 0.5f, row + 0.5f) * CellSize;
    }

    /// <summary>The point of a cell that is nearest to another, safely inside.</summary>
    private Vector2 PointIn(int cell, Vector2 near)
    {
        if (CellAt(near) == cell)
            return near;

        var (center, half) = (CenterOf(cell), new Vector2(HalfCell));
        return Vector2.Clamp(near, center - half, center + half);
    }

    private Vector3 Lift(Vector2 point, int cell) => new(point.X, _heights[cell], point.Y);

    /// <summary>The nearest of these cells, or -1. It looks in growing squares.</summary>
    /// <param name="region">That it must lie in; 0 = any.</param>
    /// <param name="suits">What else is asked of its nearest point.</param>
    private int Nearest(Vector2 point, float within, FreeCells among, int region = 0, Func<Vector3, bool>? suits = null)
    {
        var own = CellAt(point);
        if (IsAmong(own) && Suits(own))
            return own;

        var (ownRow, ownColumn) = Math.DivRem(own, _columns);
        var best = -1;
        for (var ring = 1; (ring - 1) * CellSize <= within && ring < Math.Max(_rows, _columns); ring++)
        {
            for (var row = Math.Max(ownRow - ring, 0); row <= Math.Min(ownRow + ring, _rows - 1); row++)
            {
                var stride = Math.Abs(row - ownRow) == ring ? 1 : 2 * ring;
                for (var column = ownColumn - ring; column <= ownColumn + ring; column += stride)
                {
                    var cell = row * _columns + column;
                    if ((uint)column >= _columns || !IsAmong(cell))
                        continue;

                    // What else is asked costs more than the distance.
                    var distance = DistanceTo(cell, point);
                    if (distance <= within && Suits(cell))
                        (best, within) = (cell, distance);
                }
            }
        }

        return best;

        bool IsAmong(int cell) => region == 0 ? among[cell] : among.Regions[cell] == region;

        bool Suits(int cell) => suits is null || suits(Lift(PointIn(cell, point), cell));
    }

    /// <summary>Walks the cells that the line crosses. Through a corner it needs the cells on both sides.</summary>
    private bool IsInSight(Vector2 from, Vector2 to, FreeCells free)
    {
        const float Corner = 1e-4f;
        var (row, column) = PlaceOf(from);
        var (lastRow, lastColumn) = PlaceOf(to);
        var (cell, last) = (row * _columns + column, lastRow * _columns + lastColumn);
        if (!free[last])
            return cell == last && !float.IsNaN(_heights[cell]);

        var (columnsLeft, rowsLeft) = (Math.Abs(lastColumn - column), Math.Abs(lastRow - row));
        var (sideways, onwards) = (Math.Sign(lastColumn - column), Math.Sign(lastRow - row) * _columns);

        // Shares of the whole line: from one edge to the next, and up to the next edge.
        var start = (from - _corner) * _cellsPerMetre;
        var each = Vector2.Abs(Vector2.One / ((to - from) * _cellsPerMetre));
        var next = each * Vector2.Abs(new Vector2(sideways > 0 ? column + 1 : column, onwards > 0 ? row + 1 : row) - start);
        while (cell != last)
        {
            var crossesColumn = rowsLeft == 0 || columnsLeft > 0 && !(next.X > next.Y + Corner);
            var crossesRow = columnsLeft == 0 || rowsLeft > 0 && !(next.Y > next.X + Corner);
            if (crossesColumn && crossesRow && !(free[cell + sideways] && free[cell + onwards]))
                return false;

            if (crossesColumn)
            {
                cell += sideways;
                next.X += each.X;
                columnsLeft--;
            }

            if (crossesRow)
            {
                cell += onwards;
                next.Y += each.Y;
                rowsLeft--;
            }

            if (!free[cell])
                return false;
        }

        return true;
    }
}
