namespace Meridel;

/// <summary>Also the node ids of the planner's search.</summary>
public enum GoapActionType
{
    AttackTarget,
    Born,
    Death,
    Knockback,
    Follow,
    GoTo,
    GoToAttackRange,
    Injury,
    LookAtAttackTarget,
    LookAtDesiredTarget,
    Move,
    SwitchWeapon,
    Pull,
    Charge,
    PlayAnim,
    Frz,
    Return,
    Count,
}

/// <summary>One step of a plan. To the search it is data; while its step runs it steers the unit.</summary>
public abstract class GoapAction(GoapActionType type, Agent agent)
{
    public readonly Agent Agent = agent;
    public readonly GoapActionType Type = type;
    public float Cost;

    /// <summary>Whether a better goal may end the plan during this step. A critical goal does not ask.</summary>
    public bool Interruptible = true;

    /// <summary>Among equal costs the search tries the highest first.</summary>
    public int Precedence;
    public readonly WorldState WorldPreconditions = new();
    public readonly WorldState WorldEffects = new();

    /// <summary>Seconds between two updates.</summary>
    public float UpdateInterval;
    public float NextUpdateTime;

    public abstract void InitAction();

    /// <summary>What the action needs beside its facts.</summary>
    public virtual bool ValidateContextPreconditions() => true;

    public virtual void Activate() => NextUpdateTime = TsTime.timeSinceLevelLoad + UpdateInterval;

    public void UpdateAction()
    {
        var now = TsTime.timeSinceLevelLoad;
        if (now <= NextUpdateTime)
            return;

        NextUpdateTime = now + UpdateInterval;
        Update();
    }

    protected virtual void Update() { }

    public virtual bool IsActionComplete() => false;

    /// <summary>False ends the plan.</summary>
    public virtual bool ValidateAction() => true;

    public virtual void Deactivate() { }

    /// <summary>The search assumes that the action gives whatever is wanted of the keys that it sets.</summary>
    public void SolvePlanWsVariable(WorldState currentState, WorldState goalState)
    {
        for (var key = 0; key < WorldState.KeyCount; key++)
        {
            if (WorldEffects._propState[key] is not null)
                currentState.SetWsProperty(goalState._propState[key]);
        }
    }

    public void SetPlanWsPreconditions(WorldState goalState) => goalState.SetAll(WorldPreconditions);

    public void ApplyWsEffects(WorldState currentState, WorldState? goalState) => currentState.SetAll(WorldEffects);

    public bool ValidateWsEffects(WorldState current, WorldState? goal) =>
        WorldEffects.GetNumUnsatisfiedWorldStateProps(current) == 0;

    public bool ValidateWsPreconditions(WorldState current, WorldState? goal) =>
        WorldPreconditions.GetNumUnsatisfiedWorldStateProps(current) == 0;
}
