namespace Meridel;

/// <summary>Templates name its methods, scripts give it what these call.</summary>
public sealed class UITweenEventBridge : Component
{
    public Action? OnStartEvent = Nothing, OnFinishEvent = Nothing;

    public void OnStart() => OnStartEvent?.Invoke();

    public void OnFinish() => OnFinishEvent?.Invoke();

    protected override void OnDestroyed() => OnStartEvent = OnFinishEvent = Nothing;

    private static void Nothing() { }
}
