namespace Engine;

/// <summary>A turned box.</summary>
internal readonly struct BoxShape(Vector3 center, Axes axes, Vector3 half)
{
    public Bounds Bounds => new(
        center, Vector3.Abs(axes.X) * half.X + Vector3.Abs(axes.Y) * half.Y + Vector3.Abs(axes.Z) * half.Z);

    public float DistanceTo(Vector3 point) =>
        Vector3.Max(Vector3.Abs(axes.Along(point - center)) - half, Vector3.Zero).Length();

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

            var toNear = (-half[i] * MathF.Sign(direction[i]) - origin[i]) / direction[i];
            if (toNear > distance)
                (distance, side) = (toNear, i);

            leaves = MathF.Min(leaves, (half[i] * MathF.Sign(direction[i]) - origin[i]) / direction[i]);
        }

        if (distance > leaves)
            return false;

        normal = -MathF.Sign(direction[side]) * (side == 0 ? axes.X : side == 1 ? axes.Y : axes.Z);
        return true;
    }
}
