/*
 * Makes the goal object for a goal type and prepares it for one unit. A new goal class needs a
 * case here, and one built on TableGoal also needs a row in GoalTable, which its constructor looks
 * up.
 */
namespace Meridel;

public static class GoapGoalFactory
{
    /// <summary>
    /// A type without a case is logged as an error and gives null, so callers must check.
    /// </summary>
    public static GoapGoal? Create(GoapGoalType goalType, Agent agent)
    {
        GoapGoal? goal = goalType switch
        {
            GoapGoalType.AttackTarget => new GoapGoalAttackTarget(agent),
            GoapGoalType.Born => new GoapGoalBorn(agent),
            GoapGoalType.Follow => new GoapGoalFollow(agent),
            GoapGoalType.Goto => new GoapGoalGoTo(agent),
            GoapGoalType.LookAtDesiredTarget => new GoapGoalLookAtDesiredTarget(agent),
            GoapGoalType.ReactToDeath => new GoapGoalReactToDeath(agent),
            GoapGoalType.ReactToKnockback => new GoapGoalReactToKnockback(agent),
            GoapGoalType.ReactToInjury => new GoapGoalReactToInjury(agent),
            GoapGoalType.SwitchWeapon => new GoapGoalSwitchWeapon(agent),
            GoapGoalType.ReactToPull => new GoapGoalReactToPull(agent),
            GoapGoalType.Charge => new GoapGoalCharge(agent),
            GoapGoalType.PlayAnim => new GoapGoalPlayAnim(agent),
            GoapGoalType.Frz => new GoapGoalFrz(agent),
            GoapGoalType.Return => new GoapGoalReturn(agent),
            _ => null,
        };
        if (goal is null)
            Repo.LogError("Unknown GoapGoal");

        // Table goals take Critical from their row in InitGoal, so one made by its constructor
        // alone would not be critical.
        goal?.InitGoal();
        return goal;
    }
}
