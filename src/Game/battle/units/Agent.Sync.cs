namespace Meridel;

/// <summary>Bits of a unit's record in the unit report.</summary>
public enum SyncNpcInfoFlag { CurHp, MaxHp, Postion, Death, SkillObj }

// What the unit tells the server: what has changed since the last report, and the hits that it took and dealt.
public abstract partial class Agent
{
    public readonly AgentUpdateInfo mSyncNpcData = new();

    /// <summary>The server has been told of its position in this life.</summary>
    public bool mIsSyncedPost;

    /// <summary>The id of its player as reports carry it; 255 without one.</summary>
    internal byte OwnerId => (byte)(Player?.PlayerId ?? byte.MaxValue);

    /// <summary>The id under which it gives states and statuses: that of its room unit, or its own as a skill object.</summary>
    internal short ReleaserId => (short)(Unit?.UnitId ?? SkillUnitId);

    public void SyncFlag(SyncNpcInfoFlag flag) => mSyncNpcData.SyncFlag |= (byte)(1 << (int)flag);

    public short SyncID() => (short)(IsForUseSkill ? SkillUnitId : UnitId);

    /// <summary>Adds its record to the unit report. Each change is told once.</summary>
    public bool SendSyncNpcData(ByteBuffer buffer)
    {
        if (IsForUseSkill)
            SyncFlag(SyncNpcInfoFlag.SkillObj);
        else if (!IsAlive)
            SyncFlag(SyncNpcInfoFlag.Death);

        if (!mIsSyncedPost)
            SyncFlag(SyncNpcInfoFlag.Postion);

        var position = Node.Position;
        var hp = ushort.CreateSaturating(HP);
        var maxHp = ushort.CreateSaturating(_attributeEffect.MaxHealth);
        new UnitState(mSyncNpcData.SyncFlag, SyncID(), hp, maxHp, position.X, position.Z).Write(buffer);

        mIsSyncedPost = true;
        mSyncNpcData.SyncFlag = 0;
        return true;
    }

    /// <summary>Ends the report of its death: how many hits it took and dealt.</summary>
    public void SendBeAttackData(ByteBuffer buffer) => buffer.WriteByte(mSyncNpcData.mBeAttackLen);

    /// <summary>Notes a hit that it took.</summary>
    public void SetBeAttackInfo(int damageId, byte attackerPlayerId, int attackerUnitId, float hpChange, bool isSkill,
        int recordSign) =>
        mSyncNpcData.AddBeAttackInfo(
            damageId, attackerPlayerId, (short)attackerUnitId, hpChange, isSkill, OwnerId, SyncID(), IsReported(recordSign));

    /// <summary>Notes a hit that it dealt.</summary>
    public void SetAttackInfo(int damageId, byte victimPlayerId, int victimUnitId, float hpChange, bool isSkill, int recordSign) =>
        mSyncNpcData.AddBeAttackInfo(
            damageId, OwnerId, SyncID(), hpChange, isSkill, victimPlayerId, (short)victimUnitId, IsReported(recordSign));

    /// <summary>The server asks for the hits of all units, of the bases, or of one kind of unit.</summary>
    private bool IsReported(int recordSign) => recordSign switch
    {
        < 0 => false,
        0 => true,
        1 => IsStockade(),
        _ => ExcelId == recordSign,
    };

    private void ResetSync()
    {
        mIsSyncedPost = false;
        mSyncNpcData.clear();
    }
}
