/*
 * Draws a mesh either rigidly with its node or bent by bones. Measure computes one matrix per bone
 * into the shared pose array and derives the bounds from it; Write later copies that array into
 * the render list, so Measure must have run for the current bone count.
 */
namespace Engine;

/// <summary>A mesh whose vertices follow bones; without bones it moves with its node.</summary>
public sealed class SkinDrawable : Drawable
{
    public Mesh? Mesh;
    public Node[] Bones = [];

    private Matrix4x4[] _pose = [];

    internal override int BonesPerVertex => BoneCount == 0 ? 0 : Mesh!.BonesPerVertex;
    internal override Mesh? Model => Mesh;
    internal override ReadOnlySpan<Matrix4x4> Pose => BoneCount == 0 ? base.Pose : _pose;

    /// <summary>
    /// Bones past the limit are ignored in pose, bounds and drawing alike.
    /// </summary>
    private int BoneCount => Math.Min(Bones.Length, ShaderHead.MaxBones);

    private protected override bool Measure()
    {
        if (!Mesh.Exists() || Mesh.Indices.IsEmpty)
            return false;

        if (BoneCount == 0)
        {
            Bounds = Frustum.Moved(Mesh.Bounds, in Node.Matrix);
            return true;
        }

        if (_pose.Length != BoneCount)
            _pose = new Matrix4x4[BoneCount];

        var atRest = Mesh.BindPoses;
        for (var i = 0; i < _pose.Length; i++)
        {
            // A missing bone follows the drawable's own node, keeping later indices in place.
            ref readonly var bone = ref (Bones[i].Exists() ? Bones[i] : Node).Matrix;
            // The rest matrix applies first, then the bone's; without one, the bone's stands
            // alone.
            _pose[i] = i < atRest.Length ? atRest[i] * bone : bone;
        }

        // Each bone carries its own vertices, so the boxes follow every pose.
        var whole = Box.Empty;
        var boxes = Mesh.BoneBoxes;
        for (var i = 0; i < _pose.Length; i++)
            if (!boxes[i].IsEmpty)
                whole.Add(Frustum.Moved(boxes[i].Bounds, in _pose[i]));
        Bounds = whole.Bounds;
        return true;
    }

    internal override void Write(RenderListBuilder list, in Viewpoint view, ref DrawItem item)
    {
        item.Matrix = list.MatrixCount;
        // Three bones take four matrices: the node's at 0, poses at 1 to 3.
        item.MatrixCount = 1 + BoneCount;
        item.Count = Mesh!.Indices.Length;
        var matrices = list.AddMatrices(item.MatrixCount);
        matrices[0] = Node.Matrix;
        _pose.AsSpan(0, BoneCount).CopyTo(matrices[1..]);
    }
}
