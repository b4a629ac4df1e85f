namespace Engine;

/// <summary>Touches and keys of this frame. Pixels, origin bottom left. The mouse is the touch with id -1.</summary>
public static class Input
{
    public static int TouchCount => throw null!;
    public static Touch GetTouch(int index) => throw null!;
    public static Vector2 Pointer => throw null!;
    public static bool IsHeld => throw null!;
    public static float Wheel => throw null!;
    public static bool Pressed(Key key) => throw null!;
    public static bool Held(Key key) => throw null!;
    public static bool Released(Key key) => throw null!;
    /// <summary>Text typed since the frame before.</summary>
    internal static string Typed => throw null!;
}
