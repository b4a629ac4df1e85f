using System.Runtime.InteropServices;

namespace Meridel;

/// <summary>The units of one side, by the id of their node and by their place.</summary>
internal sealed class AgentSide
{
    public readonly Dictionary<int, Agent> Units = [];
    public readonly QuadTree<Agent> Tree = new(new QuadTreeBounds());

    private readonly Dictionary<int, QuadTreeItem<Agent>> _items = [];

    // Searches walk these lists: they are dense, and a map is not.
    private readonly List<Agent> _inMapOrder = [];
    private readonly List<Agent> _inTreeOrder = [];
    private bool _hasChanged;

    private static NewObjectPool<QuadTreeItem<Agent>> ItemPool => NewObjectPoolManager.Instance.QuadTreeItemPool;

    public bool IsInTree(int id) => _items.ContainsKey(id);

    /// <summary>False when the map of units, which scripts can reach, has it already.</summary>
    public bool Add(Agent agent)
    {
        var item = ItemPool.GetObject();
        item.SetData(agent, agent.Position, SizeOf(agent));
        Tree.Insert(item);
        _items.Add(agent.Node.Id, item);
        _hasChanged = true;
        return Units.TryAdd(agent.Node.Id, agent);
    }

    public bool RemoveFromTree(int id)
    {
        if (!_items.Remove(id, out var item))
            return false;

        item.Delete();
        ItemPool.ReturnObject(item);
        return true;
    }

    public bool RemoveFromUnits(int id)
    {
        _hasChanged = true;
        return Units.Remove(id);
    }

    public void Clear()
    {
        Tree.Clear();
        foreach (var item in _items.Values)
            ItemPool.ReturnObject(item);

        _items.Clear();
        Units.Clear();
        _inMapOrder.Clear();
        _inTreeOrder.Clear();
    }

    /// <summary>Files the living that have moved anew, and marks them for the next report.</summary>
    public void Follow()
    {
        foreach (var item in _items.Values)
        {
            var agent = item.Parent!;
            var position = agent.Node.Position;
            if (Mathfx.PositionEqual(item.Position, position) || !agent.IsAlive)
                continue;

            var size = SizeOf(agent);
            if (size != item.Size)
                item.Size = size;

            item.Position = position;
            if (agent.Player is not null)
                agent.SyncFlag(SyncNpcInfoFlag.Postion);
        }
    }

    /// <summary>
    /// All units, near or far: the tree is up to half a second old, so it cannot rule any out. It only gives the order,
    /// which settles ties, when the search covers its whole world.
    /// </summary>
    public ReadOnlySpan<Agent> Candidates(QuadTreeBounds searched)
    {
        if (searched.Contains(Tree.WorldBounds))
        {
            _inTreeOrder.Clear();
            Tree.GetItemParents(searched, _inTreeOrder);
            return CollectionsMarshal.AsSpan(_inTreeOrder);
        }

        if (_hasChanged)
        {
            _hasChanged = false;
            _inMapOrder.Clear();
            _inMapOrder.AddRange(Units.Values);
        }

        return CollectionsMarshal.AsSpan(_inMapOrder);
    }

    public void DrawItems(float y)
    {
        foreach (var item in _items.Values)
            item.DebugDraw(y);
    }

    private static Vector3 SizeOf(Agent agent) => (agent.BaseCollider?.Bounds.Extents * 2 ?? Vector3.Zero) with { Y = 0 };
}
