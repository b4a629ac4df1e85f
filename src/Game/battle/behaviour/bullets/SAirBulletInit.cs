namespace Meridel;

/// <summary>When a projectile hit a unit, and in which of its lives: the unit's object may come back as another.</summary>
public readonly record struct BulletHit(float Time, int Life);

/// <summary>Asks for a projectile, and tells it what it needs to know once it is there.</summary>
public sealed class SAirBulletInit : NewObject
{
    // Zero: not given.
    public Vector3 m_vPos, m_vLastDeathPos, m_vDestPos;
    public int m_dwSkillUnitID, m_dwSkillDamageID;
    public string m_BulletName = "";
    public Agent? aAttackerAgent, aBeAttackerAgent;
    /// <summary>Whom the projectiles have hit that let this one loose, by node id. A copy: they may be gone by then.</summary>
    public readonly Dictionary<int, BulletHit> m_listAlreadyHitInFather = [];
    public BulletLib? sBulletData;
    /// <summary>0 = shot in an attack, 1 = let loose by a hit, 2 = by the end of another projectile.</summary>
    public int BulletBuildPoint;
    /// <summary>Where a shot waits to be fired.</summary>
    public AttackBullet? AttackBulletObj;
    public bool bIsDeathSkill;
    /// <summary>Whom it was aimed at: meanwhile the target may have begun another life.</summary>
    public int targetUnitId;

    // As they were when it was asked for.
    internal int AttackerLife, ShotSerial;

    public static SAirBulletInit Create() => NewObjectPoolManager.Instance.SAirBulletInitPool.GetObject();

    public static void Delete(SAirBulletInit? record) => NewObjectPoolManager.Instance.SAirBulletInitPool.ReturnObject(record);

    public override void Init() => Clear();

    public override void Clear()
    {
        m_vPos = m_vLastDeathPos = m_vDestPos = Vector3.Zero;
        m_dwSkillUnitID = m_dwSkillDamageID = targetUnitId = -1;
        aAttackerAgent = aBeAttackerAgent = null;
        m_listAlreadyHitInFather.Clear();
        sBulletData = null;
        BulletBuildPoint = 0;
        AttackBulletObj = null;
        bIsDeathSkill = false;
    }
}
