using static Meridel.ReplayFileBlockType;

namespace Meridel;

/// <summary>
/// The store of replays. It holds the six blocks of one battle: the one that is fought, or the one that is watched.
/// Scripts write and read the blocks; here only their first bytes have a meaning. In a live battle the key-frame block is
/// also the queue between the server and the room, so every battle is recorded by being fought. Main thread only.
/// </summary>
public sealed partial class REC_RecordData
{
    private readonly ByteBuffer[] _blocks = ReplayFile.NewBlocks(); // by ReplayFileBlockType

    public static REC_RecordData Instance { get; } = new();

    private ByteBuffer mReplayHeaderData => _blocks[(int)Header];
    private ByteBuffer mCreateRoomData => _blocks[(int)CreateRoom];
    private ByteBuffer mCombatEndData => _blocks[(int)CombatEnd];
    private ByteBuffer mOpponentData => _blocks[(int)Opponent];
    private ByteBuffer mKeyFrameData => _blocks[(int)KeyFrame];
    private ByteBuffer mUpdateUnitData => _blocks[(int)UpdateUnit];

    // Each appends all bytes of the buffer, wherever its cursor stands.
    public void RecordReplayHeaderData(ByteBuffer data) => mReplayHeaderData.WriteByteBuffer(data);
    public void RecordCreateRoomData(ByteBuffer data) => mCreateRoomData.WriteByteBuffer(data);
    public void RecordCombatEndData(ByteBuffer data) => mCombatEndData.WriteByteBuffer(data);
    public void RecordOpponentData(ByteBuffer data) => mOpponentData.WriteByteBuffer(data);
    public void RecordKeyFrameData(ByteBuffer data) => mKeyFrameData.WriteByteBuffer(data);
    public void RecordUpdateUnitData(ByteBuffer data) => mUpdateUnitData.WriteByteBuffer(data);

    public void InitRecord()
    {
        foreach (var block in _blocks)
            block.clear();
    }

    /// <summary>Null once it has been read.</summary>
    public ByteBuffer? ReadCreateRoomData() => mCreateRoomData.IsHaveData ? mCreateRoomData : null;

    /// <summary>Null once it has been read.</summary>
    public ByteBuffer? ReadCombatEndData() => mCombatEndData.IsHaveData ? mCombatEndData : null;

    public bool HasKeyFrameData() => mKeyFrameData.IsHaveData;

    /// <summary>The block, with its cursor at the next key frame: live at once, in a replay when its time has come.</summary>
    /// <param name="ExecuteKeyFrame">The number of that key frame, due or not; 0 when there is none.</param>
    public ByteBuffer? ReadKeyFrameData(int nCurFrame, out int ExecuteKeyFrame)
    {
        var block = mKeyFrameData;
        ExecuteKeyFrame = 0;
        if (!block.IsHaveData)
            return null;

        ExecuteKeyFrame = NextFrameOf(block);
        return !RecPlay.Instance.IsPlaying || ExecuteKeyFrame <= nCurFrame ? block : null;
    }

    public ByteBuffer? ReadUpdateUnitData(int nCurFrame) => IfDue(mUpdateUnitData, nCurFrame);

    public ByteBuffer? ReadOpponentData(int nCurFrame) => IfDue(mOpponentData, nCurFrame);

    // A record whose frame has passed is due, too: else it would hold up all that follow.
    private static ByteBuffer? IfDue(ByteBuffer block, int frame) => block.IsHaveData && NextFrameOf(block) <= frame ? block : null;

    private static int NextFrameOf(ByteBuffer block)
    {
        var cursor = block.Postion;
        var frame = block.ReadUShort();
        block.Postion = cursor;
        return frame;
    }
}
