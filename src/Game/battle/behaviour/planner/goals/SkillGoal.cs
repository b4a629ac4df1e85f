namespace Meridel;

/// <summary>Birth and death each use a skill without a target, if the unit has one for them.</summary>
public abstract class SkillGoal(GoapGoalType goalType, Agent agent) : TableGoal(goalType, agent)
{
    private protected abstract Skill? OwnSkill { get; }

    public override void Activate(GoapPlan plan)
    {
        AttackManager.SetAttackData(OwnSkill, null);
        base.Activate(plan);
    }

    public override void Deactivate()
    {
        AttackManager.ClearAttackData();
        base.Deactivate();
    }
}
