namespace Engine;

/// <summary>All points nearer than a radius to a line from one end to the other: a capsule, or a sphere when the ends meet.</summary>
internal readonly struct RoundShape(Vector3 low, Vector3 high, float radius)
{
    private Vector3 Low => low;

    private Vector3 High => high;

    private float Radius => radius;

    public Bounds Bounds => new((low + high) / 2, Vector3.Abs(high - low) / 2 + new Vector3(radius));

    public float DistanceTo(Vector3 point) => MathF.Max(Vector3.Distance(point, OnLine(point)) - radius, 0);

    public bool Meets(in Ray ray, out float distance, out Vector3 normal)
    {
        distance = MathF.Min(ToSide(ray), MathF.Min(ToBall(ray, low), ToBall(ray, high)));
        normal = default;
        if (distance == float.PositiveInfinity)
            return false;

        var point = ray.Origin + distance * ray.Direction;
        normal = Vector3.Normalize(point - OnLine(point));
        return true;
    }

    public bool Overlaps(in RoundShape other)
    {
        // Where the two endless lines come nearest, then held between the ends of each.
        var (line, otherLine) = (high - low, other.High - other.Low);
        var across = Vector3.Cross(line, otherLine);
        var size = across.LengthSquared();
        var share = size > 1e-12f ? Vector3.Dot(Vector3.Cross(other.Low - low, otherLine), across) / size : 0;
        var there = other.OnLine(low + Math.Clamp(share, 0, 1) * line);
        return DistanceTo(there) <= other.Radius;
    }

    public bool Overlaps(in BoxShape box)
    {
        // Along the line the distance to a box falls, then rises: each round drops a third that cannot hold its least.
        const float Centimetre = 0.01f;
        var (from, to) = (low, high);
        for (var round = 0; round < 32 && Vector3.DistanceSquared(from, to) > Centimetre * Centimetre; round++)
        {
            var third = (to - from) / 3;
            var (first, second) = (box.DistanceTo(from + third), box.DistanceTo(to - third));
            if (MathF.Min(first, second) <= radius)
                return true;

            if (first < second)
                to -= third;
            else
                from += third;
        }

        return MathF.Min(box.DistanceTo(from), box.DistanceTo(to)) <= radius;
    }

    /// <summary>The nearest point between the two ends.</summary>
    private Vector3 OnLine(Vector3 point)
    {
        var line = high - low;
        var length = line.LengthSquared();
        return length > 0 ? low + Math.Clamp(Vector3.Dot(point - low, line) / length, 0, 1) * line : low;
    }

    private float ToBall(in Ray ray, Vector3 center)
    {
        var way = center - ray.Origin;
        var along = Vector3.Dot(way, ray.Direction);
        var aside = (way - along * ray.Direction).LengthSquared();
        return along >= 0 && aside < radius * radius
            ? along - MathF.Sqrt(radius * radius - aside)
            : float.PositiveInfinity;
    }

    /// <summary>The ray meets the tube between the ends.</summary>
    private float ToSide(in Ray ray)
    {
        var line = high - low;
        var length = line.Length();
        if (length == 0)
            return float.PositiveInfinity;

        // Seen along the tube it is a circle, and the ray a line beside it.
        var up = line / length;
        var way = ray.Origin - low;
        var wayUp = Vector3.Dot(way, up);
        var directionUp = Vector3.Dot(ray.Direction, up);
        var flatWay = way - wayUp * up;
        var flatDirection = ray.Direction - directionUp * up;

        var a = flatDirection.LengthSquared();
        var b = Vector3.Dot(flatWay, flatDirection);
        var root = b * b - a * (flatWay.LengthSquared() - radius * radius);
        if (a < 1e-12f || root < 0)
            return float.PositiveInfinity;

        var distance = (-b - MathF.Sqrt(root)) / a;
        var height = wayUp + distance * directionUp;
        return distance >= 0 && height >= 0 && height <= length ? distance : float.PositiveInfinity;
    }
}
