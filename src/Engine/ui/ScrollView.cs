namespace Engine;

/// <summary>Free: no limits. Elastic: springs back from beyond the ends. Clamped: stops there.</summary>
public enum ScrollKind { Free, Elastic, Clamped }

/// <summary>Moves its content by drags, wheel and bars.</summary>
public class ScrollView : Component, IDragBegan, IDragged, IDragEnded, IScrolled, IAfterFrame
{
    private const float WheelStep = 60;    // units for a step of the wheel
    private const float SpeedKept = 0.135f; // after a second of rolling out
    private const float SpringRate = 12, SpringBrake = 20; // per second

    private Vector2 _speed, _gripPoint, _gripPlace, _lastPlace;
    private (Vector2, Vector2, Vector2) _seen;
    private Vector2 _barValues;
    private bool _isDragged;

    public UiRect? Content;

    /// <summary>What the content is seen through; null: the own rectangle.</summary>
    public UiRect? View;
    public bool Horizontal, Vertical, Inertia = true;
    public ScrollKind Kind = ScrollKind.Elastic;

    /// <summary>They follow the content, and move it.</summary>
    public ScrollBar? HorizontalBar, VerticalBar;

    public Signal<Vector2> Changed { get; } = new();

    /// <summary>Told before <see cref="Changed"/>, for widgets that must not lose it when that is cleared.</summary>
    public event Action? Moved;

    /// <summary>x 0 left, y 1 top; outside of 0 to 1 beyond the ends, 0 without room to move.</summary>
    public Vector2 Position
    {
        get => new(PositionAlong(0), PositionAlong(1));
        set
        {
            if (!Content.Exists() || !float.IsFinite(value.X + value.Y))
                return;

            Layouts.Run(); // rows that were just added count
            if (Kind == ScrollKind.Clamped)
                value = Vector2.Clamp(value, Vector2.Zero, Vector2.One);

            _speed = Vector2.Zero;
            Content.Place += (Position - value) * Vector2.Max(Vector2.Zero, Content.Size - Window.Size);
        }
    }

    private UiRect Window => View.OrNull() ?? UiRect.On(Node);

    void IDragBegan.DragBegan(PointerData p)
    {
        // What it took to begin the drag does not count, or the content would jump by it.
        var start = p.PressPosition + Vector2.Normalize(p.Position - p.PressPosition) * PointerRouter.DragDistance;
        if (!Content.Exists() || !Window.ToPlane(start, p.Camera, out var world))
            return;

        _isDragged = true;
        _gripPoint = PointIn(Window, world);
        _gripPlace = Content.Place;
    }

    void IDragged.Dragged(PointerData p)
    {
        if (!_isDragged || !Content.Exists() || !Window.ToPlane(p.Position, p.Camera, out var world))
            return;

        var place = _gripPlace + PointIn(Window, world) - _gripPoint;
        Content.Place = new Vector2(Horizontal ? place.X : Content.Place.X, Vertical ? place.Y : Content.Place.Y);
        for (var axis = 0; axis < 2; axis++)
        {
            var beyond = Beyond(axis);
            if (Kind == ScrollKind.Clamped)
                Shift(axis, -beyond);
            else if (Kind == ScrollKind.Elastic)
                Shift(axis, Stretched(beyond, Window.Size[axis]) - beyond);
        }
    }

    void IDragEnded.DragEnded(PointerData p) => _isDragged = false;

    void IScrolled.Scrolled(PointerData p)
    {
        if (!Content.Exists())
            return;

        _speed = Vector2.Zero;
        var axis = Vertical ? 1 : 0;
        Shift(axis, p.Scroll.Y * WheelStep * (axis == 1 ? -1 : 1));
        if (Kind != ScrollKind.Free)
            Shift(axis, -Beyond(axis));
    }

    void IAfterFrame.AfterFrame()
    {
        if (!Content.Exists())
            return;

        var seconds = Math.Min(Clock.RealDelta, 0.1f);
        if (_isDragged && seconds > 0)
            _speed += ((Content.Place - _lastPlace) / seconds - _speed) * Math.Min(1, seconds * 10);

        for (var axis = 0; axis < 2 && !_isDragged; axis++)
            Roll(axis, seconds);

        FollowBar(HorizontalBar, 0);
        FollowBar(VerticalBar, 1);
        _lastPlace = Content.Place;

        var now = (Content.Place, Content.Size, Window.Size);
        if (now == _seen)
            return;

        _seen = now;
        foreach (var listener in Delegate.EnumerateInvocationList(Moved))
            Guard.Call(listener);

        Changed.Raise(Position);
    }

