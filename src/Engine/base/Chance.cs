namespace Engine;

/// <summary>The engine's random numbers, seeded by the world.</summary>
public static class Chance
{
    public static float Range(float low, float high) => throw null!;
    public static int Index(int count) => throw null!;
    internal static void Seed(int seed) => throw null!;
}
