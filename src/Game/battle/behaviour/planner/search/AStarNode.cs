namespace Meridel;

/// <summary>One node of a search. It lies in at most one list of the storage.</summary>
public class AStarNode
{
    public enum AStarFlags { Unchecked, Open, Closed, NotPassable }

    internal const int NoId = -1;

    public AStarFlags Flag;
    public int NodeId = NoId;

    /// <summary>The whole cost: G from the start to here, and H as the guess for the rest.</summary>
    public float F = float.MaxValue;
    public float G, H;
    public AStarNode? Parent, Previous, Next;

    public virtual void Initialize() => Clear();

    public virtual void Release() => Clear();

    private void Clear()
    {
        Flag = AStarFlags.Unchecked;
        NodeId = NoId;
        F = float.MaxValue;
        G = H = 0;
        Parent = Previous = Next = null;
    }
}
