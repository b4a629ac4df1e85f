namespace Meridel;

// The room's share of the fixed step. Players are walked by index: a script may destroy the room on the way.
public sealed partial class Room
{
    public static void Update(FPS_INTERVAL fpsInterval) => Current?.FrameMove(fpsInterval);

    public void FrameMove(FPS_INTERVAL fpsInterval)
    {
        // In lockstep a silent server holds whole steps, and none before the last turn that it has told.
        if (TsTime.IsPause || !KeepsTogether && !CheckReConnect() || mStatus < RoomStatus.FightPrepare)
            return;

        switch (fpsInterval)
        {
            case FPS_INTERVAL.FPS_INTERVAL_30: FrameMove_30(); break;
            case FPS_INTERVAL.FPS_INTERVAL_198: FrameMove_198(); break;
            case FPS_INTERVAL.FPS_INTERVAL_495: FrameMove_495(); break;
            case FPS_INTERVAL.FPS_INTERVAL_990: FrameMove_990(); break;
        }
    }

    private void FrameMove_30()
    {
        for (var i = 0; i < mPlayers.Count; i++)
            mPlayers[i].UpdateFrontLine(TsTime.deltaTime);

        switch (mStatus)
        {
            case RoomStatus.FightPrepare: StepPreparation(); break;
            case RoomStatus.Fighting: StepFight(); break;
            case RoomStatus.FightEnd: Resume(); break;
        }
    }

    // The frame count stands still; bases and towers appear.
    private void StepPreparation()
    {
        StartFrame = GlobalManager.CurFrameCount;
        LookAtStage();
        CheckKeyFrame();
        for (var i = 0; i < mPlayers.Count; i++)
            mPlayers[i].VisableUnit();
    }

    private void StepFight()
    {
        mFightElapsedTime = Clock.RealNow - mStatistics.StartTime;
        RunArrivedKeyFrames();
        for (var i = 0; i < mPlayers.Count; i++)
            mPlayers[i].FrameMove();

        ApplicationStatus.NetSmoothValue = 0;
    }

    private void FrameMove_198()
    {
        if (!IsFighting || RecPlay.Instance.IsPlaying)
            return;

        for (var i = 0; i < mPlayers.Count; i++)
        {
            if (!mPlayers[i].SyncUnitDamageDataToServer())
                return;
        }
    }

    // Empty: scripts may put their own in its place.
    private void FrameMove_495() { }

    // A client that is catching up reports nothing: its units are behind the server's.
    private void FrameMove_990()
    {
        if (!IsFighting || mFpsStatus == RoomFpsStatus.Accelerate)
            return;

        if (!mIsContainAI && mStageType != StageType.Encounter)
            SyncBuffStatus.SendSyncBuff();

        if (mSendUnitInfoLimiter.FramePass() && !IsTimeUp)
            SendUpdateUnitInfo();
    }
}
