namespace Engine;

public static class MainThread
{
    public static bool IsCurrent => throw null!;
    public static void Post(Action work) => throw null!;
}
