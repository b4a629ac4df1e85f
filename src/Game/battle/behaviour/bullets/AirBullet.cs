using System.Diagnostics;

namespace Meridel;

public enum ENUM_BULLET_STATE { BULLET_STATE_MOVING, BULLET_STATE_DYING }

public enum ENUM_BULLET_DIE_TYPE
{
    BULLET_DIE_TYPE_ON_OBJECT,
    BULLET_DIE_TYPE_ON_LAND,
    BULLET_DIE_TYPE_ON_WATER,
    BULLET_DIE_TYPE_OVER_DIST,
}

/// <summary>
/// A projectile: all that carries a hit, be it an arrow, the blow of a sword, a trap or a burn that walks along.
/// It is set up (Init), waits unseen for its moment in the attack, is fired (BulletEnable), flies or counts down
/// while it hits, and goes back to its pool (Release). Its <see cref="BulletLib"/> says how.
/// Placing it, a hit and every call of its script can end it, and the pool may hand it out again at once:
/// whoever goes on after one of these compares _life first.
/// </summary>
public partial class AirBullet : LGObject
{
    public delegate void BulletCallback(AirBullet bullet);

    /// <summary>The shared definition, or the copy of its own that a projectile with a script has.</summary>
    public BulletLib? sBulletLib;

    /// <summary>Tells the effects of this life from those that an earlier one asked for.</summary>
    public int m_Count;

    public BulletCallback? m_cInitializeEvent;
    public BulletCallback? m_cReleaseEvent;

    private int _life;
    private bool _BulletEnable; // fired
    private bool bIsRelease;
    private bool bIsDeath;
    private bool bIsDeathSkill;

    private Agent? aAttackerAgent;
    private CampType AttackCamp;
    private int? _heldLife; // the life of the attacker whose body it keeps on the field
    private AttackBullet? _slot;

    private Agent? _aBeAttackerAgent;
    private int aBeAttackerUnitId = -1;
    private int _targetLife;
    private int targetUnitId = -1; // as it was when the projectile was asked for

    private string m_BulletName = "";
    private int m_dwSkillUnitID = -1;
    private int m_dwSkillDamageID = -1;
    private SSkillDataDamage? _sdamageData;

    public Agent? Attacker => aAttackerAgent;
    public Agent? Caster => aAttackerAgent;
    public Agent? BeAttacker => _aBeAttackerAgent;
    public string BulletName => m_BulletName;
    public int SubSkillId => m_dwSkillUnitID;
    public int SkillDamageId => m_dwSkillDamageID;
    public bool Released => bIsRelease;

    /// <summary>The target.</summary>
    public Agent? aBeAttackerAgent
    {
        get => _aBeAttackerAgent;
        set
        {
            _aBeAttackerAgent = value;
            aBeAttackerUnitId = value?.UnitId ?? -1;
            _targetLife = value?.Life ?? 0;
        }
    }

    /// <summary>The target's object has gone back to its pool, or is another unit by now.</summary>
    private bool IsTargetChanged =>
        _aBeAttackerAgent is { } target && (target.Life != _targetLife || target.UnitId != aBeAttackerUnitId);

    private bool IsTargetLost => _aBeAttackerAgent is { IsAlive: false } || IsTargetChanged;

    public bool IsDeath() => bIsDeath;

    public Vector3 GetPos() => Node.Position;

    public Vector3 GetDir() => m_vDir;

    /// <summary>After each step of a fired projectile.</summary>
    public virtual void OnUpdateAfter() { }

    /// <summary>Its volume has touched the unit; the attempt to hit follows.</summary>
    public virtual void OnTriggerAfter(Agent unit) { }

    /// <summary>It is being released, and has not yet let loose what follows it.</summary>
    public virtual void OnDiePre() { }

    /// <summary>It waits again as if it had not been fired.</summary>
    public void BulletDisable() => SetFired(false);

    public void Die() => Release();

    public void Release()
    {
        if (bIsRelease)
            return;

        bIsRelease = true;
        m_cReleaseEvent?.Invoke(this);
        LetGoOfAttacker();
        OnDiePre();
        if (_BulletEnable && sBulletLib is { DieCreateDamageId: > 0 } lib)
        {
            AirBulletPool.CreateDieBullet(
                aAttackerAgent, _aBeAttackerAgent, aBeAttackerUnitId, lib.DieCreateBulletName, lib.DieCreateDamageId,
                m_dwSkillUnitID, m_tAlreadyHitAllObj, m_vBeginPos, Node.Position, m_vDestPos);
        }

        Clear();
        bIsDeath = bIsRelease = true;
        NewPool.Bullet?.Release(Node);
    }

    public void Clear()
    {
        _life++;
        LetGoOfAttacker();
        SetFired(false);
        bIsDeath = bIsRelease = bIsDeathSkill = false;
        sBulletLib = null;
        aAttackerAgent = aBeAttackerAgent = null;
        m_BulletName = "";
        m_dwSkillUnitID = m_dwSkillDamageID = -1;
        _sdamageData = null;
        m_cInitializeEvent = m_cReleaseEvent = null;
        ClearFlight();
        ClearHits();
        ClearEffects();
        ClearScript();
    }

    internal void WaitIn(AttackBullet slot) => _slot = slot;

    protected override void OnDestroyed()
    {
        Clear();
        bIsDeath = bIsRelease = true;
    }

    private void HoldAttacker(Agent attacker)
    {
        attacker.beBulletUsedConut++;
        _heldLife = attacker.Life;
    }

    private void LetGoOfAttacker()
    {
        if (aAttackerAgent is { } attacker && attacker.Life == _heldLife)
        {
            Debug.Assert(attacker.beBulletUsedConut > 0, "An attacker was let go more often than held");
            attacker.beBulletUsedConut--;
        }

        _heldLife = null;
        _slot?.Lose(this);
        _slot = null;
    }

    /// <summary>Until it is fired it is neither seen nor touched.</summary>
    private void SetFired(bool isFired)
    {
        _BulletEnable = isFired;
        ShowMeshes(isFired);
        _volume?.Enabled = isFired && NeedsContacts;
    }
}
