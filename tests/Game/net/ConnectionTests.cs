using System.Net;

namespace Game.Tests;

public sealed class ConnectionTests : TestGame
{
    private readonly TestPeer _peer = new();
    private readonly Connection _connection = new("Test");

    public ConnectionTests()
    {
        _connection.Connect(new IPEndPoint(IPAddress.Loopback, _peer.Port));
        Patience.Until(() => _connection.IsConnected);
    }

    public override void Dispose()
    {
        _connection.Release();
        _peer.Dispose();
        base.Dispose();
    }

    [Fact]
    public void A_flood_of_packets_waits_in_the_socket()
    {
        const int count = 50_000;
        _ = Task.Run(() =>
        {
            for (var i = 0; i < count; i++)
                _peer.Send(15016, [(byte)i]);
        });

        var total = 0;
        var packets = new List<ByteBuffer>();

        // The pause lets the packets pile up.
        Patience.Until(() => total >= count, pause: 10, step: () =>
        {
            _connection.GetReceivePacket(packets);
            Assert.InRange(packets.Count, 0, 13_000); // 10,000 and what one read brings
            foreach (var packet in packets)
                Assert.Equal((byte)total++, packet.Data[14]);

            packets.Clear();
        });
    }

    [Fact]
    public void Who_takes_nothing_loses_the_connection()
    {
        var body = new ByteBuffer(new byte[498]);
        for (var i = 0; i < 100_000 && _connection.IsConnected; i++)
        {
            _connection.Send(10005, body, 0, 10_000);
            _connection.Flush();
        }

        Assert.False(_connection.IsConnected);
        ExpectError("Connection Test dropped");
    }
}
