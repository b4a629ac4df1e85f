namespace Engine;

/// <summary>It stays round under uneven scales: the largest counts.</summary>
public sealed class SphereVolume : Volume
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

    internal override bool Meets(in Ray ray, out float distance, out Vector3 normal) =>
        _shape.Meets(ray, out distance, out normal);

    internal override float DistanceTo(Vector3 point) => _shape.DistanceTo(point);

    internal override bool Overlaps(Volume other) => other.Overlaps(_shape);

    internal override bool Overlaps(in RoundShape round) => _shape.Overlaps(round);

    internal override bool Overlaps(in BoxShape box) => _shape.Overlaps(box);

    private protected override Bounds Shape(Vector3 center, Axes axes)
    {
        var scale = MathF.Max(axes.Scale.X, MathF.Max(axes.Scale.Y, axes.Scale.Z));
        _shape = new RoundShape(center, center, MathF.Abs(Radius) * scale);
        return _shape.Bounds;
    }
}
