/*
 * Answers a pull event with the pull data that the board holds at sending.
 */
namespace Meridel;

public sealed class GoapActionPull(Agent agent)
    : ReactionAction(GoapActionType.Pull, agent, GoapEventType.Pull, GoapEventType.InPull)
{
    private protected override void Fill(AgentAction command) => ((AgentActionPull)command).SetActionData(Board.ActionDataPull);
}
