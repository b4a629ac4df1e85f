/*
 * Carries one goal of a unit from its weighing to its end. Subclasses say how relevant the goal
 * is, which facts it wants and when it is satisfied, while the base class owns the running plan.
 * EmptyPlan gives a plan to fill, Activate starts it, UpdateGoal moves it on, and Deactivate or
 * Reset drops it. Without a plan the goal counts as finished and interruptible, but its plan as
 * not valid.
 */
namespace Meridel;

public enum GoapGoalType
{
    AttackTarget,
    Born,
    Follow,
    Goto,
    LookAtDesiredTarget,
    ReactToDeath,
    ReactToKnockback,
    ReactToInjury,
    SwitchWeapon,
    ReactToPull,
    Charge,
    PlayAnim,
    Frz,
    Return,
}

/// <summary>Something that a unit may want, and the plan with which it is after it.</summary>
public abstract class GoapGoal(GoapGoalType goalType, Agent agent)
{
    public readonly Agent Agent = agent;
    public readonly WorldState WorldState = agent.WorldState;
    public readonly BlackBoard BlackBoard = agent.BlackBoard;
    public readonly AttackManager AttackManager = agent.AttackManager;
    public readonly TargetManager TargetManager = agent.TargetManager;
    public readonly SkillManager SkillManager = agent.SkillManager;
    public readonly GoapGoalType GoalType = goalType;

    /// <summary>
    /// Set by Activate and cleared by EndPlan, in step with _plan.
    /// </summary>
    public bool Active;

    /// <summary>It ends any plan but that of a better critical goal.</summary>
    public bool Critical;
    public float GoalRelevancy;

    /// <summary>Battle time until which the goal rests.</summary>
    public float NextEvaluationTime;
    public bool IsManualDisabled;

    internal bool HasReportedNoPlan;

    private readonly GoapPlan _ownPlan = new();
    private GoapPlan? _plan;

    internal bool IsReactionOfTheLiving =>
        GoalType is GoapGoalType.ReactToInjury or GoapGoalType.ReactToKnockback or GoapGoalType.ReactToPull;

    public virtual void InitGoal() { }

    /// <summary>Sets <see cref="GoalRelevancy"/>; 0 = not wanted now.</summary>
    public abstract void CalculateGoalRelevancy();

    public abstract float GetMaxRelevancy();

    public void ClearGoalRelevancy() => GoalRelevancy = 0;

    /// <summary>
    /// The comparison is strict: with a time of 12.5 the goal is out at 12.4 and back at 12.5, and
    /// a time of 0 does not hold it back.
    /// </summary>
    public virtual bool IsDisabled() => IsManualDisabled || TsTime.timeSinceLevelLoad < NextEvaluationTime;

    public abstract bool IsSatisfied();

    /// <summary>Writes the facts that the goal wants.</summary>
    public abstract void SetWsSatisfactionForPlanning(WorldState worldState);

    public abstract bool IsWsSatisfiedForPlanning(WorldState worldState);

    public virtual void PreBuildPlan() { }

    public virtual void PostBuildPlan(bool successful) { }

    /// <summary>Every search fills the same plan again, unless that one is running.</summary>
    internal GoapPlan EmptyPlan()
    {
        // A new search may run while the old plan is still being carried out, and clearing that
        // one would take its steps away. Once the extra plan has been activated, _ownPlan is free
        // for the next search.
        var plan = _plan == _ownPlan ? new GoapPlan() : _ownPlan;
        plan.Clear();
        return plan;
    }

    public virtual void Activate(GoapPlan plan)
    {
        Active = true;
        _plan = plan;
        plan.Activate();
    }

    /// <summary>False when the plan cannot go on.</summary>
    public bool UpdateGoal()
    {
        if (_plan is not { } plan)
            return false;

        plan.Update();
        // AdvancePlan is reached only when the current step is complete; until then the answer is
        // true.
        return !plan.IsPlanStepComplete() || plan.AdvancePlan();
    }

    public virtual bool IsPlanValid() => _plan is not null && _plan.IsPlanValid();

    public bool IsPlanFinished() => _plan is null || _plan.IsDone();

    public bool IsPlanInterruptible() => _plan is null || _plan.IsPlanStepInterruptible();

    public virtual bool ReplanRequired() => false;

    public virtual void ReplanReset() => EndPlan();

    public virtual void Deactivate()
    {
        EndPlan();
        GoalRelevancy = 0;
        SetDisableTime();
    }

    /// <summary>
    /// Unlike Deactivate it sets no rest, so a time that is already running stays, and a missing
    /// plan may be reported anew.
    /// </summary>
    public virtual void Reset()
    {
        EndPlan();
        GoalRelevancy = 0;
        HasReportedNoPlan = false;
    }

    /// <summary>
    /// A goal dropped at 30 s comes back between 30.1 and 30.2 s. The random part lets goals that
    /// were dropped together return at different times.
    /// </summary>
    protected virtual void SetDisableTime() => NextEvaluationTime = TsTime.timeSinceLevelLoad + Chance.Range(0.1f, 0.2f);

    private void EndPlan()
    {
        // The field is cleared before the plan is stopped, so a call that comes back here during
        // Deactivate finds null and does not stop the plan twice.
        var plan = _plan;
        Active = false;
        _plan = null;
        plan?.Deactivate();
    }
}
