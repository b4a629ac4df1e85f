namespace Engine;

public sealed partial class Node
{
    /// <summary>A living copy of this tree, of a template or a live one. References inside the tree lead to the copies.</summary>
    public Node Clone(Node? parent = null)
    {
        var copy = CopyWhole();
        copy.Name = Name + "(Clone)";
        if (parent is not { IsTemplate: true })
            copy.WakeBelow();

        var first = Called.Count;
        copy.Join(parent);
        TellActive(first);
        return copy;
    }

    // The copy begins as a template: it gets no calls before all its data are there.
    private Node CopyWhole()
    {
        try
        {
            var copy = CopyNodes(null);
            CopyData();
            return copy;
        }
        finally
        {
            ForgetCopies();
        }
    }

    private Node CopyNodes(Node? parent)
    {
        var copy = new Node(Name, parent, isTemplate: true)
        {
            _active = _active,
            _tag = _tag,
            _layer = _layer,
            _localPosition = _localPosition,
            _localRotation = _localRotation,
            _localScale = _localScale,
        };
        PendingCopy = copy;

        foreach (var component in _components)
            component.PendingCopy = copy.AddDormant(component.GetType());
        foreach (var child in _children)
            child.CopyNodes(copy);

        return copy;
    }

    private void CopyData()
    {
        foreach (var component in _components)
            Guard.Call(component, static c => FieldMap.Of(c.GetType()).Copy(c, c.PendingCopy!));
        foreach (var child in _children)
            child.CopyData();
    }

    private void ForgetCopies()
    {
        PendingCopy = null;
        foreach (var component in _components)
            component.PendingCopy = null;
        foreach (var child in _children)
            child.ForgetCopies();
    }
}
