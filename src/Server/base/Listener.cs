using System.Net;
using System.Net.Sockets;

namespace Meridel.Server;

/// <summary>Takes connections to a port of this machine, by IPv4 and IPv6, and of another address if asked to.</summary>
internal sealed class Listener : IDisposable
{
    private const int MostTries = 20;

    private readonly List<TcpListener> _listeners = [];
    private readonly Action<Socket> _accepted;

    /// <param name="port">0 takes any that is free.</param>
    /// <param name="accepted">Called on worker threads.</param>
    public Listener(IPAddress? address, int port, Action<Socket> accepted)
    {
        _accepted = accepted;
        Port = Open(port, WithLoopback(address));
        foreach (var listener in _listeners)
            _ = Accept(listener);
    }

    public int Port { get; }

    public void Dispose()
    {
        foreach (var listener in _listeners)
            listener.Dispose();
    }

    // "All addresses" of a kind are those of this machine, too.
    private static IPAddress[] WithLoopback(IPAddress? address) =>
        address is null || IPAddress.IsLoopback(address) ? [IPAddress.Loopback, IPAddress.IPv6Loopback]
        : address.Equals(IPAddress.Any) ? [address, IPAddress.IPv6Loopback]
        : address.Equals(IPAddress.IPv6Any) ? [IPAddress.Loopback, address]
        : [IPAddress.Loopback, IPAddress.IPv6Loopback, address];

    // A port that is free for the first address may be taken for the next one.
    private int Open(int port, IPAddress[] addresses)
    {
        for (var tries = 1; ; tries++)
        {
            try
            {
                var found = port;
                foreach (var address in addresses)
                    found = Open(address, found);

                return found;
            }
            catch (SocketException e) when (e.SocketErrorCode == SocketError.AddressAlreadyInUse && port == 0 && tries < MostTries)
            {
                Dispose();
                _listeners.Clear();
            }
        }
    }

    private int Open(IPAddress address, int port)
    {
        if (address.AddressFamily == AddressFamily.InterNetworkV6 && !Socket.OSSupportsIPv6)
            return port;

        var listener = new TcpListener(address, port);
        listener.Start();
        _listeners.Add(listener);
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }

    private async Task Accept(TcpListener listener)
    {
        while (true)
        {
            try
            {
                _accepted(await listener.AcceptSocketAsync());
            }
            catch (SocketException e) when (e.SocketErrorCode != SocketError.OperationAborted)
            {
                // The other side gave up before we came to it.
            }
            catch (Exception e) when (e is SocketException or ObjectDisposedException)
            {
                return;
            }
        }
    }
}
