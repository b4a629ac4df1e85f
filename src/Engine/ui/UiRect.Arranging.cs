namespace Engine;

// How a rectangle follows its parent and its node.
public sealed partial class UiRect
{
    /// <summary>Takes note of another parent, and of a node that was moved itself.</summary>
    internal void Follow()
    {
        if (!_isPlaced || Node.Parent != _parentNode)
            Adopt();
        else if (Position != _position)
            TakePlaceFromNode();
    }

    private void Adopt()
    {
        // From above to below; this may place the rectangle already.
        Node.Parent?.Get<UiRect>()?.Follow();
        if (_isPlaced && Node.Parent == _parentNode)
            return;

        _isPlaced = true;
        _parentNode = Node.Parent;
        FindOrigin(out _);
        if (Position != _position)
            TakePlaceFromNode();

        Arrange();
    }

    private void TakePlaceFromNode()
    {
        _position = Position;
        _place = _position - _origin;
    }

    private Vector2 Position => new(Node.LocalPosition.X, Node.LocalPosition.Y);

    /// <summary>Works out position and size, for all below too if the size changes.</summary>
    private void Arrange()
    {
        FindOrigin(out var parentSize);
        var size = _rootSize ?? (_anchorHigh - _anchorLow) * parentSize + _extra;
        if (_rootSize is null)
        {
            _position = _origin + _place;
            Node.LocalPosition = new Vector3(_position, Node.LocalPosition.Z);
        }

        if (size == _size)
            return;

        _size = size;
        TellChanged();
    }

    private void MoveChildren()
    {
        for (var i = 0; i < Node.ChildCount; i++)
        {
            if (Node.Child(i).Get<UiRect>() is not { } child)
                continue;

            child.Follow();
            child.Arrange();
        }
    }

    /// <summary>Where the anchors hold the pivot, seen from the parent.</summary>
    private void FindOrigin(out Vector2 parentSize)
    {
        var parent = _parentNode?.Get<UiRect>();
        parentSize = parent?._size ?? Vector2.Zero;
        var share = _anchorLow + (_anchorHigh - _anchorLow) * _pivot;
        _origin = parent is null ? Vector2.Zero : (share - parent._pivot) * parentSize;
    }

    /// <summary>Shapes, texts and children depend on the area.</summary>
    private void TellChanged()
    {
        var components = Node.Components;
        for (var i = 0; i < components.Count; i++)
        {
            switch (components[i])
            {
                case UiShape shape:
                    shape.Resized();
                    break;
                case Layout:
                    Layouts.Mark(this);
                    break;
            }
        }

        MoveChildren();
    }

    private static bool IsFinite(Vector2 v) => v - v == Vector2.Zero;
}
