namespace Engine;

/// <summary>
/// What the pointer does on the debug GUI as it was last shown. It needs no <see cref="PointerRouter"/>, so tools work
/// in every scene. A control is named by its area in pixels: that stays while lines around it come and go.
/// </summary>
internal static class DebugPointer
{
    private static Spot? _over, _pressed;
    private static Vector2 _position, _pressPosition, _moved;
    private static bool _isHeld, _wentUp, _isScrolling;

    private readonly record struct Spot(Rect Area, int Scroll);

    public static bool WentDown { get; private set; }

    public static bool IsOver(Rect area) => _over?.Area == area;

    public static bool Holds(Rect area) => _pressed?.Area == area && !_isScrolling;

    public static bool HasClicked(Rect area) => _wentUp && Holds(area) && IsOver(area);

    /// <summary>Pixels downwards in this frame.</summary>
    public static float DragOn(int scroll) => _isScrolling && _pressed?.Scroll == scroll ? _moved.Y : 0;

    public static float WheelOn(int scroll) => _over?.Scroll == scroll ? Input.Wheel : 0;

    public static void Read()
    {
        if (_wentUp)
            _pressed = null;

        var position = new Vector2(Input.Pointer.X, App.ScreenSize.Y - Input.Pointer.Y);
        _moved = position - _position;
        _position = position;
        _over = SpotAt(position);

        WentDown = Input.IsHeld && !_isHeld;
        _wentUp = !Input.IsHeld && _isHeld;
        _isHeld = Input.IsHeld;
        if (WentDown)
        {
            _pressed = _over;
            _pressPosition = position;
            _isScrolling = false;
        }

        // A hand that scrolls a list does not press the buttons on it.
        _isScrolling |= _pressed?.Scroll > 0 && MathF.Abs(position.Y - _pressPosition.Y) >= PointerRouter.DragDistance;
    }

    public static void Reset()
    {
        _over = _pressed = null;
        _isHeld = _wentUp = false;
    }

    private static Spot? SpotAt(Vector2 point)
    {
        var pieces = DebugCanvas.Shown;
        for (var i = pieces.Length - 1; i >= 0; i--)
        {
            if (pieces[i].Takes(point))
                return new Spot(pieces[i].Area, pieces[i].Scroll);
        }

        return null;
    }
}
