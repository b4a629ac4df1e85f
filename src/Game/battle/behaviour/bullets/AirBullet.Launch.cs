/*
 * Readies a projectile in two stages: Init sizes its volume, places the node and loads the
 * counters for flight and hits, and BulletEnable later aims afresh and lets it move. InitLib has
 * to come before both, since a projectile without a definition is released. Placing and aiming can
 * end the projectile, so _life is noted beforehand, and a changed value stops the rest.
 */
using static Meridel.ENUM_BULLET_ATTACK_TYPE;
using static Meridel.ENUM_BULLET_HIT_TYPE;

namespace Meridel;

// Set-up and firing.
public partial class AirBullet
{
    private const float LeastAttackGap = 0.1f; // seconds

    private Volume? _volume;

    private bool StartsAtDestination => sBulletLib?.BlastOffPoint == ENUM_BULLET_BLAST_OFF_POINT.BULLET_BLAST_OFF_POINT_DEST;

    /// <summary>A direct attack hits nobody through its volume; only a script could care what that touches.</summary>
    private bool NeedsContacts => sBulletLib?.AttackType != BULLET_ATTACK_TYPE_DIRECTTISSIMA || _script is not null;

    public void InitLib(BulletLib sLibData, int nTargetUnitId)
    {
        // A fake bullet at the end of its range hits only while its target still bears this id.
        targetUnitId = nTargetUnitId;
        sBulletLib = sLibData;
        if (string.IsNullOrEmpty(sLibData.ScriptFile))
            return;

        // A script may change the definition.
        sLibData.CloneTo(TempBulletLib ??= new BulletLib());
        sBulletLib = TempBulletLib;
    }

    /// <summary>Gives the volume its size. False: the node has none of this shape.</summary>
    public bool InitObj()
    {
        if (sBulletLib is not { } lib)
            return false;

        // The scale fits volumes one unit wide, and a capsule two units high: radius 0.5 and
        // height 3 give (1, 1.5, 1).
        var width = 2 * lib.Radius;
        (_volume, var scale) = lib.HitType switch
        {
            BULLET_HIT_TYPE_COLUMN => (Node.Get<CapsuleVolume>(), new Vector3(width, lib.Height / 2, width)),
            BULLET_HIT_TYPE_SPHERE => (Node.Get<SphereVolume>(), new Vector3(width)),
            BULLET_HIT_TYPE_OBLONG => (Node.Get<BoxVolume>(), lib.ColliderSize),
            _ => ((Volume?)null, Vector3.One),
        };
        if (_volume is null)
            return false;

        _volume.Enabled = _BulletEnable && NeedsContacts;
        _volume.IsTrigger = true;
        _volume.Center = lib.CenterPos;
        Node.LocalScale = scale;
        return true;
    }

    /// <summary>One that cannot be set up or placed is released.</summary>
    public void Init(SAirBulletInit InitData)
    {
        if (InitData.aAttackerAgent is not { } attacker)
        {
            Repo.LogError($"AirBulletInit AttackAgent Is Null; name: {InitData.m_BulletName}");
            Release();
            return;
        }

        m_Count = SParticleInfo.MaxCount;
        // Comes before the definition is read, so that what a script changes in it counts for
        // size, speed and range.
        if (!StartScript())
            return;

        if (!InitObj() || sBulletLib is not { } lib)
        {
            Release();
            return;
        }

        bIsDeathSkill = InitData.bIsDeathSkill;
        aAttackerAgent = attacker;
        aBeAttackerAgent = InitData.aBeAttackerAgent;
        AttackCamp = attacker.Player?.Camp ?? CampType.Invalid;
        m_BulletName = InitData.m_BulletName;
        m_dwSkillUnitID = InitData.m_dwSkillUnitID;
        m_dwSkillDamageID = InitData.m_dwSkillDamageID;
        m_fBullet_Speed = lib.Speed;

        // Without its row it has no hits, and ends in its first step.
        _sdamageData = TableTool.GetSkillDataDamage(m_dwSkillDamageID);
        // No release here: a failed placing has already ended it.
        if (_sdamageData is null || !Place(InitData, lib))
            return;

        // With a gap of 0, a unit staying inside could be hit on every step if repeated hits are
        // allowed.
        _fAttackGap = MathF.Max(lib.AttackFrameGap, LeastAttackGap);
        m_fBullet_MaxRange = lib.Range;
        // At range 5 and speed 0.05 this is 0, so a fake bullet hits its target in the first step
        // instead of crawling for 100 seconds.
        m_fBullet_Range = lib.Range > 0.1f && lib.Speed < 0.1f ? 0 : lib.Range;
        m_fRemainderDuration = lib.Duration;
        m_nRemainderHitNum = lib.HitNum;
        m_eBulletState = ENUM_BULLET_STATE.BULLET_STATE_MOVING;
        AirBulletPool.CopyHits(InitData.m_listAlreadyHitInFather, m_listAlreadyHitInFather);
        // This second copy is handed on to a projectile that a hit lets loose.
        AirBulletPool.CopyHits(InitData.m_listAlreadyHitInFather, m_tAlreadyHitAllObj);
        HoldAttacker(attacker);
        m_cInitializeEvent?.Invoke(this);
    }

    /// <summary>Fires it, from and at where the units stand now.</summary>
    public void BulletEnable()
    {
        if (bIsRelease)
            return;

        if (sBulletLib is null)
        {
            Release();
            return;
        }

        var life = _life;
        // Must precede the aiming, whose last step starts the flight effects only on a fired
        // projectile.
        SetFired(true);
        ReCalcPos();
        if (life == _life && CallScript(SCRIPT_NAME_OnInitAfter))
            CallUnitBySkill();
    }

    /// <summary>The first placing and aiming. False: it has died of it.</summary>
    private bool Place(SAirBulletInit record, BulletLib lib)
    {
        var life = _life;
        m_vLastDeathPos = record.m_vLastDeathPos;
        m_vDestPos = record.m_vDestPos;
        m_vBeginPos = StartsAtDestination && m_vLastDeathPos != Vector3.Zero ? m_vLastDeathPos : record.m_vPos;
        SetPos(m_vBeginPos);
        if (StartsAtDestination)
            CalcPosAndDirByDest();
        else
            CalcPosAndDirByBegin();

        if (life != _life)
            return false;

        // Shifts the node but not m_vBeginPos, from which firing starts again, so the offset is
        // not added twice.
        SetPosOffset(lib.BlastOffPointOffset);
        CalcSoleCenterBrim();
        FaceDestination();
        return true;
    }
}
