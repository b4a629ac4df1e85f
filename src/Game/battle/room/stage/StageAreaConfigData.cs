namespace Meridel;

/// <summary>The record that holds the ground of a stage.</summary>
public sealed class StageAreaConfigData : DataAsset
{
    public StageAreaConfig stageAreaConfig = new();

    /// <summary>Called once after loading.</summary>
    public void OptimizeData() => stageAreaConfig.OptimizeData();

    public StageAreaConfigData Clone() => new() { stageAreaConfig = stageAreaConfig.Clone() };
}
