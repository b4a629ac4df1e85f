namespace Meridel;

/// <summary>A move that a unit is made to do: to a point, in a time, with a clip.</summary>
public abstract class ForcedMove
{
    public string? AnimName { get; set; }

    /// <summary>Seconds.</summary>
    public float Time { get; set; }

    public Vector3 Target { get; set; }

    internal void Set(string? animName, float time, Vector3 target)
    {
        AnimName = animName;
        Time = time;
        Target = target;
    }

    internal void CopyFrom(ForcedMove other) => Set(other.AnimName, other.Time, other.Target);
}

public sealed class ActionDataKnockback : ForcedMove;

public sealed class ActionDataPull : ForcedMove;

/// <summary>A charge in one leg or more. A copy of it shares the legs.</summary>
public sealed class ActionDataCharge
{
    public sealed class Node : ForcedMove;

    private readonly List<Node> _nodeList = [];

    public void AddNode(Node node) => _nodeList.Add(node);

    public void ClearNode() => _nodeList.Clear();

    public Node? GetNode(int index) => (uint)index < _nodeList.Count ? _nodeList[index] : null;

    public List<Node>.Enumerator GetEnumerator() => _nodeList.GetEnumerator();
}
