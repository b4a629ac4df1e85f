namespace Meridel;

public sealed class GoapActionCharge(Agent agent) : ForcedAction(GoapActionType.Charge, agent)
{
    private protected override bool IsRequested => Facts.Is(PropKey.Charge);

    private protected override void Fill(AgentAction command) =>
        ((AgentActionCharge)command).SetActionData(Board.ActionDataCharge);

    private protected override void Send()
    {
        var running = _action;
        base.Send();
        Facts.SetWsProperty(PropKey.Charge, false);

        // A running charge takes the new legs over, and their own command is over at once.
        if (_action.IsOver && running.IsActive)
            _action = running;
    }
}
