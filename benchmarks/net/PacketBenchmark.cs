/*
 * Compares a raw socket read that only splits the stream into packets with a Connection, which
 * also hands out buffers to be given back. Connect opens one of each to a Loopback, whose Flood
 * threads send the same prepared bytes until their socket fails. Both benchmarks then take at
 * least 100,000 packets a call.
 */
using System.Net.Sockets;

namespace Benchmarks;

/// <summary>Small packets from socket to handler. Goal: at least 5 million a second, and 0 bytes each.</summary>
[MemoryDiagnoser]
public class PacketBenchmark
{
    private const int Count = 100_000;

    private readonly List<ByteBuffer> _packets = [];
    private readonly byte[] _bytes = new byte[64 * 1024];
    private Connection _connection = null!;
    private Loopback _server = null!;
    private Socket _bare = null!;
    /// <summary>
    /// Bytes at the front of _bytes that belong to a packet not yet complete; they carry over to
    /// the next read and the next call.
    /// </summary>
    private int _held;

    /// <summary>1 sends in the clear.</summary>
    [Params(1, 2)]
    public int Seed { get; set; }

    [GlobalSetup]
    public void Connect()
    {
        _server = new Loopback(Flood);
        _bare = _server.OpenSocket();
        _connection = _server.OpenConnection();
    }

    [GlobalCleanup]
    public void Disconnect()
    {
        _connection.Release();
        _bare.Dispose();
        _server.Dispose();
    }

    /// <summary>Reads and finds where each packet ends.</summary>
    [Benchmark(Baseline = true, OperationsPerInvoke = Count)]
    public async Task BareSocket()
    {
        for (var count = 0; count < Count;)
        {
            _held += await _bare.ReceiveAsync(_bytes.AsMemory(_held));
            var next = 0;
            // The first two bytes of a packet give its whole size. With 100 bytes held and packets
            // of 46, next goes 0, 46, 92; the last 8 bytes are too few and move to the front.
            for (int size; _held - next > 1 && (size = BitConverter.ToUInt16(_bytes, next)) <= _held - next; next += size)
                count++;

            _held -= next;
            Array.Copy(_bytes, next, _bytes, 0, _held);
        }
    }

    [Benchmark(OperationsPerInvoke = Count)]
    public int Packets()
    {
        var sum = 0;
        // May pass Count, as a batch is taken whole; an empty one adds nothing and the loop asks
        // again.
        for (var count = 0; count < Count; count += _packets.Count)
        {
            _packets.Clear();
            _connection.GetReceivePacket(_packets);
            foreach (var packet in _packets)
            {
                PacketManager.SkipPacketHeader(packet, out var id, out _);
                sum += id;
                ByteBuffer.DeleteByteBuffer(packet);
            }
        }

        return sum;
    }

    // The other side sends without end.
    private void Flood(Socket far)
    {
        var sender = new PacketManager { EncodeData = (ushort)Seed };
        var packets = new MemoryStream();
        var batch = new byte[2048];
        for (var i = 0; i < 1000; i++)
            sender.SendPacket(MsgRoomToClient.IdKeyFrameData, new ByteBuffer(new byte[32]), 0);

        for (int length; (length = sender.GetSendPacket(batch)) > 0; sender.SendPacketComplete())
            packets.Write(batch, 0, length);

        var bytes = packets.ToArray();
        var result = SocketError.Success;
        while (result == SocketError.Success)
            far.Send(bytes, 0, bytes.Length, SocketFlags.None, out result);
    }
}
