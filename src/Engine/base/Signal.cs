namespace Engine;

/// <summary>A list of listeners. It runs over the list as it was when raised.</summary>
public sealed class Signal<T>
{
    private Action<T>? _listeners;

    public void Add(Action<T> f) => _listeners += f;

    /// <summary>Of several equal ones the last.</summary>
    public void Remove(Action<T> f) => _listeners -= f;

    public void Clear() => _listeners = null;

    public void Raise(T value)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(_listeners))
        {
            try
            {
                listener(value);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e);
            }
        }
    }
}
