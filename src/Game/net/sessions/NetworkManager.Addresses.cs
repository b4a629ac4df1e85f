using System.Net;
using System.Net.Sockets;

namespace Meridel;

// Some networks carry IPv6 alone. There the servers' IPv4 addresses are reached through a translator, whose prefix the
// login server's own address shows.
public sealed partial class NetworkManager
{
    private bool mIsIpV6;
    private string mLoginIps = "";

    /// <summary>Learns from the login server's address what the network carries. False when it has none.</summary>
    public bool CheckIpv6Connect(string host) => LearnAddress(new HostLookup(host));

    /// <summary>The address to connect to for an IPv4 address.</summary>
    public string HostIp(string Ipv4)
    {
        if (!mIsIpV6 || !IPAddress.TryParse(Ipv4, out var address) || address.AddressFamily != AddressFamily.InterNetwork)
            return Ipv4;

        // The last two groups hold the login server's IPv4 address; "::" at the end stands for all of them.
        var prefix = mLoginIps.EndsWith("::", StringComparison.Ordinal)
            ? mLoginIps
            : string.Join(':', mLoginIps.Split(':')[..^2]) + ":";
        var ip = address.GetAddressBytes();
        return $"{prefix}{ip[0]:X2}{ip[1]:X2}:{ip[2]:X2}{ip[3]:X2}";
    }

    /// <summary>The same, once the lookup is done.</summary>
    internal bool LearnAddress(HostLookup lookup)
    {
        if (Repo.IsLog)
            Repo.Log(ELogType.Init, $"Check IPv6, ip : {lookup.Host}");

        try
        {
            var address = lookup.First;
            mIsIpV6 = address.AddressFamily == AddressFamily.InterNetworkV6 && !IPAddress.IsLoopback(address);
            mLoginIps = address.ToString();
            if (Repo.IsLog)
                Repo.Log(ELogType.Init, $"Login {(mIsIpV6 ? "IPv6" : "IPv4")} IP:{mLoginIps}");

            return true;
        }
        catch (Exception e)
        {
            Repo.LogError($"Login IP GetHostAddresses is null :{lookup.Host}, {e.Message}");
            return false;
        }
    }
}
