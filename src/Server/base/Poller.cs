using System.Net;
using System.Net.Sockets;

namespace Meridel.Server;

/// <summary>A socket that never blocks, and is served by the server's own thread.</summary>
internal interface IPolled
{
    Socket Socket { get; }

    /// <summary>False leaves what comes in with the system, which in the end stops the sender.</summary>
    bool WantsInput { get; }

    bool HasOutput => false;

    /// <summary>Its last share has left something over.</summary>
    bool HasWork => false;

    /// <summary>Its share of a turn.</summary>
    void Serve();
}

/// <summary>Waits for all sockets at once.</summary>
internal sealed class Poller : IDisposable
{
    private readonly Dictionary<Socket, IPolled> _all = [];
    private readonly List<Socket> _reading = [], _writing = [];
    private readonly List<IPolled> _ready = [];
    private readonly Socket _bell = new(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp); // talks to itself
    private int _isRinging, _turns;

    public Poller()
    {
        _bell.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        _bell.Connect(_bell.LocalEndPoint!);
        _bell.Blocking = false;
    }

    public void Add(IPolled polled)
    {
        polled.Socket.Blocking = false;
        _all.Add(polled.Socket, polled);
    }

    public void Remove(IPolled polled) => _all.Remove(polled.Socket);

    /// <summary>Ends the present wait, or the next one. Any thread may call it.</summary>
    public void Wake()
    {
        try
        {
            if (Interlocked.Exchange(ref _isRinging, 1) == 0)
                _bell.Send([0]);
        }
        catch (ObjectDisposedException)
        {
            // A worker has outlived the server.
        }
    }

    /// <summary>Those who have something to do. The list holds until the next call.</summary>
    public List<IPolled> Wait(int milliseconds)
    {
        Gather();
        Socket.Select(_reading, _writing.Count > 0 ? _writing : null, null, _ready.Count > 0 ? 0 : milliseconds * 1000);
        if (_reading.Remove(_bell))
        {
            _bell.Receive(stackalloc byte[1], SocketFlags.None, out _);
            Interlocked.Exchange(ref _isRinging, 0);
        }

        foreach (var socket in _reading)
            _ready.Add(_all[socket]);

        foreach (var socket in _writing)
            _ready.Add(_all[socket]);

        // Nobody is always first.
        if (++_turns % 2 == 0)
            _ready.Reverse();

        return _ready;
    }

    public void Dispose()
    {
        foreach (var socket in _all.Keys)
            socket.Dispose();

        _all.Clear();
        _bell.Dispose();
    }

    private void Gather()
    {
        _ready.Clear();
        _reading.Clear();
        _writing.Clear();
        _reading.Add(_bell);
        foreach (var (socket, polled) in _all)
        {
            if (polled.HasWork)
                _ready.Add(polled);
            else if (polled.WantsInput)
                _reading.Add(socket);

            if (polled.HasOutput)
                _writing.Add(socket);
        }
    }
}
