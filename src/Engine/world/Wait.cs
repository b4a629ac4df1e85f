using System.Diagnostics;

namespace Engine;

/// <summary>What a routine yields to wait for a moment. Null waits for the next frame.</summary>
public static class Wait
{
    public static readonly IWaitable FrameEnd = new Moment(RoutineWait.FrameEnd), FixedStep = new Moment(RoutineWait.FixedStep);

    private static readonly Stack<TimedWait> Spare = new();

    /// <summary>Of game time, at least until the next frame. Yield it at once, never keep it: it is used again.</summary>
    public static IWaitable Seconds(float game) => Take(game, isReal: false);

    /// <summary>Of real time, at least until the next frame. Yield it at once, never keep it: it is used again.</summary>
    public static IWaitable RealSeconds(float real) => Take(real, isReal: true);

    /// <summary>The routine has taken the time over.</summary>
    internal static void GiveBack(TimedWait wait)
    {
        Debug.Assert(!Spare.Contains(wait), "A wait was kept and yielded twice");
        Spare.Push(wait);
    }

    private static TimedWait Take(float seconds, bool isReal)
    {
        if (!Spare.TryPop(out var wait))
            wait = new TimedWait();

        wait.IsReal = isReal;
        wait.Until = (isReal ? Clock.RealTime : Clock.Time) + seconds;
        return wait;
    }
}
