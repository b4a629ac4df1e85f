namespace Engine;

/// <summary>The root of an interface; also scaler and pointer target.</summary>
public sealed class Canvas : Component
{
    public static Canvas? First => throw null!;
    public Canvas Root => throw null!;
    public Camera? Camera;
    public int Order;
    public bool OwnOrder, TakesPointer = true;
    public Vector2 Reference = new(1280, 720);
    public float MatchHeight, FixedScale, Distance = 10;
    public float Scale => throw null!;
}
