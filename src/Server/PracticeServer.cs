using System.Collections.Concurrent;
using System.Diagnostics;

namespace Meridel.Server;

/// <summary>
/// Plays all the servers that the game talks to. One thread goes round: each connection gets a small share of a turn, with
/// due timers in between. So there is one state and no lock. Disk and HTTP are left to workers, who post what they have done.
/// </summary>
internal sealed class PracticeServer : IDisposable
{
    private const int LongestPump = 1000; // turns

    private static readonly TimeSpan Second = TimeSpan.FromSeconds(1), MostUnused = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan LongestEnd = TimeSpan.FromSeconds(5); // of a server, from closing its ports to its last file

    private readonly ConcurrentQueue<Action> _posted = new();
    private readonly Queue<Peer> _unflushed = new();
    private readonly WebServer _web;
    private readonly FolderLock _folder;
    private readonly Accounts _accounts;
    private readonly Battles _battles;
    private readonly Alarm _watch;

    /// <exception cref="System.Net.Sockets.SocketException">Another server has the port.</exception>
    public PracticeServer(ServerOptions options, TimeProvider? clock = null)
    {
        Options = options;
        Timers = new Timers(clock ?? TimeProvider.System);
        Faults = new Faults(options.Faults);
        Random = options.Seed is { } seed ? new Random(seed) : new Random();
        Tables = new GameTables(options.Package);
        Gate = new Gate(Timers, options.Connections);
        try
        {
            // Of two that are started for the same games, the one without the port touches no file.
            _web = new WebServer(this);
            WebPort = _web.Port;
            _folder = Lock(options.Data);
            _accounts = new Accounts(this);
            Replays = new ReplayShelf(this);
            _battles = new Battles(this, Replays);

            var tickets = new Tickets(Timers);
            var lobby = new LobbyServer(this, _accounts, tickets, _battles, Replays);
            LobbyPort = lobby.Port;
            LoginPort = new LoginServer(this, _accounts, tickets, lobby).Port;
            BattlePort = new BattleServer(this, _battles).Port;
        }
        catch
        {
            Poller.Dispose();
            Replays?.Disk.Finish();
            _folder?.Dispose();
            throw;
        }

        _watch = new Alarm(Timers, Watch);
        _watch.Set(Second);
    }

    public int WebPort { get; }
    public int LoginPort { get; }
    public int LobbyPort { get; }
    public int BattlePort { get; }

    /// <summary>Games keep their accounts under it.</summary>
    public string Name => _accounts.Name;

    public bool HasEnded { get; private set; }

    /// <summary>It ends when nobody uses it any more.</summary>
    public bool IsLastCall { get; private set; }

    public ServerOptions Options { get; }
    public GameTables Tables { get; }
    public ReplayShelf Replays { get; }
    public Timers Timers { get; }
    public Faults Faults { get; }
    public Gate Gate { get; }
    public Poller Poller { get; } = new();
    public ServerLog Log { get; } = new();

    /// <summary>For what the game leaves to chance. Secrets come from elsewhere.</summary>
    public Random Random { get; }

    /// <summary>Any thread may post.</summary>
    public void Post(Action work)
    {
        _posted.Enqueue(work);
        Poller.Wake();
    }

    /// <summary>What the peer was sent leaves in one piece, when the work at hand is done.</summary>
    public void FlushSoon(Peer peer) => _unflushed.Enqueue(peer);

    public void Run()
    {
        while (!HasEnded)
            Turn(Gate.IsFull ? Math.Min(Timers.Wait, Gate.Glance) : Timers.Wait);
    }

    /// <summary>For a caller with a loop of his own: does all that can be done without waiting.</summary>
    public void Pump()
    {
        for (var turn = 0; turn < LongestPump; turn++)
        {
            if (!Turn(wait: 0))
                return;
        }
    }

    /// <summary>As <see cref="Pump"/>, but waits for the disk.</summary>
    public void Settle()
    {
        do
            Pump();
        while (_accounts.Disk.Finish() | Replays.Disk.Finish());
    }

    public void End() => HasEnded = true;

    /// <summary>The one who started the server has gone; others may still use it.</summary>
    public void EndWhenUnused()
    {
        IsLastCall = true;
        _battles.OnLastCall();
    }

    public void Dispose()
    {
        Gate.CloseAll("server ends");
        Poller.Dispose();
        Replays.Disk.Finish();
        _accounts.SaveAtEnd();
        _folder.Dispose();
    }

    // One that has closed its ports may still be writing.
    private static FolderLock Lock(string folder)
    {
        var start = Stopwatch.GetTimestamp();
        while (true)
        {
            try
            {
                return new FolderLock(folder);
            }
            catch (IOException) when (Stopwatch.GetElapsedTime(start) < LongestEnd)
            {
                Thread.Sleep(50);
            }
        }
    }

    // False when there was nothing to do.
    private bool Turn(int wait)
    {
        var ready = Poller.Wait(_posted.IsEmpty ? wait : 0);
        var wasBusy = RingAlarms() | ready.Count > 0 | !_posted.IsEmpty;
        for (var left = _posted.Count; left > 0 && _posted.TryDequeue(out var work); left--)
            Do(work);

        foreach (var polled in ready)
        {
            Do(polled.Serve);
            RingAlarms();
        }

        return wasBusy;
    }

    private bool RingAlarms()
    {
        var hasRung = false;
        for (; Timers.TryTake(out var due); hasRung = true)
            Do(due);

        return hasRung;
    }

    private void Do(Action work)
    {
        try
        {
            work();
        }
        catch (Exception e)
        {
            Log.Add("server", $"failed: {e}", 0);
        }

        while (_unflushed.TryDequeue(out var peer))
            peer.Flush();
    }

    private void Watch()
    {
        _watch.Set(Second);
        Gate.DropSilent();
        if (IsLastCall && Gate.IsEmpty && _battles.IsEmpty && Timers.Now - _web.LastRequest >= MostUnused)
            End();
    }
}
