using System.Net.Sockets;

namespace Meridel.Server;

/// <summary>
/// The connection of one game. It costs a fixed amount, whatever comes in: little is read at a time, and nothing while
/// its answers pile up or one of them waits for the disk.
/// </summary>
internal sealed partial class Peer : Visitor, IPolled
{
    private static readonly TimeSpan PatienceWithStrangers = TimeSpan.FromSeconds(15);

    private readonly PracticeServer _server;
    private readonly GameService _service;
    private readonly string _name;
    private readonly PacketManager _packets;

    public Peer(PracticeServer server, GameService service, string name, Socket socket) : base(socket, server.Timers.Now)
    {
        _server = server;
        _service = service;
        _name = name;
        _packets = new PacketManager(name);
        Socket = socket;
        Patience = PatienceWithStrangers;
        socket.NoDelay = true;
        server.Poller.Add(this);
        Note("connected");
    }

    public Socket Socket { get; }

    public bool IsOpen { get; private set; } = true;

    /// <summary>The id of who plays there; none until he is signed in.</summary>
    public int? Player { get; set; }

    /// <summary>Of his game's battles. Empty for a game that does not tell.</summary>
    public string Version { get; set; } = "";

    /// <summary>His place in a battle, on a connection to one.</summary>
    public Seat? Seat { get; set; }

    /// <summary>He is no stranger any more, and may from now on be silent for so long.</summary>
    public void Trust(TimeSpan patience)
    {
        IsKnown = true;
        Patience = patience;
        LastHeard = _server.Timers.Now;
    }

    /// <summary>
    /// Within half a minute it shows when no way leads to him any more. His system answers for him, so a game that is busy
    /// may be silent for as long as it likes.
    /// </summary>
    public void WatchWay()
    {
        const int Rest = 10, Period = 2, Questions = 9; // seconds, seconds, and how many without an answer end it
        const int OfTcp = 6, UserTimeout = 18;

        SetOption(() => Socket.SetSocketOption(SocketOptionLevel.Socket, SocketOptionName.KeepAlive, true));
        SetOption(() => Socket.SetSocketOption(SocketOptionLevel.Tcp, SocketOptionName.TcpKeepAliveTime, Rest));
        SetOption(() => Socket.SetSocketOption(SocketOptionLevel.Tcp, SocketOptionName.TcpKeepAliveInterval, Period));
        SetOption(() => Socket.SetSocketOption(SocketOptionLevel.Tcp, SocketOptionName.TcpKeepAliveRetryCount, Questions));

        // It asks nothing while a message of ours is under way. That one Linux would repeat for a quarter of an hour.
        if (OperatingSystem.IsLinux())
            SetOption(() => Socket.SetRawSocketOption(OfTcp, UserTimeout, BitConverter.GetBytes(1000 * (Rest + Period * Questions))));
    }

    /// <summary>A line of the log.</summary>
    public void Note(string what, int length = 0) => _server.Log.Add(_name, what, length);

    /// <summary>What was sent before still arrives, if the system takes it.</summary>
    public override void Close(string reason)
    {
        if (!IsOpen)
            return;

        Note($"closed: {reason}");
        Flush();
        Drop();
    }

    // Not every system knows all of them, and some take none once the other side has hung up. Then its own times hold.
    private void SetOption(Action set)
    {
        try
        {
            if (IsOpen)
                set();
        }
        catch (SocketException e)
        {
            Note($"not watched so closely: {e.SocketErrorCode}");
        }
    }

    private void Drop()
    {
        if (!IsOpen)
            return;

        IsOpen = false;
        _server.Poller.Remove(this);
        _server.Gate.Leave(this);
        Socket.Dispose();
        _packets.Clear();
        _server.Post(() =>
        {
            Note("lost");
            _service.OnLost(this);
        });
    }
}
