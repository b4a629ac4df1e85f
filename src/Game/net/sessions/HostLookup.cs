using System.Net;

namespace Meridel;

/// <summary>Asks for the address of a host without holding up a frame. An address in place of a name is its own answer.</summary>
internal sealed class HostLookup(string host) : IWaitable
{
    private readonly Task<IPAddress[]> _answer = IPAddress.TryParse(host, out var address)
        ? Task.FromResult<IPAddress[]>([address])
        : Task.Run(() => Dns.GetHostAddresses(host));

    public string Host => host;

    public bool IsDone => _answer.IsCompleted;

    /// <summary>Waits if need be. Raises what went wrong.</summary>
    public IPAddress First => _answer.GetAwaiter().GetResult() is [var first, ..] ? first : throw new IOException("No address");
}
