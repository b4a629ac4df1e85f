using ActionType = Meridel.AgentActionFactory.ActionType;

namespace Meridel;

/// <summary>The state for one type of command. However the state ends, its command has succeeded.</summary>
public abstract class CommandState(Agent agent, ActionType commandType) : AnimState(agent)
{
    internal readonly ActionType CommandType = commandType;

    private protected CommandHandle _action;

    public override bool CanHandleNewAction(ActionType actionType) => actionType == CommandType;

    public override bool HandleNewAction(AgentAction action)
    {
        if (action.Type != CommandType)
            return false;

        TakeOver(action);
        return true;
    }

    /// <summary>A further command of the state's own type has come.</summary>
    private protected virtual void TakeOver(AgentAction command)
    {
        SetFinished(false);
        Initialize(command);
    }

    public override void Initialize(AgentAction? action)
    {
        if (action?.Type != CommandType)
        {
            Repo.LogError($"{GetType().Name} initialize failed, invalid action.");
            action?.SetFailed();
            Release();
            return;
        }

        if (_action.Command != action)
            _action.Succeed();

        _action = new CommandHandle(action);
        Start(action);
    }

    /// <param name="command">Of the state's own type.</param>
    private protected abstract void Start(AgentAction command);

    public override void OnDeactivate()
    {
        _action.Succeed();
        _action = default;
        base.OnDeactivate();
    }

    /// <summary>A state that moves the unit ends at once when the unit has no path agent.</summary>
    private protected PathfindingAgent? NeedPathAgent(string? stateName = null)
    {
        if (Agent.NavGridAgent is { } path)
            return path;

        Repo.LogError($"{stateName ?? GetType().Name} initialize failed, NavGridAgent is null.");
        Release();
        return null;
    }

    private protected void PlayMoveClip()
    {
        if (Board.MotionType == MotionType.Run)
            return;

        Restart(Clips.GetMoveAnim(), SoftFade);
        Board.MotionType = MotionType.Run;
    }
}
