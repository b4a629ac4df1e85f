namespace Meridel;

/// <summary>
/// The log. The static calls work from any thread, also before <see cref="Init"/> and after
/// <see cref="Release"/>, when lines go straight to the engine's console.
/// </summary>
public sealed partial class Repo
{
    private static int _mainThreadId;

    /// <summary>Shown and cleared by the debug console.</summary>
    public string m_AccountName = "";
    public string DeviceId = "", DeviceName = "", DeviceMemery = "";

    /// <summary>None before <see cref="Init"/> and after <see cref="Release"/>.</summary>
    public static Repo? I { get; private set; }

    public static bool IsPhone10;
    public static bool IsIphoneX => false;
    public static bool IsMainThread => Environment.CurrentManagedThreadId == _mainThreadId;

    /// <summary>Written at the head of a dated log file.</summary>
    public string GameVersion { get; set; } = "";

    public void Init()
    {
        if (I is not null)
            Release();

        I = this;
        _mainThreadId = Environment.CurrentManagedThreadId;
        ReadDevice();
        AddLogSwitch(ELogType.Exception, (uint)(EOutputType.ToEditor | EOutputType.ToNet | EOutputType.ToScreen));
        EngineLog.Written += exceptionHandler;
    }

    public static void Release()
    {
        if (I is null)
            return;

        EngineLog.Written -= I.exceptionHandler;
        I = null;
    }

    /// <summary>Does nothing: only an editor has such a bar.</summary>
    public static void DisplayProgressBar(string title, string info, float progress) { }

    private void ReadDevice()
    {
        try
        {
            DeviceId = Device.Id;
            DeviceName = Device.Name;
            DeviceMemery = Device.MemoryMb + "MB";
            IsPhone10 = DeviceName.Contains("iphone10", StringComparison.OrdinalIgnoreCase);
        }
        catch (Exception e)
        {
            EngineLog.Write(LogKind.Warning, $"Repo data.\n{e}");
        }
    }
}
