namespace Meridel;

/// <summary>What has gone over the network under one name.</summary>
public sealed class NetTraffic
{
    public int totalBytes, times;
}

public sealed partial class DebugManager
{
    private const int PacketHeader = 14; // bytes

    private readonly Lock trafficLock = new();

    public readonly Dictionary<string, NetTraffic> NetTraffics = [];
    /// <summary>Bytes, over all names.</summary>
    public float totalTraffic;

    /// <summary>From any thread.</summary>
    public void AddNetTraffic(string name, int Length)
    {
        lock (trafficLock)
        {
            if (!NetTraffics.TryGetValue(name, out var traffic))
                NetTraffics[name] = traffic = new NetTraffic();

            traffic.totalBytes += Length;
            traffic.times++;
            totalTraffic += Length;
        }
    }

    /// <summary>Counts a packet with this body.</summary>
    public void AddNetTraffic(string name, ByteBuffer? rawData) => AddNetTraffic(name, PacketHeader + (rawData?.Length ?? 0));
}
