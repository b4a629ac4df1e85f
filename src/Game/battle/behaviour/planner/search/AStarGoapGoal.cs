namespace Meridel;

/// <summary>
/// The planner searches backwards. It begins with the facts that a goal wants. Each step puts an action in front that
/// gives a missing fact, and that action's preconditions are wanted from then on. A step costs what its action costs,
/// and the guess for the rest is the number of facts still missing. When none is missing, the plan is tried forwards.
/// </summary>
public sealed class AStarGoapGoal : AStarGoal
{
    private readonly WorldState _tmpWs = new();
    private GoapGoal? _goal;
    private AStarGoapMap? _map;

    public void Initialise(AStarGoapMap map, GoapGoal goal)
    {
        _map = map;
        _goal = goal;
    }

    /// <summary>Here the new node inherits the states of its parent.</summary>
    public override float GetActualCost(AStarNode nodeOne, AStarNode nodeTwo)
    {
        var (parent, node) = ((AStarGoapNode)nodeOne, (AStarGoapNode)nodeTwo);
        node.CurrentState.CopyWorldState(parent.CurrentState);
        node.GoalState.CopyWorldState(parent.GoalState);
        return ActionOf(node)?.Cost ?? float.MaxValue;
    }

    public override float GetHeuristicDistance(Agent ai, AStarNode aStarNode, bool firstRun)
    {
        var node = (AStarGoapNode)aStarNode;
        if (firstRun)
        {
            node.GoalState.Reset();
            _goal?.SetWsSatisfactionForPlanning(node.GoalState);
        }
        else if (ActionOf(node) is { } action)
        {
            action.SolvePlanWsVariable(node.CurrentState, node.GoalState);
            action.SetPlanWsPreconditions(node.GoalState);
        }

        MergeStates(ai, node.CurrentState, node.GoalState);
        return node.GoalState.GetNumWorldStateDifferences(node.CurrentState);
    }

    /// <summary>A key that is wanted for the first time has the value that the unit really has.</summary>
    public void MergeStates(Agent ai, WorldState currentState, WorldState goalState)
    {
        for (var key = 0; key < WorldState.KeyCount; key++)
        {
            if (goalState._propState[key] is not null && currentState._propState[key] is null)
                currentState.SetWsProperty(ai.WorldState._propState[key]);
        }
    }

    public override bool IsAStarFinished(AStarNode? currNode) => currNode is null || IsPlanValid((AStarGoapNode)currNode);

    /// <summary>Runs the plan in thought, from this node's action to the goal.</summary>
    public bool IsPlanValid(AStarGoapNode currentNode)
    {
        if (currentNode.GoalState.GetNumWorldStateDifferences(currentNode.CurrentState) != 0)
            return false;

        _tmpWs.CopyWorldState(currentNode.GoalState);
        for (AStarNode? node = currentNode; node is { NodeId: not AStarGoapNode.RootId }; node = node.Parent)
        {
            if (ActionOf(node) is not { } action || !CanRun(action))
                return false;

            action.ApplyWsEffects(_tmpWs, null);
        }

        return _goal is not null && _goal.IsWsSatisfiedForPlanning(_tmpWs);
    }

    public override bool IsAStarNodePassable(int node) => true;

    public override void SetDestNode(AStarNode? destNode) { }

    public override void Cleanup() => _tmpWs.Reset();

    private GoapAction? ActionOf(AStarNode node) => _map?.GetAction(node.NodeId);

    // An action is picked for touching a key. Only here does it show whether it gives the value that is wanted.
    private bool CanRun(GoapAction action) =>
        action.ValidateWsEffects(_tmpWs, null)
        && action.ValidateWsPreconditions(_tmpWs, null)
        && action.ValidateContextPreconditions();
}
