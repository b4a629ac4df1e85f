namespace Meridel;

/// <summary>A part of the ground and what lies in it.</summary>
public sealed class QuadTreeNode<T> : ClassPoolNode where T : class
{
    private readonly List<QuadTreeItem<T>> _items = [];

    public void Init() => Release();

    public void Release()
    {
        foreach (var item in _items)
            item.ParentNode = null;

        _items.Clear();
    }
}
