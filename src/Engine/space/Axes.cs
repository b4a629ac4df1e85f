namespace Engine;

/// <summary>A node's axes in the world, of length 1, and the scale along each.</summary>
internal readonly struct Axes
{
    public readonly Vector3 X, Y, Z, Scale;

    public Axes(in Matrix4x4 matrix)
    {
        X = new Vector3(matrix.M11, matrix.M12, matrix.M13);
        Y = new Vector3(matrix.M21, matrix.M22, matrix.M23);
        Z = new Vector3(matrix.M31, matrix.M32, matrix.M33);
        Scale = new Vector3(X.Length(), Y.Length(), Z.Length());
        X = Scale.X > 0 ? X / Scale.X : Vector3.Zero;
        Y = Scale.Y > 0 ? Y / Scale.Y : Vector3.Zero;
        Z = Scale.Z > 0 ? Z / Scale.Z : Vector3.Zero;
    }

    /// <summary>Coordinates along the three axes.</summary>
    public Vector3 Along(Vector3 v) => new(Vector3.Dot(v, X), Vector3.Dot(v, Y), Vector3.Dot(v, Z));
}
