namespace Engine;

/// <summary>An area with its low corner at X, Y.</summary>
public record struct Rect(float X, float Y, float Width, float Height);
