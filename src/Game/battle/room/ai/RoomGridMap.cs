namespace Meridel;

/// <summary>
/// A rectangle of the field in cells of half a metre, each with a weight: how crowded it is there. Rows run along z,
/// columns along x. Units are stamped on it as round blobs; maps are added up by their places in the world.
/// </summary>
public sealed partial class RoomGridMap
{
    public const float GridSize = 0.5f; // metres

    private const int MostLines = byte.MaxValue; // rows or columns

    private readonly int mRowCount, mColCount;
    private readonly Vector3 mExtents;
    private readonly byte[] _weights; // row after row, like the next three
    private readonly bool[] _isOccupied, _isTested;
    private readonly RoomGrid?[] _cells; // made when somebody asks for one
    private int mMinValidRow, mMaxValidRow;
    private Vector3 mCenter;
    private RoomGridMapDebugger? mDebugger;

    public RoomGridMap(int rowCount, int colCount)
    {
        if (rowCount > MostLines || colCount > MostLines)
            Repo.LogError($"Grid map of {rowCount} rows and {colCount} columns is cut to {MostLines} each way");

        mRowCount = Math.Clamp(rowCount, 1, MostLines);
        mColCount = Math.Clamp(colCount, 1, MostLines);
        mMaxValidRow = mRowCount - 1;
        mExtents = new Vector3(mColCount, 0, mRowCount) * GridSize / 2;

        var count = mRowCount * mColCount;
        _weights = new byte[count];
        _isOccupied = new bool[count];
        _isTested = new bool[count];
        _cells = new RoomGrid?[count];
    }

    /// <summary>Of the current room.</summary>
    public static StageConfig? StageConfig => Room.Current?.StageConfig;

    public int RowCount => mRowCount;
    public int ColCount => mColCount;

    // The rows that count when maps are added.
    public int MinValidRow => mMinValidRow;
    public int MaxValidRow => mMaxValidRow;
    public int ValidGridCount => mColCount * (mMaxValidRow - mMinValidRow + 1);

    public Vector3 Center { get => mCenter; set => mCenter = value; }
    public Vector3 MinPosition { get => mCenter - mExtents; set => mCenter = value + mExtents; }
    public Vector3 MaxPosition { get => mCenter + mExtents; set => mCenter = value - mExtents; }

    internal static RoomGridMap Over(Bounds area)
    {
        var cells = 2 * area.Extents / GridSize;
        return new RoomGridMap((int)cells.Z + 1, (int)cells.X + 1) { mCenter = area.Center };
    }

    // Cut towards zero: up to one cell outside the lowest corner still counts as the first.
    public int GetRow(float worldZ) => (int)((worldZ - (mCenter.Z - mExtents.Z)) / GridSize);
    public int GetCol(float worldX) => (int)((worldX - (mCenter.X - mExtents.X)) / GridSize);

    /// <summary>None outside the map.</summary>
    public RoomGrid? GetGrid(int row, int col) =>
        Has(row, col) ? _cells[row * mColCount + col] ??= new RoomGrid(this, row, col) : null;

    public RoomGrid? GetGrid(Vector3 worldPosition) => GetGrid(GetRow(worldPosition.Z), GetCol(worldPosition.X));

    /// <summary>The middle of the cell in which it lies.</summary>
    public Vector3 GetGridPosition(Vector3 worldPosition) => new(
        MinPosition.X + (GetCol(worldPosition.X) + 0.5f) * GridSize,
        worldPosition.Y,
        MinPosition.Z + (GetRow(worldPosition.Z) + 0.5f) * GridSize);

    public List<RoomGrid> GetRoomGridList()
    {
        var cells = new List<RoomGrid>(_cells.Length);
        for (var i = 0; i < _cells.Length; i++)
            cells.Add(GetGrid(i / mColCount, i % mColCount)!);

        return cells;
    }

    public void CleanGridValue() => Array.Clear(_weights);

