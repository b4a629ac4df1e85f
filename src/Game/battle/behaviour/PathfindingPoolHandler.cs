namespace Meridel;

/// <summary>Lets go of the paths that the last battle left behind.</summary>
public static class PathfindingPoolHandler
{
    public static void StartUp() { }

    public static void ShutDown() { }

    public static void ClearPool() { }
}
