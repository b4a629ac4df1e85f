using System.Net;
using System.Net.Sockets;

/// <summary>A small message to a server and back. Goal: at most 1.2 times the bare socket's time.</summary>
public class RoundTripBenchmark
{
    private const int Count = 1000;

    private readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    private readonly List<ByteBuffer> _packets = [];
    private readonly ByteBuffer _body = new(new byte[32]);
    private readonly byte[] _bytes = new byte[46];
    private Socket _bare = null!;
    private Connection _connection = null!;
    private TaskCompletionSource _done = null!;
    private int _left;

    [GlobalSetup]
    public void Connect()
    {
        _listener.Start();
        _bare = Open();
        _connection = new Connection("Benchmark", Answer);
        _connection.Accept(Open());
    }

    [GlobalCleanup]
    public void Disconnect()
    {
        _connection.Release();
        _bare.Dispose();
        _listener.Dispose();
    }

    [Benchmark(Baseline = true, OperationsPerInvoke = Count)]
    public async Task BareSocket()
    {
        for (var i = 0; i < Count; i++)
        {
            await _bare.SendAsync(_bytes);
            for (var received = 0; received < _bytes.Length;)
                received += await _bare.ReceiveAsync(_bytes);
        }
    }

    [Benchmark(OperationsPerInvoke = Count)]
    public Task Messages()
    {
        _done = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        _left = Count;
        Send();
        return _done.Task;
    }

    private void Send()
    {
        _connection.Send(MsgClientToRoom.IdPlayHandCard, _body, 0, 1);
        _connection.Flush();
    }

    // On the thread that has read the answer, as the bare socket does it.
    private void Answer()
    {
        _connection.GetReceivePacket(_packets);
        if (_packets.Count == 0)
            return;

        ByteBuffer.DeleteByteBuffer(_packets[0]);
        _packets.Clear();
        if (--_left > 0)
            Send();
        else
            _done.SetResult();
    }

    // The other side sends back whatever comes.
    private Socket Open()
    {
        var near = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        near.Connect(_listener.LocalEndpoint);
        var far = _listener.AcceptSocket();
        far.NoDelay = true;
        new Thread(() =>
        {
            using (far)
            {
                var bytes = new byte[4096];
                for (int count; (count = far.Receive(bytes, SocketFlags.None, out _)) > 0;)
                    far.Send(bytes, count, SocketFlags.None);
            }
        })
        { IsBackground = true }.Start();
        return near;
    }
}
