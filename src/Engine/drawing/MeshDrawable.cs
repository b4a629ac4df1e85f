/*
 * Places one mesh by a single matrix, its node's; Measure must have returned true before Write,
 * which relies on a mesh being there.
 */
namespace Engine;

/// <summary>A stiff mesh that moves with its node.</summary>
public sealed class MeshDrawable : Drawable
{
    public Mesh? Mesh;

    internal override Mesh? Model => Mesh;

    private protected override bool Measure()
    {
        if (!Mesh.Exists() || Mesh.Indices.IsEmpty)
            return false;

        Bounds = Frustum.Moved(Mesh.Bounds, in Node.Matrix);
        return true;
    }

    internal override void Write(RenderListBuilder list, in Viewpoint view, ref DrawItem item)
    {
        // Taken before AddMatrices raises the count, so it is the new matrix's index.
        item.Matrix = list.MatrixCount;
        item.MatrixCount = 1;
        item.Count = Mesh!.Indices.Length;
        list.AddMatrices(1)[0] = Node.Matrix;
    }
}
