namespace Engine;

public static class Quality
{
    public static IReadOnlyList<string> Names => throw null!;
    public static int Level { get => throw null!; set => throw null!; }
    public static int VSync { get => throw null!; set => throw null!; }
}
