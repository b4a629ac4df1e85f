namespace Engine;

/// <summary>Game time, which the scale speeds up and long gaps hold back, and real time as the frames told it.</summary>
public static class Clock
{
    /// <summary>Seconds of game time in a fixed step, at every scale.</summary>
    public const float StepLength = 0.033f;

    private const double LongestGap = 10 * (double)StepLength; // seconds of real time that a frame makes up for

    // Seconds. A moment that is missed by rounding alone counts as come.
    private const double Tolerance = 1e-6;

    private static double _frameTime, _stepTime, _sceneStart, _realTime;
    private static float _frameDelta, _scale = 1;

    public static float Now => (float)Time;

    /// <summary>For moments that must fall on the same step however long the game has run.</summary>
    public static double PreciseNow => Time;

    public static float Delta => InFixedStep ? StepLength : _frameDelta;

    /// <summary>Game time since the scene was loaded.</summary>
    public static float SceneTime => (float)(Time - _sceneStart);

    public static float RealNow => (float)_realTime;

    public static float RealDelta { get; private set; }

    public static int FrameCount { get; private set; }

    public static bool InFixedStep { get; private set; }

    /// <summary>Seconds of game time in a real second.</summary>
    public static float Scale
    {
        get => _scale;
        set
        {
            if (float.IsFinite(value) && value >= 0)
                _scale = value;
        }
    }

    internal static double Time => InFixedStep ? _stepTime : _frameTime;

    internal static double RealTime => _realTime;

    internal static bool HasCome(double time, bool isReal) => time <= (isReal ? _realTime : Time) + Tolerance;

    internal static void BeginFrame(float realSeconds)
    {
        RealDelta = float.IsFinite(realSeconds) ? Math.Max(0, realSeconds) : 0;
        _realTime += RealDelta;

        // What a long gap leaves out is lost to game time as a whole, so steps and frames never drift apart.
        var game = Math.Min(RealDelta, LongestGap) * _scale;
        _frameTime += game;
        _frameDelta = (float)game;
        FrameCount++;
    }

    /// <summary>Enters the next fixed step that is due, or leaves the last one.</summary>
    internal static bool NextStep()
    {
        InFixedStep = _stepTime + StepLength <= _frameTime + Tolerance;
        if (InFixedStep)
            _stepTime += StepLength;

        return InFixedStep;
    }

    /// <summary>Leaves the step that was just entered, and takes the rest of the frame back: nothing piles up.</summary>
    internal static void PutOffStep()
    {
        InFixedStep = false;
        _stepTime -= StepLength;
        _frameTime = Math.Max(_stepTime, _frameTime - _frameDelta);
    }

    internal static void BeginScene() => _sceneStart = _frameTime;

    internal static void Reset()
    {
        _frameTime = _stepTime = _sceneStart = _realTime = 0;
        _frameDelta = RealDelta = 0;
        _scale = 1;
        FrameCount = 0;
        InFixedStep = false;
    }
}
