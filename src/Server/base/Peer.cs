using System.Globalization;
using System.Net;
using System.Net.Sockets;

namespace Meridel.Server;

/// <summary>The connection of one game.</summary>
internal sealed class Peer
{
    private const int MostWaiting = 10_000; // packets that the game does not take

    private readonly PracticeServer _server;
    private readonly GameService _service;
    private readonly string _name;
    private readonly Socket _socket;
    private readonly Connection _connection;
    private readonly List<ByteBuffer> _packets = [];
    private bool _isSilent;

    public Peer(PracticeServer server, GameService service, string name, Socket socket)
    {
        _server = server;
        _service = service;
        _name = name;
        _socket = socket;
        Address = ((IPEndPoint)socket.LocalEndPoint!).Address;
        LastHeard = server.Timers.Now;
        server.Log.Add(name, "connected", 0);
        _connection = new Connection(name, () => server.Post(Take));
        _connection.Accept(socket);
    }

    /// <summary>Of this machine, as the game reaches it.</summary>
    public IPAddress Address { get; }

    /// <summary>Who plays there; none until he is signed in.</summary>
    public Account? Account { get; set; }

    public TimeSpan LastHeard { get; private set; }

    public void Send(ushort id, Action<ByteBuffer>? write = null)
    {
        var body = new ByteBuffer();
        write?.Invoke(body);
        var fault = _server.Faults.Take(id.ToString(CultureInfo.InvariantCulture));
        _isSilent |= fault?.Kind == "silence";
        switch (fault?.Kind)
        {
            case "drop":
                Close("on demand");
                break;
            case "delay":
                _server.Timers.After(TimeSpan.FromMilliseconds(fault.Value), () => SendNow(id, body));
                break;
            case "length":
                _connection.Flush();
                _socket.Send([0, 0]);
                break;
            case not "skip":
                SendNow(id, body);
                break;
        }
    }

    public void Flush() => _connection.Flush();

    /// <summary>What was sent before still arrives.</summary>
    public void Close(string reason)
    {
        if (!_connection.IsConnected)
            return;

        _server.Log.Add(_name, $"closed: {reason}", 0);
        _connection.Flush();
        _connection.Disconnect();
        _server.Post(Take);
    }

    private void SendNow(ushort id, ByteBuffer body)
    {
        if (_isSilent)
            return;

        _server.Log.Add(_name, $"sent {id}", body.Length);
        _connection.Send(id, body, 0, MostWaiting);
    }

    private void Take()
    {
        _connection.GetReceivePacket(_packets);
        foreach (var packet in _packets)
        {
            PacketManager.SkipPacketHeader(packet, out var id, out _);
            Receive(id, packet);
            ByteBuffer.DeleteByteBuffer(packet);
        }

        _packets.Clear();
        if (!_connection.IsConnected && _service.Forget(this))
            _server.Log.Add(_name, "lost", 0);
    }

    private void Receive(ushort id, ByteBuffer body)
    {
        LastHeard = _server.Timers.Now;
        _server.Log.Add(_name, $"got {id}", body.Length);
        try
        {
            _service.Receive(this, id, body);
        }
        catch (Exception e)
        {
            _server.Log.Add(_name, $"dropped {id}: {(e is InvalidDataException ? e.Message : e)}", body.Length);
        }
    }
}
