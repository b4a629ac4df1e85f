namespace Meridel;

/// <summary>Asks for a projectile, and tells it what it needs to know once it is there.</summary>
public sealed class SAirBulletInit : NewObject
{
    // Zero: not given.
    public Vector3 m_vPos, m_vLastDeathPos, m_vDestPos;
    public int m_dwSkillUnitID, m_dwSkillDamageID;
    public string m_BulletName = "";
    public Agent? aAttackerAgent, aBeAttackerAgent;
    /// <summary>When the projectiles that let this one loose hit a unit, by its id.</summary>
    public Dictionary<int, float>? m_listAlreadyHitInFather;
    public BulletLib? sBulletData;
    /// <summary>0 = shot in an attack, 1 = let loose by a hit, 2 = by the end of another projectile.</summary>
    public int BulletBuildPoint;
    public bool bIsDeathSkill;
    /// <summary>Whom it was aimed at: meanwhile the target may have begun another life.</summary>
    public int targetUnitId;

    public override void Init() => Clear();

    public override void Clear()
    {
        m_vPos = m_vLastDeathPos = m_vDestPos = Vector3.Zero;
        m_dwSkillUnitID = m_dwSkillDamageID = targetUnitId = -1;
        aAttackerAgent = aBeAttackerAgent = null;
        m_listAlreadyHitInFather = null;
        sBulletData = null;
        BulletBuildPoint = 0;
        bIsDeathSkill = false;
    }
}
