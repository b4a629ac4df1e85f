namespace Meridel;

/// <summary>Tells scripts of the events "OnStart" and "OnFinish" in the clips of its node.</summary>
public sealed class UIAnimatorEvent : Component, IClipEvents
{
    public Action? m_OnStart, m_OnFinish;

    public void OnStart() => m_OnStart?.Invoke();

    public void OnFinish() => m_OnFinish?.Invoke();

    void IClipEvents.ClipEvent(string name, object? argument)
    {
        if (name == nameof(OnStart))
            OnStart();
        else if (name == nameof(OnFinish))
            OnFinish();
    }

    protected override void OnDestroyed() => m_OnStart = m_OnFinish = null;
}
