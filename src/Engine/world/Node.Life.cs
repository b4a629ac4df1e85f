namespace Engine;

public sealed partial class Node
{
    // Who is to be called. A call may start another round, which then takes the places behind this one.
    private static readonly List<Component> Called = [];

    private bool _isPastSaving; // its own components are being told of their end

    /// <summary>The end of this node or of one above has begun.</summary>
    internal bool IsEndingInTree
    {
        get
        {
            for (var node = this; node is not null; node = node.Parent)
            {
                if (node.IsEnding)
                    return true;
            }

            return false;
        }
    }

    private bool ShouldBeActive => _active && !IsEnding && !IsTemplate && Parent is not { ActiveInTree: false };

    /// <summary>A dormant node: its components hold data and are never called.</summary>
    internal static Node NewTemplate(string name, Node? parent) => new(name, parent, isTemplate: true);

    /// <summary>Turns dormant trees into live ones, as a scene: all created, parents first, then all enabled.</summary>
    internal static void Wake(IReadOnlyList<Node> roots)
    {
        var first = Called.Count;
        for (var i = 0; i < roots.Count; i++)
        {
            roots[i].WakeBelow();
            roots[i].Join(null);
        }

        TellActive(first);
    }

    private void WakeBelow()
    {
        IsTemplate = false;
        foreach (var child in _children)
            child.WakeBelow();
    }

    /// <summary>Puts a tree without a place below the parent. Its components still await their calls.</summary>
    private void Join(Node? parent)
    {
        Parent = parent;
        AddToSiblings();
        NoteChange();
        if (ShouldBeActive)
            SpreadActivity(true);

        if (parent is { IsDestroyed: true })
            DestroyNow(); // what is put on something destroyed shares its fate
    }

    /// <summary>Brings the tree in line with its flags, and tells the components.</summary>
    private void UpdateActivity()
    {
        var active = ShouldBeActive;
        if (active == ActiveInTree)
            return;

        var first = Called.Count;
        SpreadActivity(active);
        if (active)
            TellActive(first);
        else
            TellInactive(first);
    }

    private void SpreadActivity(bool active)
    {
        ActiveInTree = active;
        Called.AddRange(_components);
        foreach (var child in _children)
        {
            if (child._active)
                child.SpreadActivity(active);
        }
    }

    private static void TellActive(int first)
    {
        var end = Called.Count;
        for (var i = first; i < end; i++)
            Called[i].TellCreated();
        for (var i = first; i < end; i++)
            Called[i].TellEnabled();

        Called.RemoveRange(first, end - first);
    }

    private static void TellInactive(int first)
    {
        var end = Called.Count;
        for (var i = first; i < end; i++)
        {
            if (Called[i].Node.ActiveInTree)
                continue; // one of the calls has switched it on again

            Called[i].TellDisabled();
            Called[i].StopRoutines();
        }

        Called.RemoveRange(first, end - first);
    }

    private protected override void Ending()
    {
        UpdateActivity();

        var first = Called.Count;
        CollectBelow();
        var end = Called.Count;
        for (var i = first; i < end; i++)
        {
            var node = Called[i].Node;
            if (!node.IsEndingInTree)
                continue; // one of the calls has moved it away

            node._isPastSaving = true;
            Called[i].TellDestroyed();
        }

        Called.RemoveRange(first, end - first);
        RemoveFromSiblings();
        NoteChange();
        MarkBelow();
    }

    private void CollectBelow()
    {
        Called.AddRange(_components);
        foreach (var child in _children)
            child.CollectBelow();
    }

    private void MarkBelow()
    {
        foreach (var component in _components)
            component.MarkDestroyed();
        foreach (var child in _children)
            child.MarkBelow();

        MarkDestroyed();
    }
}
