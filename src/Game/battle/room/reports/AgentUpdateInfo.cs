namespace Meridel;

/// <summary>What a unit has yet to tell the server: its hits, and which of its values have changed.</summary>
public sealed class AgentUpdateInfo
{
    private const int MostWaiting = 100; // hits

    // Hits are sent in the midst of a fight, one report at a time.
    private static readonly ByteBuffer Body = ByteBuffer.CreateBigByteBuffer();

    private readonly List<SyncDataItem> m_beAttackList = [];

    /// <summary>All hits of this life, reported or not, modulo 256.</summary>
    public byte mBeAttackLen;

    /// <summary>Hits that wait to be sent, the oldest first.</summary>
    public List<SyncDataItem> BeAttackList => m_beAttackList;

    /// <summary>One bit for each SyncNpcInfoFlag.</summary>
    public byte SyncFlag { get; set; }

    /// <param name="damageHp">Below 0 for damage.</param>
    /// <param name="record">False: the hit is only counted.</param>
    public void AddBeAttackInfo(int damageId, byte attackPlayerId, short attackUnitId, float damageHp, bool isSkill,
        byte beAttackPlayerId, short beAttackUnitId, bool record)
    {
        mBeAttackLen++;
        if (!record)
            return;

        var hit = NewObjectPoolManager.Instance.SyncDataItemPool.GetObject();
        hit.m_nCurFrameNo = Room.Current?.KeyFrameNoFromServer ?? 0;
        hit.m_uBeAttackPlayerId = beAttackPlayerId;
        hit.m_BeAttackUnitId = beAttackUnitId;
        hit.m_damageHP = damageHp;
        hit.m_attackUnitid = attackUnitId;
        hit.m_damageId = damageId;
        hit.m_uAttackPlayerId = attackPlayerId;
        hit.m_uAttackIsSkill = isSkill;
        m_beAttackList.Add(hit);
        SendSyncUnitDamageData(bForceSend: false);
    }

    /// <summary>Does nothing: hits that a unit deals go through <see cref="AddBeAttackInfo"/> as well.</summary>
    public void AddAttackInfo(int damageId, byte beAttackPlayerId, short beAttackUnitId, int damage, bool isSkill) { }

    /// <summary>Without force, small hits wait until they add up.</summary>
    public void SendSyncUnitDamageData(bool bForceSend)
    {
        if (m_beAttackList.Count == 0 || !bForceSend && !IsWorthSending())
            return;

        Body.clear();
        Body.WriteByte((byte)m_beAttackList.Count);
        foreach (var hit in m_beAttackList)
            hit.AsRecord().Write(Body);

        NetworkManager.Instance.SendMsg(DamageReport.Id, Body);
        DropHits();
    }

    public void clear()
    {
        SyncFlag = 0;
        mBeAttackLen = 0;
        DropHits();
    }

    private bool IsWorthSending()
    {
        var sum = 0f;
        foreach (var hit in m_beAttackList)
            sum += hit.m_damageHP;

        return MathF.Abs(sum) > GameParam.SyncUnitDamageHp || m_beAttackList.Count > MostWaiting;
    }

    private void DropHits()
    {
        foreach (var hit in m_beAttackList)
            NewObjectPoolManager.Instance.SyncDataItemPool.ReturnObject(hit);

        m_beAttackList.Clear();
    }
}
