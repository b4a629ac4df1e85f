using System.Net;

namespace Server.Tests;

/// <summary>A game's connection, which waits for its answers.</summary>
internal sealed class TestClient : IDisposable
{
    private readonly Connection _connection = new("Test");
    private readonly List<ByteBuffer> _received = [];

    public TestClient(int port)
    {
        _connection.Connect(new IPEndPoint(IPAddress.Loopback, port));
        Until(() => !_connection.IsConnecting);
    }

    public void Send(ushort id, Action<ByteBuffer>? write = null)
    {
        var body = new ByteBuffer();
        write?.Invoke(body);
        _connection.Send(id, body, 0, 100);
        _connection.Flush();
    }

    /// <summary>The next message must have this id.</summary>
    public ByteBuffer Expect(int id)
    {
        Until(() => _received.Count > 0);
        var packet = _received[0];
        _received.RemoveAt(0);
        PacketManager.SkipPacketHeader(packet, out var found, out _);
        Assert.Equal(id, found);
        return packet;
    }

    /// <summary>Nothing more comes, and the connection ends.</summary>
    public void ExpectEnd()
    {
        Until(() => !_connection.IsConnected);
        Assert.Empty(_received);
    }

    public void Dispose() => _connection.Release();

    private void Until(Func<bool> isSo)
    {
        for (var i = 0; !isSo(); i++)
        {
            Assert.True(i < 10_000, "It did not happen");
            Thread.Sleep(1);
            _connection.GetReceivePacket(_received);
        }
    }
}
