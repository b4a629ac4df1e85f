/*
 * Turns a table row into a running step of a plan. InitAction copies the row for the search; later
 * Activate calls Begin, which by default calls Send, and Send creates the command, lets Fill
 * complete it and hands it to the action manager. Completion and failure are read from the handle
 * of the latest command.
 */
namespace Meridel;

/// <summary>An action as its row of <see cref="ActionTable"/> describes it: it sends a command and waits for its end.</summary>
public abstract class TableAction(GoapActionType type, Agent agent) : GoapAction(type, agent)
{
    private protected readonly ActionRow Row = ActionTable.RowOf(type);
    /// <summary>
    /// These references are taken once, so the agent must have the objects before its actions are
    /// built, and must keep the same ones.
    /// </summary>
    private protected readonly WorldState Facts = agent.WorldState;
    private protected readonly BlackBoard Board = agent.BlackBoard;
    private protected readonly AttackManager Attack = agent.AttackManager;

    /// <summary>The command sent last.</summary>
    private protected CommandHandle _action;

    public override void InitAction()
    {
        Cost = Row.Cost;
        Precedence = Row.Precedence;
        Interruptible = Row.Interruptible;
        Row.Gives.WriteTo(WorldEffects);
        foreach (var fact in Row.Needs ?? [])
            fact.WriteTo(WorldPreconditions);
    }

    public override void Activate()
    {
        base.Activate();
        Begin();
    }

    private protected virtual void Begin() => Send();

    private protected virtual void Send()
    {
        var command = AgentActionFactory.Create(Row.Sends);
        _action = new CommandHandle(command);
        if (command is null)
            return;

        Fill(command);
        Agent.AgentActionManager.ActionAdd(command);
    }

    /// <summary>Gives a new command its data.</summary>
    private protected virtual void Fill(AgentAction command) { }

    public override bool IsActionComplete() => _action.IsOver;

    public override bool ValidateAction() => !_action.HasFailed;

    public override void Deactivate()
    {
        // An override that still needs the handle must read it before it calls this method.
        _action = default;
        // Applies to a step that was cut short, too: GoTo then still sets AtTargetPos to true.
        if (Row.GivesAtEnd)
            Row.Gives.WriteTo(Facts);
    }
}
