/*
 * Answers rays, distances and overlaps from one cached world-space shape. Reading Bounds after a
 * move or resize runs Shape, which has the subclass build it in Round.
 */
namespace Engine;

/// <summary>All points within a radius of a line: a capsule, or a sphere when the line is a point.</summary>
public abstract class RoundVolume : Volume
{
    private RoundShape _shape;

    private protected RoundVolume() { }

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

    /// <summary>
    /// The other's kind is unknown here, so it takes this shape and tests it against its own.
    /// </summary>
    internal override bool Overlaps(Volume other) => other.Overlaps(_shape);

    internal override bool Overlaps(in RoundShape round) => _shape.Overlaps(round);

    internal override bool Overlaps(in BoxShape box) => _shape.Overlaps(box);

    private protected sealed override Bounds Shape(Vector3 center, Axes axes)
    {
        _shape = Round(center, axes);
        return _shape.Bounds;
    }

    /// <summary>
    /// Must apply the node's scale itself, as nothing scales the result later.
    /// </summary>
    private protected abstract RoundShape Round(Vector3 center, Axes axes);
}
