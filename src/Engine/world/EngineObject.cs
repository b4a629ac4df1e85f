using System.Diagnostics.CodeAnalysis;

namespace Engine;

/// <summary>Nodes, components and assets.</summary>
public abstract class EngineObject
{
    private static int _lastId;

    private string _name = "";

    /// <summary>Never 0, unique in the process, kept through pooling.</summary>
    public int Id { get; } = Interlocked.Increment(ref _lastId); // assets are also made on worker threads

    public virtual string Name
    {
        get => _name;
        set
        {
            if (!IsDestroyed)
                _name = value ?? "";
        }
    }

    /// <summary>The object's end has run: reads give the last value, writes do nothing.</summary>
    internal bool IsDestroyed { get; private set; }

    /// <summary>It is being destroyed, or will be at the end of this step or frame.</summary>
    internal bool IsLeaving { get; private set; }

    /// <summary>The end has begun; its last calls are running.</summary>
    internal bool IsEnding { get; private set; }

    /// <summary>The copy of this object while the tree around it is cloned.</summary>
    internal EngineObject? PendingCopy { get; set; }

    /// <summary>Acts at the end of the fixed step, or outside of one of the frame; until then the object exists.</summary>
    public void Destroy()
    {
        if (IsLeaving)
            return;

        IsLeaving = true;
        if (World.Current is { } world)
            world.DestroyLater(this);
        else
            DestroyNow();
    }

    public void DestroyNow()
    {
        if (IsEnding)
            return;

        IsLeaving = IsEnding = true;
        Ending();
        MarkDestroyed();
    }

    /// <summary>The last calls to the object and all that ends with it.</summary>
    private protected virtual void Ending() { }

    internal void MarkDestroyed()
    {
        if (IsDestroyed)
            return;

        IsLeaving = IsEnding = IsDestroyed = true;
        Guard.Call(this, static o => o.Released());
    }

    /// <summary>Frees what it can make again when it is next used.</summary>
    internal virtual void Unload() { }

    /// <summary>Called once when the object ends; assets free what they hold on the graphics card.</summary>
    internal virtual void Released() { }
}

public static class EngineObjects
{
    /// <summary>False for null and for a destroyed object.</summary>
    public static bool Exists([NotNullWhen(true)] this EngineObject? o) => o is { IsDestroyed: false };

    public static T? OrNull<T>(this T? o) where T : EngineObject => o.Exists() ? o : null;
}
