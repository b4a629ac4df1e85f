namespace Engine;

public enum Platform { Linux, Windows, Mac, Android, Ios }

public enum ScreenTurn { Portrait, LandscapeLeft, LandscapeRight }

public static class App
{
    public static int FrameRate = 30;
    public static bool KeepAwake, RunInBackground;
    public static event Action? Resized;
    public static string Version => throw null!;
    public static string PackageId => throw null!;
    public static Platform Platform => throw null!;
    public static Vector2 ScreenSize => throw null!;
    public static string PackageFolder => throw null!;
    public static string LiveFolder => throw null!;
    public static string PersistentFolder => throw null!;
    /// <summary>0 none, 1 carrier, 2 local.</summary>
    public static int Network => throw null!;
    public static void Quit() => Resized?.Invoke();
    public static void OpenLink(string address) => throw null!;
}
