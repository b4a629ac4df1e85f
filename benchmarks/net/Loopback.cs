/*
 * Gives a benchmark its client sockets by connecting to a listener on a port that the system
 * picks. Each open call connects first and then, in ServeNext, accepts that connection and hands
 * it to the delegate on a new thread.
 */
using System.Net;
using System.Net.Sockets;

namespace Benchmarks;

/// <summary>A listener on this machine, whose end of each connection is served on a thread of its own.</summary>
internal sealed class Loopback : IDisposable
{
    private readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    private readonly Action<Socket> _serve;

    public Loopback(Action<Socket> serve)
    {
        _serve = serve;
        _listener.Start();
    }

    public Socket OpenSocket()
    {
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        socket.Connect(_listener.LocalEndpoint);
        // The system completes a connection before it is accepted, so one thread can do both in
        // this order.
        ServeNext();
        return socket;
    }

    public Connection OpenConnection()
    {
        var connection = new Connection("Benchmark");
        connection.Connect(_listener.LocalEndpoint);
        Patience.Until(() => connection.IsConnected);
        ServeNext();
        return connection;
    }

    public void Dispose() => _listener.Dispose();

    private void ServeNext()
    {
        var far = _listener.AcceptSocket();
        far.NoDelay = true;
        var thread = new Thread(() =>
        {
            using (far)
                _serve(far);
        });
        // A delegate still blocked on its socket does not keep the process alive.
        thread.IsBackground = true;
        thread.Start();
    }
}
