using System.Collections.Concurrent;

namespace Meridel.Server;

/// <summary>
/// Plays all the servers that the game talks to. Sockets feed one queue, and one thread takes from it, timers in between:
/// so there is one state and no lock.
/// </summary>
internal sealed class PracticeServer : IDisposable
{
    private static readonly TimeSpan Second = TimeSpan.FromSeconds(1), MostUnused = TimeSpan.FromSeconds(10);

    private readonly BlockingCollection<Action> _work = [];
    private readonly WebServer _web;
    private readonly GameService[] _services;
    private bool _endsWhenUnused, _hasEnded;

    /// <exception cref="System.Net.Sockets.SocketException">Another server has the port.</exception>
    public PracticeServer(ServerOptions options, TimeProvider? clock = null)
    {
        Timers = new Timers(clock ?? TimeProvider.System);
        Faults = new Faults(options.Faults);
        var tables = new GameTables(options.Package);
        var accounts = new Accounts(options.Data, tables);

        _web = new WebServer(this, options);
        var tickets = new Tickets(Timers);
        var lobby = new LobbyServer(this, options, tables, accounts, tickets);
        var login = new LoginServer(this, options, accounts, tickets, lobby.Port);
        _services = [login, lobby];
        (WebPort, LoginPort, LobbyPort) = (_web.Port, login.Port, lobby.Port);
        Watch();
    }

    public int WebPort { get; }
    public int LoginPort { get; }
    public int LobbyPort { get; }

    public Timers Timers { get; }
    public Faults Faults { get; }
    public ServerLog Log { get; } = new();

    /// <summary>Any thread may post.</summary>
    public void Post(Action work) => _work.Add(work);

    public void Run()
    {
        while (!_hasEnded)
        {
            if (_work.TryTake(out var work, Timers.Wait))
                Try(work);

            while (Timers.TryTake(out var due))
                Try(due);

            foreach (var service in _services)
                service.Flush();
        }
    }

    public void End() => _hasEnded = true;

    /// <summary>The one who started the server has gone; others may still use it.</summary>
    public void EndWhenUnused() => _endsWhenUnused = true;

    public void Dispose()
    {
        _web.Dispose();
        foreach (var service in _services)
            service.Dispose();
    }

    private void Watch()
    {
        Timers.After(Second, Watch);
        foreach (var service in _services)
            service.DropSilent();

        var isUsed = Array.Exists(_services, service => service.HasPeers) || Timers.Now - _web.LastRequest < MostUnused;
        if (_endsWhenUnused && !isUsed)
            End();
    }

    private void Try(Action work)
    {
        try
        {
            work();
        }
        catch (Exception e)
        {
            Log.Add("server", $"failed: {e}", 0);
        }
    }
}
