namespace Engine;

public abstract class UiShape : Component
{
    [Stored] public Color Color { get => throw null!; set => throw null!; }
    [Stored] public Material? Material { get => throw null!; set => throw null!; }
    public bool TakesPointer = true;
    public void MarkDirty() => throw null!;
    protected abstract void Build(UiMesh mesh);
}
