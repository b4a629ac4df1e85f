namespace Meridel;

/// <summary>Dead units whose bodies still lie in the scene. Those of bases and flags stay to the end of the battle.</summary>
public static class DeathAgentMng
{
    private static readonly List<DeathInfo> _deathList = new(50);

    public static void AddDeath(Agent agent)
    {
        agent._deathTime = TsTime.time;
        var body = new DeathInfo(agent, agent.Player?.PlayerId ?? -1, agent.UnitId);
        for (var i = 0; i < _deathList.Count; i++)
        {
            if (_deathList[i].Agent == agent)
            {
                _deathList[i] = body;
                return;
            }
        }

        _deathList.Add(body);
    }

    /// <summary>The body of a unit, as long as it lies there.</summary>
    public static Agent? GetDeathAgent(int playerId, int unitId)
    {
        foreach (var body in _deathList)
        {
            if (body.PlayerId == playerId && body.UnitId == unitId && body.Agent.Exists())
                return body.Agent;
        }

        return null;
    }

    /// <summary>Gives the bodies that have lain long enough back to their pools.</summary>
    public static void Update()
    {
        if (TsTime.IsPause && !RecPlay.Instance.IsPlaying && !RecPlay.Instance.EnabelPlay)
            return;

        for (var i = 0; i < _deathList.Count; i++)
        {
            var agent = _deathList[i].Agent;
            if (agent.Exists() && !IsDue(agent))
                continue;

            _deathList.RemoveAt(i--);
            if (agent.Exists())
                ReturnToPool(agent);
        }
    }

    /// <summary>The battle is over. The nodes are left to their pools, which destroy them.</summary>
    public static void Shutdown()
    {
        for (var i = 0; i < _deathList.Count; i++)
        {
            if (_deathList[i].Agent.OrNull() is not { } agent)
                continue;

            agent.ClearAreaGridData();
            agent.Release();
        }

        _deathList.Clear();
    }

    private static bool IsDue(Agent agent) =>
        agent.IsCanDestory() && TsTime.time - agent._deathTime >= agent._delayDeathTime && !agent.IsStockade() && !agent.IsFlag();

    private static void ReturnToPool(Agent agent)
    {
        agent.Release();
        agent.Enabled = false;
        (agent.IsBuild() ? NewPool.Buildings : NewPool.Npc)?.Release(agent.Node);
    }

    /// <summary>The ids as they were at the death; -1 without a player or room unit.</summary>
    private readonly record struct DeathInfo(Agent Agent, int PlayerId, int UnitId);
}
