namespace Engine;

/// <summary>A list of listeners. It runs over the list as it was when raised.</summary>
public sealed class Signal<T>
{
    public void Add(Action<T> f) => throw null!;
    public void Remove(Action<T> f) => throw null!;
    public void Clear() => throw null!;
    public void Raise(T value) => throw null!;
}
