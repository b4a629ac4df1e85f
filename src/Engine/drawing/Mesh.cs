namespace Engine;

public sealed class Mesh : EngineObject
{
    public void Set(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices) => throw null!;
}
