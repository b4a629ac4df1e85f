namespace Engine;

/// <summary>Four corners as two plain triangles.</summary>
internal static class Quad
{
    /// <summary>Corners in clockwise order, seen from the front.</summary>
    public static void Write(Span<Vertex> into, in Vertex a, in Vertex b, in Vertex c, in Vertex d)
    {
        into[5] = d;
        into[0] = into[3] = a;
        into[1] = b;
        into[2] = into[4] = c;
    }

    /// <summary>From (0, 0) to (1, 1), which is all of the target under <see cref="Viewpoint.Whole"/>.</summary>
    public static void WriteWhole(RenderListBuilder list, ref DrawItem item)
    {
        item.First = list.TriangleCount;
        item.Count = 6;
        Write(list.AddTriangles(6), Corner(0, 0), Corner(0, 1), Corner(1, 1), Corner(1, 0));
    }

    private static Vertex Corner(float x, float y) =>
        new() { Position = new(x, y, 0), Normal = -Vector3.UnitZ, Uv = new(x, y), Uv2 = new(x, y), Color = uint.MaxValue };
}
