/*
 * Uses the death skill, which SkillGoal hands over and clears again.
 */
namespace Meridel;

public sealed class GoapGoalReactToDeath(Agent agent) : SkillGoal(GoapGoalType.ReactToDeath, agent)
{
    private protected override Skill? OwnSkill => SkillManager.DeathSkill;
}
