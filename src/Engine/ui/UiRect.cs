namespace Engine;

/// <summary>Makes a node an interface element.</summary>
public sealed class UiRect : Component
{
    [Stored] public Vector2 AnchorLow { get => throw null!; set => throw null!; }
    [Stored] public Vector2 AnchorHigh { get => throw null!; set => throw null!; }
    [Stored] public Vector2 Pivot { get => throw null!; set => throw null!; }
    [Stored] public Vector2 Place { get => throw null!; set => throw null!; }
    [Stored] public Vector2 Extra { get => throw null!; set => throw null!; }
    public Vector2 OffsetLow { get => throw null!; set => throw null!; }
    public Vector2 OffsetHigh { get => throw null!; set => throw null!; }
    public Rect Area => throw null!;
    public void SetWidth(float width) => throw null!;
    public void SetHeight(float height) => throw null!;
    public void GetCorners(Span<Vector3> world) => throw null!;
    public bool Contains(Vector2 screen, Camera? camera) => throw null!;
    public bool ToPlane(Vector2 screen, Camera? camera, out Vector3 world) => throw null!;
    public void LayOutNow() => throw null!;
}
