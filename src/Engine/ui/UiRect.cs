namespace Engine;

/// <summary>
/// Makes a node an interface element: a rectangle that hangs on two points of its parent's. The node's position and the
/// rectangle's place are the same thing seen from the parent's pivot and from the anchors.
/// </summary>
public sealed partial class UiRect : Component
{
    private Vector2 _anchorLow = new(0.5f), _anchorHigh = new(0.5f), _pivot = new(0.5f), _extra, _place;

    // What follows from them and from the parent.
    private Vector2 _size, _origin;
    private Vector2 _position; // of the node when this was last looked at: moved since, the place moves along
    private Node? _parentNode;
    private bool _isPlaced;
    private Vector2? _rootSize; // a root canvas says how large it is

    /// <summary>The parent's point, as a share of its size, that the low corner hangs on.</summary>
    [Stored]
    public Vector2 AnchorLow
    {
        get => _anchorLow;
        set => Set(ref _anchorLow, value);
    }

    /// <summary>The parent's point, as a share of its size, that the high corner hangs on.</summary>
    [Stored]
    public Vector2 AnchorHigh
    {
        get => _anchorHigh;
        set => Set(ref _anchorHigh, value);
    }

    /// <summary>Where the node itself lies inside the rectangle, as a share of its size.</summary>
    [Stored]
    public Vector2 Pivot
    {
        get => _pivot;
        set
        {
            var before = _pivot;
            Set(ref _pivot, value);
            if (_pivot != before)
                TellChanged(); // the same size lies around the node in another way
        }
    }

    /// <summary>The pivot seen from the anchors.</summary>
    [Stored]
    public Vector2 Place
    {
        get
        {
            Follow();
            return _place;
        }
        set => Set(ref _place, value);
    }

    /// <summary>What the size has more than the anchors span.</summary>
    [Stored]
    public Vector2 Extra
    {
        get => _extra;
        set
        {
            var before = Size;
            Set(ref _extra, value);
            KeepOwnSize(before);
        }
    }

    /// <summary>The low corner seen from its anchor. Setting it leaves the high corner where it is.</summary>
    public Vector2 OffsetLow
    {
        get => Place - _extra * _pivot;
        set => SetOffsets(value, OffsetHigh);
    }

    /// <summary>The high corner seen from its anchor. Setting it leaves the low corner where it is.</summary>
    public Vector2 OffsetHigh
    {
        get => Place + _extra * (Vector2.One - _pivot);
        set => SetOffsets(OffsetLow, value);
    }

    /// <summary>The rectangle around the node's own origin.</summary>
    public Rect Area
    {
        get
        {
            var size = Size;
            return new Rect(-_pivot.X * size.X, -_pivot.Y * size.Y, size.X, size.Y);
        }
    }

    internal Vector2 Size
    {
        get
        {
            Follow();
            return _size;
        }
    }

    /// <summary>The node's rectangle; what needs one brings it along.</summary>
    internal static UiRect On(Node node) => node.Get<UiRect>() ?? node.Add<UiRect>();

    public void SetWidth(float width) => Extra = _extra with { X = width - (Size.X - _extra.X) };

    public void SetHeight(float height) => Extra = _extra with { Y = height - (Size.Y - _extra.Y) };

    /// <summary>Lower left, upper left, upper right, lower right.</summary>
    public void GetCorners(Span<Vector3> world)
    {
        var area = Area;
        world[0] = Node.ToWorld(new Vector3(area.X, area.Y, 0));
        world[1] = Node.ToWorld(new Vector3(area.X, area.Y + area.Height, 0));
        world[2] = Node.ToWorld(new Vector3(area.X + area.Width, area.Y + area.Height, 0));
        world[3] = Node.ToWorld(new Vector3(area.X + area.Width, area.Y, 0));
    }

    /// <summary>Whether the camera shows this point of the screen inside the rectangle; without a camera pixels are world units.</summary>
    public bool Contains(Vector2 screen, Camera? camera)
    {
        if (!ToPlane(screen, camera, out var world))
            return false;

        var point = Node.ToLocal(world);
        return Holds(new Vector2(point.X, point.Y));
    }

    /// <summary>Where a pointer is, as a share of the size from the low corner.</summary>
    internal bool TryGetShare(PointerData pointer, out Vector2 share)
    {
        share = default;
        var area = Area;
        if (area.Width <= 0 || area.Height <= 0 || !ToPlane(pointer.Position, pointer.Camera, out var world))
            return false;

        var point = Node.ToLocal(world);
        share = new Vector2(point.X - area.X, point.Y - area.Y) / new Vector2(area.Width, area.Height);
        return true;
    }

    /// <summary>Hangs one axis of the corners on other points of the parent.</summary>
    internal void SetAnchors(int axis, float low, float high)
    {
        Follow();
        if (_anchorLow[axis] == low && _anchorHigh[axis] == high)
            return;

        (_anchorLow[axis], _anchorHigh[axis]) = (low, high);
        Arrange();
    }

    /// <summary>Whether a point of the node's own space lies inside.</summary>
    internal bool Holds(Vector2 point)
    {
        var area = Area;
        return point.X >= area.X && point.Y >= area.Y && point.X < area.X + area.Width && point.Y < area.Y + area.Height;
    }

    /// <summary>The point of the rectangle's plane that is seen at this point of the screen. False when there is none.</summary>
    public bool ToPlane(Vector2 screen, Camera? camera, out Vector3 world)
    {
        Follow();
        var ray = camera.OrNull()?.ScreenRay(screen) ?? new Ray(new Vector3(screen, Node.Position.Z), Vector3.UnitZ);
        var normal = Node.Forward;
        var steepness = Vector3.Dot(ray.Direction, normal);
        world = ray.Origin;
        if (MathF.Abs(steepness) < 1e-6f)
            return false;

        var distance = Vector3.Dot(Node.Position - ray.Origin, normal) / steepness;
        world += ray.Direction * distance;
        return distance >= 0 || camera is null; // only a camera has something behind it
    }

    /// <summary>Brings layouts up to date at once instead of at the end of the frame.</summary>
    public void LayOutNow()
    {
        Layouts.Mark(this);
        Layouts.Run();
    }

    internal override void Entered() => Follow();

    /// <summary>A root canvas places its node itself and says how large it is.</summary>
    internal void SetRootSize(Vector2? size)
    {
        if (size == _rootSize)
            return;

        _rootSize = size;
        Arrange();
    }

    private void Set(ref Vector2 member, Vector2 value)
    {
        Follow();
        if (value == member || !IsFinite(value) || IsDestroyed)
            return;

        member = value;
        Arrange();
    }

    private void SetOffsets(Vector2 low, Vector2 high)
    {
        if (!IsFinite(low) || !IsFinite(high) || IsDestroyed)
            return;

        var before = Size;
        _extra = high - low;
        _place = low + _extra * _pivot;
        Arrange();
        KeepOwnSize(before);
    }
}
