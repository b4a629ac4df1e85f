namespace Engine;

/// <summary>Nodes, components and assets.</summary>
public abstract class EngineObject
{
    /// <summary>Never 0, unique in the process, kept through pooling.</summary>
    public int Id => throw null!;
    public virtual string Name { get; set; } = "";
    public void Destroy() => throw null!;
    public void DestroyNow() => throw null!;
    internal bool IsDestroyed => throw null!;
    /// <summary>Called once when the object ends; assets free what they hold on the graphics card.</summary>
    internal virtual void Released() { }
}

public static class EngineObjects
{
    /// <summary>False for null and for a destroyed object.</summary>
    public static bool Exists([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] this EngineObject? o) => throw null!;
    public static T? OrNull<T>(this T? o) where T : EngineObject => o.Exists() ? o : null;
}
