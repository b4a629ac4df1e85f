using System.Runtime.CompilerServices;

namespace Engine;

/// <param name="Normal">Out of the surface, length 1.</param>
/// <param name="Distance">Metres from the ray's origin.</param>
public record struct RayHit(Volume Volume, Vector3 Point, Vector3 Normal, float Distance);

/// <summary>Finds the volumes of running components, where they stand at this moment.</summary>
public static class Space
{
    internal static readonly GroundCells Cells = new();

    /// <summary>The nearest volume that a ray enters. One in which it starts is never reported.</summary>
    public static bool CastRay(
        Ray ray, out RayHit hit, float length = float.PositiveInfinity, int layers = Layers.ForRays, bool triggers = true)
    {
        hit = default;
        var scale = ray.Direction.Length();
        if (!(scale > 0 && float.IsFinite(scale) && length > 0))
            return false;

        ray.Direction /= scale;
        var end = ray.Origin + MathF.Min(length, float.MaxValue) * ray.Direction;
        foreach (var place in Cells.Touching(Vector3.Min(ray.Origin, end), Vector3.Max(ray.Origin, end), layers))
        {
            var volume = VolumeAt(place);
            if ((triggers || !volume.IsTrigger)
                && !IsFarAside(Cells[place], ray)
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

    public static bool TouchesSphere(Vector3 center, float radius, int layers) =>
        TouchesSphere(center, radius, Cells.Touching(center - new Vector3(radius), center + new Vector3(radius), layers));

    /// <param name="places">Of all volumes that may be near, as the cells have given them.</param>
    internal static bool TouchesSphere(Vector3 center, float radius, ReadOnlySpan<int> places, bool movingToo = true)
    {
        foreach (var place in places)
        {
            var volume = VolumeAt(place);
            if ((movingToo || !volume.IsMoving) && volume.DistanceTo(center) <= radius)
                return true;
        }

        return false;
    }

    /// <summary>Metres to the nearest of these volumes, or the most that is asked for.</summary>
    internal static float DistanceToNearest(Vector3 point, ReadOnlySpan<int> places, float most)
    {
        foreach (var place in places)
        {
            // The boxes rule out most of a crowd.
            var footprint = Cells[place];
            var off = Vector3.Max(footprint.Low - point, point - footprint.High);
            if (off.X < most && off.Z < most)
                most = MathF.Min(VolumeAt(place).DistanceTo(point), most);
        }

        return most;
    }

    /// <summary>Nothing but volumes is filed in these cells.</summary>
    internal static Volume VolumeAt(int place) => Unsafe.As<Volume>(Cells[place].Owner);

    /// <summary>A long ray has a large box, and most of what that touches is not worth a closer look.</summary>
    private static bool IsFarAside(Footprint footprint, in Ray ray)
    {
        var half = (footprint.High - footprint.Low) / 2;
        var way = footprint.Low + half - ray.Origin;
        return (way - Vector3.Dot(way, ray.Direction) * ray.Direction).LengthSquared() > half.LengthSquared();
    }
}
