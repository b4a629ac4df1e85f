/*
 * Files items by their boxes on the ground, so that a query can pass over whole areas. Insert
 * hands an item down through InsertInChild as far as a quarter holds its whole box. The node where
 * it stops keeps it, and calls Partition when crowded. A QuadTreeItem reports a new box to its
 * ParentNode through ItemMove, so ParentNode must name the node whose list holds the item. Nodes
 * below the root come from ClassPool and go back to it in Destroy.
 */
namespace Meridel;

/// <summary>
/// A part of the ground and what lies in it. With too many items it splits into four, and each item goes down into
/// the deepest node that holds all of it. Nodes never merge again.
/// Queries answer in tree order: a node's own items, then those of its quarters.
/// </summary>
public sealed class QuadTreeNode<T> : ClassPoolNode where T : class
{
    /// <summary>
    /// The order in which Partition adds the quarters to _subNodes. Left is low x, and top is high
    /// z.
    /// </summary>
    public enum NodePosition { TopLeft, TopRight, BottomLeft, BottomRight, Count }

    private readonly List<QuadTreeItem<T>> _items = [];
    private readonly List<QuadTreeNode<T>> _subNodes = new((int)NodePosition.Count); // all four, or none
    private QuadTreeBounds _bounds;
    private QuadTreeNode<T>? _parentNode;
    private int _maxItems;
    private float _minNodeSize;
    private Action<QuadTreeBounds>? _worldResize; // of the root

    public QuadTreeNode() { }

    public QuadTreeNode(QuadTreeNode<T>? parentNode, QuadTreeBounds bounds, int maxItems, float minNodeSize) =>
        Init(parentNode, bounds, maxItems, minNodeSize);

    public QuadTreeNode(QuadTreeBounds bounds, int maxItems, float minNodeSize, Action<QuadTreeBounds>? worldResize) =>
        Init(bounds, maxItems, minNodeSize, worldResize);

    public QuadTreeBounds Bounds => _bounds;

    /// <summary>Its own and all below.</summary>
    public int ItemCount
    {
        get
        {
            var count = _items.Count;
            foreach (var node in _subNodes)
                count += node.ItemCount;

            return count;
        }
    }

    /// <summary>
    /// Counts the node's own items, not those below. The size limit ends the splitting when many
    /// items lie in one spot: with a least size of 10, a node of 20 splits into quarters of 10, and
    /// these stay whole because 10 is not more than 10.
    /// </summary>
    private bool IsCrowded => _items.Count > _maxItems && _bounds.Size.X > _minNodeSize && _bounds.Size.Z > _minNodeSize;

    public void Init() => Release();

    /// <summary>As a root.</summary>
    public void Init(QuadTreeBounds bounds, int maxItems, float minNodeSize, Action<QuadTreeBounds>? worldResize)
    {
        Init(parentNode: null, bounds, maxItems, minNodeSize);
        _worldResize = worldResize;
    }

    public void Init(QuadTreeNode<T>? parentNode, QuadTreeBounds bounds, int maxItems, float minNodeSize)
    {
        _parentNode = parentNode;
        _bounds = bounds;
        _maxItems = maxItems;
        _minNodeSize = minNodeSize;
    }

    public void Release()
    {
        // The named argument picks the root's Init, which clears the parent and the resize
        // callback together.
        Init(default, 0, 0, worldResize: null);
        Destroy();
    }

    /// <summary>Gives the nodes below back to their pool, and takes all items out.</summary>
    public void Destroy()
    {
        foreach (var node in _subNodes)
            ClassPool<QuadTreeNode<T>>.Delete(node);

        // An item that kept its ParentNode would go on reporting its moves to a node that no
        // longer lists it.
        foreach (var item in _items)
            item.ParentNode = null;

        _subNodes.Clear();
        _items.Clear();
    }

    public void Insert(QuadTreeItem<T> item)
    {
        if (InsertInChild(item))
            return;

        // Set before Partition, which may push this same item into a quarter, whose Insert then
        // overwrites the value.
        item.ParentNode = this;
        _items.Add(item);
        // A node that is split already may stay above the limit with items that lie across its
        // middle lines. Partition then returns at once.
        if (IsCrowded)
            Partition();
    }

    /// <summary>False when no quarter holds all of it.</summary>
    public bool InsertInChild(QuadTreeItem<T> item)
    {
        var bounds = item.Bounds;
        // The first quarter that fits takes the item. A box without size on a shared edge fits
        // several, and the order of the quarters decides.
        foreach (var node in _subNodes)
        {
            if (node._bounds.Contains(bounds))
            {
                node.Insert(item);
                return true;
            }
        }

        return false;
    }

    public void Partition()
    {
        if (_subNodes.Count > 0)
            return;

        var min = _bounds.Min;
        var center = _bounds.Center;
        var max = _bounds.Max;
        // The ground from (0, 0) to (100, 100) in x and z gives x 0 to 50 with z 50 to 100 first,
        // then the high half of both, the low half of both, and x 50 to 100 with z 0 to 50. Each
        // quarter keeps the full height.
        AddQuarter(min with { Z = center.Z }, max with { X = center.X });
        AddQuarter(center with { Y = min.Y }, max);
        AddQuarter(min, center with { Y = max.Y });
        AddQuarter(min with { X = center.X }, max with { Z = center.Z });

        for (var i = 0; i < _items.Count; i++)
        {
            // Pushing an item down moves the next one into its index, so that index is looked at
            // again.
            if (PushItemDown(i))
                i--;
        }
    }

    public bool PushItemDown(int index)
    {
        if (!InsertInChild(_items[index]))
            return false;

        // Insert has already set ParentNode to the deeper node. RemoveItem would set it back to
        // null, so only the list entry goes here.
        _items.RemoveAt(index);
        return true;
    }

