namespace Meridel;

/// <summary>The layout of a stage.</summary>
public sealed class StageConfigData : DataAsset
{
    public StageConfig Config = new();
}

public sealed class StageConfig
{
    public StageRelationConfig RelationConfig = new();
    /// <summary>By player id.</summary>
    public List<StagePlayerConfig> PlayerConfig = [];

    // Metres, and metres per second.
    public float FrontLineMoveSpeed = 4;
    public float FrontLineSelfBaseSpace = 5;
    public float FrontLineEnemyBaseSpace = 10;
}

/// <summary>Who stands with whom.</summary>
public sealed class StageRelationConfig
{
    /// <summary>Of camp a to camp b at a * 4 + b.</summary>
    public List<StageRelation> RelationList = [];
}

public sealed class StageRelation
{
    /// <summary>A RelationType: allied or opposed.</summary>
    public int Value = (int)RelationType.Opposed;
}

public sealed class StagePlayerConfig
{
    public int PlayerId = -1;
    [UseAliasName] public CampType PlayerCamp = CampType.Invalid;
    public int PlayerName = -1;
    public List<StagePlayerPositionConfig> PlayerPositionConfigList = [];
    /// <summary>What stands there from the beginning.</summary>
    public List<StageUnitConfig> UnitConfigList = [];
}

public sealed class StagePlayerPositionConfig
{
    public int PositionId = -1;
    public Vector3 Position;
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
}
