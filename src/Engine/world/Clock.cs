namespace Engine;

public static class Clock
{
    /// <summary>Seconds of game time in a fixed step, at every scale.</summary>
    public const float StepLength = 0.033f;
    public static float Now => throw null!;
    public static float Delta => throw null!;
    public static float SceneTime => throw null!;
    public static float RealNow => throw null!;
    public static float RealDelta => throw null!;
    public static int FrameCount => throw null!;
    public static bool InFixedStep => throw null!;
    public static float Scale { get; set; } = 1;
}
