namespace Meridel;

/// <summary>Things on the ground, sorted by place. Its world grows round whatever is put or moved outside.</summary>
public sealed class QuadTree<T> where T : class
{
    private readonly int _maxItems;
    private readonly float _minNodeSize;
    private readonly Action<QuadTreeBounds> _resize;
    private readonly List<QuadTreeItem<T>> _refiled = [];
    private QuadTreeNode<T>? _rootNode; // none once it is destroyed

    public QuadTree(QuadTreeBounds world) : this(world, maxItems: 1, minNodeSize: 2) { }

    /// <param name="maxItems">A node with more is split.</param>
    /// <param name="minNodeSize">Metres; a node that is no wider or no longer is never split.</param>
    public QuadTree(QuadTreeBounds world, int maxItems, float minNodeSize)
    {
        _maxItems = maxItems;
        _minNodeSize = minNodeSize;
        _resize = Resize;
        _rootNode = new QuadTreeNode<T>(world, maxItems, minNodeSize, _resize);
    }

    public QuadTreeBounds WorldBounds => _rootNode?.Bounds ?? default;

    public int ItemCount => _rootNode?.ItemCount ?? 0;

    private QuadTreeNode<T> Root => _rootNode ?? throw new ObjectDisposedException(nameof(QuadTree<>));

    public void Insert(QuadTreeItem<T> item)
    {
        var world = WorldBounds;
        if (!world.Contains(item.Bounds))
        {
            world.Encapsulate(item.Bounds);
            Resize(world);
        }

        Root.Insert(item);
    }

    /// <summary>Files all items anew. Those outside the new world stay in the root.</summary>
    public void Resize(QuadTreeBounds newWorld)
    {
        // The root stays the same object: it may be the one that is calling.
        var root = Root;
        root.GetAllItems(_refiled);
        root.Destroy();
        root.Init(newWorld, _maxItems, _minNodeSize, _resize);
        foreach (var item in _refiled)
            root.Insert(item);

        _refiled.Clear();
    }

    /// <summary>The world keeps its size.</summary>
    public void Clear() => _rootNode?.Destroy();

    /// <summary>It takes no items afterwards.</summary>
    public void Destroy()
    {
        Clear();
        _rootNode = null;
    }

    public void DebugDraw(float y) => _rootNode?.DebugDraw(y);

    public void GetItems(Vector3 point, List<QuadTreeItem<T>>? list) => _rootNode?.GetItems(point, list);

    public void GetItems(QuadTreeBounds bounds, List<QuadTreeItem<T>>? list) => _rootNode?.GetItems(bounds, list);

    public void GetAllItems(List<QuadTreeItem<T>>? list) => _rootNode?.GetAllItems(list);

    public void GetItemParents(Vector3 point, List<T>? list) => _rootNode?.GetItemParents(point, list);

    public void GetItemParents(QuadTreeBounds bounds, List<T>? list) => _rootNode?.GetItemParents(bounds, list);

    public void GetAllItemParents(List<T>? list) => _rootNode?.GetAllItemParents(list);
}
