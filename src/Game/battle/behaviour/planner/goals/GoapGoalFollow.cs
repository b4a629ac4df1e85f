/*
 * Is wanted only while the unit's master exists, beside its row's fact.
 */
namespace Meridel;

public sealed class GoapGoalFollow(Agent agent) : TableGoal(GoapGoalType.Follow, agent)
{
    private protected override bool IsPossible() => Agent.Master.Exists();
}
