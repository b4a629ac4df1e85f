namespace Engine;

/// <summary>Upright along the node's y axis. The height includes both round ends.</summary>
public sealed class CapsuleVolume : Volume
{
    private RoundShape _shape;

    [Stored]
    public float Radius
    {
        get;
        set
        {
            field = value;
            Resized();
        }
    }

    [Stored]
    public float Height
    {
        get;
        set
        {
            field = value;
            Resized();
        }
    }

    internal override bool Meets(in Ray ray, out float distance, out Vector3 normal) =>
        _shape.Meets(ray, out distance, out normal);

    internal override float DistanceTo(Vector3 point) => _shape.DistanceTo(point);

    internal override bool Overlaps(Volume other) => other.Overlaps(_shape);

    internal override bool Overlaps(in RoundShape round) => _shape.Overlaps(round);

    internal override bool Overlaps(in BoxShape box) => _shape.Overlaps(box);

    private protected override Bounds Shape(Vector3 center, Axes axes)
    {
        var radius = MathF.Abs(Radius) * MathF.Max(axes.Scale.X, axes.Scale.Z);
        var half = MathF.Max(MathF.Abs(Height) * axes.Scale.Y / 2 - radius, 0) * axes.Y;
        _shape = new RoundShape(center - half, center + half, radius);
        return _shape.Bounds;
    }
}
