/*
 * Runs the reaction to a hit: the pending event admits the action, Send swaps it for the one in
 * progress, and Deactivate clears that. If the pending event is raised again meanwhile, the
 * inherited Update sends a new command.
 */
namespace Meridel;

/// <summary>The answer to an event, which reads "in progress" meanwhile.</summary>
public abstract class ReactionAction(GoapActionType type, Agent agent, GoapEventType pending, GoapEventType inProgress)
    : ForcedAction(type, agent)
{
    private protected override bool IsRequested => Facts.Event == pending;

    public override bool ValidateContextPreconditions() => IsRequested && Agent.IsAlive;

    private protected override void Begin()
    {
        if (IsRequested)
            Send();
    }

    private protected override void Send()
    {
        base.Send();
        Facts.SetWsProperty(PropKey.EventType, inProgress);
    }

    public override void Deactivate()
    {
        base.Deactivate();
        // Another event that came in meanwhile, such as Died, must stay for the planner to answer.
        if (Facts.Event == inProgress)
            Facts.SetWsProperty(PropKey.EventType, GoapEventType.None);
    }
}
