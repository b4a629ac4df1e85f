namespace Meridel;

/// <summary>Where a search may go.</summary>
public abstract class AStarMap
{
    public abstract void Cleanup();

    /// <summary>Among open nodes of equal cost: whether the second comes before the first.</summary>
    public abstract bool CompareNodes(AStarNode node1, AStarNode node2);

    public abstract AStarNode CreateANode(int id);

    public abstract void ReturnANode(AStarNode? node);

    /// <summary>Which list holds the node, as far as the map keeps track.</summary>
    public abstract AStarNode.AStarFlags GetAStarFlags(int nodeId);

    /// <summary>The neighbour's id; -1 ends the walk over the neighbours.</summary>
    public abstract int GetAStarNeighbour(AStarNode aStarNode, int iNeighbor);

    public abstract int GetNumAStarNeighbours(AStarNode? pAStarNode);

    /// <summary>The node has left a list or was closed.</summary>
    public virtual void SetAStarFlags(int nodeId, AStarNode.AStarFlags flag) { }
}
