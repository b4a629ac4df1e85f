/*
 * Measures a box against points, rays and other boxes. Points and rays are first turned into
 * coordinates along the box's own axes, where it reaches from -half to half. Overlaps instead
 * compares the reach of both boxes along up to 15 directions and stops at the first gap.
 */
namespace Engine;

/// <summary>A turned box.</summary>
internal readonly struct BoxShape(Vector3 center, Axes axes, Vector3 half)
{
    /// <summary>
    /// Another box's constructor parameters can't be reached, so ShowsGap needs this.
    /// </summary>
    private Vector3 Center => center;

    public Bounds Bounds => new(
        center, Vector3.Abs(axes.X) * half.X + Vector3.Abs(axes.Y) * half.Y + Vector3.Abs(axes.Z) * half.Z);

    /// <summary>
    /// Only what lies beyond the faces counts: with half (1, 1, 1), a point at (4, 5, 0) is 5 away,
    /// and one inside 0.
    /// </summary>
    public float DistanceTo(Vector3 point) =>
        Vector3.Max(Vector3.Abs(axes.Along(point - center)) - half, Vector3.Zero).Length();

    /// <summary>Two boxes that are apart show a gap when seen along one of their faces, or along an edge of each.</summary>
    public bool Overlaps(in BoxShape other)
    {
        for (var i = 0; i < 3; i++)
        {
            if (ShowsGap(other, Axis(i)) || ShowsGap(other, other.Axis(i)))
                return false;

            for (var j = 0; j < 3; j++)
            {
                // Parallel edges give a zero vector, which shows no gap; the face directions
                // decide then.
                if (ShowsGap(other, Vector3.Cross(Axis(i), other.Axis(j))))
                    return false;
            }
        }

        return true;
    }

    /// <summary>
    /// The distance counts in lengths of ray.Direction, and is 0 from inside. The out values mean
    /// something only when this returns true.
    /// </summary>
    public bool Meets(in Ray ray, out float distance, out Vector3 normal)
    {
        var origin = axes.Along(ray.Origin - center);
        var direction = axes.Along(ray.Direction);
        var leaves = float.PositiveInfinity;
        var side = 0;
        (distance, normal) = (0, default);
        for (var i = 0; i < 3; i++)
        {
            if (direction[i] == 0)
            {
                if (MathF.Abs(origin[i]) > half[i])
                    return false;

                continue;
            }

            // From -3 in direction 1 with half 1, the ray enters at 2 and leaves at 4.
            var toNear = (-half[i] * MathF.Sign(direction[i]) - origin[i]) / direction[i];
            if (toNear > distance)
                (distance, side) = (toNear, i);

            leaves = MathF.Min(leaves, (half[i] * MathF.Sign(direction[i]) - origin[i]) / direction[i]);
        }

        // Leaving one pair of faces before entering another is a miss; so is a box behind, where
        // leaves is negative.
        if (distance > leaves)
            return false;

        normal = -MathF.Sign(direction[side]) * Axis(side);
        return true;
    }

    private Vector3 Axis(int index) => index switch { 0 => axes.X, 1 => axes.Y, _ => axes.Z };

    private float ReachAlong(Vector3 direction) => Vector3.Dot(Vector3.Abs(axes.Along(direction)), half);

    private bool ShowsGap(in BoxShape other, Vector3 direction) =>
        MathF.Abs(Vector3.Dot(other.Center - center, direction)) > ReachAlong(direction) + other.ReachAlong(direction) + 1e-6f;
}
