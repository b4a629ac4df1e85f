namespace Engine;

/// <summary>Plain triangles.</summary>
public sealed class UiMesh
{
    public List<Vertex> Vertices { get; } = [];
    public void Clear() => throw null!;
    public void AddQuad(ReadOnlySpan<Vertex> corners) => throw null!;
}

public interface IMeshEdit { void Edit(UiMesh mesh); }

public interface IPointerFilter { bool Takes(Vector2 screen, Camera? camera); }
