namespace Engine;

public abstract class Drawable : Component
{
    public Material? Shared { get => throw null!; set => throw null!; }
    /// <summary>A copy of its own, made at the first read.</summary>
    public Material? Own { get => throw null!; set => throw null!; }
    public int Order, LightMap = -1;
    public Vector4 LightMapArea;
    public bool IsVisible => throw null!;
}

public sealed class MeshDrawable : Drawable { public Mesh? Mesh; }

public sealed class SkinDrawable : Drawable
{
    public Mesh? Mesh;
    public Node[] Bones = [];
}

/// <summary>Faces the camera; u runs from 0 to 1 along it.</summary>
public sealed class LineDrawable : Drawable
{
    public float Width;
    public int PointCount { get => throw null!; set => throw null!; }
    public void SetPoint(int index, Vector3 local) => throw null!;
}
