namespace Meridel;

/// <summary>The record that holds the layout of a stage.</summary>
public sealed class StageConfigData : DataAsset
{
    public StageConfig Config = new();

    public StageConfigData CloneRaw() => new() { Config = Config.Clone() };
}
