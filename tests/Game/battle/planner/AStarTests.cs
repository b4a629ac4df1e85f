/*
 * Checks the path search and the storage of its open and closed nodes, without a real map. Roads
 * plays the map as a list of one-way roads with costs, and Trip plays the goal with a destination,
 * an optional closed node and a guess of the remaining distance. Search connects both with the
 * storage, runs the engine and follows the parents back from the last node, so ways read from the
 * destination to the start. An empty way means that no path was found.
 */
using Flags = Meridel.AStarNode.AStarFlags;

namespace Game.Tests;

public sealed class AStarTests
{
    private readonly AStarStorage _storage = new();

    [Theory]
    [InlineData(9, "1 9 2 3")] // the map puts 9 first
    [InlineData(0, "1 2 3 0")]
    public void Among_equal_costs_the_map_decides_and_else_who_came_first(int id, string order)
    {
        var map = new Roads([]) { ComesFirst = node => node == 9 };
        // Node 1 is cheapest with 4, and the others tie at 6.
        var nodes = Array.ConvertAll([2, 1, 3, id], number => new AStarNode { NodeId = number, F = number == 1 ? 4 : 6 });

        // Node 2 is added a second time at the end, but must come out once and keep its early
        // place.
        foreach (var node in nodes.Append(nodes[0]))
            _storage.AddToOpenList(node, map);

        var taken = new List<int>();
        while (_storage.RemoveCheapestOpenNode(map) is { } node)
            taken.Add(node.NodeId);

        Assert.Equal(order, string.Join(' ', taken));
    }

    [Fact]
    public void A_reset_gives_back_what_is_left_the_open_nodes_first()
    {
        var map = new Roads([]);
        for (var id = 1; id <= 3; id++)
        {
            _storage.AddToOpenList(new AStarNode { NodeId = id, F = id }, map);
            _storage.AddToClosedList(new AStarNode { NodeId = 10 + id }, map);
        }

        // A node taken out by hand is no longer the storage's to give back, so 2 and 13 are
        // missing from the result. Removing the unknown 99 does nothing.
        _storage.RemoveFromOpenList(2, map);
        _storage.RemoveFromClosedList(13, map);
        _storage.RemoveFromClosedList(99, map);
        _storage.ResetStorage(map);

        // Open nodes come back cheapest first, closed ones with the latest first.
        Assert.Equal([1, 3, 12, 11], map.Returned);
        Assert.Null(_storage.FindInClosedList(11));
    }

    [Theory]
    [InlineData(0, -1, "0")]
    [InlineData(3, -1, "3 2 1 0")] // 1 + 1 + 1 beats 5
    [InlineData(3, 1, "3 0")]
    [InlineData(4, -1, "")]
    public void The_cheapest_way_is_found(int to, int closed, string wayBack)
    {
        var map = new Roads([(0, 3, 5), (0, 1, 1), (1, 0, 1), (1, 2, 1), (2, 3, 1)]);

        Assert.Equal(wayBack, Search(map, new Trip(map, to) { Closed = closed }));
    }

    [Fact]
    public void A_closed_node_is_opened_again_for_a_better_way()
    {
        // The guess at 1 is so high that 2 is closed by way of the dear road first.
        var map = new Roads([(0, 2, 4), (0, 1, 1), (1, 2, 1), (2, 3, 10)]);

        Assert.Equal("3 2 1 0", Search(map, new Trip(map, 3) { Guess = id => id == 1 ? 5 : 0 }));
    }

    [Fact]
    public void A_search_without_end_is_given_up()
    {
        // A ring that doesn't contain the destination, on a map that reports each node as
        // unchecked, keeps giving new work. The search has to stop by its own limit of 4096
        // expansions.
        var map = new Roads([(0, 1, 1), (1, 2, 1), (2, 0, 1)]) { Forgets = true };

        Assert.Equal("", Search(map, new Trip(map, 3)));
        Assert.Equal(4096, map.Expanded);
    }

    private string Search(Roads map, Trip trip)
    {
        var engine = new AStarEngine();
        engine.Setup(trip, _storage, map);
        // No agent is needed, because Trip's guess ignores it.
        engine.RunAStar(null!);

        var way = new List<int>();
        for (var node = engine.CurrentNode; node is not null; node = node.Parent)
            way.Add(node.NodeId);

        return string.Join(' ', way);
    }

    private sealed class Roads((int From, int To, float Cost)[] roads) : AStarMap
    {
        private readonly Dictionary<int, Flags> _flags = [];

        public readonly List<int> Returned = [];
        public Func<int, bool> ComesFirst = _ => false;
        public bool Forgets;
        public int Expanded;

        /// <summary>
        /// Single throws when a road is missing or listed twice, so a mistake in a test's road list
        /// shows at once.
        /// </summary>
        public float Cost(int from, int to) => roads.Single(road => road.From == from && road.To == to).Cost;

        public override int GetNumAStarNeighbours(AStarNode? node)
        {
            // Counts expansions by the engine's request for the number of neighbours.
            Expanded++;
            return roads.Count(road => road.From == node!.NodeId);
        }

        public override int GetAStarNeighbour(AStarNode node, int index) =>
            roads.Where(road => road.From == node.NodeId).ElementAt(index).To;

        /// <summary>
        /// True puts node2 ahead of node1 at equal cost; false leaves the order of arrival.
        /// </summary>
        public override bool CompareNodes(AStarNode node1, AStarNode node2) => ComesFirst(node2.NodeId);
        public override AStarNode CreateANode(int id) => new() { NodeId = id };
        public override void ReturnANode(AStarNode? node) => Returned.Add(node!.NodeId);
        public override Flags GetAStarFlags(int nodeId) => Forgets ? Flags.Unchecked : _flags.GetValueOrDefault(nodeId);
        public override void SetAStarFlags(int nodeId, Flags flag) => _flags[nodeId] = flag;
        public override void Cleanup() { }
    }

    private sealed class Trip(Roads map, int to) : AStarGoal
    {
        public Func<int, float> Guess = _ => 0;
        public int Closed = -1;

        public override float GetActualCost(AStarNode nodeOne, AStarNode nodeTwo) => map.Cost(nodeOne.NodeId, nodeTwo.NodeId);
        public override float GetHeuristicDistance(Agent ai, AStarNode node, bool firstRun) => Guess(node.NodeId);
        public override bool IsAStarFinished(AStarNode? node) => node!.NodeId == to;
        public override bool IsAStarNodePassable(int node) => node != Closed;
        public override void SetDestNode(AStarNode? destNode) { }
        public override void Cleanup() { }
    }
}
