namespace Meridel;

/// <summary>Where a unit stands in the quad tree of its side. Heights don't count.</summary>
public sealed class QuadTreeItem<T> : NewObject where T : class
{
    public T? Parent { get; set; }
    /// <summary>None while it is outside any tree.</summary>
    public QuadTreeNode<T>? ParentNode { get; set; }
    public Vector3 Position { get; set => field = value with { Y = 0 }; }
    public Vector3 Size { get; set => field = value with { Y = 0 }; }

    public override void Init() => Clear();

    public override void Clear()
    {
        Position = Size = Vector3.Zero;
        Parent = null;
        ParentNode = null;
    }
}
