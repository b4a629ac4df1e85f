namespace Meridel;

/// <summary>What a unit looks for. The search clears the record when it is done.</summary>
public sealed class AgentQuery
{
    /// <summary>The one that all searches of the game use in turn.</summary>
    public static readonly AgentQuery Query = new();

    /// <summary>The unit that searches.</summary>
    public Agent? Operator;

    /// <summary>Neutral finds any.</summary>
    public RelationType RelationType = RelationType.Opposed;

    /// <summary>No limit when it is 0 or less.</summary>
    public float MaxSqrDistance = -1;
    public float MaxDistance;
    public bool IncludeOperator = true;

    public static AgentQuery SearchEnemy(Agent? Operator, float maxDistance) => Search(Operator, RelationType.Opposed, maxDistance);

    public static AgentQuery SearchFriend(Agent? Operator, float maxDistance) => Search(Operator, RelationType.Allied, maxDistance);

    public void Clear()
    {
        Operator = null;
        RelationType = RelationType.Count;
        MaxSqrDistance = 0;
        MaxDistance = 0;
        IncludeOperator = true;
    }

    private static AgentQuery Search(Agent? searcher, RelationType relation, float maxDistance)
    {
        Query.Operator = searcher;
        Query.RelationType = relation;
        Query.MaxSqrDistance = maxDistance > 0 ? maxDistance * maxDistance : -1;
        Query.MaxDistance = maxDistance;
        Query.IncludeOperator = true;
        return Query;
    }
}
