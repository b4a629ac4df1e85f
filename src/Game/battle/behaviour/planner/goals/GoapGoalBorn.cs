/*
 * Uses the birth skill, which SkillGoal hands over and clears again.
 */
namespace Meridel;

public sealed class GoapGoalBorn(Agent agent) : SkillGoal(GoapGoalType.Born, agent)
{
    private protected override Skill? OwnSkill => SkillManager.BornSkill;
}
