using System.Net;
using System.Net.NetworkInformation;

namespace Engine;

/// <summary>How the machine is connected. Looked up once and after every change.</summary>
internal static class NetworkState
{
    private const int None = 0, Carrier = 1, Local = 2, Loopback = 3;

    private static readonly Lock Gate = new(); // of two looks the later one counts

    private static volatile Links _links;
    private static int _changes;

    static NetworkState()
    {
        _links = Look();
        try
        {
            NetworkChange.NetworkAddressChanged += static (_, _) => // on a thread of the system's
            {
                lock (Gate)
                    Take(Look());
            };
        }
        catch (NetworkInformationException e)
        {
            EngineLog.Write(LogKind.Warning, $"Changes of the network will not be noticed: {e.Message}");
        }
    }

    /// <summary>How often addresses have come or gone.</summary>
    public static int Changes => Volatile.Read(ref _changes);

    /// <summary>The setting "Network" forces a value.</summary>
    public static int Current =>
        Settings.Get("Network", -1) is >= None and <= Local and var forced ? forced : _links.Kind;

    /// <summary>Whether a link that is up has this address. True when the system does not tell.</summary>
    public static bool Has(IPAddress address)
    {
        if (_links.Addresses is not { } addresses)
            return true;

        Span<byte> asked = stackalloc byte[16], own = stackalloc byte[16];
        address.TryWriteBytes(asked, out var length);
        foreach (var known in addresses)
        {
            // Without the scope of IPv6, which a socket may tell in another way.
            if (known.TryWriteBytes(own, out var ownLength) && asked[..length].SequenceEqual(own[..ownLength]))
                return true;
        }

        return false;
    }

    internal static void Take(Links links)
    {
        _links = links;
        Interlocked.Increment(ref _changes);
    }

    internal static Links Look()
    {
        try
        {
            var kind = None;
            var addresses = new List<IPAddress>();
            foreach (var link in NetworkInterface.GetAllNetworkInterfaces())
            {
                // Loopback and tunnels are up without knowing it.
                if (link.OperationalStatus is not (OperationalStatus.Up or OperationalStatus.Unknown))
                    continue;

                foreach (var address in link.GetIPProperties().UnicastAddresses)
                    addresses.Add(address.Address);

                kind = link.NetworkInterfaceType switch
                {
                    NetworkInterfaceType.Loopback => kind == None ? Loopback : kind,
                    NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2 => kind == Local ? Local : Carrier,
                    _ => Local,
                };
            }

            return new(kind == Loopback ? Local : kind, addresses); // a server on this machine can still be reached
        }
        catch (Exception e)
        {
            // The system does not tell, or a link went meanwhile: let each connection find out for itself.
            EngineLog.Write(LogKind.Warning, $"The network's links are not known: {e.Message}");
            return new(Local, null);
        }
    }

    /// <param name="Addresses">Null when the system does not tell.</param>
    internal sealed record Links(int Kind, List<IPAddress>? Addresses);
}
