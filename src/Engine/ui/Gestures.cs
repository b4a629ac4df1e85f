namespace Engine;

/// <summary>
/// Touches on the scene: what the main camera's ray meets, null for nothing. A touch that began on the interface is
/// told as pressed and dragged only, so that a list never moves the map behind it.
/// </summary>
public static class Gestures
{
    private static int? _touch; // the one that leads; others that join it are no gesture of their own
    private static Node? _node;
    private static Vector2 _pressPosition;
    private static bool _isOnUi, _isDragging;

    /// <summary>A touch began (true) or ended.</summary>
    public static event Action<Node?, bool>? Pressed;

    /// <summary>The touch has moved by so many pixels.</summary>
    public static event Action<Node?, Vector2>? Dragged;
    public static event Action<Node?, float>? Scrolled;
    public static event Action<Node?>? DragBegan, DragEnded;

    /// <summary>Null while nothing touches the screen.</summary>
    public static Vector2? TouchPosition { get; private set; }

    internal static void Frame()
    {
        TouchPosition = null;
        for (var i = 0; i < Input.TouchCount; i++)
        {
            var touch = Input.GetTouch(i);
            if (touch.Phase == TouchPhase.Began && _touch is null)
                Begin(touch);

            if (touch.Id != _touch)
                continue;

            TouchPosition = touch.Position;
            if (touch.Delta != Vector2.Zero)
                Drag(touch);

            if (touch.Phase == TouchPhase.Ended)
                End();
        }

        if (Input.Wheel != 0 && !IsOverUi(Input.MouseId))
            Tell(Scrolled, NodeAt(Input.Pointer), Input.Wheel);
    }

    internal static void Reset()
    {
        (_touch, _node, _isDragging, TouchPosition) = (null, null, false, null);
        (Pressed, Dragged, Scrolled, DragBegan, DragEnded) = (null, null, null, null, null);
    }

    private static void Begin(Touch touch)
    {
        _touch = touch.Id;
        _isOnUi = IsOverUi(touch.Id);
        _node = _isOnUi ? null : NodeAt(touch.Position);
        _pressPosition = touch.Position;
        Tell(Pressed, _node, true);
    }

    private static void Drag(Touch touch)
    {
        if (!_isOnUi && !_isDragging && Vector2.Distance(touch.Position, _pressPosition) >= PointerRouter.DragDistance)
        {
            _isDragging = true;
            Tell(DragBegan, _node);
        }

        Tell(Dragged, _node, touch.Delta);
    }

    private static void End()
    {
        Tell(Pressed, _node, false);
        if (_isDragging)
            Tell(DragEnded, _node);

        (_touch, _node, _isDragging) = (null, null, false);
    }

    private static bool IsOverUi(int touch) => PointerRouter.Current?.IsOverUi(touch) ?? false;

    private static Node? NodeAt(Vector2 screen) =>
        Camera.Main is { } camera && Space.CastRay(camera.ScreenRay(screen), out var hit) ? hit.Volume.Node : null;

    private static void Tell(Action<Node?>? listeners, Node? node)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            Guard.Call((listener, node), static x => x.listener(x.node));
    }

    private static void Tell<T>(Action<Node?, T>? listeners, Node? node, T value)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            Guard.Call((listener, node, value), static x => x.listener(x.node, x.value));
    }
}
