namespace Meridel;

/// <summary>The layout of a stage. Each battle has a copy of its own, which it may change.</summary>
public sealed partial class StageConfig
{
    public const int MinPlayerCount = 2, MaxPlayerCount = 4;
    public const int MinPlayerId = 0, MaxPlayerId = 3;

    public StageRelationConfig RelationConfig = new();
    /// <summary>By player id.</summary>
    public List<StagePlayerConfig> PlayerConfig = [];

    // Metres per second, and metres.
    public float FrontLineMoveSpeed = 4;
    public float FrontLineSelfBaseSpace = 5;
    public float FrontLineEnemyBaseSpace = 10;

    /// <summary>The room puts its copy of the ground here. Not stored, and not copied along.</summary>
    public StageAreaConfig? stageAreaConfig { get; set; }

    public BitGrid? AreaGridData => stageAreaConfig?.BitAreaGrid;

    /// <summary>A copy; null when the stage has no row or no layout.</summary>
    public static StageConfig? GetStageConfig(int stageId) => TableTool.GetStageData(stageId) is { } stage
        ? ResourceLoadManager.Instance.GetStage(stage.DataFile)?.Config.Clone()
        : null;

    /// <summary>Whatever the server says, nothing stands beyond the edge of the current battle's map.</summary>
    internal static Vector3 ClampToStage(Vector3 point) => Room.Current?.StageConfig?.stageAreaConfig?.Clamp(point) ?? point;

    public int GetPlayerCount() => PlayerConfig.Count;

    public StagePlayerConfig? GetPlayerConfig(int playerId) =>
        playerId >= 0 && playerId < PlayerConfig.Count ? PlayerConfig[playerId] : null;

    public StageConfig Clone()
    {
        var copy = (StageConfig)MemberwiseClone();
        copy.RelationConfig = RelationConfig.Clone();
        copy.PlayerConfig = PlayerConfig.ConvertAll(player => player.Clone());
        copy.stageAreaConfig = null;
        return copy;
    }
}

/// <summary>Who stands with whom.</summary>
public sealed class StageRelationConfig
{
    /// <summary>Of camp a to camp b at a * 4 + b.</summary>
    public List<StageRelation> RelationList = [];

    public void SetRelation(List<int> relations) => RelationList = relations.ConvertAll(value => new StageRelation(value));

    public StageRelationConfig Clone() => new() { RelationList = RelationList.ConvertAll(relation => relation.Clone()) };
}

public sealed class StageRelation
{
    /// <summary>A RelationType: allied or opposed.</summary>
    public int Value = (int)RelationType.Opposed;

    public StageRelation() { }

    /// <summary>Who is not allied is opposed.</summary>
    public StageRelation(int value)
    {
        if (value == (int)RelationType.Allied)
            Value = value;
    }

    public StageRelation Clone() => new(Value);
}

public sealed class StagePlayerConfig
{
    public int PlayerId = -1;
    [UseAliasName] public CampType PlayerCamp = CampType.Invalid;
    public int PlayerName = -1;
    public List<StagePlayerPositionConfig> PlayerPositionConfigList = [];
    /// <summary>What stands there from the beginning.</summary>
    public List<StageUnitConfig> UnitConfigList = [];

    public Vector3 GetPlayerPosition() => PlayerPositionConfigList is [var first, ..] ? first.Position : Vector3.Zero;

    public StagePlayerConfig Clone()
    {
        var copy = (StagePlayerConfig)MemberwiseClone();
        copy.PlayerPositionConfigList = PlayerPositionConfigList.ConvertAll(position => position.Clone());
        copy.UnitConfigList = UnitConfigList.ConvertAll(unit => unit.Clone());
        return copy;
    }
}

public sealed class StagePlayerPositionConfig
{
    public int PositionId = -1;
    public Vector3 Position;

    public StagePlayerPositionConfig Clone() => (StagePlayerPositionConfig)MemberwiseClone();
}

public sealed class StageUnitConfig
{
    public int ExcelId = -1;
    /// <summary>0 = a unit, 1 = a building.</summary>
    public byte UnitType;
    public string PrefabName = "";
    public Vector3 Position;
    public Quaternion Rotation = Quaternion.Identity;
    public Vector3 Scale = Vector3.One;
    public int Level = 1;
    public int Difficulty = 2;

    public StageUnitConfig Clone() => (StageUnitConfig)MemberwiseClone();
}
