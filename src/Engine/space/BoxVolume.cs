/*
 * Answers rays, distances and overlaps from a cached world-space box, which Shape rebuilds when
 * Bounds is read after a move or resize; a cell query does that read for what has moved.
 */
namespace Engine;

public sealed class BoxVolume : Volume
{
    private BoxShape _shape;

    [Stored]
    public Vector3 Size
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

    internal override bool Overlaps(in RoundShape round) => round.Overlaps(_shape);

    internal override bool Overlaps(in BoxShape box) => _shape.Overlaps(box);

    private protected override Bounds Shape(Vector3 center, Axes axes)
    {
        // Half the size, sign dropped: -4 at scale 3 reaches 6 each way.
        _shape = new BoxShape(center, axes, Vector3.Abs(Size) * axes.Scale / 2);
        return _shape.Bounds;
    }
}
