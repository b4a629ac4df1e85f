namespace Engine;

/// <param name="Normal">Out of the surface, length 1.</param>
/// <param name="Distance">Metres from the ray's origin.</param>
public record struct RayHit(Volume Volume, Vector3 Point, Vector3 Normal, float Distance);

/// <summary>Finds the volumes of running components, where they stand at this moment.</summary>
public static class Space
{
    private static Entry[] _entries = new Entry[256];
    private static int _count;

    /// <summary>The nearest volume that a ray enters. One in which it starts is never reported.</summary>
    public static bool CastRay(Ray ray, out RayHit hit, float length = float.PositiveInfinity, int layers = Layers.ForRays, bool triggers = true)
    {
        hit = default;
        var scale = ray.Direction.Length();
        if (!(scale > 0 && float.IsFinite(scale) && length > 0))
            return false;

        ray.Direction /= scale;
        foreach (ref var entry in _entries.AsSpan(0, _count))
        {
            if ((layers & 1 << entry.Node.Layer) == 0)
                continue;

            entry.Follow();

            // Most volumes are too far aside for a closer look.
            var way = entry.Center - ray.Origin;
            var along = MathF.Min(MathF.Max(Vector3.Dot(way, ray.Direction), 0), length);
            if ((way - along * ray.Direction).LengthSquared() > entry.Reach * entry.Reach)
                continue;

            var volume = entry.Volume;
            if ((triggers || !volume.IsTrigger)
                && volume.Meets(ray, out var distance, out var normal)
                && distance <= length
                && volume.DistanceTo(ray.Origin) > 0)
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
        foreach (ref var entry in _entries.AsSpan(0, _count))
        {
            if ((layers & 1 << entry.Node.Layer) == 0)
                continue;

            entry.Follow();
            if (Vector3.Distance(entry.Center, center) <= entry.Reach + radius && entry.Volume.DistanceTo(center) <= radius)
                return true;
        }

        return false;
    }

    internal static void Add(Volume volume)
    {
        if (_count == _entries.Length)
            Array.Resize(ref _entries, 2 * _count);

        volume.Index = _count;
        _entries[_count++] = new Entry(volume);
    }

    internal static void Remove(Volume volume)
    {
        ref var last = ref _entries[--_count];
        last.Volume.Index = volume.Index;
        _entries[volume.Index] = last;
        last = default;
        volume.Index = -1;
    }

    /// <summary>The volume's size has changed.</summary>
    internal static void Forget(Volume volume)
    {
        if (volume.Index >= 0)
            _entries[volume.Index].Stamp = -1;
    }

    /// <summary>What sorts a volume out, side by side in memory.</summary>
    private struct Entry(Volume volume)
    {
        public readonly Node Node = volume.Node;
        public readonly Volume Volume = volume;
        public Vector3 Center;
        public float Reach; // from the centre to the farthest point
        public int Stamp = -1;

        /// <summary>Catches up with the node's moves.</summary>
        public void Follow()
        {
            var stamp = Node.PoseStamp;
            if (stamp == Stamp)
                return;

            var bounds = Volume.Bounds;
            (Stamp, Center, Reach) = (stamp, bounds.Center, bounds.Extents.Length());
        }
    }
}
