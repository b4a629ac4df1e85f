namespace Meridel.Content;

/// <summary>A point of a mesh.</summary>
internal readonly record struct Corner(Vector3 Position, Vector3 Normal, Vector2 Uv, int Bone);

/// <summary>One solid where it sits in its model. All solids are convex.</summary>
internal sealed class Block(ShapeRecipe shape, Corner[] corners, int[] triangles)
{
    // Metres below the surface. No measure of a recipe is so odd, so rounding never decides.
    private const float Depth = 0.00137f;

    private readonly Plane[] _faces = [.. triangles.Chunk(3).Select(triangle => Plane.CreateFromVertices(
        corners[triangle[0]].Position, corners[triangle[1]].Position, corners[triangle[2]].Position))];

    public ShapeRecipe Shape => shape;
    public Corner[] Corners => corners;

    public Block Moved(Func<Corner, Corner> move) => new(shape, [.. corners.Select(move)], triangles);

    /// <summary>Without those that lie inside another block for good: nobody would see them, but all would cost time.</summary>
    public IEnumerable<int> VisibleTriangles(List<Block> model)
    {
        var covers = model.FindAll(other => other != this && other.CanCover(this));
        return triangles.Chunk(3).Where(triangle => !covers.Exists(other => Holds(other, triangle))).SelectMany(triangle => triangle);
    }

    private bool CanCover(Block other) =>
        shape.Form is not ("sheet" or "disc") && shape.Node == other.Shape.Node && corners[0].Bone == other.Corners[0].Bone;

    private bool Holds(Block cover, int[] triangle) => Array.TrueForAll(triangle, corner => cover.Holds(corners[corner].Position));

    private bool Holds(Vector3 point) => Array.TrueForAll(_faces, face => Plane.DotCoordinate(face, point) < -Depth);
}
