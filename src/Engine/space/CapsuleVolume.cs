namespace Engine;

/// <summary>Upright along the node's y axis. The height includes both round ends.</summary>
public sealed class CapsuleVolume : Volume
{
    private RoundShape _shape;
    private float _radius, _height;

    public float Radius, Height;

    internal override bool Meets(in Ray ray, out float distance, out Vector3 normal) =>
        _shape.Meets(ray, out distance, out normal);

    internal override float DistanceTo(Vector3 point) => _shape.DistanceTo(point);

    private protected override bool HasNewSize() => Radius != _radius || Height != _height;

    private protected override Bounds Shape(in Matrix4x4 matrix)
    {
        _radius = Radius;
        _height = Height;
        var axes = new Axes(matrix);
        var center = Vector3.Transform(Center, matrix);
        var radius = MathF.Abs(Radius) * MathF.Max(axes.Scale.X, axes.Scale.Z);
        var half = MathF.Max(MathF.Abs(Height) * axes.Scale.Y / 2 - radius, 0) * axes.Y;
        _shape = new RoundShape(center - half, center + half, radius);
        return _shape.Bounds;
    }
}
