namespace Engine;

// What a layout above has to know, and how it sets a rectangle.
public sealed partial class UiRect
{
    private Vector2? _ownSize; // what it had before a layout gave it another

    /// <summary>The size that it was given, whatever a layout made of it.</summary>
    internal Vector2 OwnSize => _ownSize ?? Size;

    /// <summary>Measures for the layout above, one for each axis; null when they have to be taken again.</summary>
    internal LayoutSize?[] Measured { get; } = new LayoutSize?[2];

    /// <summary>Something in it has changed since its layout was last made.</summary>
    internal bool IsUnsettled { get; set; }

    /// <summary>Waits for the layout that begins here.</summary>
    internal bool IsMarked { get; set; }

    /// <summary>Sets one axis as seen from the parent's upper left corner, where it then hangs.</summary>
    internal void SetFromLayout(int axis, float start, float size)
    {
        Follow();
        _ownSize ??= _size;

        var corner = new Vector2(0, 1);
        var place = axis == 0 ? start + _pivot.X * size : -start - (1 - _pivot.Y) * size;
        if (_anchorLow == corner && _anchorHigh == corner && _extra[axis] == size && _place[axis] == place)
            return;

        if (_anchorLow != corner || _anchorHigh != corner)
        {
            _anchorLow = _anchorHigh = corner;
            _extra = _size;
        }

        _extra[axis] = size;
        _place[axis] = place;
        Arrange();
    }

    /// <summary>Sets the size along one axis to what is inside; the anchors stay.</summary>
    internal void SetFittedSize(int axis, float size)
    {
        Follow();
        _ownSize ??= _size;
        if (_size[axis] == size)
            return;

        _extra[axis] += size - _size[axis];
        Arrange();
    }

    /// <summary>A size that was set by hand is what the layout goes by from now on.</summary>
    private void KeepOwnSize(Vector2 before)
    {
        if (_ownSize is not { } own || _size == before)
            return;

        _ownSize = new Vector2(_size.X != before.X ? _size.X : own.X, _size.Y != before.Y ? _size.Y : own.Y);
        Layouts.Mark(this);
    }
}
