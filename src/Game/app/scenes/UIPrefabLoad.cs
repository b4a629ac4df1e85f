namespace Meridel;

/// <summary>Flags through which scripts and the scene loads wait for each other.</summary>
public static class UIPrefabLoad
{
    /// <summary>The script has preloaded the scene's panels.</summary>
    public static bool loadComplete;
    /// <summary>Holds the way into the city until the player's data are there.</summary>
    public static bool WaitInitClientData;
    /// <summary>Frames that a bundle load waits before it looks at its request.</summary>
    public static int DelayLoad;
}
