/*
 * Answers an injury event, and drops the unit's order each time the command is sent.
 */
namespace Meridel;

public sealed class GoapActionInjury(Agent agent)
    : ReactionAction(GoapActionType.Injury, agent, GoapEventType.Injury, GoapEventType.InInjury)
{
    private protected override void Send()
    {
        base.Send();
        Facts.SetWsProperty(PropKey.OrderType, AgentOrder.EOrderType.None);
    }
}
