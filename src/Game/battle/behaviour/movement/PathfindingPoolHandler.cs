namespace Meridel;

/// <summary>Lets go of the spare paths, so that none outlives its battle or the game.</summary>
public static class PathfindingPoolHandler
{
    public static void StartUp() => ClearPool();

    public static void ShutDown() => ClearPool();

    public static void ClearPool() => PathGrid.ClearPools();
}
