namespace Meridel;

public enum RoomStatus { Invalid, Connecting, Loading, FightPrepare, Fighting, FightEnd }

// Invalid -> Loading -> FightPrepare -> Fighting -> FightEnd. The scripts take each step on a message of the server.
public sealed partial class Room
{
    private const short BaseDestroyed = 3; // the one end status that means something here

    /// <summary>Units listen to these.</summary>
    public Action? StartHandler, EndHandler;

    /// <summary>How the battle ended for either side.</summary>
    public short mLocalStatus, mOpponentStatus;

    private RoomStatus mStatus;
    private float mFightElapsedTime; // seconds of real time

    public bool IsLoading => mStatus == RoomStatus.Loading;
    public bool IsPrepare => mStatus == RoomStatus.FightPrepare;
    public bool IsFighting => mStatus == RoomStatus.Fighting;
    public bool IsEnd => mStatus == RoomStatus.FightEnd;

    public static bool HasCombat() => Current is { mStatus: RoomStatus.Fighting };

    public RoomStatus GetStatus() => mStatus;

    public void SetStatus(RoomStatus status)
    {
        mStatus = status;
        mPackFromServerTime = mLastRecvKeyFrameTime = Clock.RealNow;
        Repo.LogFormat(ELogType.NetEvent, "Room status[{0}]", (int)status);
    }

    public void LoadScene()
    {
        if (!Expect(RoomStatus.Invalid))
            return;

        SetStatus(RoomStatus.Loading);
        SceneManager.Instance.LoadScene(SceneType.Battle);
    }

    /// <summary>After a lost connection: the server may not have heard that the load is done.</summary>
    public void CombatStatusInit()
    {
        if (Current is { IsLoadCompleted: true, IsLoading: true })
            NetworkManager.Instance.SendMsg(MsgClientToRoom.IdLoadCompleted);
    }

    public void PrepareCombat()
    {
        if (Expect(RoomStatus.Loading))
            SetStatus(RoomStatus.FightPrepare);
    }

    public void StartCombat()
    {
        if (!IsLoading && !IsPrepare)
            return;

        SetStatus(RoomStatus.Fighting);
        if (IsLockstep)
            BeginAlike();

        StartFrame = GlobalManager.CurFrameCount;

        // Who joins a running fight has been told how long it has lasted.
        if (mFightElapsedTime < 1)
            mStatistics.StartTime = Clock.RealNow;

        TellEach(StartHandler);
        ApplicationStatus.ClientState = ENUM_CLIENT_STATE.ENUM_CLIENT_STATE_IN_ROOM;
    }

    public void SetCombatEndStatus(short localStatus, short opponentStatus)
    {
        mLocalStatus = localStatus;
        mOpponentStatus = opponentStatus;
    }

    public void EndCombat()
    {
        GlobalManager.ResumeTimeScale();
        if (IsEnd)
            return;

        if (!RecPlay.Instance.IsPlaying)
            RunRemainingKeyFrames();

        // One of them may have ended the battle, or left it.
        if (IsEnd || mIsRelease)
            return;

        Resume();
        KillFallenBase();
        SetStatus(RoomStatus.FightEnd);
        mStatistics.EndTime = Clock.RealNow;
        mStatistics.CostTime = mStatistics.EndTime - mStatistics.StartTime;
        TellEach(EndHandler);
    }

    public void RoomReleaseFromServer()
    {
        if (Current is not null && !IsEnd)
            EndCombat();
    }

    /// <summary>Brings the room to the server's status. The scripts get the message that they have missed.</summary>
    public void CheckRoomStatus(byte uCurRoomState, int nUpdateNpcFrameConut)
    {
        var status = (RoomStatus)Math.Min(uCurRoomState, (byte)RoomStatus.FightEnd);
        if (mStatus == RoomStatus.Invalid || status == mStatus)
            return;

        switch (status)
        {
            case RoomStatus.FightPrepare:
                NetworkManager.Instance.OnReceiveMessage(MsgRoomToClient.IdPrepareCombat, null, 0);
                break;
            case RoomStatus.Fighting:
                if (!IsLockstep) // which leaves no frame out
                {
                    StartFrame = GlobalManager.CurFrameCount;
                    mStartKeyFrameNo += nUpdateNpcFrameConut;
                }

                NetworkManager.Instance.OnReceiveMessage(MsgRoomToClient.IdStartCombat, null, 0);
                break;
            case RoomStatus.FightEnd:
                SetStatus(status);
                break;
        }
    }

    /// <summary>Whole seconds since the fight began, pauses included.</summary>
    public int CombatPassTime() => (int)(mFightElapsedTime + 0.5f);

    public void SetFightElapsed(int nElapsedTime)
    {
        mFightElapsedTime = nElapsedTime;
        mStatistics.StartTime = Clock.RealNow - nElapsedTime;
    }

    private bool Expect(RoomStatus status)
    {
        if (mStatus != status)
            Repo.LogWarningFormat("Invalid room status, {0}", mStatus);

        return mStatus == status;
    }

    private void KillFallenBase()
    {
        if (mLocalStatus == BaseDestroyed)
        {
            LocalPlayer?.KillBase();
            return;
        }

        if (mOpponentStatus != BaseDestroyed)
            return;

        // The first two players own the bases, also when four play.
        for (var id = 0; id < 2; id++)
        {
            if (!IsLocalPlayer(id))
                GetPlayer(id)?.KillBase();
        }
    }

    // One unit that fails does not keep the others out of the fight.
    private static void TellEach(Action? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener();
            }
            catch (Exception e)
            {
                Repo.LogException(e);
            }
        }
    }
}
