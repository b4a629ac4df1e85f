using Flags = Meridel.AStarNode.AStarFlags;

namespace Meridel;

/// <summary>A best-first search over node ids. What an id means is up to the map and the goal.</summary>
public sealed class AStarEngine
{
    /// <summary>A plan takes fewer than ten. Scripts can make actions that need each other, and that search has no end.</summary>
    private const int MostExpandedNodes = 4096;

    private AStarGoal? _goal;
    private AStarMap? _map;
    private AStarStorage? _storage;

    /// <summary>After a search the node that the goal accepted, or null. Its parents last until the storage is reset.</summary>
    public AStarNode? CurrentNode;
    public short Start;

    /// <summary>The id at which the search begins.</summary>
    public short End;

    public void Setup(AStarGoal goal, AStarStorage storage, AStarMap aStarMap)
    {
        _goal = goal;
        _storage = storage;
        _map = aStarMap;
        storage.ResetStorage(aStarMap);
    }

    public void Cleanup()
    {
        _goal = null;
        _storage = null;
        _map = null;
        CurrentNode = null;
        Start = End = 0;
    }

    public void RunAStar(Agent ai)
    {
        if (_goal is not { } goal || _map is not { } map || _storage is not { } storage)
        {
            CurrentNode = null;
            return;
        }

        var start = CurrentNode = map.CreateANode(End);
        storage.AddToOpenList(start, map);
        start.G = 0;
        start.F = start.H = goal.GetHeuristicDistance(ai, start, firstRun: true);

        for (var expanded = 0; expanded < MostExpandedNodes; expanded++)
        {
            CurrentNode = storage.RemoveCheapestOpenNode(map);
            if (CurrentNode is not { } node)
                return;

            storage.AddToClosedList(node, map);
            if (goal.IsAStarFinished(node))
                return;

            Expand(ai, node, goal, map, storage);
        }

        CurrentNode = null;
    }

    private static void Expand(Agent ai, AStarNode node, AStarGoal goal, AStarMap map, AStarStorage storage)
    {
        var count = map.GetNumAStarNeighbours(node);
        for (var i = 0; i < count; i++)
        {
            var id = map.GetAStarNeighbour(node, i);
            if (id == AStarNode.NoId)
                return;

            var flag = map.GetAStarFlags(id);
            var neighbour = flag switch
            {
                Flags.Closed => storage.FindInClosedList(id),
                Flags.Open => storage.FindInOpenList(id),
                _ => goal.IsAStarNodePassable(id) ? map.CreateANode(id) : null,
            };
            if (neighbour is null || neighbour == node.Parent)
                continue;

            var cost = node.G + goal.GetActualCost(node, neighbour);
            var rest = goal.GetHeuristicDistance(ai, neighbour, firstRun: false);
            var isBetterWay = cost + rest < neighbour.F;
            if (!isBetterWay)
                continue;

            neighbour.F = cost + rest;
            neighbour.G = cost;
            neighbour.H = rest;
            if (flag == Flags.Closed)
                storage.RemoveFromClosedList(id, map);

            storage.AddToOpenList(neighbour, map);
            neighbour.Parent = node;
        }
    }
}
