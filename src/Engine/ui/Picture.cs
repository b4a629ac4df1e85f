namespace Engine;

public enum PictureKind { Plain, Bordered, Tiled, Filled }

public enum FillKind { Horizontal, Vertical, Quarter, Half, Circle }

public class Picture : UiShape
{
    [Stored] public Sprite? Sprite { get => throw null!; set => throw null!; }
    public PictureKind Kind;
    public FillKind FillKind;
    public int FillOrigin;
    public bool Clockwise, KeepAspect;
    [Stored] public float Fill { get => throw null!; set => throw null!; }
    public void SetNativeSize() => throw null!;
    protected override void Build(UiMesh mesh) => throw null!;
}
