/*
 * Holds the nodes of one search in two doubly linked lists, whose links and flag lie in the nodes
 * themselves. The search takes the cheapest node from the open list, closes it and adds its
 * neighbours to the open list. All changes go through Insert and Remove, which keep links and flag
 * in step. ResetStorage empties both lists, after which parents of an earlier result must no
 * longer be read.
 */
using System.Diagnostics;
using Flags = Meridel.AStarNode.AStarFlags;

namespace Meridel;

/// <summary>The two lists of a search, threaded through the nodes: open ones by rising cost, closed ones newest first.</summary>
public sealed class AStarStorage
{
    private AStarNode? _headOfOpenList, _headOfClosedList;

    /// <summary>Among equal costs the map decides, and else who came first.</summary>
    public void AddToOpenList(AStarNode node, AStarMap map)
    {
        // A node that is already open keeps its place; it is not sorted again by a new F.
        if (node.Flag == Flags.Open)
            return;

        AStarNode? previous = null;
        // With open costs 2, 4, 4, a 3 goes in after the 2. A new 4 goes behind both others,
        // unless the map lets it pass one of them.
        for (var other = _headOfOpenList; other is not null; other = other.Next)
        {
            if (node.F < other.F || node.F == other.F && map.CompareNodes(other, node))
                break;

            previous = other;
        }

        Insert(ref _headOfOpenList, previous, node);
        // Set only after Insert, which checks by the old flag that the node is in no list.
        node.Flag = Flags.Open;
    }

    public void AddToClosedList(AStarNode node, AStarMap map)
    {
        // No previous node means the head, so the newest comes first. The node must have been
        // removed from the open list before.
        Insert(ref _headOfClosedList, null, node);
        map.SetAStarFlags(node.NodeId, Flags.Closed);
        node.Flag = Flags.Closed;
    }

    public AStarNode? FindInOpenList(int node) => Find(_headOfOpenList, node);
    /// <summary>
    /// If several closed nodes share an id, the one closed last is found.
    /// </summary>
    public AStarNode? FindInClosedList(int node) => Find(_headOfClosedList, node);

    public AStarNode? RemoveCheapestOpenNode(AStarMap map)
    {
        Debug.Assert(!(_headOfOpenList?.F > _headOfOpenList?.Next?.F), "The cost of an open node has changed in its list");
        // The list is sorted on insertion, so the head is the cheapest. An empty list gives null,
        // which ends the search.
        return Remove(ref _headOfOpenList, _headOfOpenList, map);
    }

    public void RemoveFromOpenList(int nodeId, AStarMap map) => Remove(ref _headOfOpenList, FindInOpenList(nodeId), map);
    public void RemoveFromClosedList(int nodeId, AStarMap map) => Remove(ref _headOfClosedList, FindInClosedList(nodeId), map);

    /// <summary>Gives all nodes back to the map.</summary>
    public void ResetStorage(AStarMap map)
    {
        // Each node is unlinked before it is returned, because the map may clear its links, and
        // the rest of the list would be lost with them.
        while (Remove(ref _headOfOpenList, _headOfOpenList, map) is { } open)
            map.ReturnANode(open);

        while (Remove(ref _headOfClosedList, _headOfClosedList, map) is { } closed)
            map.ReturnANode(closed);
    }

    private static AStarNode? Find(AStarNode? node, int id)
    {
        while (node is not null && node.NodeId != id)
            node = node.Next;

        return node;
    }

    private static void Insert(ref AStarNode? head, AStarNode? previous, AStarNode node)
    {
        Debug.Assert(node.Flag is not (Flags.Open or Flags.Closed), "A node lies in two lists");
        // The link is the place that points to the node's successor: the head, or Next of the node
        // before. Writing through it serves both cases without a branch. The old successor must be
        // read from it before the node is stored there.
        ref var link = ref previous is null ? ref head : ref previous.Next;
        node.Previous = previous;
        node.Next = link;
        link?.Previous = node;
        link = node;
    }

    private static AStarNode? Remove(ref AStarNode? head, AStarNode? node, AStarMap map)
    {
        if (node is null)
            return null;

        // The node must lie in the list whose head is passed, since a node without a predecessor
        // overwrites that head. Its neighbours are joined before its own links are cleared.
        ref var link = ref node.Previous is null ? ref head : ref node.Previous.Next;
        link = node.Next;
        node.Next?.Previous = node.Previous;
        node.Previous = node.Next = null;
        // Only with this flag will Insert accept the node again, for example when an open node is
        // closed.
        node.Flag = Flags.Unchecked;
        map.SetAStarFlags(node.NodeId, Flags.Unchecked);
        return node;
    }
}
