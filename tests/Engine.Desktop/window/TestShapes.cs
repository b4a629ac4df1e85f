/*
 * Builds the simple meshes that the picture tests draw, a tower of storeys and a flat ground. Both
 * gather their corners through AddSide, which appends one unit square as four vertices and two
 * triangles, and then hand the lists to a Mesh.
 */
namespace Engine.Desktop.Tests;

internal static class TestShapes
{
    /// <summary>A box from the ground up, cut into storeys of one bone each.</summary>
    public static Mesh Tower(int storeys)
    {
        var vertices = new List<Vertex>();
        var indices = new List<ushort>();
        for (var bone = 0; bone < storeys; bone++)
            foreach (var normal in new[] { Vector3.UnitX, -Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitZ })
                AddSide(vertices, indices, new(0, bone + 0.5f, 0), normal, (uint)bone);

        var mesh = new Mesh { Name = "Tower" };
        mesh.Set(vertices.ToArray(), indices.ToArray());
        return mesh;
    }

    public static Mesh Ground(float size)
    {
        var vertices = new List<Vertex>();
        var indices = new List<ushort>();
        // AddSide moves half a unit along the normal, so a centre at -0.5 puts the square at
        // height 0, where scaling leaves it.
        AddSide(vertices, indices, new(0, -0.5f, 0), Vector3.UnitY, 0);
        for (var i = 0; i < vertices.Count; i++)
            vertices[i] = vertices[i] with { Position = vertices[i].Position * size };

        var mesh = new Mesh { Name = "Ground" };
        mesh.Set(vertices.ToArray(), indices.ToArray());
        return mesh;
    }

    private static void AddSide(List<Vertex> vertices, List<ushort> indices, Vector3 center, Vector3 normal, uint bone)
    {
        // An up direction parallel to the normal would give a cross product of zero and a side
        // without area, so the top and bottom use z.
        var up = normal.Y == 0 ? Vector3.UnitY : Vector3.UnitZ;
        var right = Vector3.Cross(up, -normal);
        var first = vertices.Count;
        foreach (var (x, y) in new[] { (-1, -1), (-1, 1), (1, 1), (1, -1) })
            vertices.Add(new()
            {
                Position = center + (normal + right * x + up * y) / 2,
                Normal = normal,
                Uv = new((x + 1) / 2f, (y + 1) / 2f),
                Color = uint.MaxValue,
                Bones = bone,
                Weights = 255,
            });
        // Corners count from the side's first vertex. A storey takes 24 vertices, so ushort
        // indices suffice for 2730 storeys.
        foreach (var corner in new[] { 0, 1, 2, 0, 2, 3 })
            indices.Add((ushort)(first + corner));
    }
}
