using System.Diagnostics.CodeAnalysis;

namespace Meridel.Server;

/// <summary>Work for later, in order of its time.</summary>
internal sealed class Timers(TimeProvider clock)
{
    private const int LongestWait = 1000; // ms

    private readonly long _start = clock.GetTimestamp();
    private readonly PriorityQueue<Action, (TimeSpan, long)> _waiting = new();
    private long _count;

    /// <summary>Since the server was started.</summary>
    public TimeSpan Now => clock.GetElapsedTime(_start);

    /// <summary>Milliseconds until something is due.</summary>
    public int Wait => _waiting.TryPeek(out _, out var next) ? (int)Math.Clamp((next.Item1 - Now).TotalMilliseconds + 1, 0, LongestWait) : LongestWait;

    public void After(TimeSpan delay, Action work) => _waiting.Enqueue(work, (Now + delay, _count++));

    public bool TryTake([NotNullWhen(true)] out Action? work)
    {
        work = null;
        return _waiting.TryPeek(out _, out var next) && next.Item1 <= Now && _waiting.TryDequeue(out work, out _);
    }
}
