using System.Net;

namespace Meridel;

/// <summary>The way to one of the servers: what the scripts asked for, and what they know of it.</summary>
internal sealed class ConnectionContex(string server)
{
    public readonly Connection mConnection = new(server + "Session");
    public readonly List<ByteBuffer> mPackets = [];

    /// <summary>Least time between two attempts, in seconds.</summary>
    public float mConnectInterval = 0.5f;
    public int mMaxSendQueue = 10_000;

    private HostLookup? _lookup;
    private int _port;
    private IPEndPoint? mEndPoint; // asked for and not tried yet
    private float mConnectTime = -100; // of the last attempt, real time
    private bool mIsConnecting, mIsConnected; // as the scripts know it
    private bool _hasNoAddress;

    public string Server => server;

    /// <summary>A new address ends the connection there is; else it waits until that one is lost.</summary>
    public bool ReplacesOld { get; init; }

    // What the scripts call these events.
    public string OnConnect { get; } = $"OnConnect{server}Server";
    public string OnConnectFailed { get; } = $"OnConnect{server}ServerFailed";
    public string OnDisConnect { get; } = $"OnDisConnect{server}Server";

    public bool IsConnecting => mIsConnecting || !mConnection.IsConnected && (_lookup is not null || mEndPoint is not null);

    public bool IsIdle => !mConnection.IsConnected && !IsConnecting;

    /// <summary>The attempt itself begins with one of the next steps.</summary>
    public void Connect(string host, int port)
    {
        mEndPoint = null;
        _port = port;
        _lookup = new HostLookup(host);
        TakeAddress();
    }

    public void Disconnect()
    {
        mConnection.Disconnect();
        mEndPoint = null;
        _lookup = null;
    }

    public void Release()
    {
        Disconnect();
        mConnection.Release();
        mIsConnecting = mIsConnected = _hasNoAddress = false;
    }

    /// <summary>Whether an attempt succeeded; null while there is nothing new.</summary>
    public bool? TakeOutcome()
    {
        var hasFailed = _hasNoAddress;
        _hasNoAddress = false;
        if (!mIsConnecting || mConnection.IsConnecting)
            return hasFailed ? false : null;

        mIsConnecting = false;
        return mIsConnected = mConnection.IsConnected;
    }

    /// <summary>True once for each connection that is lost or was given up.</summary>
    public bool TakeLoss()
    {
        mConnection.CheckAddress();
        if (!mIsConnected || mConnection.IsConnected)
            return false;

        mIsConnected = false;
        return true;
    }

    /// <summary>Begins the attempt that was asked for, as soon as it may.</summary>
    public void TryConnect()
    {
        TakeAddress();
        var isFree = !mIsConnecting && !mIsConnected && !mConnection.IsConnected && !mConnection.IsConnecting;
        if (mEndPoint is not { } endPoint || !isFree || Clock.RealNow - mConnectTime < mConnectInterval)
            return;

        mEndPoint = null;
        mIsConnecting = true;
        mConnectTime = Clock.RealNow;
        mConnection.Connect(endPoint);
    }

    private void TakeAddress()
    {
        if (_lookup is not { IsDone: true } lookup)
            return;

        _lookup = null;
        IPAddress? address = null;
        try
        {
            address = lookup.First;
            mEndPoint = new IPEndPoint(address, _port);
            if (ReplacesOld)
                mConnection.Disconnect();
        }
        catch (Exception e)
        {
            Repo.LogError($"{e.Message} {server}={lookup.Host} ip={address?.ToString() ?? "null"} port:{_port}");
            _hasNoAddress = true;
        }
    }
}
