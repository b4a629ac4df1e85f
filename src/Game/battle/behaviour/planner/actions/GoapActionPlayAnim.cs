/*
 * Plays the animation named on the board and clears PlayAnim at the end.
 */
namespace Meridel;

public sealed class GoapActionPlayAnim(Agent agent) : TableAction(GoapActionType.PlayAnim, agent)
{
    private protected override void Fill(AgentAction command) => ((AgentActionPlayAnim)command).AnimName = Board.DesiredAnim;
}
