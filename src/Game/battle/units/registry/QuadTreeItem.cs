namespace Meridel;

/// <summary>Where something stands in a quad tree. Moving or resizing it files it anew. Heights don't count.</summary>
public sealed class QuadTreeItem<T> : NewObject where T : class
{
    private QuadTreeBounds _bounds;

    public QuadTreeItem() { }

    public QuadTreeItem(T? parent, Vector3 position, Vector3 size) => SetData(parent, position, size);

    /// <summary>What it stands for.</summary>
    public T? Parent { get; set; }

    /// <summary>None while it is outside any tree.</summary>
    public QuadTreeNode<T>? ParentNode { get; set; }

    public QuadTreeBounds Bounds => _bounds;

    public Vector3 Position
    {
        get => _bounds.Center;
        set => Move(value, _bounds.Size);
    }

    public Vector3 Size
    {
        get => _bounds.Size;
        set => Move(_bounds.Center, value);
    }

    public void SetData(T? parent, Vector3 position, Vector3 size)
    {
        Parent = parent;
        Move(position, size);
    }

    /// <summary>Takes it out of its tree.</summary>
    public void Delete() => ParentNode?.ItemDestroy(this);

    public void DebugDraw(float y) => _bounds.DebugDraw(y, new Color(1, 0, 1));

    public override void Init() => Clear();

    public override void Clear()
    {
        _bounds = default;
        Parent = null;
        ParentNode = null;
    }

    private void Move(Vector3 position, Vector3 size)
    {
        _bounds = new QuadTreeBounds(position with { Y = 0 }, size with { Y = 0 });
        ParentNode?.ItemMove(this);
    }
}
