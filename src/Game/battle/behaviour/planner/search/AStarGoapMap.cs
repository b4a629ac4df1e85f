/*
 * Tells the search which actions can be put in front of a node, and recycles the nodes. Initialise
 * sets the unit, and BuildActionsEffectsTable must follow it, and run again when the unit's
 * actions change, since neighbours come from that table. For each node the search asks first for
 * the number of neighbours, which fills a list, and then for each id by index. Node ids are action
 * types.
 */
namespace Meridel;

/// <summary>The neighbours of a node are the unit's actions that touch a fact which is still missing.</summary>
public sealed class AStarGoapMap : AStarMap
{
    /// <summary>
    /// Shared by the maps of all units, so a node may be used by one map and then by another.
    /// </summary>
    private static readonly Queue<AStarGoapNode> _UnusedNodes = new();
    private static readonly PrecedenceComparer _commonComparer = new();

    /// <summary>
    /// Indexed by key; an entry stays null until some action sets that key.
    /// </summary>
    private readonly List<GoapAction>?[] _effectsTable = new List<GoapAction>?[WorldState.KeyCount];
    /// <summary>
    /// Belongs to the node last given to GetNumAStarNeighbours, and the next such call overwrites
    /// it.
    /// </summary>
    private readonly List<GoapAction> _neighbours = [];
    private Agent? _agent;

    public static int UnusedNodesCount => _UnusedNodes.Count;

    public void Initialise(Agent owner)
    {
        _agent = owner;
        _neighbours.Clear();
    }

    /// <summary>Lists for each key the actions that set it, by rising type.</summary>
    public void BuildActionsEffectsTable()
    {
        // The lists are emptied and kept, so a rebuild neither lists an action twice nor allocates
        // them again.
        foreach (var actions in _effectsTable)
            actions?.Clear();

        for (var type = 0; type < (int)GoapActionType.Count; type++)
        {
            if (GetAction(type) is not { } action)
                continue;

            for (var key = 0; key < WorldState.KeyCount; key++)
            {
                if (action.WorldEffects._propState[key] is not null)
                    (_effectsTable[key] ??= []).Add(action);
            }
        }
    }

    public GoapAction? GetAction(int nodeId) => _agent?.GoapManager?.GetAction((GoapActionType)nodeId);

    public override int GetNumAStarNeighbours(AStarNode? aStarNode)
    {
        _neighbours.Clear();
        if (aStarNode is not AStarGoapNode node)
            return 0;

        for (var key = 0; key < WorldState.KeyCount; key++)
        {
            var (wanted, given) = (node.GoalState._propState[key], node.CurrentState._propState[key]);
            // A key counts only when both states have it and differ. A key that just one of them
            // knows brings no neighbours.
            var isMissing = wanted is not null && given is not null && wanted != given;
            if (!isMissing || _effectsTable[key] is not { } actions)
                continue;

            for (var i = 0; i < actions.Count; i++)
            {
                if (actions[i].ValidateContextPreconditions())
                    AddNeighbour(actions[i]);
            }
        }

        return _neighbours.Count;
    }

    // Equals stay in the order they came, so that the same facts always give the same plan.
    private void AddNeighbour(GoapAction action)
    {
        // The search starts at the end and passes only higher precedences. With 1, 3, 3 in the
        // list, a 2 goes in after the 1, and another 3 goes to the end.
        var place = _neighbours.Count;
        while (place > 0 && _commonComparer.Compare(_neighbours[place - 1], action) > 0)
            place--;

        _neighbours.Insert(place, action);
    }

    public override int GetAStarNeighbour(AStarNode aStarNode, int neighbourCount) => (int)_neighbours[neighbourCount].Type;

    /// <summary>
    /// True lets node2 go ahead in the open list, so at equal cost the action of higher precedence
    /// is expanded first. If either action is missing the comparison is false, and the older node
    /// stays ahead.
    /// </summary>
    public override bool CompareNodes(AStarNode node1, AStarNode node2) =>
        GetAction(node1.NodeId)?.Precedence < GetAction(node2.NodeId)?.Precedence;

    /// <summary>One action may stand on many branches, so every neighbour is a new node.</summary>
    public override AStarNode.AStarFlags GetAStarFlags(int nodeId) => AStarNode.AStarFlags.Unchecked;

    public override AStarNode CreateANode(int id)
    {
        var node = _UnusedNodes.TryDequeue(out var spare) ? spare : new AStarGoapNode();
        // Initialize also clears the id, so the id is set after it. The states of a spare were
        // already emptied by Release.
        node.Initialize();
        node.NodeId = id;
        return node;
    }

    public override void ReturnANode(AStarNode? node)
    {
        if (node is not AStarGoapNode spare)
            return;

        // Release cuts the links and empties both states, so the node must have left its list
        // before it comes here.
        spare.Release();
        _UnusedNodes.Enqueue(spare);
    }

    public override void Cleanup() { }
}

public sealed class PrecedenceComparer : IComparer<GoapAction>
{
    public int Compare(GoapAction? x, GoapAction? y) => (x?.Precedence ?? 0) - (y?.Precedence ?? 0);
}
