namespace Engine;

public static class Wait
{
    public static readonly IWaitable FrameEnd = null!, FixedStep = null!;
    public static IWaitable Seconds(float game) => throw null!;
    public static IWaitable RealSeconds(float real) => throw null!;
}
