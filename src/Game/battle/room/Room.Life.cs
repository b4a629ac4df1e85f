/*
 * Sets up a pooled room for one battle and takes it down again. Create makes the room Current,
 * then runs a chain of checks in which each step relies on the one before: stage, seats, teams,
 * players and last the script. DestoryRoom ends the battle, returns the room to the pool and
 * clears Current. Because the object is reused, state is reset both when a battle begins and when
 * its data is released, and mIsRelease marks the time between battles.
 */
namespace Meridel;

// From the create record to a room with teams and players, and back into the pool.
public sealed partial class Room
{
    private const int MostTeams = 4;

    /// <summary>
    /// True from the start of OnDestroy until ResetBattle. DestoryRoom uses it to ignore a second
    /// call, and HandOver to notice that a script has left the battle.
    /// </summary>
    private bool mIsRelease;

    /// <summary>Tells one battle from the next, for whoever keeps the room across frames.</summary>
    internal int Life { get; private set; }

    public static void Create(RoomCreateData createData)
    {
        ArgumentNullException.ThrowIfNull(createData);
        if (Current is not null)
        {
            if (Repo.IsLog)
                Repo.Assert(false, "Duplicate create room");

            return;
        }

        // Current is set before the room is filled, so it stays set even when the record is
        // refused. Until DestoryRoom runs, further calls end in the check above.
        Current = NewObjectPoolManager.Instance.RoomPool.GetObject();
        Current.SetRoomData(createData);
    }

    /// <summary>Ends the battle and leaves for the city.</summary>
    public static void Destroy()
    {
        if (Repo.IsUI)
            Repo.LogWarning("Room.Destroy");

        DestoryRoom();
        // The scene changes even when there was no room to destroy.
        SceneManager.Instance.GotoScene(SceneType.City);
    }

    public static void DestoryRoom()
    {
        // The pattern fails both for no room and for one already being released, so a call made
        // from within OnDestroy ends here.
        if (Current is not { mIsRelease: false } room)
        {
            if (Repo.IsLog)
                Repo.Log("Duplicate destroy room");

            return;
        }

        if (Repo.IsLog)
            Repo.Log(ELogType.NetEvent, $"DestoryRoom {room.RoomId}");

        // Whatever goes wrong in this battle's end, the next one can begin.
        try
        {
            room.OnDestroy();
        }
        finally
        {
            // An exception from OnDestroy still reaches the caller, but only after this clean-up.
            NewObjectPoolManager.Instance.RoomPool.ReturnObject(room);
            Current = null;
            GlobalManager.ResumeTimeScale();
            LGObjectManager.Clear();
        }
    }

    public override void Init()
    {
        ReleaseRoomData();
        mSendUnitInfoLimiter.Init(UnitReportsPerSecond);
    }

    public override void Clear() => ReleaseRoomData();

    public void SetRoomData(RoomCreateData createData)
    {
        TsTime.Init();
        mCreateData = createData;
        OnCreate();
    }

    // A record that does not fit its stage leaves a room that can only be destroyed.
    private void OnCreate()
    {
        ResetBattle();
        var records = mCreateData!.Players;
        // The order matters: TakeStage sets the mStageConfig that FitsStage reads, and CreateTeams
        // fills the list that CreatePlayers indexes.
        if (!TakeStage() || !FitsStage(records) || !CreateTeams(records))
            return;

        CreatePlayers(records);
        // In a replay the store already holds the battle to be played, and emptying it would lose
        // the key frames. A live battle needs it empty whatever the stage type, since its key
        // frames pass through it.
        if (!RecPlay.Instance.IsPlaying)
        {
            REC_RecordData.Instance.InitRecord();
            IsNeedREC = mStageType is StageType.Sports or StageType.PastimePVP;
        }

        mScript ??= LuaScript.Acquire("Game.Room.LGRoom");
        mScript?.Action("OnCreate");
    }

    private void ResetBattle()
    {
        ResetState();
        mIsRelease = false;
        // Must follow ResetState, which sets both to 0; the silence of the server would then be
        // measured from the game's start.
        mPackFromServerTime = mLastRecvKeyFrameTime = Clock.RealNow;
        // With mStartKeyFrameNo at 0 this makes mFrameCount start at 0: anchored at step 900, it
        // gives 30 at step 930.
        StartFrame = GlobalManager.CurFrameCount;

        // These outlast the release: the replay and the result are made from them.
        mIsSyncMsg = false;
        mLocalStatus = mOpponentStatus = 0;
        SyncBuffStatus.clear();
    }

    private bool TakeStage()
    {
        mStageData = TableTool.GetStageData(StageId);
        if (mStageData is null)
            return RefuseStage(missing: "table row");

        if (StageConfig.GetStageConfig(StageId) is not { } layout)
            return RefuseStage(missing: "layout");

        if (StageAreaConfig.GetStageConfig(StageId) is not { } area)
            return RefuseStage(missing: "area");

        mStageType = mStageData.StageType;
        mStageName = mStageData.SceneFile;
        mStageConfig = layout;
        layout.stageAreaConfig = area;
        RelationManager.InitRelation(layout.RelationConfig);
        return true;
    }

