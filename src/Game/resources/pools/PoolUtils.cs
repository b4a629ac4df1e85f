namespace Meridel;

/// <summary>Switches nodes together with all below them.</summary>
public static class PoolUtils
{
    private static readonly List<Node> Below = [];

    public static void SetActive(Node? obj, bool state)
    {
        if (obj.Exists())
            SetChildrenActive(obj, state);
    }

    public static void SetChildrenActive(Node obj, bool bActive)
    {
        var first = Below.Count; // switching a node may call here again
        obj.GetAllBelow(Below, inactive: true);
        for (var i = first; i < Below.Count; i++)
            Below[i].Active = bActive;

        Below.RemoveRange(first, Below.Count - first);
    }

    /// <summary>The node's own switch, whatever those above say.</summary>
    public static bool ActiveInHierarchy(Node obj) => obj.Active;
}
