namespace Engine;

/// <summary>Runs a state graph.</summary>
public sealed class StateAnimator : Component
{
    public StateGraph? Graph;
    public float Speed = 1;
    public bool IsReady => throw null!;
    public string State => throw null!;
    public float Progress => throw null!;
    public void Set(string name, bool value) => throw null!;
    public void Set(string name, int value) => throw null!;
    public void Fire(string trigger) => throw null!;
}
