namespace Meridel;

/// <summary>One use of one skill. The plan turns and walks first where that is needed.</summary>
public sealed class GoapGoalAttackTarget(Agent agent) : TableGoal(GoapGoalType.AttackTarget, agent)
{
    // Chosen when the goal is weighed, handed over when it has won.
    private Skill? _skill;
    private Agent? _target;

    private protected override bool IsPossible() =>
        WorldState.Is(PropKey.InFightState) && AttackManager.CreateAttack(out _skill, out _target) && !WouldWalkToABody;

    // A target stays the desired one until the next search. A walk to a dead one would be begun and dropped on every step.
    private bool WouldWalkToABody =>
        _target is { IsAlive: false } && Agent.MoveableObject && _skill?.SubSkillData is { AttackDistance: var reach }
        && TargetManager.SqrDistanceToBody(Agent, _target) > reach * reach;

    public override void CalculateGoalRelevancy()
    {
        base.CalculateGoalRelevancy();
        if (GoalRelevancy > 0 && _skill == SkillManager.DesiredSkill)
            GoalRelevancy = BlackBoard.GoapAttackTargetManualSkillRelevancy;
    }

    public override void PreBuildPlan()
    {
        AttackManager.SetAttackData(_skill, _target);

        // What a unit cannot do counts as done.
        var hasTarget = _target.Exists();
        var mustWalk = hasTarget && Agent.MoveableObject && !AttackManager.TargetInAttackRange;
        var mustTurn = hasTarget && Agent.RotatableObject && !AttackManager.LookingAtTarget;
        WorldState.SetWsProperty(PropKey.InAttackRange, !mustWalk);
        WorldState.SetWsProperty(PropKey.LookAtAttackTarget, !mustTurn);
        _skill = null;
        _target = null;
    }

    public override void PostBuildPlan(bool successful)
    {
        if (!successful)
            AttackManager.ClearAttackData();
    }

    public override bool IsPlanValid() => !AttackManager.NeedForceInterrupt && base.IsPlanValid();

    public override void Deactivate()
    {
        AttackManager.ClearAttackData();
        base.Deactivate();
    }
}
