namespace Engine;

/// <summary>Hands touches to the interface. One in the loaded scenes, or none.</summary>
public sealed class PointerRouter : Component
{
    public static PointerRouter? Current => throw null!;
    public Node? Selected { get => throw null!; set => throw null!; }
    public void HitAll(Vector2 screen, List<Node> into, Canvas? only = null) => throw null!;
    public bool IsOverUi(int pointerId) => throw null!;
}
