/*
 * Runs one Connection over a real local socket and checks what happens when one side is faster
 * than the other. The constructor waits until the connection stands, so the tests can send at
 * once. They push more through than the sockets can hold, which makes the writes wait, and then
 * look at the order, the completeness or the loss of the connection.
 */
using System.Buffers.Binary;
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
        // Sends from another thread, since a full socket may hold the sender up while this thread
        // has to read.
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
            // The body follows a header of 14 bytes. Its one byte is the packet's number, which
            // wraps after 255, so a lost or swapped packet shows at once.
            foreach (var packet in packets)
                Assert.Equal((byte)total++, packet.Data[14]);

            packets.Clear();
        });
    }

    [Fact]
    public void Who_takes_nothing_loses_the_connection()
    {
        var body = new ByteBuffer(new byte[498]);
        // The peer never reads, so the packets pile up until the connection gives up. The bound
        // ends the loop if that does not happen.
        for (var i = 0; i < 100_000 && _connection.IsConnected; i++)
        {
            _connection.Send(10005, body, 0, 10_000);
            _connection.Flush();
        }

        Assert.False(_connection.IsConnected);
        ExpectError("Connection Test dropped");
    }

    [Fact]
    public void A_write_under_way_stays_whole_when_a_script_says_that_it_has_ended()
    {
        const int Count = 20_000; // more than the sockets hold
        var body = new ByteBuffer();
        for (var i = 0; i < Count; i++)
        {
            body.clear();
            body.WriteInt(i);
            body.Write(new byte[494]);
            _connection.Send(10005, body, 0, Count);
        }

        _connection.Flush();
        _connection.PacketManager.SendPacketComplete();
        _connection.Flush();

        var messages = new List<string>();
        Patience.Until(() => messages.Count >= Count, () => messages.AddRange(_peer.Read()), pause: 0);
        // WriteInt puts the lowest byte first, so the number is turned round before it is printed:
        // 258 is expected as 02010000.
        for (var i = 0; i < Count; i++)
            Assert.StartsWith($"10005 {BinaryPrimitives.ReverseEndianness(i):X8}", messages[i]);
    }

    // The test runner has a context, too. What came back through it could move all later tests off the main thread.
    [Fact]
    public void A_write_that_had_to_wait_goes_on_without_the_thread_that_began_it()
    {
        const int Count = 20_000, PacketSize = 512; // more than the sockets hold
        var body = new ByteBuffer(new byte[498]);
        var usual = SynchronizationContext.Current;
        // This context drops what is posted to it. If the rest of the write depended on it, the
        // remaining bytes would not arrive and the wait below would fail.
        SynchronizationContext.SetSynchronizationContext(new DeafContext());
        for (var i = 0; i < Count; i++)
            _connection.Send(10005, body, 0, Count);

        _connection.Flush();
        SynchronizationContext.SetSynchronizationContext(usual);

        var room = new byte[64 * 1024];
        var total = 0;
        // Counts bytes, not messages: 498 of body and 14 of header make 512 per packet, or
        // 10,240,000 in total.
        Patience.Until(() => total >= Count * PacketSize, () => total += _peer.Socket.Receive(room), pause: 0);
        Assert.Equal(Count * PacketSize, total);
    }

    private sealed class DeafContext : SynchronizationContext
    {
        public override void Post(SendOrPostCallback d, object? state) { }
    }
}
