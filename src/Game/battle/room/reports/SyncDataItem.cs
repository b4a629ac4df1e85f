namespace Meridel;

/// <summary>One change of a unit's hit points, for the battle server.</summary>
public sealed class SyncDataItem : NewObject
{
    public int m_nCurFrameNo; // the server's key frame at that time
    public byte m_uBeAttackPlayerId;
    public short m_BeAttackUnitId;
    public float m_damageHP; // below 0: damage
    public short m_attackUnitid;
    public int m_damageId;
    public byte m_uAttackPlayerId;
    public bool m_uAttackIsSkill;

    public override void Init() => Clear();

    public override void Clear()
    {
        m_nCurFrameNo = m_damageId = 0;
        m_uBeAttackPlayerId = m_uAttackPlayerId = 0;
        m_BeAttackUnitId = m_attackUnitid = 0;
        m_damageHP = 0;
        m_uAttackIsSkill = false;
    }

    internal DamageReport.Hit AsRecord() => new(m_nCurFrameNo, m_uBeAttackPlayerId, m_BeAttackUnitId, m_damageHP,
        m_attackUnitid, m_damageId, m_uAttackPlayerId, m_uAttackIsSkill);
}
