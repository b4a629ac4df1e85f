namespace Engine;

using System.Runtime.InteropServices;

/// <summary>The graphics card. Handles are unique over all kinds, 0 = failed; a target's handle is also its texture.</summary>
public interface IGpu
{
    string Name { get; }
    string Version { get; }
    int MakeTexture(int width, int height, ReadOnlySpan<byte> rgba, bool mips);
    void UpdateTexture(int texture, Rect area, ReadOnlySpan<byte> rgba);
    int MakeTarget(int width, int height, bool depth);
    int MakeMesh(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices);
    int MakeProgram(string source, out string? error);
    void Free(int handle);
    void Draw(RenderList list);
    void ReadPixels(int target, Rect area, Span<byte> rgba);
}

/// <summary>The only vertex layout. The members are attributes 0 to 6.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Vertex
{
    public Vector3 Position, Normal;
    public Vector2 Uv, Uv2;
    public uint Color, Bones, Weights;
}
