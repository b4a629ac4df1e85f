/*
 * Sums up running time from the server's timers, so that a fight can rest and go on from the same
 * frame.
 */
namespace Meridel.Server;

/// <summary>Counts the frames of a fight, while it runs.</summary>
internal sealed class BattleClock(Timers timers)
{
    private static readonly TimeSpan FrameLength = TimeSpan.FromMilliseconds(33);

    private TimeSpan _before; // the last rest
    private TimeSpan? _since;

    public TimeSpan Elapsed => _before + (timers.Now - _since ?? TimeSpan.Zero);

    public int Frame => FrameAt(Elapsed);

    public bool IsRunning
    {
        get => _since is not null;
        set
        {
            // Must precede the change of _since, which Elapsed reads. Setting the same value again
            // loses no time.
            _before = Elapsed;
            _since = value ? timers.Now : null;
        }
    }

    public static int FrameAt(TimeSpan time) => (int)(time.Ticks / FrameLength.Ticks);

    public static TimeSpan TimeOf(int frame) => new(frame * FrameLength.Ticks);
}
