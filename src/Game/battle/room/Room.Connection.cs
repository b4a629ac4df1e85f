namespace Meridel;

// The room watches for a server that has fallen silent.
public sealed partial class Room
{
    private const int StepsPerSecond = 30;

    /// <summary>Checks that have failed since the last sign of the server.</summary>
    public int mReConnectCount;

    /// <summary>Real time at which the last key frame came, or the next is due.</summary>
    public float mLastRecvKeyFrameTime;

    /// <summary>Seconds by which key frames came late: all of them together, and the one that is awaited.</summary>
    public float mDelayTotal, mCurrentDelayTime;

    /// <summary>Key frames that the total counts.</summary>
    public int mDelayCount;

    private float mPackFromServerTime; // real time

    public static void FixedUpdate() => Current?.FixedFrame();

    /// <summary>Measures how late the next key frame is. For scripts.</summary>
    public void FixedFrame()
    {
        if (!IsFighting)
            return;

        foreach (var player in mPlayers)
            player.FixedUpdate();

        var delay = Clock.RealNow - mLastRecvKeyFrameTime - GameParam.KeyFrameInterval;
        if (delay > 0)
            mCurrentDelayTime = delay;
    }

    public void ResetPackfromserverTime()
    {
        mReConnectCount = 0;
        mAccelerateTargetFrame = 0;
        mPackFromServerTime = Clock.RealNow;
    }

    /// <summary>False holds the room until the server is heard again. Asks for a new connection now and then.</summary>
    public bool CheckReConnect()
    {
        var network = NetworkManager.Instance;
        if (RecPlay.Instance.IsPlaying || IsEnd || network.IsRoomConnecting)
            return true;

        // No key frames come while the stage loads.
        var isServerThere = mStatus < RoomStatus.FightPrepare
            ? network.IsRoomServerConnected()
            : Clock.RealNow - mPackFromServerTime < GameParam.MaxAllowDelay;
        if (isServerThere && mReConnectCount == 0)
            return true;

        mReConnectCount++;
        var period = Math.Max(1, (int)(GameParam.MaxAllowDelay * StepsPerSecond));
        if (mReConnectCount != 1 && mReConnectCount % period != 0)
            return false;

        if (Repo.IsLog)
            Repo.Log(ELogType.NetEvent, "Tip:Reconnect:Room!");

        ApplicationStatus.ReconnentRoomServer();
        return false;
    }

    /// <summary>The connection is up, or the server has told where the battle stands.</summary>
    internal void OnServerReached()
    {
        ResetPackfromserverTime();
        mLastRecvKeyFrameTime = Clock.RealNow + GameParam.KeyFrameInterval;
    }
}
