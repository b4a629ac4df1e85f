namespace Meridel;

/// <summary>What a living unit is made to do. A new request while it runs is sent, too.</summary>
public abstract class ForcedAction(GoapActionType type, Agent agent) : TableAction(type, agent)
{
    private protected abstract bool IsRequested { get; }

    protected override void Update()
    {
        if (!Agent.IsAlive)
            Interruptible = true;

        if (IsRequested)
            Send();
    }

    public override bool ValidateAction() => base.ValidateAction() && Agent.IsAlive;

    public override void Deactivate()
    {
        base.Deactivate();
        if (!Agent.IsAlive)
            Interruptible = Row.Interruptible; // for the next unit in this object
    }
}
