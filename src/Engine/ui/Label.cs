namespace Engine;

public enum TextAlign { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }

public struct TextStyle
{
    public Font? Font;
    public int Size, MinSize, MaxSize;
    public float LineSpacing;
    public TextAlign Align;
    public bool Wrap, CutBelow, BestFit, Rich;
}

public class Label : UiShape
{
    [Stored] public virtual string Text { get => throw null!; set => throw null!; }
    [Stored] public TextStyle Style { get => throw null!; set => throw null!; }
    public Vector2 PreferredSize => throw null!;
    protected override void Build(UiMesh mesh) => throw null!;
}
