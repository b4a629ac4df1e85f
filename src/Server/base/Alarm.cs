namespace Meridel.Server;

/// <summary>Rings once, at the time that it was last set to.</summary>
internal sealed class Alarm(Timers timers, Action ring)
{
    private Timers.Entry? _entry;

    public bool IsSet => _entry is not null;

    public void Set(TimeSpan delay)
    {
        Stop();
        _entry = timers.After(delay, () =>
        {
            _entry = null;
            ring();
        });
    }

    public void Stop()
    {
        if (_entry is not null)
            timers.Cancel(_entry);

        _entry = null;
    }
}
