using System.Runtime.InteropServices;

namespace Engine;

/// <summary>The plain triangles of a shape, around its node's origin.</summary>
public sealed class UiMesh
{
    /// <summary>Three for each triangle.</summary>
    public List<Vertex> Vertices { get; } = [];

    /// <summary>Around all vertices.</summary>
    internal Rect Bounds { get; private set; }

    public void Clear() => Vertices.Clear();

    /// <summary>Makes room for so many quads at once, where the list would grow step by step.</summary>
    internal void Reserve(int quads) => Vertices.EnsureCapacity(6 * quads);

    /// <summary>Lower left, upper left, upper right, lower right.</summary>
    public void AddQuad(ReadOnlySpan<Vertex> corners)
    {
        var first = Vertices.Count;
        CollectionsMarshal.SetCount(Vertices, first + 6);
        var added = CollectionsMarshal.AsSpan(Vertices)[first..];
        added[0] = corners[0];
        added[1] = corners[1];
        added[2] = added[3] = corners[2];
        added[4] = corners[3];
        added[5] = corners[0];
    }

    /// <summary>A rectangle with its part of a texture, both given by their low and high corners.</summary>
    internal void AddQuad(Vector2 low, Vector2 high, Vector2 uvLow, Vector2 uvHigh, uint color)
    {
        Span<Vertex> corners = stackalloc Vertex[4];
        corners.Clear();
        corners[0].Position = new Vector3(low, 0);
        corners[1].Position = new Vector3(low.X, high.Y, 0);
        corners[2].Position = new Vector3(high, 0);
        corners[3].Position = new Vector3(high.X, low.Y, 0);
        corners[0].Uv = uvLow;
        corners[1].Uv = new Vector2(uvLow.X, uvHigh.Y);
        corners[2].Uv = uvHigh;
        corners[3].Uv = new Vector2(uvHigh.X, uvLow.Y);
        foreach (ref var corner in corners)
            corner.Color = color;

        AddQuad(corners);
    }

    /// <summary>Once all is in it: measures it, and empties it when nothing can be seen.</summary>
    internal void Close()
    {
        Vector2 low = new(float.PositiveInfinity), high = new(float.NegativeInfinity);
        var opacity = 0u;
        foreach (ref var vertex in CollectionsMarshal.AsSpan(Vertices))
        {
            var place = new Vector2(vertex.Position.X, vertex.Position.Y);
            low = Vector2.Min(low, place);
            high = Vector2.Max(high, place);
            opacity |= vertex.Color >> 24;
        }

        if (opacity == 0)
            Vertices.Clear();

        Bounds = Vertices.Count > 0 ? new Rect(low.X, low.Y, high.X - low.X, high.Y - low.Y) : default;
    }
}

/// <summary>Changes the mesh of the shape on its node after it was built.</summary>
public interface IMeshEdit { void Edit(UiMesh mesh); }