    internal override void Entered()
    {
        (_speed, _isDragged) = (Vector2.Zero, false);
        if (!Content.Exists())
            return;

        _lastPlace = Content.Place;
        _seen = (Content.Place, Content.Size, Window.Size);
    }

    /// <summary>A finger on a rolling list stops it.</summary>
    internal void Hold() => _speed = Vector2.Zero;

    private static Vector2 PointIn(UiRect rect, Vector3 world)
    {
        var point = rect.Node.ToLocal(world);
        return new Vector2(point.X, point.Y);
    }

    /// <summary>The farther it is pulled, the less it yields; never by more than the view's size.</summary>
    private static float Stretched(float beyond, float size) =>
        size <= 0 ? 0 : (1 - 1 / (MathF.Abs(beyond) * 0.55f / size + 1)) * size * MathF.Sign(beyond);

    /// <summary>Goes on after a drag, and back from beyond the ends.</summary>
    private void Roll(int axis, float seconds)
    {
        var beyond = Kind == ScrollKind.Free ? 0 : Beyond(axis);
        if (beyond == 0 && _speed[axis] == 0)
            return;

        if (!Inertia)
            _speed[axis] = 0;

        Shift(axis, _speed[axis] * seconds);
        _speed[axis] *= beyond == 0 ? MathF.Pow(SpeedKept, seconds) : MathF.Exp(-SpringBrake * seconds);
        if (MathF.Abs(_speed[axis]) < 1)
            _speed[axis] = 0;

        if (Kind == ScrollKind.Free)
            return;

        beyond = Beyond(axis);
        var isBack = Kind == ScrollKind.Clamped || MathF.Abs(beyond) < 0.5f && _speed[axis] == 0;
        Shift(axis, isBack ? -beyond : -beyond * (1 - MathF.Exp(-SpringRate * seconds)));
        if (Kind == ScrollKind.Clamped && beyond != 0)
            _speed[axis] = 0;
    }

    private void FollowBar(ScrollBar? bar, int axis)
    {
        if (!bar.Exists())
            return;

        if (bar.Value != _barValues[axis])
        {
            var position = Position;
            position[axis] = bar.Value;
            Position = position;
        }

        var (content, view) = (Content!.Size[axis], Window.Size[axis]);
        bar.Size = content > view ? view / content : 1;
        bar.Value = PositionAlong(axis);
        _barValues[axis] = bar.Value;
    }

    private void Shift(int axis, float distance)
    {
        if (distance == 0 || !Content.Exists())
            return;

        var place = Content.Place;
        place[axis] += distance;
        Content.Place = place;
    }

    private float PositionAlong(int axis)
    {
        if (!Content.Exists())
            return 0;

        var room = Content.Size[axis] - Window.Size[axis];
        return room > 0.01f ? (LowOf(Window, axis) - ContentLow(axis)) / room : 0;
    }

    /// <summary>How far the content's end is inside the view; content that fits belongs to its upper left corner.</summary>
    private float Beyond(int axis)
    {
        const float Unseen = 0.01f;
        var view = Window;
        var low = ContentLow(axis) - LowOf(view, axis);
        var high = low + Content!.Size[axis] - view.Size[axis];
        var beyond = low > 0 ? low : Math.Min(0, high);
        if (Content.Size[axis] <= view.Size[axis])
            beyond = axis == 0 ? low : high;

        return MathF.Abs(beyond) < Unseen ? 0 : beyond;
    }

    private static float LowOf(UiRect rect, int axis) => axis == 0 ? rect.Area.X : rect.Area.Y;

    /// <summary>The content's low side in the view's own space.</summary>
    private float ContentLow(int axis)
    {
        var at = Vector3.Zero;
        for (var node = Content!.Node; node is not null && node != Window.Node; node = node.Parent)
            at += node.LocalPosition;

        return at[axis] + LowOf(Content, axis);
    }
}
