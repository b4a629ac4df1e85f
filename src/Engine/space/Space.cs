namespace Engine;

/// <param name="Normal">Out of the surface, length 1.</param>
/// <param name="Distance">Metres from the ray's origin.</param>
public record struct RayHit(Volume Volume, Vector3 Point, Vector3 Normal, float Distance);

/// <summary>Finds the volumes of running components, where they stand at this moment.</summary>
public static class Space
{
    private static Volume[] _volumes = new Volume[256];
    private static int _count;

    /// <summary>The nearest volume that a ray enters. One in which it starts is never reported.</summary>
    public static bool CastRay(Ray ray, out RayHit hit, float length = float.PositiveInfinity, int layers = Layers.ForRays, bool triggers = true)
    {
        hit = default;
        var scale = ray.Direction.Length();
        if (!(scale > 0 && float.IsFinite(scale) && length > 0))
            return false;

        ray.Direction /= scale;
        for (var i = 0; i < _count; i++)
        {
            var volume = _volumes[i];
            if ((layers & 1 << volume.Node.Layer) == 0 || volume.IsTrigger && !triggers || !IsNear(volume, ray, length))
                continue;

            if (volume.Meets(ray, out var distance, out var normal) && distance <= length && volume.DistanceTo(ray.Origin) > 0)
            {
                hit = new RayHit(volume, ray.Origin + distance * ray.Direction, normal, distance);
                length = distance;
            }
        }

        return hit.Volume is not null;
    }

    /// <summary>A volume stands between the two points; one that holds the first does not count.</summary>
    public static bool IsBlocked(Vector3 from, Vector3 to, int layers) =>
        CastRay(new Ray(from, to - from), out _, Vector3.Distance(from, to), layers);

    public static bool TouchesSphere(Vector3 center, float radius, int layers)
    {
        for (var i = 0; i < _count; i++)
        {
            var volume = _volumes[i];
            if ((layers & 1 << volume.Node.Layer) == 0)
                continue;

            volume.Follow();
            if (volume.DistanceTo(center) <= radius)
                return true;
        }

        return false;
    }

    internal static void Add(Volume volume)
    {
        if (_count == _volumes.Length)
            Array.Resize(ref _volumes, 2 * _count);

        volume.Index = _count;
        _volumes[_count++] = volume;
    }

    internal static void Remove(Volume volume)
    {
        var last = _volumes[--_count];
        last.Index = volume.Index;
        _volumes[volume.Index] = last;
        _volumes[_count] = null!;
    }

    /// <summary>Sorts out cheaply most of what a ray cannot meet.</summary>
    private static bool IsNear(Volume volume, in Ray ray, float length)
    {
        var bounds = volume.Bounds;
        var way = bounds.Center - ray.Origin;
        var along = Math.Clamp(Vector3.Dot(way, ray.Direction), 0, length);
        return (way - along * ray.Direction).LengthSquared() <= bounds.Extents.LengthSquared();
    }
}
