namespace Meridel;

/// <summary>What the steps of a search cost, and when it is over.</summary>
public abstract class AStarGoal
{
    public abstract void Cleanup();

    /// <summary>Asked before the estimate, so the neighbour can be prepared here.</summary>
    public abstract float GetActualCost(AStarNode nodeOne, AStarNode nodeTwo);

    /// <param name="firstRun">The node is the start of the search.</param>
    public abstract float GetHeuristicDistance(Agent ai, AStarNode pAStarNode, bool firstRun);

    public abstract bool IsAStarFinished(AStarNode? currNode);

    public abstract bool IsAStarNodePassable(int node);

    public abstract void SetDestNode(AStarNode? destNode);
}
