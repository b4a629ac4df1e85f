namespace Meridel;

/// <summary>The battle clock. It advances on fixed steps, and only while a room exists.</summary>
public static class TsTime
{
    private const float FightStart = 128; // seconds; no load takes that long

    // Tenths, so that slower speeds than normal have a place; 0 = paused.
    private static byte _timeScale = 10;
    private static float _deltaTime;
    private static float _timeSinceLevelLoad;

    public static float deltaTime => _deltaTime;
    public static float fixedDeltaTime => _deltaTime;
    public static float time => _timeSinceLevelLoad;
    public static float timeSinceLevelLoad => _timeSinceLevelLoad;
    public static float realtimeSinceStartup => _timeSinceLevelLoad;

    public static byte timeScale
    {
        get => (byte)(_timeScale / 10);
        set => _timeScale = unchecked((byte)(value * 10));
    }

    public static bool IsPause => _timeScale == 0;

    internal static int frameCount => Clock.FrameCount;

    /// <summary>A new battle begins at 0 and at normal speed.</summary>
    internal static void Init()
    {
        _timeScale = 10;
        _deltaTime = 0;
        _timeSinceLevelLoad = 0;
    }

    /// <summary>Games that keep together count on from the same number, since the size of a sum decides how it is rounded.</summary>
    internal static void BeginFight() => _timeSinceLevelLoad = FightStart;

    internal static void Update()
    {
        if (Room.Current is null)
            return;

        _deltaTime = Clock.Delta * _timeScale * 0.1f;
        _timeSinceLevelLoad += _deltaTime;
    }
}
