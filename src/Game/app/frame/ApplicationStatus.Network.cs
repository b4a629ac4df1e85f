namespace Meridel;

// The way to the servers: whether there is one, how fast it is, and signs of life.
public static partial class ApplicationStatus
{
    private const float PingPeriod = 40; // seconds
    private const float LongAgo = 1; // 0 would mean never
    private const float LongDelay = 4; // seconds

    private static int mLobbyNetStatus, mRoomNetStatus; // as App.Network; each as it was last seen on its side
    private static int _changesSeen; // of App.NetworkChanges, outside a room
    private static bool _bNeedPing;
    private static float fPingStartTime; // real time; 0 = no period has begun
    private static uint nPingIndex;

    /// <summary>For scripts; nothing compiled calls it.</summary>
    public static Action<float>? PingResultHandler = _ => { };

    public static int NetSmoothValue { get; set; }

    public static bool IsNetSmooth => NetSmoothValue < 10;

    /// <summary>Signs of life go to the lobby, the first one 40 s after switching on.</summary>
    public static bool NeedPing
    {
        get => _bNeedPing;
        set
        {
            _bNeedPing = value;
            fPingStartTime = Clock.RealNow;
        }
    }

    /// <summary>Milliseconds to the battle server. Outside a battle a number that looks like one.</summary>
    public static int PingValue => MeasuredDelay() ?? Chance.IndexForShow(19) + 1;

    public static bool ApllicationIsLink() => App.Network != 0;

    public static void PingResult(uint index) { }

    /// <summary>Tells the lobby every 40 s that the player is still there.</summary>
    public static void ping()
    {
        if (fPingStartTime == 0)
            fPingStartTime = Clock.RealNow;

        if (Clock.RealNow - fPingStartTime < PingPeriod)
            return;

        fPingStartTime = Clock.RealNow;
        nPingIndex++;
        var body = ByteBuffer.CreateByteBuffer(4);
        body.WriteUInt(nPingIndex);
        NetworkManager.Instance.SendMsg(MsgClientToLobby.IdClientPing, body);
        ByteBuffer.DeleteByteBuffer(body);
    }

    public static void ReconnentRoomServer()
    {
        if (Client.Instance.GlobalId < 0)
        {
            LogNetwork("ReconnentRoomServer but no GlobalId");
            return;
        }

        LogNetwork("ReconnentRoomServer!");
        NetWorkBroken?.Action("ReConnectRoom");
    }

    internal static void ReconnentLobbyServer()
    {
        LogNetwork("Timeout ReConnect Lobby!");
        _script?.Action("ReConnectLobbyServer");
    }

    private static void WatchNetwork()
    {
        var status = DebugOption.DebugNetworkStatus >= 0 ? DebugOption.DebugNetworkStatus : App.Network;
        if (!InRoom())
            OnLobbyNetwork(status);
        else if (HasChanged("Room", ref mRoomNetStatus, status))
            OnRoomNetwork(status);
    }

    // From cable to wireless the kind stays the same. The scripts take up only a lost connection.
    private static void OnLobbyNetwork(int status)
    {
        var changes = App.NetworkChanges;
        var isOtherKind = HasChanged("Lobby", ref mLobbyNetStatus, status);
        if (!isOtherKind && changes == _changesSeen)
            return;

        _changesSeen = changes;
        if (status != 0)
            ReconnentLobbyServer();
        else if (isOtherKind)
            NetWorkBroken?.Action("TimeOut");
    }

    private static void OnRoomNetwork(int status)
    {
        switch (status)
        {
            case 0:
                _script?.Action("DisplayNetStatus");
                break;
            case 1:
                if (!NetworkManager.Instance.IsRoomServerConnected())
                    ReconnentRoomServer();
                break;
            case 2:
                LogNetwork("connect mode - wifi!");
                ReconnentRoomServer();
                break;
        }
    }

    private static bool HasChanged(string side, ref int seen, int status)
    {
        if (status == seen)
            return false;

        Repo.LogFormat(ELogType.NetEvent, "[" + side + "] NetworkStatusChanged:{0} -> {1}!", seen, status);
        seen = status;
        return true;
    }

    // Few samples say nothing, unless they are bad.
    private static int? MeasuredDelay()
    {
        if (Room.Current is not { } room)
            return null;

        if (!NetworkManager.Instance.IsRoomServerConnected())
            return null;

        var total = room.mDelayTotal;
        var count = room.mDelayCount;
        if (room.mCurrentDelayTime > LongDelay)
        {
            total += room.mCurrentDelayTime;
            count++;
        }

        var mean = total / Math.Max(count, 1);
        return count > 9 || mean > LongDelay ? (int)(mean * 1000) : null;
    }

    private static void LogNetwork(string line)
    {
        if (Repo.IsLog)
            Repo.Log(ELogType.NetEvent, line);
    }
}