    /// <summary>Files it from the nearest node that holds all of it, or from the root.</summary>
    public void PushItemUp(int index)
    {
        var item = _items[index];
        // Must come before Insert, because RemoveItem clears the ParentNode that Insert sets.
        RemoveItem(index);

        var node = this;
        // Starts at this node, so an item that still fits here is filed here again, at the end of
        // the list. The climb stops at the root even when its box does not hold the item.
        while (!node._bounds.Contains(item.Bounds) && node._parentNode is not null)
            node = node._parentNode;

        node.Insert(item);
        TryCombine();
    }

    /// <summary>Nodes stay split: where there was a crowd there will be one again.</summary>
    public void TryCombine() { }

    public void RemoveItem(QuadTreeItem<T> item) => RemoveItem(_items.IndexOf(item));

    public void RemoveItem(int index)
    {
        // IndexOf gives -1 for an item that is not in this list. Nothing changes then, not even
        // the item's ParentNode.
        if (index < 0 || index >= _items.Count)
            return;

        _items[index].ParentNode = null;
        _items.RemoveAt(index);
    }

    public void ItemDestroy(QuadTreeItem<T> item)
    {
        RemoveItem(item);
        TryCombine();
    }

    /// <summary>One of its items has another box now.</summary>
    public void ItemMove(QuadTreeItem<T> item)
    {
        var index = _items.IndexOf(item);
        if (index < 0)
        {
            // The item pointed to a node that does not list it, so the link is cut and later moves
            // stop coming here.
            item.ParentNode = null;
            return;
        }

        // Tried first because a smaller or shifted box may now fit into a quarter.
        if (PushItemDown(index))
            return;

        if (_parentNode is not null)
        {
            PushItemUp(index);
        }
        else if (!_bounds.Contains(item.Bounds))
        {
            // A copy, so the root's own box stays as it is and the receiver decides what to do. A
            // world reaching x = 100 and an item reaching x = 110 give a box up to 110. The item
            // remains in the root's list during the call.
            var world = _bounds;
            world.Encapsulate(item.Bounds);
            _worldResize?.Invoke(world);
        }
    }

    public QuadTreeNode<T>? FindItemNode(QuadTreeItem<T> item)
    {
        if (_items.Contains(item))
            return this;

        foreach (var node in _subNodes)
        {
            // Goes by the item's present box. The search goes on after a quarter without the item,
            // since a box on a shared edge can fit more than one.
            if (node._bounds.Contains(item.Bounds) && node.FindItemNode(item) is { } found)
                return found;
        }

        return null;
    }

    /// <summary>The nodes that have not been split.</summary>
    public void DebugDraw(float y)
    {
        if (_subNodes.Count == 0)
            _bounds.DebugDraw(y, new Color(1, 1, 0));

        foreach (var node in _subNodes)
            node.DebugDraw(y);
    }

    // Each query adds to the list.

    public void GetItems(Vector3 point, List<QuadTreeItem<T>>? list) => Collect(point, new Findings(list, null));

    public void GetItems(QuadTreeBounds bounds, List<QuadTreeItem<T>>? list) => Collect(bounds, new Findings(list, null));

    public void GetAllItems(List<QuadTreeItem<T>>? list) => CollectAll(new Findings(list, null));

    public void GetItemParents(Vector3 point, List<T>? list) => Collect(point, new Findings(null, list));

    public void GetItemParents(QuadTreeBounds bounds, List<T>? list) => Collect(bounds, new Findings(null, list));

    public void GetAllItemParents(List<T>? list) => CollectAll(new Findings(null, list));

    private void AddQuarter(Vector3 min, Vector3 max)
    {
        var bounds = new QuadTreeBounds();
        bounds.SetMinMax(min, max);
        var node = ClassPool<QuadTreeNode<T>>.Create();
        // The quarter takes over this node's limits and gets it as parent, which PushItemUp needs
        // for its climb.
        node.Init(this, bounds, _maxItems, _minNodeSize);
        _subNodes.Add(node);
    }

    private void Collect(Vector3 point, Findings findings)
    {
        if (!_bounds.Contains(point))
            return;

        foreach (var item in _items)
        {
            if (item.Bounds.Contains(point))
                findings.Add(item);
        }

        // A point on a shared edge enters each quarter that touches it. No item comes twice for
        // that, as it is listed in one node.
        foreach (var node in _subNodes)
            node.Collect(point, findings);
    }

    private void Collect(QuadTreeBounds bounds, Findings findings)
    {
        // A node wholly inside the query needs no test per item. For a query from 0 to 60 on both
        // axes in a world from 0 to 100, the quarter from 0 to 50 is taken whole, and the items of
        // the other three are tested.
        if (bounds.Contains(_bounds))
        {
            CollectAll(findings);
            return;
        }

        if (!_bounds.Intersects(bounds))
            return;

        foreach (var item in _items)
        {
            if (item.Bounds.Intersects(bounds))
                findings.Add(item);
        }

        foreach (var node in _subNodes)
            node.Collect(bounds, findings);
    }

    private void CollectAll(Findings findings)
    {
        foreach (var item in _items)
            findings.Add(item);

        foreach (var node in _subNodes)
            node.CollectAll(findings);
    }

    /// <summary>Where a query puts the items, or what they stand for.</summary>
    private readonly struct Findings(List<QuadTreeItem<T>>? items, List<T>? parents)
    {
        public void Add(QuadTreeItem<T> item)
        {
            items?.Add(item);
            // An item that stands for nothing still goes into a list of items, but adds no entry
            // to a list of parents.
            if (item.Parent is { } parent)
                parents?.Add(parent);
        }
    }
}
