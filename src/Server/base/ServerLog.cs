using System.Collections.Concurrent;

namespace Meridel.Server;

/// <summary>Every message and request. Bodies stay out of it: they hold secrets. Any thread may use it.</summary>
internal sealed class ServerLog
{
    private const int MostKept = 10_000;
    private const int LongestLine = 1000; // characters

    private readonly Lock _gate = new();
    private readonly Queue<Entry> _entries = new();
    private BlockingCollection<Entry>? _unprinted;

    /// <param name="What">As in "got 20014", "sent 25017" or "GET /servers".</param>
    /// <param name="Length">Bytes of the body.</param>
    public readonly record struct Entry(DateTimeOffset Time, string Connection, string What, int Length)
    {
        public override string ToString() => $"{Time.ToLocalTime():HH:mm:ss.fff} {Connection}: {What}, {Length} bytes";
    }

    /// <summary>The newest ones, oldest first.</summary>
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
        var entry = new Entry(TimeProvider.System.GetUtcNow(), connection, AsOneLine(what), length);
        lock (_gate)
        {
            if (_entries.Count == MostKept)
                _entries.Dequeue();

            _entries.Enqueue(entry);
        }

        _unprinted?.TryAdd(entry);
    }

    /// <summary>On a thread of its own: a reader who falls behind misses lines, and holds nobody up.</summary>
    public void PrintTo(TextWriter output)
    {
        var unprinted = _unprinted = new BlockingCollection<Entry>(new ConcurrentQueue<Entry>(Entries), MostKept);
        new Thread(() =>
        {
            foreach (var entry in unprinted.GetConsumingEnumerable())
            {
                try
                {
                    output.WriteLine(entry);
                }
                catch (IOException)
                {
                    // The disk is full, and there may be room for a later line.
                }
            }
        })
        { IsBackground = true }.Start();
    }

    // Parts of it come from outside, and must neither forge a line nor command the terminal.
    private static string AsOneLine(string text)
    {
        text = text.Length > LongestLine ? text[..LongestLine] : text;
        return text.Any(char.IsControl) ? string.Concat(text.Select(letter => char.IsControl(letter) ? ' ' : letter)) : text;
    }
}
