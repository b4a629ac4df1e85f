namespace Meridel;

/// <summary>An action in front of those of its parents. The id is the action's type; the root stands for the goal.</summary>
public sealed class AStarGoapNode : AStarNode
{
    internal const short RootId = NoId;

    /// <summary>What the search assumes for the keys that it has touched.</summary>
    public readonly WorldState CurrentState = new();

    /// <summary>What must hold: the goal's facts and the preconditions gathered on the way here.</summary>
    public readonly WorldState GoalState = new();

    public override void Release()
    {
        base.Release();
        CurrentState.Reset();
        GoalState.Reset();
    }
}
