namespace Engine;

/// <summary>Touches on the scene: the main camera's ray against volumes; null = nothing hit.</summary>
public static class Gestures
{
    public static event Action<Node?, bool>? Pressed;
    public static event Action<Node?, Vector2>? Dragged;
    public static event Action<Node?, float>? Scrolled;
    public static event Action<Node?>? DragBegan, DragEnded;
    public static Vector2? TouchPosition => throw null!;
    internal static void Frame()
    {
        Pressed?.Invoke(null, false);
        Dragged?.Invoke(null, default);
        Scrolled?.Invoke(null, 0);
        DragBegan?.Invoke(null);
        DragEnded?.Invoke(null);
    }
}
