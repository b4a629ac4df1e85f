using System.Collections;

namespace Engine;

/// <summary>What a node can do. It is called for what its interfaces ask for.</summary>
public abstract class Component : EngineObject
{
    private bool _enabled = true, _isCreated;

    public Node Node { get; internal set; } = null!; // set right after the constructor

    public override string Name
    {
        get => Node.Name;
        set => Node.Name = value;
    }

    [Stored]
    public bool Enabled
    {
        get => _enabled;
        set
        {
            if (value == _enabled || IsEnding)
                return;

            _enabled = value;
            Node.NoteChange();
            if (value)
                TellEnabled();
            else
                TellDisabled();
        }
    }

    /// <summary>Enabled and active in the tree.</summary>
    public bool IsRunning { get; private set; }

    /// <summary>Place in the order of calls: the engine's own first, then in order of creation.</summary>
    internal long CallOrder { get; private set; }

    /// <summary>Phases that hold this component, one bit each.</summary>
    internal int Phases { get; set; }

    /// <summary>How many components had begun to run when this one last did.</summary>
    internal long Arrival { get; private set; }

    internal static long Arrivals { get; private set; }

    internal int RoutineCount { get; set; }

    internal bool IsStarted { get; private set; }

    /// <summary>Starts work over several frames; its first part runs at once. It ends with the node's activity.</summary>
    public Routine Run(IEnumerator steps) => Routine.Start(this, steps);

    /// <summary>Calls after the first delay and then in every period, in seconds of game time.</summary>
    public Routine Repeat(Action call, float first, float period) => Run(Repeating(call, first, period));

    public void StopRoutines()
    {
        if (RoutineCount > 0)
            World.Current?.Routines.StopAllOf(this);
    }

    protected virtual void OnCreated() { }

    protected virtual void OnEnabled() { }

    protected virtual void OnStarted() { }

    protected virtual void OnDisabled() { }

    protected virtual void OnDestroyed() { }

    // The engine's own components register here, so that a game class may override the calls above without calling its base.

    /// <summary>The list that holds it from just before Entered until just before Left.</summary>
    internal virtual IRunningList? ListedIn => null;

    /// <summary>Just before OnEnabled.</summary>
    internal virtual void Entered() { }

    /// <summary>Just after OnDisabled.</summary>
    internal virtual void Left() { }

    /// <summary>Just after OnDestroyed.</summary>
    internal virtual void Gone() { }

    internal void TellCreated()
    {
        if (_isCreated || IsEnding || !Node.ActiveInTree)
            return;

        _isCreated = true;
        CallOrder = World.Current!.NextOrder(this);
        Guard.Call(this, static c => c.OnCreated());
    }

    internal void TellEnabled()
    {
        if (IsRunning || !_isCreated || !_enabled || IsEnding || !Node.ActiveInTree)
            return;

        IsRunning = true;
        Arrival = ++Arrivals;
        World.Current!.Enlist(this);
        ListedIn?.Enter(this);
        Guard.Call(this, static c => c.Entered());
        Guard.Call(this, static c => c.OnEnabled());
    }

    internal void TellStarted()
    {
        if (IsStarted || !IsRunning)
            return;

        IsStarted = true;
        Guard.Call(this, static c => c.OnStarted());
    }

    internal void TellDisabled()
    {
        if (!IsRunning)
            return;

        IsRunning = false;
        Guard.Call(this, static c => c.OnDisabled());
        ListedIn?.Leave(this);
        Guard.Call(this, static c => c.Left());
    }

    /// <summary>The last calls; the tree around it may have had them already.</summary>
    internal void TellDestroyed()
    {
        TellDisabled();
        StopRoutines();
        if (!_isCreated)
            return;

        _isCreated = false;
        Guard.Call(this, static c => c.OnDestroyed());
        Guard.Call(this, static c => c.Gone());
    }

    private protected override void Ending()
    {
        TellDestroyed();
        Node.Remove(this);
    }

    private static IEnumerator Repeating(Action call, float first, float period)
    {
        // Counted from due time to due time, so that the frames' length does not add up.
        var due = Clock.Time + first;
        while (true)
        {
            yield return Wait.Seconds((float)(due - Clock.Time));
            Guard.Call(call);
            due = Math.Max(due + period, Clock.Time);
        }
    }
}
