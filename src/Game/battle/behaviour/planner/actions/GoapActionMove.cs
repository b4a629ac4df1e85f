namespace Meridel;

/// <summary>Walks in the ordered direction, without a path, until the unit is told to stop.</summary>
public sealed class GoapActionMove(Agent agent) : TableAction(GoapActionType.Move, agent)
{
    protected override void Update()
    {
        if (!Facts.Is(PropKey.AtTargetPos))
            Send();
        else if (AgentActionFactory.Create(AgentActionFactory.ActionType.Idle) is { } stop)
            Agent.AgentActionManager.ActionAdd(stop);
    }
}
