namespace Meridel;

/// <summary>
/// Plays a stored battle by standing in for the battle server: the scripts get its messages as they would live, and the
/// room takes the key frames out of the store, each at its time.
/// </summary>
public sealed class RecPlay
{
    // The values of CombatState.
    internal const int Loading = 0, Loaded = 1, Preparing = 2, Fighting = 3, OutOfKeyFrames = 4, Over = 5;

    private const float PrepareTime = 1.5f; // seconds of battle time

    private float _fEaspeTime; // battle time at which the preparation began

    public static RecPlay Instance { get; } = new();

    /// <summary>Nothing is sent to the servers meanwhile. It lasts beyond the battle's end, until <see cref="Stop"/>.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>A replay has been read, and begins with the next update.</summary>
    public bool EnabelPlay { get; private set; }

    /// <summary>0 and 1 loading, 2 preparing, 3 fighting, 4 out of key frames (the room says so), 5 over.</summary>
    public int CombatState { get; set; }

    /// <summary>False when one is playing already, and when this one cannot be read.</summary>
    public bool Play(string skey, bool isGlobal)
    {
        if (IsPlaying)
            return false;

        if (Room.Current is not null)
            Room.DestoryRoom();

        if (!REC_RecordData.Instance.ReadRecordItem(skey, isGlobal))
            return false;

        EnabelPlay = true;
        CombatState = Loading;
        return true;
    }

    public void Stop()
    {
        Repo.Log("Replay Is Exit! ");
        if (Room.Current is { } room)
        {
            room.EndCombat();
            Room.DestoryRoom();
        }

        IsPlaying = EnabelPlay = false;
        CombatState = Over;
        REC_RecordData.Instance.InitRecord();
    }

    /// <summary>Every 15th step.</summary>
    public void Update()
    {
        LogicFrame();
        if (!EnabelPlay)
            return;

        if (REC_RecordData.Instance.ReadCreateRoomData() is not { } room)
        {
            Stop();
            return;
        }

        CombatState = Loading;
        EnabelPlay = false;
        IsPlaying = true;
        DoMsg(MsgRoomToClient.IdCreateRoom, room);
    }

    public void LogicFrame()
    {
        if (!IsPlaying || TsTime.IsPause || Room.Current is not { IsLoadCompleted: true } room)
            return;

        switch (CombatState)
        {
            case Loading or Loaded:
                CombatState = Preparing;
                _fEaspeTime = TsTime.timeSinceLevelLoad;
                DoMsg(MsgRoomToClient.IdPrepareCombat, null);
                break;

            case Preparing when TsTime.timeSinceLevelLoad - _fEaspeTime > PrepareTime:
                CombatState = Fighting;
                DoMsg(MsgRoomToClient.IdStartCombat, null);
                break;

            // The room would wait for this key frame for ever.
            case Fighting when room.ExecuteKeyFrame > LastFrameOf(room):
                Repo.LogError($"Replay damaged: key frame {room.ExecuteKeyFrame} lies beyond the end of the battle");
                CombatState = OutOfKeyFrames;
                break;

            case OutOfKeyFrames:
                CombatState = Over;
                DoMsg(MsgRoomToClient.IdEndCombat, REC_RecordData.Instance.ReadCombatEndData());
                break;
        }
    }

    /// <summary>Before every step of the fight: one more than there were could show another end.</summary>
    internal void EndIfOver()
    {
        if (CombatState == OutOfKeyFrames)
            LogicFrame();
    }

    /// <summary>The scripts cannot tell it from a message of the server.</summary>
    public void DoMsg(int msgId, ByteBuffer? data) => NetworkManager.Instance.OnReceiveMessage(msgId, data, 0);

    // The last key frames of a battle come a little after its time.
    private static int LastFrameOf(Room room) => (int)((room.FightingTime + 5) / Clock.StepLength);
}
