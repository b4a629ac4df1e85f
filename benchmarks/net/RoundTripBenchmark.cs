using System.Net.Sockets;

namespace Benchmarks;

/// <summary>
/// A small message to a server and back. As in the game, a worker reads the answer and the sender asks for it.
/// Goal: at most 1.2 times the bare socket's time.
/// </summary>
public class RoundTripBenchmark
{
    private const int Count = 1000;

    private readonly List<ByteBuffer> _packets = [];
    private readonly ByteBuffer _body = new(new byte[32]);
    private readonly byte[] _bytes = new byte[46];
    private Loopback _server = null!;
    private Socket _bare = null!;
    private Connection _connection = null!;
    private volatile int _bareReceived; // bytes, or -1 when the socket has ended

    [GlobalSetup]
    public void Connect()
    {
        _server = new Loopback(Echo);
        _bare = _server.OpenSocket();
        _ = ReadBare();
        _connection = _server.OpenConnection();
    }

    [GlobalCleanup]
    public void Disconnect()
    {
        _connection.Release();
        _bare.Dispose();
        _server.Dispose();
    }

    [Benchmark(Baseline = true, OperationsPerInvoke = Count)]
    public void BareSocket()
    {
        _bareReceived = 0;
        for (var i = 1; i <= Count; i++)
        {
            _bare.Send(_bytes);
            while (_bareReceived >= 0 && _bareReceived < i * _bytes.Length)
                Thread.SpinWait(1);
        }
    }

    [Benchmark(OperationsPerInvoke = Count)]
    public void Messages()
    {
        for (var i = 0; i < Count; i++)
        {
            _connection.Send(MsgClientToRoom.IdPlayHandCard, _body, 0, 1);
            _connection.Flush();
            while (_packets.Count == 0 && _connection.IsConnected)
            {
                Thread.SpinWait(1);
                _connection.GetReceivePacket(_packets);
            }

            ByteBuffer.DeleteByteBuffer(_packets[0]);
            _packets.Clear();
        }
    }

    private async Task ReadBare()
    {
        var bytes = new byte[4096];
        try
        {
            for (int count; (count = await _bare.ReceiveAsync(bytes.AsMemory())) > 0;)
                _bareReceived += count;
        }
        finally
        {
            _bareReceived = -1;
        }
    }

    // The other side sends back whatever comes.
    private static void Echo(Socket far)
    {
        var bytes = new byte[4096];
        for (int count; (count = far.Receive(bytes, SocketFlags.None, out _)) > 0;)
            far.Send(bytes, count, SocketFlags.None);
    }
}
