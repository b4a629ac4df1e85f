/*
 * Brings up the debug console and then reports device, screen and app values to two receivers.
 * Startup adds the DebugManager first, since the lines after it need a log to go to. LogSystemInfo
 * writes to the log only behind the switches, but hands its values to NativeSDKManager in every
 * case.
 */
namespace Meridel;

/// <summary>Starts the log and writes down what machine the game runs on.</summary>
public static class LogManager
{
    /// <summary>
    /// Indexed by App.Network, so 1 gives "Carrier". A value outside 0 to 2 would throw in
    /// LogSystemInfo.
    /// </summary>
    private static readonly string[] Reachability = ["NotReachable", "Carrier", "Local"];

    /// <summary>The first step of the start: the console's creation brings up the log.</summary>
    public static void Startup()
    {
        // Game.Instance must exist by now: the ! checks nothing, and a null would throw here.
        Game.Instance!.Node.Add<DebugManager>();
        LogSystemInfo();
    }

    public static void Shutdown() { }

    public static void LogSystemInfo()
    {
        var screen = App.ScreenSize;
        // IsSwitchOn, unlike the gate IsSDK, leaves no type behind for the next untyped line;
        // LogValue names SDK itself.
        if (Repo.IsLog && Repo.IsSwitchOn(ELogType.SDK))
        {
            LogValue("DeviceUniqueIdentifier", Device.Id);
            LogValue("DeviceType", Device.Kind);
            LogValue("DeviceModel", Device.Model);
            LogValue("DeviceName", Device.Name);
            LogValue("ProcessorType", Device.Processor);
            LogValue("SystemMemorySize", Device.MemoryMb);
            LogValue("GraphicsDeviceName", Device.GpuName);
            LogValue("GraphicsDeviceVersion", Device.GpuVersion);
            LogValue("GraphicsMemorySize", Device.GpuMemoryMb);
            LogValue("GraphicsShaderLevel", Device.ShaderLevel);
            LogValue("DataPath", AppContext.BaseDirectory);
            LogValue("PersistentDataPath", PathTool.PersistencePath_Repo);
            LogValue("TemporaryCachePath", App.LiveFolder);
            LogValue("StreamingAssetsPath", App.PackageFolder);
            LogValue("Application.internetReachability", Reachability[App.Network]);
            LogValue("Application.version", App.Version);
            LogValue("Screen Width", (int)screen.X);
            LogValue("Screen Height", (int)screen.Y);
        }

        var system = App.Platform switch
        {
            Platform.Android => "Android",
            Platform.Ios => "iOS",
            Platform.Windows => "Window",
            _ => "",
        };
        NativeSDKManager.SetSystemInfo("Processor", Device.Processor);
        NativeSDKManager.SetSystemInfo("PhysicMemory", $"{Device.MemoryMb}");
        NativeSDKManager.SetSystemInfo("AppVerison", App.Version);
        NativeSDKManager.SetSystemInfo("ScreenWidth", $"{(int)screen.X}");
        NativeSDKManager.SetSystemInfo("ScreenHeight", $"{(int)screen.Y}");
        // Asks only IsLog. With a log present, Repo still drops the line when the SDK switch is
        // off and showAllLog is not set.
        if (Repo.IsLog)
            LogValue("osName", system);
        NativeSDKManager.SetSystemInfo("OSName", system);
    }

    private static void LogValue(string name, object value) => Repo.Log(ELogType.SDK, $"{name}:{value}");
}
