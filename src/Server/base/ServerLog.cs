namespace Meridel.Server;

/// <summary>Every message and request. Bodies stay out of it: they hold secrets.</summary>
internal sealed class ServerLog
{
    private const int MostKept = 10_000;

    private readonly Lock _gate = new();
    private readonly Queue<Entry> _entries = new();

    /// <param name="What">As in "got 20014", "sent 25017" or "GET /servers".</param>
    /// <param name="Length">Bytes of the body.</param>
    public readonly record struct Entry(DateTimeOffset Time, string Connection, string What, int Length)
    {
        public override string ToString() => $"{Time:HH:mm:ss.fff} {Connection}: {What}, {Length} bytes";
    }

    public event Action<string>? Written;

    /// <summary>The newest ones, oldest first. Any thread may ask.</summary>
    public Entry[] Entries
    {
        get
        {
            lock (_gate)
                return [.. _entries];
        }
    }

    public void Add(string connection, string what, int length)
    {
        var entry = new Entry(TimeProvider.System.GetLocalNow(), connection, what, length);
        lock (_gate)
        {
            if (_entries.Count == MostKept)
                _entries.Dequeue();

            _entries.Enqueue(entry);
        }

        Written?.Invoke(entry.ToString());
    }
}
