namespace Engine;

using System.Collections;

/// <summary>What a node can do. It is called for what its interfaces ask for.</summary>
public abstract class Component : EngineObject
{
    public Node Node => throw null!;
    public bool Enabled { get => throw null!; set => throw null!; }
    /// <summary>Enabled and active in the tree.</summary>
    public bool IsRunning => throw null!;
    public Routine Run(IEnumerator steps) => throw null!;
    public Routine Repeat(Action call, float first, float period) => throw null!;
    public void StopRoutines() => throw null!;
    protected virtual void OnCreated() { }
    protected virtual void OnEnabled() { }
    protected virtual void OnStarted() { }
    protected virtual void OnDisabled() { }
    protected virtual void OnDestroyed() { }

    // The engine's own components register here, so that a game class may override the calls above without calling its base.

    /// <summary>Just before OnEnabled.</summary>
    internal virtual void Entered() { }
    /// <summary>Just after OnDisabled.</summary>
    internal virtual void Left() { }
    /// <summary>Just after OnDestroyed.</summary>
    internal virtual void Gone() { }
}
