namespace Meridel;

/// <summary>
/// The folders that the game writes to. All that it needs lies under the live root. The persistent root has dated log
/// files, and is cleaned after an upgrade of the program.
/// </summary>
public static partial class PathTool
{
    /// <summary>Off: the persistent root serves for everything, and nothing is ever cleaned.</summary>
    public static bool isOpenFunction = true;

    public static string PersistencePath_Repo => TemporaryCachePath;
    public static string PersistencePath_REC => TemporaryCachePath;
    public static string PersistencePath_RES => TemporaryCachePath;
    public static string PersistencePath_Capture => TemporaryCachePath;
    public static string PersistencePath_Conn => TemporaryCachePath;
    public static string PersistencePath_Twitter => TemporaryCachePath;
    public static string PersistencePath_WebView => TemporaryCachePath;
    public static string PersistencePath_FBDown => TemporaryCachePath;
    public static string PersistencePath_User => TemporaryCachePath;

    private static string TemporaryCachePath => isOpenFunction ? App.LiveFolder : PersistentCachePath;
    private static string PersistentCachePath => App.PersistentFolder;
}
