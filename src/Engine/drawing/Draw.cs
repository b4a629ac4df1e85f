namespace Engine;

/// <summary>Drawing at once, outside the frame's own list.</summary>
public static class Draw
{
    public static bool SupportsEffects => throw null!;
    public static RenderTarget? Target { get => throw null!; set => throw null!; }
    public static void Clear(Color color) => throw null!;
    public static void Quad(Material material) => throw null!;
}
