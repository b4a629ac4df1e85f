namespace Meridel;

/// <summary>Passes a unit's commands on to its animation states, and gives finished ones back to the factory.</summary>
public sealed class AgentActionManager(Agent agent)
{
    private readonly List<AgentAction> _activeAction = new(4);
    private Agent? _agent = agent;

    /// <summary>Where its oldest go-to leads; zero without one.</summary>
    public Vector3 TargetPos
    {
        get
        {
            foreach (var action in _activeAction)
            {
                if (action is AgentActionGoTo goTo)
                    return goTo.FinalPosition;
            }

            return Vector3.Zero;
        }
    }

    public void ActionAdd(AgentAction? action)
    {
        if (action is null || _agent is null)
            return;

        _agent.BlackBoard.IdleTimer = 0;
        _activeAction.Add(action);
        _agent.AnimFsm.HandleAction(action);
    }

    public void ActionDone(AgentAction action) => AgentActionFactory.Return(action);

    /// <summary>One finished command leaves in each step, the newest first.</summary>
    public void Update()
    {
        for (var i = _activeAction.Count - 1; i >= 0; i--)
        {
            if (_activeAction[i].IsActive())
                continue;

            ActionDone(_activeAction[i]);
            _activeAction.RemoveAt(i);
            return;
        }
    }

    /// <summary>The manager is not used afterwards.</summary>
    public void Release()
    {
        _agent = null;
        foreach (var action in _activeAction)
            AgentActionFactory.Return(action);

        _activeAction.Clear();
    }
}
