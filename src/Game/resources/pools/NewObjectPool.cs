using System.Diagnostics;

namespace Meridel;

/// <summary>Recycles plain objects, the longest unused first. Main thread only.</summary>
/// <param name="capability">How many it keeps; what comes back to a full pool is left to the garbage collector.</param>
public sealed class NewObjectPool<T>(int capability) where T : NewObject, new()
{
    private readonly Queue<T> _pool = new();

    public void Startup() => _pool.Clear();

    public void Shutdown() => _pool.Clear();

    public void Update() { }

    public T GetObject()
    {
        Debug.Assert(MainThread.IsCurrent, $"{typeof(T).Name} taken on another thread");
        var item = _pool.TryDequeue(out var spare) ? spare : new T();
        item.Init();
        return item;
    }

    public void ReturnObject(T? obj)
    {
        if (obj is null || _pool.Count >= capability)
            return;

        Debug.Assert(!_pool.Contains(obj), $"{typeof(T).Name} returned twice");
        obj.Clear();
        _pool.Enqueue(obj);
    }
}
