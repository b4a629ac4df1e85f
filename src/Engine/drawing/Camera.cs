namespace Engine;

public sealed class Camera : Component
{
    public static Camera? Main => throw null!;
    public bool IsMain, Orthographic, ClearColor = true;
    public float Depth, FieldOfView = 60, HalfHeight = 5, Near = 0.3f, Far = 1000;
    public Color Background;
    public int Layers = ~0;
    public RenderTarget? Target;
    public float Aspect => throw null!;
    public int PixelHeight => throw null!;
    public Vector3 ToScreen(Vector3 world) => throw null!;
    /// <summary>z = distance along the view axis.</summary>
    public Vector3 ToWorld(Vector3 screen) => throw null!;
    public Ray ScreenRay(Vector2 screen) => throw null!;
}
