namespace Meridel.Server;

/// <summary>Rings once, at the time that it was last set to.</summary>
internal sealed class Alarm(Timers timers, Action ring)
{
    private Timers.Entry? _entry;

    public void Set(TimeSpan delay)
    {
        Stop();
        _entry = timers.After(delay, ring);
    }

    public void Stop()
    {
        if (_entry is not null)
            timers.Cancel(_entry);

        _entry = null;
    }
}
