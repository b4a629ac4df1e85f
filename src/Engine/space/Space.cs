namespace Engine;

public record struct RayHit(Volume Volume, Vector3 Point, Vector3 Normal, float Distance);

public static class Space
{
    public static bool CastRay(Ray ray, out RayHit hit, float length = float.PositiveInfinity, int layers = Layers.ForRays, bool triggers = true) => throw null!;
    public static bool IsBlocked(Vector3 from, Vector3 to, int layers) => throw null!;
    public static bool TouchesSphere(Vector3 center, float radius, int layers) => throw null!;
}
