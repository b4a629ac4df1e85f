namespace Meridel;

/// <summary>Switches for the people who look into a running game.</summary>
public static partial class DebugOption
{
    /// <summary>Off: every gate of the log is closed.</summary>
    public static bool isUseLog = true;
    public static bool showAllLog;
    /// <summary>Lines reach neither the file nor the list of recent lines.</summary>
    public static bool pauseLog;
    /// <summary>Lines go to "rtLog.txt" too.</summary>
    public static bool isWriteLog;

    public static bool displayLog = true, displayWarning = true, displayError = true;
    public static string traceLoad = "", traceType = "";

    public static bool isLocalNet, forceDisconnect;
    public static string szLoginIP = "", szCatalogIP = "";
    /// <summary>The network state to pretend: 0 none, 1 carrier, 2 local; -1 is the real one.</summary>
    public static int DebugNetworkStatus = -1;

    public static bool IsShowFps;

    /// <summary>Gives the players of the own or the other side the test skin.</summary>
    public static bool testMyFlag, testEnemyFlag;
    /// <summary>A base counts as alive until the server ends the battle.</summary>
    public static bool baseZeroLife = true;
}
