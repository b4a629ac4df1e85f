namespace Engine;

/// <summary>
/// A small mesh as plain triangles, moved here in place of on the graphics card. A hail of arrows is then one item,
/// not one each.
/// </summary>
internal static class LooseMesh
{
    /// <summary>Above this, moving the corners costs more than an item of its own.</summary>
    private const int MostCorners = 360;

    public static bool Suits(Drawable drawable) =>
        drawable.Model is { Indices.Length: <= MostCorners } && drawable.BonesPerVertex <= 1;

    public static void Write(Drawable drawable, RenderListBuilder list, ref DrawItem item)
    {
        var mesh = drawable.Model!;
        var pose = drawable.Pose;
        var vertices = mesh.Vertices;
        var indices = mesh.Indices;
        (item.First, item.Count) = (list.TriangleCount, indices.Length);
        var into = list.AddTriangles(indices.Length);
        for (var i = 0; i < into.Length; i++)
        {
            ref var corner = ref into[i];
            corner = vertices[indices[i]];
            ref readonly var matrix = ref pose[Math.Min((byte)corner.Bones, pose.Length - 1)];
            corner.Position = Vector3.Transform(corner.Position, matrix);
            corner.Normal = Vector3.TransformNormal(corner.Normal, matrix);
        }
    }
}
