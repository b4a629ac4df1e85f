namespace Meridel;

/// <summary>The ground of a stage.</summary>
public sealed class StageAreaConfigData : DataAsset
{
    public StageAreaConfig stageAreaConfig = new();

    /// <summary>Called once after loading.</summary>
    public void OptimizeData() => stageAreaConfig.OptimizeData();
}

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

    public void OptimizeData()
    {
        if (BitAreaGrid is not null || AreaGrid is null)
            return;

        BitAreaGrid = new BitGrid(AreaGrid);
        AreaGrid = null;
    }
}
