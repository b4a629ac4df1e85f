namespace Engine;

public static class Layers
{
    /// <summary>All but layer 2, "IgnoreRays".</summary>
    public const int ForRays = ~(1 << 2);
    public static int Number(string name) => throw null!;
    public static int Mask(params ReadOnlySpan<string> names) => throw null!;
    /// <summary>Names by number, from project.json.</summary>
    internal static void Define(IReadOnlyList<string> names) => throw null!;
}
