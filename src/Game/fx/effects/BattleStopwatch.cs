namespace Meridel;

/// <summary>For work done once a frame, in which the battle may have made several steps or none.</summary>
internal struct BattleStopwatch
{
    private float _last;

    /// <summary>The battle is paused. Outside of one nothing is.</summary>
    public static bool IsPaused => Room.Current is not null && TsTime.IsPause;

    /// <summary>Seconds since the last call: of the battle, or of the engine where there is none.</summary>
    public float Lap()
    {
        var before = _last;
        _last = TsTime.time;

        // A new battle begins at 0.
        return Room.Current is null ? Clock.Delta : MathF.Max(_last - before, 0);
    }
}
