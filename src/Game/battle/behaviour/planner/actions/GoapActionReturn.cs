/*
 * Walks the unit to its birth position and clears Return at the end.
 */
namespace Meridel;

public sealed class GoapActionReturn(Agent agent) : WalkingAction(GoapActionType.Return, agent)
{
    private protected override void Begin() => WalkTo(Agent.BirthPos);
}
