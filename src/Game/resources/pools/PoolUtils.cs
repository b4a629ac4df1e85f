namespace Meridel;

/// <summary>Switches nodes together with all below them.</summary>
public static class PoolUtils
{
    private static readonly List<Node> m_aChildrenTransform = [];

    public static void SetActive(Node? obj, bool state)
    {
        if (obj.Exists())
            SetChildrenActive(obj, state);
    }

    public static void SetChildrenActive(Node obj, bool bActive)
    {
        var first = m_aChildrenTransform.Count; // switching a node may call here again
        obj.GetAllBelow(m_aChildrenTransform, inactive: true);
        for (var i = first; i < m_aChildrenTransform.Count; i++)
            m_aChildrenTransform[i].Active = bActive;

        m_aChildrenTransform.RemoveRange(first, m_aChildrenTransform.Count - first);
    }

    /// <summary>The node's own switch, whatever those above say.</summary>
    public static bool ActiveInHierarchy(Node obj) => obj.Active;
}
