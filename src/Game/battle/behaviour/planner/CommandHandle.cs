namespace Meridel;

/// <summary>Keeps a command over several steps. Back in its pool it counts as over, whoever uses it next.</summary>
internal readonly struct CommandHandle(AgentAction? command)
{
    private readonly int _version = command?.Version ?? 0;

    /// <summary>Null when there is none, or when it is no longer ours.</summary>
    public AgentAction? Command => command is not null && command.Version == _version ? command : null;

    public bool IsActive => Command is { } own && own.IsActive();

    public bool IsOver => command is not null && !IsActive;

    public bool HasFailed => Command is { } own && own.IsFailed();

    public void Succeed()
    {
        if (IsActive)
            command!.SetSuccess();
    }
}
