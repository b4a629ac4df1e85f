namespace Engine;

/// <summary>Places its children, and gives them their sizes.</summary>
public abstract class Layout : Component, ILayoutSettings
{
    private readonly List<UiRect> _cells = [], _found = [];
    private (Vector4, Vector2, TextAlign) _seen;
    private int _seenTree;

    /// <summary>Left, bottom, right, top.</summary>
    public Vector4 Padding;
    public Vector2 Spacing;

    /// <summary>Where the children stand when there is more room than they take.</summary>
    public TextAlign Align;

    internal UiRect Rect => UiRect.On(Node);

    /// <summary>The children that take a cell, in order.</summary>
    internal List<UiRect> Cells
    {
        get
        {
            FindCells();
            return _cells;
        }
    }

    void ILayoutSettings.Check()
    {
        if (HaveSettingsChanged())
            Layouts.Mark(Rect);

        FindCells();
    }

    internal override void Entered()
    {
        Layouts.Watch(this);
        Layouts.Mark(Rect);
    }

    internal override void Left()
    {
        Layouts.Leave(this);
        Layouts.Mark(Node.Get<UiRect>()); // a layout above has to do without it
    }

    /// <summary>What the children and the room around them want.</summary>
    internal abstract LayoutSize Measure(int axis);

    /// <summary>Sets the children along one axis; the own size stands.</summary>
    internal abstract void Arrange(int axis);

    /// <summary>A child has begun or ceased to be ignored.</summary>
    internal void ForgetCells() => _seenTree = 0;

    private protected virtual bool HaveSettingsChanged()
    {
        var now = (Padding, Spacing, Align);
        var changed = now != _seen;
        _seen = now;
        return changed;
    }

    private protected float PaddingOf(int axis) => axis == 0 ? Padding.X + Padding.Z : Padding.Y + Padding.W;

    /// <summary>Where the first child begins, from the left or from the top, when all together leave some room.</summary>
    private protected float StartWith(int axis, float room)
    {
        var share = axis == 0 ? (int)Align % 3 / 2f : (int)Align / 3 / 2f;
        return (axis == 0 ? Padding.X : Padding.W) + Math.Max(0, room) * share;
    }

    private void FindCells()
    {
        if (_seenTree == Node.TreeChanges)
            return;

        _seenTree = Node.TreeChanges;
        _found.Clear();
        for (var i = 0; i < Node.ChildCount; i++)
        {
            var child = Node.Child(i);
            if (child.Active && child.Get<UiRect>() is { } cell && !LayoutItem.IsIgnored(child))
                _found.Add(cell);
        }

        var changed = _found.Count != _cells.Count;
        for (var i = 0; i < _found.Count && !changed; i++)
            changed = _found[i] != _cells[i];

        if (!changed)
            return;

        _cells.Clear();
        _cells.AddRange(_found);
        Layouts.Mark(Rect);
    }
}
