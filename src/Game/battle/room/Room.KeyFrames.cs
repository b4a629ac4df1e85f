namespace Meridel;

// The server numbers the steps of a battle and sends its decisions as key frames. The scripts append each one to the
// replay store and tell the room its number. On its next step the room hands the store back to the script, which reads
// one record per call. So a replay runs the same way: only there a record waits for its frame, as it does in lockstep.
public sealed partial class Room
{
    public const string SCRIPT_NAME_DoKeyFrameData = "DoKeyFrameData";
    public const string SCRIPT_NAME_DoUpdateUnitData = "DoUpdateUnitData";
    public const string SCRIPT_NAME_DoOpponentData = "DoOpponentData";

    /// <summary>The game's step counter when the room's frame count was last anchored.</summary>
    public static int StartFrame;

    /// <summary>The room's frame count at that moment.</summary>
    public int mStartKeyFrameNo;

    /// <summary>The client has missed something, so its own record of the battle is not whole.</summary>
    public bool mIsSyncMsg;

    private int mKeyFrameNoFromServer;
    private int mExecuteKeyFrame;
    private bool _hasReadKeyFrame; // in the last CheckKeyFrame
    private bool _hasToldOfUnreadRecord;

    /// <summary>Steps of the fight so far, as the server counts them.</summary>
    public int mFrameCount => GlobalManager.CurFrameCount + mStartKeyFrameNo - StartFrame;

    /// <summary>The number of the record that was next at the last look; 0 when there was none.</summary>
    public int ExecuteKeyFrame => mExecuteKeyFrame;

    /// <summary>The newest key frame. Set it after its record is stored.</summary>
    public int KeyFrameNoFromServer
    {
        get => mKeyFrameNoFromServer;
        set
        {
            mKeyFrameNoFromServer = value;
            _hasReportedLastStep = false;
            ResetPackfromserverTime();
            DealFpsStatus();
        }
    }

    /// <summary>The server has told where the battle stands.</summary>
    public void UpdateRoomStateFormServer(int nUpdateNpcFrameConut)
    {
        OnServerReached();
        mIsSyncMsg = true;
        mKeyFrameNoFromServer = nUpdateNpcFrameConut;
    }

    /// <summary>Hands the script one record of each kind that is due.</summary>
    public void CheckKeyFrame()
    {
        CheckFpsStatus();
        var store = REC_RecordData.Instance;
        var replay = RecPlay.Instance;
        if (replay.IsPlaying)
        {
            HandOver(SCRIPT_NAME_DoUpdateUnitData, store.ReadUpdateUnitData(mFrameCount));
            HandOver(SCRIPT_NAME_DoOpponentData, store.ReadOpponentData(mFrameCount));
        }

        var block = store.ReadKeyFrameData(mFrameCount, out mExecuteKeyFrame);
        if (MustWait(mExecuteKeyFrame))
            block = null;

        _hasReadKeyFrame = HandOver(SCRIPT_NAME_DoKeyFrameData, block);
        if (!replay.IsPlaying)
            return;

        // In lockstep the last turn is fought to its end, as it was in the battle.
        if (_hasReadKeyFrame && IsLockstep)
            mKeyFrameNoFromServer = mExecuteKeyFrame;

        var isOver = block is null && !store.HasKeyFrameData() && (!IsLockstep || mFrameCount >= EndOfTurn);
        if (isOver && replay.CombatState < RecPlay.OutOfKeyFrames)
            replay.CombatState = RecPlay.OutOfKeyFrames;
    }

    private void RunArrivedKeyFrames()
    {
        do
            CheckKeyFrame();
        while (_hasReadKeyFrame && mExecuteKeyFrame != 0 && mExecuteKeyFrame < mKeyFrameNoFromServer);
    }

    private void RunRemainingKeyFrames()
    {
        var store = REC_RecordData.Instance;
        while (store.HasKeyFrameData())
        {
            CheckKeyFrame();
            if (_hasReadKeyFrame)
                continue;

            PassOver(store.ReadKeyFrameData(mFrameCount, out _));
            return;
        }
    }

    /// <summary>True when the script has read on.</summary>
    private bool HandOver(string function, ByteBuffer? block)
    {
        if (block is null)
            return false;

        var start = block.Postion;
        mScript?.Action(function, this, block);
        if (block.Postion > start)
            return true;

        // The script may have left the battle, which empties the store.
        if (mIsRelease || !block.IsHaveData)
            return false;

        if (!_hasToldOfUnreadRecord)
            Repo.LogError($"Room {RoomId} is held up: {function} has not read the record at byte {start}");

        _hasToldOfUnreadRecord = true;

        // No server ends a replay: it would wait for this record for ever.
        if (RecPlay.Instance.IsPlaying)
            PassOver(block);

        return false;
    }

    // The bytes stay, for the replay file.
    private static void PassOver(ByteBuffer? block) => block?.Postion = block.Length;
}
