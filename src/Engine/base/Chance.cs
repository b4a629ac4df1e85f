namespace Engine;

/// <summary>The engine's random numbers, seeded by the world.</summary>
public static class Chance
{
    private static Random _random = new(), _forShow = new();

    /// <summary>Both ends may come.</summary>
    public static float Range(float low, float high) => low + (high - low) * _random.NextSingle();

    /// <summary>From 0 to below the count; 0 for an empty list. Where nothing is to choose, no number is drawn.</summary>
    public static int Index(int count) => count > 1 ? _random.Next(count) : 0;

    // For what is only heard or seen. How often that draws depends on real time, and must not change what logic draws next.
    public static float RangeForShow(float low, float high) => low + (high - low) * _forShow.NextSingle();

    public static int IndexForShow(int count) => count > 0 ? _forShow.Next(count) : 0;

    /// <summary>0 gives other numbers in each run.</summary>
    public static void Seed(int seed)
    {
        _random = seed == 0 ? new Random() : new Random(seed);
        _forShow = seed == 0 ? new Random() : new Random(seed);
    }
}
