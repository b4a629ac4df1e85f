using System.Diagnostics.CodeAnalysis;

namespace Meridel.Server;

/// <summary>The server's clock, and the alarms that are set, in order of their time.</summary>
internal sealed class Timers(TimeProvider clock)
{
    private const int LongestWait = 1000; // ms

    private readonly long _start = clock.GetTimestamp();
    private readonly SortedSet<Entry> _waiting = [];
    private long _count;

    /// <param name="Number">Of two with the same time, the one that was set first rings first.</param>
    public sealed record Entry(TimeSpan Time, long Number, Action Work) : IComparable<Entry>
    {
        public int CompareTo(Entry? other) => (Time, Number).CompareTo((other!.Time, other.Number));
    }

    /// <summary>Since the server was started.</summary>
    public TimeSpan Now => clock.GetElapsedTime(_start);

    public DateTimeOffset Date => clock.GetUtcNow();

    /// <summary>Milliseconds until something is due.</summary>
    public int Wait =>
        _waiting.Min is { } next ? (int)Math.Clamp(Math.Ceiling((next.Time - Now).TotalMilliseconds), 0, LongestWait) : LongestWait;

    public Entry After(TimeSpan delay, Action work)
    {
        var entry = new Entry(Now + delay, _count++, work);
        _waiting.Add(entry);
        return entry;
    }

    public void Cancel(Entry entry) => _waiting.Remove(entry);

    public bool TryTake([NotNullWhen(true)] out Action? work)
    {
        work = _waiting.Min is { } next && next.Time <= Now && _waiting.Remove(next) ? next.Work : null;
        return work is not null;
    }
}