    /// <summary>The rows between two values of z, in either order.</summary>
    public void SetValidRow(float position1, float position2)
    {
        var one = Math.Clamp(GetRow(position1), 0, mRowCount - 1);
        var other = Math.Clamp(GetRow(position2), 0, mRowCount - 1);
        mMinValidRow = Math.Min(one, other);
        mMaxValidRow = Math.Max(one, other);
    }

    /// <summary>The ground of each cell is tested anew when it is next asked for.</summary>
    public void SetNeedUpdate() => Array.Clear(_isTested);

    public bool IsOccupied(RoomGrid? roomGrid) => roomGrid is null || roomGrid.IsOccupied;

    /// <summary>Adds its weights where the two overlap. Sums stop at 255.</summary>
    public void AddMap(RoomGridMap otherMap, byte factor)
    {
        // The smaller map is walked, and each of its cells finds its partner in the other.
        var isOtherSmaller = ValidGridCount > otherMap.ValidGridCount;
        var (walked, partner) = isOtherSmaller ? (otherMap, this) : (this, otherMap);

        // A column has the same partner in every row.
        Span<int> partnerColumns = stackalloc int[walked.mColCount];
        for (var col = 0; col < partnerColumns.Length; col++)
            partnerColumns[col] = partner.GetCol(walked.XOf(col));

        for (var row = walked.mMinValidRow; row <= walked.mMaxValidRow; row++)
        {
            var partnerRow = partner.GetRow(walked.ZOf(row));
            if ((uint)partnerRow >= (uint)partner.mRowCount)
                continue;

            var walkedCells = walked._weights.AsSpan(row * walked.mColCount, walked.mColCount);
            var partnerCells = partner._weights.AsSpan(partnerRow * partner.mColCount, partner.mColCount);
            AddRow(walkedCells, partnerCells, partnerColumns, factor, toPartner: isOtherSmaller);
        }
    }

    /// <summary>Shows the weights as colours on the ground.</summary>
    public void CreateDebugger(string visualizerName)
    {
        if (mDebugger.Exists())
            return;

        mDebugger = new Node(visualizerName) { Layer = Layers.Number("IgnoreRays") }.Add<RoomGridMapDebugger>();
        mDebugger.SetMap(this);
    }

    public void Release()
    {
        foreach (var cell in _cells)
            cell?.Release();

        Array.Clear(_cells);
        CleanGridValue();
        mDebugger.OrNull()?.Release();
        mDebugger = null;
    }

    internal byte WeightAt(int row, int col) => _weights[row * mColCount + col];

    internal void SetWeight(int row, int col, byte weight) => _weights[row * mColCount + col] = weight;

    internal Vector3 PointOf(int row, int col) => new(XOf(col), 0, ZOf(row));

    internal void SetNeedUpdateAt(int row, int col) => _isTested[row * mColCount + col] = false;

    internal bool IsOccupiedAt(int row, int col)
    {
        if (!Has(row, col))
            return true;

        var index = row * mColCount + col;
        if (!_isTested[index] && StageConfig is { } stage)
            _isOccupied[index] = stage.IsPositionOccupied(PointOf(row, col));

        _isTested[index] = true;
        return _isOccupied[index];
    }

    private bool Has(int row, int col) => (uint)row < (uint)mRowCount && (uint)col < (uint)mColCount;

    private float XOf(int col) => mCenter.X - mExtents.X + col * GridSize + GridSize;
    private float ZOf(int row) => mCenter.Z - mExtents.Z + row * GridSize + GridSize;

    private static void AddRow(
        Span<byte> walked, Span<byte> partner, ReadOnlySpan<int> partnerColumns, int factor, bool toPartner)
    {
        for (var col = 0; col < walked.Length; col++)
        {
            var other = partnerColumns[col];
            if ((uint)other >= (uint)partner.Length)
                continue;

            if (toPartner)
                partner[other] = (byte)Math.Min(partner[other] + factor * walked[col], byte.MaxValue);
            else
                walked[col] = (byte)Math.Min(walked[col] + factor * partner[other], byte.MaxValue);
        }
    }
}
