using System.Runtime.InteropServices;

namespace Engine;

/// <summary>The graphics card. Handles are unique over all kinds, 0 = failed; a target's handle is also its texture.</summary>
public interface IGpu
{
    string Name { get; }
    string Version { get; }
    /// <summary>Rows of pixels come and go from below.</summary>
    int MakeTexture(int width, int height, ReadOnlySpan<byte> rgba, bool mips);
    void UpdateTexture(int texture, Rect area, ReadOnlySpan<byte> rgba);
    int MakeTarget(int width, int height, bool depth);
    int MakeMesh(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices);
    /// <summary>Compiles the source twice, with VERTEX and FRAGMENT defined.</summary>
    int MakeProgram(string source, out string? error);
    void Free(int handle);
    void Draw(RenderList list);
    /// <summary>Target 0 is the screen.</summary>
    void ReadPixels(int target, Rect area, Span<byte> rgba);
}

/// <summary>The only vertex layout. The members are attributes 0 to 6.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Vertex
{
    public Vector3 Position, Normal;
    /// <summary>
    /// (0, 0) is the lower left corner of the picture. The second pair is for the light map; on particles it runs
    /// over the whole quad, whichever part of the picture shows, and on lines across them.
    /// </summary>
    public Vector2 Uv, Uv2;
    /// <summary>Four bytes each, the first one lowest. Weights add up to 255.</summary>
    public uint Color, Bones, Weights;

    /// <summary>A colour as vertices hold it.</summary>
    public static uint Pack(Color color) =>
        Byte(color.R) | Byte(color.G) << 8 | Byte(color.B) << 16 | Byte(color.A) << 24;

    private static uint Byte(float share) => share > 0 ? (uint)(MathF.Min(share, 1) * 255 + 0.5f) : 0;
}
