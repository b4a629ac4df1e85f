namespace Meridel;

/// <summary>
/// A unit's planner. Each goal says what it is worth now, and the best one gets a plan: the cheapest row of actions
/// that leads from the unit's facts to those that the goal wants. The actions send commands to the animation states,
/// which move the unit and report back. On every step the plan goes on a little, and the goals are weighed again:
/// a critical goal takes over at once, any other only while the running action may be interrupted.
/// </summary>
public partial class GoapManager(Agent agent)
{
    private readonly Agent _agent = agent;

    /// <summary>Of two goals that are worth the same, the earlier one wins.</summary>
    private readonly List<GoapGoal> _goalList = [];
    private readonly GoapAction?[] _actionList = new GoapAction?[(int)GoapActionType.Count];
    private bool _isInitialized;

    /// <summary>Registers the goals and actions, once in the life of the object.</summary>
    public void Initialize()
    {
        if (_isInitialized)
            return;

        PreInitialize();
        _isInitialized = true;
        _map.Initialise(_agent);
        _map.BuildActionsEffectsTable();
        _aStar.Setup(_goal, _storage, _map);
        if (Room.HasCombat())
            OnCombatStart();
    }

    public virtual void PreInitialize() { }

    private protected void Register(ReadOnlySpan<GoapGoalType> goals, ReadOnlySpan<GoapActionType> actions)
    {
        foreach (var goal in goals)
            AddGoal(goal);

        foreach (var action in actions)
            AddAction(action);
    }

    public void AddGoal(GoapGoalType goalType)
    {
        if (!IsGoalInGoalList(goalType) && GoapGoalFactory.Create(goalType, _agent) is { } goal)
            _goalList.Add(goal);
    }

    public void AddAction(GoapActionType actionType)
    {
        if (GetAction(actionType) is not null)
        {
            Repo.LogError($"Action {actionType} not added: {_agent.Name} has it already");
            return;
        }

        if (GoapActionFactory.Create(actionType, _agent) is not { } action)
            return;

        _actionList[(int)actionType] = action;
        if (_isInitialized)
            _map.BuildActionsEffectsTable();
    }

    public GoapAction? GetAction(GoapActionType type) => (uint)type < _actionList.Length ? _actionList[(int)type] : null;

    public bool IsGoalInGoalList(GoapGoalType goalType) => GetGoal(goalType) is not null;

    public void SetGoalEnabled(GoapGoalType goalType, bool enabled) => GetGoal(goalType)?.IsManualDisabled = !enabled;

    private GoapGoal? GetGoal(GoapGoalType goalType)
    {
        foreach (var goal in _goalList)
        {
            if (goal.GoalType == goalType)
                return goal;
        }

        return null;
    }

    /// <summary>Takes back what scripts have changed in the life before. Goals and actions that they have added stay.</summary>
    internal void BeginLife()
    {
        Reset();
        foreach (var goal in _goalList)
        {
            goal.InitGoal();
            goal.IsManualDisabled = false;
        }

        foreach (var action in _actionList)
            action?.InitAction();
    }

    /// <summary>At the beginning of a life, and at its birth.</summary>
    public void Reset()
    {
        DropCurrentGoal();
        for (var i = 0; i < _goalList.Count; i++)
            _goalList[i].Reset();
    }

    /// <summary>For scripts to replace.</summary>
    public void OnCombatStart() { }

    public void OnCombatEnd() => DropCurrentGoal();

    /// <summary>Gives back what the last search holds. The planner stays usable.</summary>
    public void Release()
    {
        _storage.ResetStorage(_map);
        _goal.Cleanup();
    }
}
