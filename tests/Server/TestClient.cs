using System.Net;

namespace Server.Tests;

/// <summary>A game's connection, which waits for its answers.</summary>
internal sealed class TestClient : IDisposable
{
    private readonly Connection _connection = new("Test");
    private readonly List<ByteBuffer> _received = [];

    // A connection asks the settings whether there is a network. Those of whoever runs the tests must not count.
    static TestClient() => App.UseDataFolder(Path.Combine(AppContext.BaseDirectory, "no-settings"));

    public TestClient(int port)
    {
        _connection.Connect(new IPEndPoint(IPAddress.Loopback, port));
        Until(() => !_connection.IsConnecting, "the connection");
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
        Until(() => _received.Count > 0, $"message {id}");
        var packet = _received[0];
        _received.RemoveAt(0);
        PacketManager.SkipPacketHeader(packet, out var found, out _);
        Assert.Equal(id, found);
        return packet;
    }

    /// <summary>Nothing more comes, and the connection ends.</summary>
    public void ExpectEnd()
    {
        Until(() => !_connection.IsConnected, "the end of the connection");
        Assert.Empty(_received);
    }

    public void Dispose() => _connection.Release();

    private void Until(Func<bool> isSo, string what) => Patience.Until(isSo, () => _connection.GetReceivePacket(_received), what);
}
