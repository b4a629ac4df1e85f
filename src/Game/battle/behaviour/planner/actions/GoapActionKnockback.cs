/*
 * Answers a knockback event, filling each command with the data that the board holds when it is
 * sent.
 */
namespace Meridel;

public sealed class GoapActionKnockback(Agent agent)
    : ReactionAction(GoapActionType.Knockback, agent, GoapEventType.Knockback, GoapEventType.InKnockback)
{
    private protected override void Fill(AgentAction command) =>
        ((AgentActionKnockback)command).SetActionData(Board.ActionDataKnockback);
}
