namespace Meridel;

/// <summary>Which camps fight each other. Relations hold both ways, and who is not an ally is an enemy.</summary>
public sealed class RelationManager
{
    private const int Camps = (int)CampType.Count;

    // Bit a * 4 + b: camps a and b are allied.
    private ushort _friendRelation;

    public RelationManager(StageRelationConfig? config) => InitRelation(config);

    /// <summary>Of the two entries of a pair the later one wins.</summary>
    public void InitRelation(StageRelationConfig? config)
    {
        var relations = config?.RelationList ?? [];
        for (var i = 0; i < Camps * Camps; i++)
            SetRelation(i / Camps, i % Camps, i < relations.Count ? (RelationType)relations[i].Value : RelationType.Opposed);
    }

    public void SetRelation(int campA, int campB, RelationType relation)
    {
        if (!IsValidCamp(campA) || !IsValidCamp(campB))
            return;

        var pair = 1 << (campA * Camps + campB) | 1 << (campB * Camps + campA);
        _friendRelation = (ushort)(relation == RelationType.Allied ? _friendRelation | pair : _friendRelation & ~pair);
    }

    public void ClearRelation() => _friendRelation = 0;

    public bool IsValidCamp(int camp) => camp is >= 0 and < Camps;

    /// <summary>A camp is always its own ally. Never neutral.</summary>
    public RelationType GetRelation(int campA, int campB)
    {
        if ((uint)campA >= Camps || (uint)campB >= Camps)
            return RelationType.Opposed;

        var isAllied = campA == campB || (_friendRelation >> (campA * Camps + campB) & 1) != 0;
        return isAllied ? RelationType.Allied : RelationType.Opposed;
    }

    /// <summary>Nobody fights one who is not there.</summary>
    public RelationType GetRelation(RoomPlayer? a, RoomPlayer? b) =>
        a is null || b is null ? RelationType.Allied : GetRelation((int)a.Camp, (int)b.Camp);

    public RelationType GetRelation(Agent? a, Agent? b) => GetRelation(a?.Player, b?.Player);

    public RelationType GetRelation(RoomUnit? a, Agent? b) => GetRelation(a?.Player, b?.Player);
}
