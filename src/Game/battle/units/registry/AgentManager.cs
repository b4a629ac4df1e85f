namespace Meridel;

/// <summary>
/// Knows all units that have started, on two sides: the enemies of the local player, and all others.
/// A unit stays filed while it is dead and while it waits in its pool; searches pass it over.
/// </summary>
public sealed partial class AgentManager
{
    private AgentSide _allied = new(), _opposed = new();
    private bool _destroyed;

    // When a scene ends the registry is emptied first, and the units' nodes are destroyed after that.
    private readonly HashSet<int> _cleared = [];

    private AgentManager() { }

    public static AgentManager Instance { get; } = new();

    public void Startup()
    {
        if (!_destroyed)
            return;

        _allied = new AgentSide();
        _opposed = new AgentSide();
        _destroyed = false;
    }

    public void Shutdown()
    {
        if (_destroyed)
            return;

        ClearAgent();
        _allied.Tree.Destroy();
        _opposed.Tree.Destroy();
        _destroyed = true;
    }

    public void Release() => ClearAgent();

    public void ClearAgent()
    {
        _cleared.UnionWith(_allied.Units.Keys);
        _cleared.UnionWith(_opposed.Units.Keys);
        _allied.Clear();
        _opposed.Clear();
    }

    public void AddAgent(Agent agent)
    {
        if (_destroyed)
            return;

        var id = agent.Node.Id;
        if (_allied.IsInTree(id) || _opposed.IsInTree(id))
            Repo.LogErrorFormat("Add agent failed, duplicate. id:{0}", id);
        else if (!SideOf(agent).Add(agent))
            Repo.LogErrorFormat("Add agent to all list failed, duplicate. id:{0}", id);
    }

    /// <summary>A unit from the pool may serve the other side now.</summary>
    public void UpdateAgentByCamp(Agent agent)
    {
        if (_destroyed)
            return;

        RemoveFromTrees(agent.Node.Id);
        RemoveFromUnits(agent.Node.Id);
        SideOf(agent).Add(agent);
    }

    public void RemoveAgent(Agent agent)
    {
        var id = agent.Node.Id;
        var wasCleared = _cleared.Remove(id);
        if (_destroyed)
            return;

        if (!RemoveFromTrees(id) && !wasCleared)
            Repo.LogErrorFormat("Remove agent from quad tree failed, doesn't exist. id:{0}", id);

        if (!RemoveFromUnits(id) && !wasCleared)
            Repo.LogErrorFormat("Remove agent from all list failed, doesn't exist. id:{0}", id);
    }

    /// <param name="nAgentID">The id of the unit's node.</param>
    public Agent? FindAgentByID(int nAgentID) =>
        _opposed.Units.TryGetValue(nAgentID, out var agent) || _allied.Units.TryGetValue(nAgentID, out agent) ? agent : null;

    /// <summary>All but the local player's enemies, by the id of their node.</summary>
    public Dictionary<int, Agent> GetSelfAgentList() => _allied.Units;

    public void Update()
    {
        if (_destroyed)
            return;

        _allied.Follow();
        _opposed.Follow();
    }

    /// <summary>Gives both trees their world at once, which they would else grow by and by.</summary>
    public void UpdateSceneBounds(Bounds bounds)
    {
        if (_destroyed)
            return;

        var world = new QuadTreeBounds(bounds.Center, bounds.Extents * 2);
        _allied.Tree.Resize(world);
        _opposed.Tree.Resize(world);
    }

    /// <summary>For tools: both trees, and in them the units.</summary>
    public void DebugDraw(float y)
    {
        _allied.Tree.DebugDraw(y);
        _opposed.Tree.DebugDraw(y);
        _allied.DrawItems(y);
        _opposed.DrawItems(y);
    }

    private AgentSide SideOf(Agent agent) => agent.GetRelationType() == RelationType.Opposed ? _opposed : _allied;

    private bool RemoveFromTrees(int id) => _allied.RemoveFromTree(id) | _opposed.RemoveFromTree(id);

    private bool RemoveFromUnits(int id) => _allied.RemoveFromUnits(id) | _opposed.RemoveFromUnits(id);
}
