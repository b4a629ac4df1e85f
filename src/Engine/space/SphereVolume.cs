namespace Engine;

/// <summary>Under uneven scales it stays round; the largest counts.</summary>
public sealed class SphereVolume : Volume
{
    private RoundShape _shape;
    private float _radius;

    public float Radius;

    internal override bool Meets(in Ray ray, out float distance, out Vector3 normal) =>
        _shape.Meets(ray, out distance, out normal);

    internal override float DistanceTo(Vector3 point) => _shape.DistanceTo(point);

    private protected override bool HasNewSize() => Radius != _radius;

    private protected override Bounds Shape(in Matrix4x4 matrix)
    {
        _radius = Radius;
        var axes = new Axes(matrix);
        var center = Vector3.Transform(Center, matrix);
        _shape = new RoundShape(center, center, MathF.Abs(Radius) * MathF.Max(axes.Scale.X, MathF.Max(axes.Scale.Y, axes.Scale.Z)));
        return _shape.Bounds;
    }
}
