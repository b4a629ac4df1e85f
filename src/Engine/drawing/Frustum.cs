namespace Engine;

/// <summary>What a camera can see, as six planes that face inwards.</summary>
internal readonly struct Frustum
{
    private readonly Vector4 _left, _right, _bottom, _top, _near, _far;

    /// <param name="toScreen">View and projection; depth runs from 0 to 1.</param>
    public Frustum(in Matrix4x4 toScreen)
    {
        var columns = Matrix4x4.Transpose(toScreen);
        var (x, y, z, w) = (columns.X, columns.Y, columns.Z, columns.W);
        (_left, _right, _bottom, _top, _near, _far) = (w + x, w - x, w + y, w - y, z, w - z);
    }

    public bool Sees(in Bounds bounds) =>
        InFront(_left, in bounds) && InFront(_right, in bounds) && InFront(_bottom, in bounds)
        && InFront(_top, in bounds) && InFront(_near, in bounds) && InFront(_far, in bounds);

    /// <summary>The box along the world's axes that holds a moved and turned box.</summary>
    public static Bounds Moved(in Bounds bounds, in Matrix4x4 matrix)
    {
        var extents = Vector3.Abs(new(matrix.M11, matrix.M12, matrix.M13)) * bounds.Extents.X
            + Vector3.Abs(new(matrix.M21, matrix.M22, matrix.M23)) * bounds.Extents.Y
            + Vector3.Abs(new(matrix.M31, matrix.M32, matrix.M33)) * bounds.Extents.Z;
        return new(Vector3.Transform(bounds.Center, matrix), extents);
    }

    private static bool InFront(Vector4 plane, in Bounds bounds)
    {
        var normal = plane.AsVector3();
        return Vector3.Dot(normal, bounds.Center) + plane.W >= -Vector3.Dot(Vector3.Abs(normal), bounds.Extents);
    }
}
