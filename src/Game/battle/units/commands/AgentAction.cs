using static Meridel.AgentActionFactory;

namespace Meridel;

/// <summary>
/// A command from a unit's planner to its animation states. The state that runs it marks it as succeeded or failed;
/// the planner watches for that. The factory owns all commands and uses them again and again.
/// </summary>
public abstract class AgentAction(ActionType type)
{
    public enum State { Active, Success, Failed, Unused }

    public readonly ActionType Type = type;

    /// <summary>Grows with each return to the factory. Who keeps a command keeps this too: if it differs, his has ended.</summary>
    internal int Version;

    /// <summary>Place in the list of those handed out, else -1.</summary>
    internal int Index = -1;

    private State _status;

    public bool IsActive() => _status == State.Active;
    public bool IsSuccess() => _status == State.Success;
    public bool IsFailed() => _status == State.Failed;
    public bool IsUnused() => _status == State.Unused;

    public void SetActive() => _status = State.Active;
    public void SetSuccess() => _status = State.Success;
    public void SetFailed() => _status = State.Failed;
    public void SetUnused() => _status = State.Unused;

    /// <summary>Forgets what its next user might not set.</summary>
    public virtual void Reset() { }
}

public sealed class AgentActionBorn() : AgentAction(ActionType.Born);

public sealed class AgentActionDeath() : AgentAction(ActionType.Death);

public sealed class AgentActionIdle() : AgentAction(ActionType.Idle);

public sealed class AgentActionInjury() : AgentAction(ActionType.Injury);

public sealed class AgentActionMove() : AgentAction(ActionType.Move);

public sealed class AgentActionFrz() : AgentAction(ActionType.Frz);

public sealed class AgentActionAttackTarget() : AgentAction(ActionType.AttackTarget)
{
    /// <summary>The blow has been struck; only the end of the clip is left.</summary>
    public bool AttackPhaseDone;

    public override void Reset() => AttackPhaseDone = false;
}

public sealed class AgentActionGoTo() : AgentAction(ActionType.Goto)
{
    /// <summary>The pace of a hireling, measured by its master's.</summary>
    public enum EFollwType { None, JumpToPos, Goto, Speedup, Speeddown }

    public EFollwType FollowType;
    public Vector3 FinalPosition;

    /// <summary>Within this squared distance it has arrived.</summary>
    public float SqrMinDistance;

    public override void Reset() => FollowType = EFollwType.None;
}

public sealed class AgentActionRotate() : AgentAction(ActionType.Rotate)
{
    /// <summary>The point to face.</summary>
    public Vector3 FinalPosition;

    public override void Reset() => FinalPosition = Vector3.Zero;
}

public sealed class AgentActionPlayAnim() : AgentAction(ActionType.PlayAnim)
{
    public string? AnimName;
}

public sealed class AgentActionKnockback() : AgentAction(ActionType.Knockback)
{
    public ActionDataKnockback ActionData = new();

    public void SetActionData(ActionDataKnockback actionData) => ActionData.CopyFrom(actionData);
}

public sealed class AgentActionPull() : AgentAction(ActionType.Pull)
{
    public ActionDataPull ActionData = new();

    public void SetActionData(ActionDataPull actionData) => ActionData.CopyFrom(actionData);
}

public sealed class AgentActionCharge() : AgentAction(ActionType.Charge)
{
    public ActionDataCharge ActionData = new();

    /// <summary>Takes the legs over: the given record is empty afterwards.</summary>
    public void SetActionData(ActionDataCharge actionData)
    {
        if (actionData == ActionData)
            return;

        ActionData.ClearNode();
        for (var i = 0; actionData.GetNode(i) is { } leg; i++)
            ActionData.AddNode(leg);

        actionData.ClearNode();
    }
}
