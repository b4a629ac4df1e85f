namespace Engine;

/// <summary>Touches and keys of this frame. Pixels, origin bottom left. The mouse is the touch with id -1.</summary>
public static class Input
{
    /// <summary>The left button as a touch; while Ctrl is held, a second one lies opposite, so that a mouse can pinch.</summary>
    internal const int MouseId = -1, PinchId = -2;

    private static readonly List<Touch> Touches = [];
    private static readonly bool[] Now = new bool[(int)Key.Count], Before = new bool[(int)Key.Count];
    private static Touch? _mouse, _pinch;

    public static int TouchCount => Touches.Count;

    public static Touch GetTouch(int index) => Touches[index];

    /// <summary>The first finger, else the mouse.</summary>
    public static Vector2 Pointer { get; private set; }

    /// <summary>A finger or the left button is down.</summary>
    public static bool IsHeld { get; private set; }

    public static float Wheel { get; private set; }

    public static bool Pressed(Key key) => Now[(int)key] && !Before[(int)key];

    public static bool Held(Key key) => Now[(int)key];

    /// <summary>Any key has been pressed, or a touch has begun.</summary>
    public static bool AnyPressed
    {
        get
        {
            for (var key = Key.None; key < Key.Count; key++)
            {
                if (Pressed(key))
                    return true;
            }

            foreach (var touch in Touches)
            {
                if (touch.Phase == TouchPhase.Began)
                    return true;
            }

            return false;
        }
    }

    public static bool Released(Key key) => !Now[(int)key] && Before[(int)key];

    /// <summary>Text typed since the frame before.</summary>
    internal static string Typed { get; private set; } = "";

    /// <summary>This press has done its work: nobody else hears of it.</summary>
    internal static void Take(Key key) => Before[(int)key] = true;

    internal static void Read(InputState state, Vector2 screen)
    {
        Now.CopyTo(Before, 0);
        state.Keys.CopyTo(Now, 0);
        Wheel = state.Wheel;
        Typed = state.Typed;

        Touches.Clear();
        Touches.AddRange(state.Fingers);

        var left = state.Buttons[0];
        var pinches = left && (Held(Key.LeftControl) || Held(Key.RightControl));
        Follow(ref _mouse, MouseId, left, state.Mouse);
        Follow(ref _pinch, PinchId, pinches, screen - state.Mouse);

        Pointer = state.Fingers.Count > 0 ? state.Fingers[0].Position : state.Mouse;
        IsHeld = false;
        foreach (var touch in Touches)
            IsHeld |= touch.Phase != TouchPhase.Ended;
    }

    internal static void Reset()
    {
        Touches.Clear();
        Array.Clear(Now);
        Array.Clear(Before);
        _mouse = _pinch = null;
        Pointer = default;
        IsHeld = false;
        Wheel = 0;
        Typed = "";
    }

    /// <summary>Carries a touch that the mouse plays from the frame before into this one.</summary>
    private static void Follow(ref Touch? touch, int id, bool down, Vector2 position)
    {
        if (touch is not { } last || last.Phase == TouchPhase.Ended)
        {
            touch = down ? new Touch(id, position, Vector2.Zero, TouchPhase.Began) : null;
        }
        else
        {
            var delta = position - last.Position;
            var phase = !down ? TouchPhase.Ended : delta == Vector2.Zero ? TouchPhase.Still : TouchPhase.Moved;
            touch = new Touch(id, position, delta, phase);
        }

        if (touch is { } current)
            Touches.Add(current);
    }
}
