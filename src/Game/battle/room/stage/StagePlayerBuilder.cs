namespace Meridel;

/// <summary>One who fights on a stage. His places and units are below him.</summary>
public sealed class StagePlayerBuilder : Component
{
    public int PlayerId = -1;
    [UseAliasName] public CampType PlayerCamp = CampType.Invalid;
    public int PlayerName = -1;

    internal StagePlayerConfig Export()
    {
        var positions = new List<StagePlayerPositionBuilder>();
        var units = new List<StageUnitBuilder>();
        Node.GetAllBelow(positions);
        Node.GetAllBelow(units);
        return new StagePlayerConfig
        {
            PlayerId = PlayerId,
            PlayerCamp = PlayerCamp,
            PlayerName = PlayerName,
            PlayerPositionConfigList = positions.ConvertAll(position => position.Export()),
            UnitConfigList = units.ConvertAll(unit => unit.Export()),
        };
    }
}

/// <summary>Its node stands where the player does.</summary>
public sealed class StagePlayerPositionBuilder : Component
{
    public int PositionId = -1;

    internal StagePlayerPositionConfig Export() => new() { PositionId = PositionId, Position = Node.Position };
}

/// <summary>Its node stands where the unit does, and has the name of its template.</summary>
public sealed class StageUnitBuilder : Component
{
    public int ExcelId = -1;

    /// <inheritdoc cref="StageUnitConfig.UnitType"/>
    public byte UnitType;
    public int Level = 1;
    public int Difficulty = 2;

    /// <summary>Up to the first space: what follows tells copies apart.</summary>
    public static string GetPrefabName(string name) => name.Split(' ')[0];

    internal StageUnitConfig Export() => new()
    {
        ExcelId = ExcelId,
        UnitType = UnitType,
        PrefabName = GetPrefabName(Name),
        Position = Node.Position,
        Rotation = Node.Rotation,
        Scale = Node.LocalScale,
        Level = Level,
        Difficulty = Difficulty,
    };
}
