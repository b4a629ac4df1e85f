using System.Net;
using System.Net.Sockets;

namespace Meridel.Server;

/// <summary>Takes connections to a port of this machine, by IPv4 and IPv6, and of another address if asked to.</summary>
internal sealed class Listener
{
    private const int MostTries = 20;
    private const int Share = 16; // connections in a turn

    private readonly PracticeServer _server;
    private readonly Func<Socket, Visitor> _welcome;

    public Listener(PracticeServer server, Service service, Func<Socket, Visitor> welcome)
    {
        _server = server;
        _welcome = welcome;
        Name = service.ToString().ToLowerInvariant();

        var sockets = Open(server.Options.PortOf(service), WithLoopback(server.Options.Address));
        Port = PortOf(sockets[0]);
        foreach (var socket in sockets)
            server.Poller.Add(new Door(this, socket));
    }

    /// <summary>In the log, and as the target of a fault.</summary>
    public string Name { get; }

    public int Port { get; }

    // "All addresses" of a kind are those of this machine, too.
    private static IPAddress[] WithLoopback(IPAddress? address)
    {
        if (address is null || IPAddress.IsLoopback(address))
            return [IPAddress.Loopback, IPAddress.IPv6Loopback];

        if (address.Equals(IPAddress.Any))
            return [address, IPAddress.IPv6Loopback];

        if (address.Equals(IPAddress.IPv6Any))
            return [IPAddress.Loopback, address];

        return [IPAddress.Loopback, IPAddress.IPv6Loopback, address];
    }

    // Port 0 takes any that is free. One that is free for the first address may be taken for the next.
    private static List<Socket> Open(int port, IPAddress[] addresses)
    {
        for (var tries = 1; ; tries++)
        {
            var sockets = new List<Socket>();
            try
            {
                foreach (var address in addresses.Where(IsKnownHere))
                {
                    var found = sockets is [var first, ..] ? PortOf(first) : port;
                    sockets.Add(new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp));
                    sockets[^1].Bind(new IPEndPoint(address, found));
                    sockets[^1].Listen();
                }

                return sockets;
            }
            catch (SocketException e)
            {
                sockets.ForEach(socket => socket.Dispose());
                if (e.SocketErrorCode != SocketError.AddressAlreadyInUse || port != 0 || tries == MostTries)
                    throw;
            }
        }
    }

    private static bool IsKnownHere(IPAddress address) =>
        address.AddressFamily != AddressFamily.InterNetworkV6 || Socket.OSSupportsIPv6;

    private static int PortOf(Socket socket) => ((IPEndPoint)socket.LocalEndPoint!).Port;

    private void Accept(Socket door)
    {
        for (var i = 0; i < Share && _server.Gate.CanMakeRoom && door.Poll(0, SelectMode.SelectRead); i++)
        {
            Socket? socket = null;
            try
            {
                socket = door.Accept();
                if (_server.Faults.Take(Name) is null)
                    _server.Gate.Enter(_welcome(socket));
                else
                    socket.Dispose();
            }
            catch (SocketException)
            {
                // The other side gave up before we came to it.
                socket?.Dispose();
            }
        }
    }

    private sealed class Door(Listener listener, Socket socket) : IPolled
    {
        public Socket Socket => socket;

        public bool WantsInput => listener._server.Gate.CanMakeRoom;

        public void Serve() => listener.Accept(socket);
    }
}
