namespace Engine;

/// <summary>Runs a state graph, at most one transition in a step. Its clips tell the components of this node.</summary>
public sealed class StateAnimator : Component, IMotion
{
    private readonly Dictionary<string, int> _values = [];
    private readonly HashSet<string> _triggers = []; // fired and not used yet
    private ClipMixer? _mixer;
    private StateGraph? _running;
    private GraphState? _state;
    private ClipState? _run;

    public StateGraph? Graph;

    /// <summary>0 holds everything still.</summary>
    public float Speed = 1;

    /// <summary>It has entered its first state.</summary>
    public bool IsReady => _state is not null;

    public string State => _state?.Name ?? "";

    /// <summary>Passes 1 in loops. A state without a clip stays at 0.</summary>
    public float Progress => _run?.Progress ?? 0;

    private ClipMixer Mixer => _mixer ??= new ClipMixer(Node);

    public void Set(string name, bool value) => Set(name, value ? 1 : 0);

    public void Set(string name, int value) => _values[name] = value;

    /// <summary>Stays fired until a transition uses it.</summary>
    public void Fire(string trigger) => _triggers.Add(trigger);

    void IMotion.Advance(float seconds)
    {
        if (_running != Graph)
            Begin();

        if (Speed > 0)
            TakeTransition();

        Mixer.Advance(seconds * Math.Max(Speed, 0));
    }

    void IMotion.Finish() => Mixer.Finish(null);

    internal override void Entered()
    {
        MotionLoop.Add(this);
        if (_running is null)
            Begin();
    }

    /// <summary>Switched off it only pauses; with its node gone from the scene it forgets where it was.</summary>
    internal override void Left()
    {
        if (Node.ActiveInTree)
            return;

        Mixer.Stop();
        _values.Clear();
        _triggers.Clear();
        _running = null;
        _state = null;
        _run = null;
    }

    private void Begin()
    {
        _running = Graph;
        Enter(Graph is { States: [var first, ..] } ? first : null, 0);
    }

    private void Enter(GraphState? state, float fade)
    {
        _state = state;
        _run = null;
        if (state is { Clip: var clip } && clip.Exists())
            _run = Mixer.FadeAgain(clip, fade, now: true);
        else
            Mixer.Stop();
    }

    private void TakeTransition()
    {
        if (_running is null)
            return;

        foreach (var transition in _running.Transitions)
        {
            if (!IsOpen(transition) || _running.Find(transition.To) is not { } next)
                continue;

            foreach (var condition in transition.Conditions)
                _triggers.Remove(condition.Name);

            Enter(next, transition.Fade);
            return;
        }
    }

    private bool IsOpen(GraphTransition transition)
    {
        if (transition.From == "" ? transition.To == State : transition.From != State)
            return false;

        if (transition.AtEnd && Progress < 1)
            return false;

        foreach (var condition in transition.Conditions)
        {
            if (!Holds(condition))
                return false;
        }

        return true;
    }

    private bool Holds(GraphCondition condition)
    {
        var value = _triggers.Contains(condition.Name) ? 1 : _values.GetValueOrDefault(condition.Name);
        return condition.Test switch
        {
            ConditionTest.Is => value == condition.Value,
            ConditionTest.Above => value > condition.Value,
            ConditionTest.Below => value < condition.Value,
            _ => value != condition.Value,
        };
    }
}
