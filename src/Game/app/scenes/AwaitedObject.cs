namespace Meridel;

/// <summary>An object that a load waits for. One that comes after the load was called off goes back to its pool.</summary>
internal sealed class AwaitedObject : IWaitable, IDisposable
{
    private readonly NewSpawnPool _pool;
    private bool _isLeft;

    public AwaitedObject(NewSpawnPool pool, string template)
    {
        _pool = pool;
        pool.BuildObj(template, OnBuilt, null);
    }

    public bool IsDone { get; private set; }

    /// <summary>Null when it could not be built.</summary>
    public Node? Node { get; private set; }

    public void Dispose() => _isLeft = true;

    private void OnBuilt(EngineObject? built, object? param, LGObject? logic)
    {
        IsDone = true;
        Node = built as Node;
        if (_isLeft)
            _pool.Release(Node);
    }
}
