/*
 * Plays the server for a client under test, on a loopback port that the system picks. Socket
 * accepts a connection when it is first needed and again when a newer one waits, dropping the old.
 * The Send methods write raw bytes or packed messages, and Read unpacks what the client wrote,
 * with one PacketManager for both ways.
 */
using System.Net;
using System.Net.Sockets;

namespace Game.Tests;

/// <summary>The other side of a connection, which does as the test likes.</summary>
internal sealed class TestPeer : IDisposable
{
    private readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    private readonly PacketManager _packets = new();
    private readonly byte[] _bytes = new byte[64 * 1024];
    private int _held;
    private Socket? _socket;

    /// <summary>
    /// Port is known only once the listener has started, as port 0 leaves the choice to the system.
    /// </summary>
    public TestPeer() => _listener.Start();

    public int Port => ((IPEndPoint)_listener.LocalEndpoint).Port;

    /// <summary>The newest connection to this peer.</summary>
    public Socket Socket => _listener.Pending() || _socket is null ? Accept() : _socket;

    public void Send(string hex) => Socket.Send(Convert.FromHexString(hex.Replace(" ", "")));

    /// <summary>Sends a message in writes of so many bytes.</summary>
    public void Send(ushort id, byte[] body, int write = int.MaxValue)
    {
        _packets.SendPacket(id, new ByteBuffer(body), 0);
        var batch = new byte[2048];
        while (_packets.GetSendPacket(batch) is > 0 and var length)
        {
            // With a batch of 17 bytes and writes of 5, this sends 5, 5, 5 and 2, so a packet
            // reaches the client in pieces.
            for (var sent = 0; sent < length;)
                sent += Socket.Send(batch, sent, Math.Min(write, length - sent), SocketFlags.None);

            // Until this call GetSendPacket gives 0, which would end the loop with slices still
            // unsent.
            _packets.SendPacketComplete();
        }
    }

    /// <summary>The messages of one read, as in "10005 010203".</summary>
    public List<string> Read()
    {
        _held += Socket.Receive(_bytes, _held, _bytes.Length - _held, SocketFlags.None);
        var next = 0;
        // A read may end inside a packet. With 20 bytes held and a first size of 17, one packet is
        // taken and 3 bytes wait for the next read; two bytes are needed to know a size at all.
        for (int size; _held - next > 1 && (size = BitConverter.ToUInt16(_bytes, next)) <= _held - next; next += size)
            Assert.True(_packets.ReceivePacket(new ByteBuffer(_bytes[next..(next + size)])));

        _held -= next;
        Array.Copy(_bytes, next, _bytes, 0, _held);
        var packets = new List<ByteBuffer>();
        _packets.GetReceivePacket(packets);
        return packets.ConvertAll(Describe);
    }

    public static string Describe(ByteBuffer packet)
    {
        PacketManager.SkipPacketHeader(packet, out var id, out _);
        return $"{id} {Convert.ToHexString(packet.ToArray)}";
    }

    public void Dispose()
    {
        _socket?.Dispose();
        _listener.Dispose();
    }

    private Socket Accept()
    {
        _socket?.Dispose();
        _held = 0;
        _socket = _listener.AcceptSocket();
        // Small writes then go out at once instead of being gathered by the system.
        _socket.NoDelay = true;
        // A read that gets nothing throws after ten seconds, so a silent client fails the test
        // instead of hanging it.
        _socket.ReceiveTimeout = 10_000;
        return _socket;
    }
}
