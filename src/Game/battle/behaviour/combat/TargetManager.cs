namespace Meridel;

/// <summary>
/// Whom a unit wants to act on. It looks for the nearest unit that one of its skills suits, about twice a second.
/// Between people each client chooses for its own units and tells the server, which tells the others.
/// </summary>
public sealed class TargetManager(Agent agent)
{
    private const float LeastSearchGap = 0.3f; // seconds of scene time

    private readonly List<Agent> _targetList = new(64);
    private readonly List<Skill> _usableSkillList = [];
    private readonly FrameLimiter _updateTargetInter = new(1 / GameParam.StageSearchTargetInterval);
    private readonly AgentSortComparer _AgentDefaultSortComparer = new(agent);
    private Agent? _desiredTargetFromServer;
    private Agent? _desiredTarget;
    private int _desiredTargetLife;
    private float _lastFindTargetTime;

    /// <summary>It may be dead. Once its body has left there is none: the object comes back as another unit.</summary>
    public Agent? DesiredTarget
    {
        get => _desiredTarget?.Life == _desiredTargetLife ? _desiredTarget : null;
        set
        {
            _desiredTarget = value;
            _desiredTargetLife = value?.Life ?? 0;
        }
    }

    public bool InFightState => agent.WorldState.Is(PropKey.InFightState);

    private bool IsSteeredByServer => agent.Player is { IsNetPlayer: true };

    private bool CanSearch =>
        agent.AttributeBasic.SearchRange > 0.001f && agent.GetAIType() != TsAIType.CAIArmory && !agent.IsStockade();

    public void Initialize()
    {
        if (Room.HasCombat())
            OnCombatStart();
    }

    public void OnCombatStart()
    {
        ForgetTarget();
        if (!InFightState)
            EnterFightState();
    }

    public void OnCombatEnd()
    {
        ForgetTarget();
        if (InFightState)
            LeaveFightState();
    }

    public void EnterFightState()
    {
        SetFighting(true);
        agent.OnEnterFight();
    }

    public void LeaveFightState()
    {
        SetFighting(false);
        agent.OnLeaveFight();
    }

    public void Update()
    {
        if (!Room.HasCombat())
            return;

        if (!agent.IsAlive)
        {
            if (InFightState)
                LeaveFightState();

            return;
        }

        if (!CanSearch || !_updateTargetInter.FramePass())
            return;

        if (IsSteeredByServer && _desiredTargetFromServer is { IsAlive: true } given)
        {
            Choose(given);
            return;
        }

        if (IsSteeredByServer)
            _desiredTargetFromServer = null;

        if (Clock.SceneTime - _lastFindTargetTime < LeastSearchGap)
            return;

        _lastFindTargetTime = Clock.SceneTime;
        Choose(FindTarget());
    }

    /// <summary>The first usable skill that finds somebody decides; one that needs no target ends the search.</summary>
    public Agent? FindTarget()
    {
        agent.SkillManager.GetUsableSkillList(_usableSkillList);
        foreach (var skill in _usableSkillList)
        {
            if (skill.SubSkillData is not { NeedTarget: true } row)
                return null;

            var range = agent.MoveableObject ? agent.AttributeBasic.SearchRange : row.AttackDistance;
            if (row.CanUseToFriend && FindFriend(range) is { } friend)
                return friend;

            if (row.CanUseToEnemy && FindEnemy(range) is { } enemy)
                return enemy;
        }

        return null;
    }

    public Agent? FindEnemy(float range) => FindNearest(AgentQuery.SearchEnemy(agent, range));

    /// <summary>The unit is its own nearest friend.</summary>
    public Agent? FindFriend(float range) => FindNearest(AgentQuery.SearchFriend(agent, range));

    /// <summary>Sets the target, and tells the server when other people must follow the choice.</summary>
    public void RequestSetDesiredTarget(Agent? target)
    {
        if (agent.Player is { IsLocalPlayer: true, IsComputer: false } player && Room.Current is { } room && room.IsPVP())
            new UnitTarget((byte)player.PlayerId, agent.UnitId, (byte)(target?.Player?.PlayerId ?? 0), target?.UnitId ?? 0).Send();

        SetDesiredTarget(target);
    }

    /// <summary>A target that the server named before the unit was there goes first.</summary>
    public void SetDesiredTarget(Agent? target)
    {
        if (IsSteeredByServer && _desiredTargetFromServer is null && agent.Unit is not null)
        {
            SetDesiredTargetFromGS(agent.Player!.GetCacherTarget(agent.UnitId));
            if (DesiredTarget is { IsAlive: true })
                return;
        }

        DesiredTarget = target;
    }

    public void SetDesiredTargetFromGS(Agent? target) => DesiredTarget = _desiredTargetFromServer = target;

    /// <summary>The unit goes back to its pool.</summary>
    public void Reset()
    {
        ForgetTarget();
        _desiredTargetFromServer = null;
        foreach (var skill in _usableSkillList)
            skill.Release();

        _usableSkillList.Clear();
    }

    public void Release() => Reset();

    private void Choose(Agent? target)
    {
        if (target != DesiredTarget)
            RequestSetDesiredTarget(target);
    }

    private void ForgetTarget()
    {
        DesiredTarget = null;
        _targetList.Clear();
    }

    private void SetFighting(bool isFighting)
    {
        agent.WorldState.SetWsProperty(PropKey.InFightState, isFighting);
        agent.WorldState.SetWsProperty(PropKey.AttackTarget, isFighting);
    }

    private Agent? FindNearest(AgentQuery query)
    {
        AgentManager.Instance.QueryAgent(query, _targetList, out var nearest);
        if (nearest is not null || _targetList.Count == 0)
            return nearest;

        _targetList.Sort(_AgentDefaultSortComparer);
        return _targetList[0];
    }

    /// <summary>The nearer body first.</summary>
    public sealed class AgentSortComparer(Agent? agent) : IComparer<Agent>
    {
        public int Compare(Agent? a, Agent? b) =>
            agent is null || a is null || b is null ? 0 : SqrDistanceToBody(agent, a).CompareTo(SqrDistanceToBody(agent, b));
    }

    /// <summary>On the ground, to the nearest point of the other's body.</summary>
    internal static float SqrDistanceToBody(Agent from, Agent to) =>
        Mathfx.SqrDistance(from.Position, AgentManager.GetTargetPos(from, to));
}
