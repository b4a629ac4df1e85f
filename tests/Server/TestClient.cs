using System.Net;
using System.Net.Sockets;

namespace Server.Tests;

/// <summary>A game's connection, which waits for its answers.</summary>
internal sealed class TestClient : IDisposable
{
    private readonly Socket _socket = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp) { ReceiveTimeout = 10_000 };
    private readonly PacketManager _packets = new();
    private readonly Queue<ByteBuffer> _received = new();

    public TestClient(int port) => _socket.Connect(IPAddress.Loopback, port);

    public void Send(ushort id, Action<ByteBuffer>? write = null)
    {
        var body = new ByteBuffer();
        write?.Invoke(body);
        _packets.SendPacket(id, body, 0);
        var batch = new byte[2048];
        for (int length; (length = _packets.GetSendPacket(batch)) > 0; _packets.SendPacketComplete())
            _socket.Send(batch, length, SocketFlags.None);
    }

    /// <summary>The next message must have this id.</summary>
    public ByteBuffer Expect(int id)
    {
        while (_received.Count == 0)
            Receive();

        var packet = _received.Dequeue();
        PacketManager.SkipPacketHeader(packet, out var found, out _);
        Assert.Equal(id, found);
        return packet;
    }

    /// <summary>Nothing more comes, and the connection ends.</summary>
    public void ExpectEnd()
    {
        Assert.Empty(_received);
        try
        {
            Assert.Equal(0, _socket.Receive(new byte[1]));
        }
        catch (SocketException e) when (e.SocketErrorCode == SocketError.ConnectionReset)
        {
        }
    }

    public void Dispose() => _socket.Dispose();

    private void Receive()
    {
        var head = new byte[2];
        Fill(head);
        var packet = new byte[BitConverter.ToUInt16(head)];
        head.CopyTo(packet, 0);
        Fill(packet.AsSpan(2));
        Assert.True(_packets.ReceivePacket(new ByteBuffer(packet)));

        var whole = new List<ByteBuffer>();
        _packets.GetReceivePacket(whole);
        whole.ForEach(_received.Enqueue);
    }

    private void Fill(Span<byte> bytes)
    {
        while (bytes.Length > 0)
        {
            var count = _socket.Receive(bytes);
            Assert.True(count > 0, "The server has hung up");
            bytes = bytes[count..];
        }
    }
}
