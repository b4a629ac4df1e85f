namespace Meridel;

/// <summary>The ground of a stage. In a battle's own copy, buildings block the cells of the drop grid below them.</summary>
public sealed class StageAreaConfig
{
    public Bounds Bounds;
    /// <summary>Where cards may be dropped.</summary>
    public Bounds PlayCardBounds;

    // The drop grid begins at the lowest corner; rows run along z, columns along x.
    public int AreaGridMaxRow;
    public int AreaGridMaxCol;
    public float AreaGridSize = 0.5f;
    /// <summary>As stored: true = free, row after row. Null once it is packed.</summary>
    public bool[]? AreaGrid;
    public BitGrid? BitAreaGrid;

    public BitGrid? AreaGridData => BitAreaGrid;

    internal bool HasGrid => BitAreaGrid is { Length: > 0 };

    /// <summary>A copy; null when the stage has no row or no ground.</summary>
    public static StageAreaConfig? GetStageConfig(int stageId) => TableTool.GetStageData(stageId) is { } stage
        ? ResourceLoadManager.Instance.GetStageArea(stage.SceneFile)?.stageAreaConfig.Clone()
        : null;

    public StageAreaConfig Clone()
    {
        var copy = (StageAreaConfig)MemberwiseClone();
        copy.BitAreaGrid = BitAreaGrid?.Clone();
        return copy;
    }

    public void SetRawAreaGridData(bool[]? cells) => AreaGrid = cells;

    public void OptimizeData()
    {
        if (BitAreaGrid is not null || AreaGrid is null)
            return;

        BitAreaGrid = new BitGrid(AreaGrid);
        AreaGrid = null;
    }

    // Cut towards zero: up to one cell outside the lowest corner still counts as the first.
    internal int RowAt(float z) => (int)((z - (PlayCardBounds.Center.Z - PlayCardBounds.Extents.Z)) / AreaGridSize);
    internal int ColumnAt(float x) => (int)((x - (PlayCardBounds.Center.X - PlayCardBounds.Extents.X)) / AreaGridSize);

    internal bool HasCell(int row, int column) => row >= 0 && row < AreaGridMaxRow && column >= 0 && column < AreaGridMaxCol;

    internal bool IsFree(int row, int column)
    {
        var index = row * AreaGridMaxCol + column;
        return HasCell(row, column) && BitAreaGrid is { } grid && index < grid.Length && grid[index];
    }

    /// <summary>Its edges belong to it.</summary>
    internal bool IsInDropArea(Vector3 point)
    {
        var inside = Clamp(point, PlayCardBounds);
        return inside.X == point.X && inside.Z == point.Z;
    }

    /// <summary>The nearest point of the map. One without a size holds nothing in.</summary>
    internal Vector3 Clamp(Vector3 point) => Bounds.Extents == Vector3.Zero ? point : Clamp(point, Bounds);

    internal GroupRowColClass CellsAround(Vector3 point, float sizeX, float sizeZ) => new(
        RowAt(point.Z - sizeZ / 2), RowAt(point.Z + sizeZ / 2), ColumnAt(point.X - sizeX / 2), ColumnAt(point.X + sizeX / 2));

    /// <summary>All rectangles, shifted, lie inside the grid, and every second of their cells is free.</summary>
    internal bool Fits(ReadOnlySpan<GroupRowColClass> rectangles, int rows, int columns)
    {
        foreach (var (startRow, endRow, startCol, endCol) in rectangles)
        {
            if (!HasCell(startRow + rows, startCol + columns) || !HasCell(endRow + rows, endCol + columns))
                return false;

            for (var row = startRow + rows; row <= endRow + rows; row += 2)
            {
                for (var column = startCol + columns; column <= endCol + columns; column += 2)
                {
                    if (!IsFree(row, column))
                        return false;
                }
            }
        }

        return true;
    }

    private static Vector3 Clamp(Vector3 point, Bounds box) =>
        Vector3.Clamp(point, box.Center - box.Extents, box.Center + box.Extents) with { Y = point.Y };
}
