using System.Net;

namespace Engine;

public enum Platform { Linux, Windows, Mac, Android, Ios }

public enum ScreenTurn { Portrait, LandscapeLeft, LandscapeRight }

/// <summary>The running program: its window, folders and end.</summary>
public static class App
{
    private static string? _dataFolder;

    public static int FrameRate = 30;

    /// <summary>For phones. A desktop in use stays awake, and goes on with the game behind other windows.</summary>
    public static bool KeepAwake, RunInBackground;

    /// <summary>The window has another size; ScreenSize is the new one.</summary>
    public static event Action? Resized;

    public static string Version => field ??= typeof(App).Assembly.GetName().Version!.ToString(3);

    public static string PackageId => "com.meridel.game";

    public static Platform Platform { get; } =
        OperatingSystem.IsWindows() ? Platform.Windows : OperatingSystem.IsMacOS() ? Platform.Mac : Platform.Linux;

    public static Vector2 ScreenSize { get; private set; }

    public static string PackageFolder { get; private set; } = Plain(AppContext.BaseDirectory);

    /// <summary>Resources, replays and stores of the players.</summary>
    public static string LiveFolder => Subfolder("live");

    /// <summary>What outlives an upgrade's clearing of the live folder.</summary>
    public static string PersistentFolder => Subfolder("persistent");

    /// <summary>0 none, 1 carrier, 2 local.</summary>
    public static int Network => NetworkState.Current;

    /// <summary>How often this machine has got or lost an address.</summary>
    public static int NetworkChanges => NetworkState.Changes;

    /// <summary>Whether this machine has the address at present.</summary>
    public static bool HasAddress(IPAddress address) => NetworkState.Has(address);

    internal static IFront? Front { get; private set; }

    internal static bool QuitAsked { get; private set; }

    /// <summary>Settings and everything that the game writes. Until the program names one, the user's own.</summary>
    internal static string DataFolder => _dataFolder ??= UsersFolder;

    /// <summary>For who names no other. To ask for it is an error where the user's home cannot be written.</summary>
    public static string UsersFolder => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create),
        "Meridel");

    /// <summary>The frame that runs still ends as any other.</summary>
    public static void Quit() => QuitAsked = true;

    /// <summary>Shows a page in the player's browser; false when that cannot be.</summary>
    public static bool OpenLink(string address)
    {
        // A file or program address from a server or script would start something on this machine.
        if (Uri.TryCreate(address, UriKind.Absolute, out var link) && link.Scheme is "http" or "https" or "mailto")
            return Front?.OpenLink(link) ?? false;

        EngineLog.Write(LogKind.Error, $"Link not opened, it is no web address: {address}");
        return false;
    }

    internal static void Start(WorldOptions options)
    {
        Front = options.Front;
        PackageFolder = Plain(options.PackageFolder);
        ScreenSize = options.Front.ScreenSize;
        UseDataFolder(options.DataFolder);
    }

    /// <summary>Settings written before belong to the old folder and are saved there.</summary>
    internal static void UseDataFolder(string folder)
    {
        folder = Plain(folder);
        if (folder == _dataFolder)
            return;

        Settings.Leave();
        _dataFolder = folder;
    }

    internal static void Resize(Vector2 size)
    {
        if (size == ScreenSize)
            return;

        ScreenSize = size;
        Guard.Call(static () => Resized?.Invoke());
    }

    /// <summary>The data folder stays: what the program stores while it ends belongs there too.</summary>
    internal static void Reset()
    {
        Front = null;
        QuitAsked = false;
        Resized = null;
        FrameRate = 30;
        KeepAwake = RunInBackground = false;
    }

    /// <summary>Whole, and without a separator at its end.</summary>
    private static string Plain(string folder) => Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder));

    private static string Subfolder(string name)
    {
        var folder = Path.Combine(DataFolder, name);
        Directory.CreateDirectory(folder);
        return folder;
    }
}
