namespace Meridel;

/// <summary>
/// Carries out a unit's commands. Each kind of command has a state, which plays the clips and moves the unit.
/// A new command ends the running state at once, unless that state takes it over. A state that ends itself
/// stays current until the next step. Only then its command succeeds, and the unit idles.
/// </summary>
public abstract class AnimFsm(Agent agent)
{
    protected Agent? Agent = agent;

    /// <summary>The first is the idle state.</summary>
    protected readonly List<AnimState> AnimStates = [];
    protected AnimState? CurrentAnimState, DefaultAnimState, NextAnimState;

    public AnimState? CurrentState => CurrentAnimState;

    private protected abstract AnimState[] MakeStates(Agent agent);

    /// <summary>Back to idle. The states are made the first time, when the unit has its path agent.</summary>
    public virtual void Initialize()
    {
        if (Agent is null)
            return;

        if (AnimStates.Count == 0)
            AnimStates.AddRange(MakeStates(Agent));

        CurrentAnimState = DefaultAnimState = AnimStates[0];
        CurrentAnimState.OnActivate(null);
        NextAnimState = null;
    }

    /// <summary>A command that no state is there for stays active.</summary>
    public virtual void HandleAction(AgentAction action)
    {
        if (action.IsFailed() || CurrentAnimState is null || CurrentAnimState.HandleNewAction(action))
            return;

        NextAnimState = StateFor(action);
        ProgressToNextStage(action);
    }

    public void ProgressToNextStage(AgentAction action)
    {
        if (NextAnimState is not { } next)
            return;

        NextAnimState = null;
        CurrentAnimState?.Release();
        CurrentAnimState?.OnDeactivate();
        CurrentAnimState = next;
        next.OnActivate(action);
    }

    public void Update()
    {
        if (CurrentAnimState is { } state && state.IsFinished())
        {
            state.OnDeactivate();
            CurrentAnimState = DefaultAnimState;
            DefaultAnimState?.OnActivate(null);
        }

        CurrentAnimState?.Update();
    }

    /// <summary>Ends the state that runs. <see cref="Initialize"/> must follow.</summary>
    public void Reset()
    {
        foreach (var state in AnimStates)
        {
            if (state.IsFinished())
                continue;

            state.OnDeactivate();
            state.SetFinished(true);
        }
    }

    public virtual void Release()
    {
        Reset();
        AnimStates.Clear();
        CurrentAnimState = DefaultAnimState = null;
        Agent = null;
    }

    private CommandState? StateFor(AgentAction action)
    {
        foreach (var state in AnimStates)
        {
            if (state is CommandState candidate && candidate.CommandType == action.Type)
                return candidate;
        }

        return null;
    }
}
