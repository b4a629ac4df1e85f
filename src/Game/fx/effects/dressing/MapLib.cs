namespace Meridel;

/// <summary>A map of stages, for scripts to show.</summary>
public sealed class MapLib : DataAsset
{
    public int count;
    public List<MapStage> mapStageList = [];
    public string mapName = "";

    public List<MapStage> MapStageList() => mapStageList;
}

public sealed class MapStage
{
    public int index;
    public Vector2 position;
    public Vector2 scale = Vector2.One;
}
