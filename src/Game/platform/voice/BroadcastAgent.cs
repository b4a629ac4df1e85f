namespace Meridel;

/// <summary>Broadcasts of the game's screen. This build has none.</summary>
public static class BroadcastAgent
{
    public static bool SupportBroadcast() => false;
    public static bool IsBroadcasting() => false;
    public static bool IsSearchingBroadcastService() => false;
    public static bool IsRecording() => false;
    public static void StartBroadcast(bool showCameraView, bool useMicrophone) { }
    public static void StopBroadcast() { }
}

/// <summary>The native library that would do it.</summary>
public static class BroadcastImpl
{
    public const string BroadcastDll = "rpbc";
}
