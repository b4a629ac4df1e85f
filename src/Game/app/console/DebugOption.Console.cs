namespace Meridel;

/// <summary>The pages of the console.</summary>
public enum DebugInfoMode { DebugHome, Log, Net, System, Fight, DebugInfoMax }

// Whether the console is open and what it shows, and the gesture of several fingers that opens it.
public static partial class DebugOption
{
    private const int _MaxFingerCount = 5;
    private const float LeastTouchGap = 0.2f; // seconds

    private static readonly string[] PageNames = ["DebugHome", "Log", "Net", "System", "Fight"];

    private static bool _useHotKey;
    private static int _lastFingerCount; // touches of the gesture so far
    private static float? _fLastTime;

    /// <summary>The console draws nothing, though it is open.</summary>
    public static bool hideDebugGUI;
    /// <summary>The page, a <see cref="DebugInfoMode"/>.</summary>
    public static int infoMode;
    /// <summary>Windows; else a few lines over the game.</summary>
    public static bool isBigWindow = true;

    /// <summary>The console is open.</summary>
    public static bool useHotKey
    {
        get => _useHotKey;
        set
        {
            _useHotKey = value;
            if (value)
                hideDebugGUI = false;
        }
    }

    public static int DebugInfoMax => (int)DebugInfoMode.DebugInfoMax;

    /// <summary>None: no gesture counts. A new one begins the gesture anew.</summary>
    internal static ConsoleCode? Code
    {
        get;
        set
        {
            field = value;
            _lastFingerCount = 0;
            _fLastTime = null;
        }
    }

    public static string DebugInfoModeToString(DebugInfoMode eMode) => (uint)eMode < PageNames.Length ? PageNames[(int)eMode] : "";

    public static bool isInfoMode(DebugInfoMode mode) => _useHotKey && infoMode == (int)mode;

    /// <summary>The very first touch only starts the clock.</summary>
    public static void OnTouch(int fingerCount)
    {
        if (fingerCount < 1 || _useHotKey || Code is not { } code)
            return;

        _fLastTime ??= Clock.Now;
        if (Clock.Now - _fLastTime <= LeastTouchGap)
            return;

        _fLastTime = Clock.Now;
        _lastFingerCount = fingerCount == code.Fingers[_lastFingerCount] ? _lastFingerCount + 1 : 0;
        if (_lastFingerCount < _MaxFingerCount)
            return;

        _lastFingerCount = 0;
        useHotKey = true;
    }
}
