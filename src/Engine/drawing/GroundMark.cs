namespace Engine;

/// <summary>
/// A picture that lies flat around its node, 1 m wide and long. It is plain triangles, so all marks of one material and
/// order are drawn in one go.
/// </summary>
public sealed class GroundMark : Drawable
{
    public Color Color = Color.White;

    private protected override bool Measure()
    {
        Bounds = Frustum.Moved(new Bounds(Vector3.Zero, new(0.5f, 0, 0.5f)), in Node.Matrix);
        return true;
    }

    internal override void Write(RenderListBuilder list, in Viewpoint view, ref DrawItem item)
    {
        ref readonly var matrix = ref Node.Matrix;
        item.First = list.TriangleCount;
        item.Count = 6;
        new FacingQuads(Vector3.UnitY, Vector2.One).Write(
            list.AddTriangles(6), matrix.Translation, matrix.X.AsVector3() / 2, matrix.Z.AsVector3() / 2, default, Vertex.Pack(Color));
    }
}