    private bool FitsStage(List<PlayerCreateData> records)
    {
        var seats = mStageConfig!.PlayerConfig;
        if (records.Count != seats.Count)
            return Refuse($"PlayerCount not equal, serverCount={records.Count}, localCount={seats.Count}");

        for (var i = 0; i < records.Count; i++)
        {
            // Ids must equal positions here and in the seats below, so ids 0, 1 pass and 1, 0 are
            // refused at index 0.
            if (records[i].PlayerId != i)
                return Refuse($"PlayerId not equal(1), playerId={records[i].PlayerId}, index={i}");
        }

        for (var i = 0; i < seats.Count; i++)
        {
            if (seats[i].PlayerId != i)
                return Refuse($"PlayerId not equal(2), playerId={seats[i].PlayerId}, index={i}");
        }

        return true;
    }

    // Two teams need two players, so the players need no count of their own.
    private bool CreateTeams(List<PlayerCreateData> records)
    {
        foreach (var record in records)
        {
            if (record.TeamId is < 0 or >= MostTeams)
                return Refuse($"Team is null, teamId={record.TeamId}");

            mIsContainAI |= record.IsComputer;
            // Pads with nulls up to this id, at most four entries. Teams 0 and 2 alone leave a
            // null at 1, which is refused below; a single team 0 fails the count instead.
            while (mTeams.Count <= record.TeamId)
                mTeams.Add(null);

            mTeams[record.TeamId] ??= new RoomTeam(this, record.TeamId);
        }

        var empty = mTeams.IndexOf(null);
        if (empty >= 0)
            return Refuse($"Team is null, teamId={empty}");

        if (mTeams.Count < 2)
            return Refuse($"TeamCount too small, count={mTeams.Count}");

        return true;
    }

    private void CreatePlayers(List<PlayerCreateData> records)
    {
        foreach (var record in records)
            mPlayers.Add(new RoomPlayer(this, mTeams[record.TeamId]!, record));

        // Of two team mates the later one places the team.
        foreach (var player in mPlayers)
        {
            // A player without positions leaves the team's position as it was.
            if (GetStagePlayerConfig(player.PlayerId)!.PlayerPositionConfigList is [var first, ..])
                player.Team.Position = first.Position;
        }

        foreach (var player in mPlayers)
            player.CreateFrontLine();
    }

    private bool RefuseStage(string missing) => Refuse($"Room {RoomId} not set up: stage {StageId} has no {missing}");

    private static bool Refuse(string reason)
    {
        Repo.LogError(reason);
        return false;
    }

    private void OnDestroy()
    {
        // Comes first, so that whatever the steps below call already sees the room as released.
        mIsRelease = true;
        IsNeedREC = IsLoadCompleted = false;
        mStartKeyFrameNo = 0;
        // Goes through the property, which also restarts the server timer and calls DealFpsStatus;
        // ResetState writes the field alone.
        KeyFrameNoFromServer = 0;
        GlobalManager.ResumeTimeScale();

        foreach (var player in mPlayers)
            player.OnDestroy(DeathType.Count);

        mPlayers.Clear();
        mTeams.Clear();
        DeathAgentMng.Shutdown();
        SyncBuffStatus.clear();
        mCreateData?.Release();
    }

    private void ReleaseRoomData()
    {
        mIsRelease = true;
        // Runs from Init as well as Clear, so compare a kept Life for equality only; the
        // difference does not count battles.
        Life++;
        ResetState();

        LuaScript.Release(mScript);
        mScript = null;
        mCreateData = null;
        mStageConfig = null;
        mStageData = null;
        mStageName = "";
        mStageType = StageType.Invalid;
        mRelationManager?.ClearRelation();
        mTeams.Clear();
        mPlayers.Clear();
        // Handlers left here would be carried into the next battle that uses this object.
        StartHandler = EndHandler = null;
        mStatistics.Reset();
        mSendUnitInfoLimiter.Reset();
    }

    /// <summary>
    /// Shared by ResetBattle and ReleaseRoomData. A new field that must not carry over between
    /// battles can be reset here; values that must survive the release go in ResetBattle.
    /// </summary>
    private void ResetState()
    {
        GlobalManager.ResumeTimeScale();
        mStatus = RoomStatus.Invalid;
        mFpsStatus = RoomFpsStatus.Normal;
        IsLoadCompleted = IsNeedREC = StockadeIsDeath = mIsContainAI = false;
        mIsSetUp = _hasToldOfUnreadRecord = _hasReportedLastStep = false;
        mStartKeyFrameNo = mKeyFrameNoFromServer = mExecuteKeyFrame = mAccelerateTargetFrame = mSetUpSteps = 0;
        mPackFromServerTime = mLastRecvKeyFrameTime = mFightElapsedTime = 0;
        mDelayTotal = mCurrentDelayTime = 0;
        mDelayCount = mReConnectCount = 0;
        UpdateUnitCheckCode = 0;
    }
}
