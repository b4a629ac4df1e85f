using static Meridel.ENUM_BULLET_ATTACK_TYPE;
using static Meridel.ENUM_BULLET_DIE_TYPE;
using static Meridel.ENUM_BULLET_FLIGHT_MODE;
using static Meridel.ENUM_BULLET_STATE;

namespace Meridel;

// The step of a fired projectile: it flies or counts down, and ends.
public partial class AirBullet
{
    private const float Arrived = 0.1f; // metres

    private ENUM_BULLET_STATE m_eBulletState;
    private float CurrentMoveTime; // seconds since it was fired
    private int _steps;
    private float m_fRemainderDuration;

    private Vector3 m_vBeginPos;
    internal Vector3 m_vDestPos;
    private Vector3 m_vLastDeathPos; // where the projectile ended that let this one loose
    internal Vector3 m_vDir;
    private Vector3 m_vVirtualPos; // on the line of flight, below the arc
    private float m_fBullet_Speed;
    private float m_fCurrentDistance;
    private float m_fBullet_MaxRange;
    private float m_fBullet_Range; // the same, but 0 for one that is too slow to get anywhere

    private float Reach => MathF.Min(m_fBullet_Range, m_fBullet_MaxRange);

    private bool HasUnitToFollow =>
        StartsAtDestination ? _aBeAttackerAgent is not null && !IsTargetLost : aAttackerAgent is { IsAlive: true };

    public override void FrameMove(FPS_INTERVAL fpsInterval)
    {
        if (fpsInterval != FPS_INTERVAL.FPS_INTERVAL_30 || aAttackerAgent is not { } attacker)
            return;

        if (Room.Current is not { } room || TsTime.IsPause)
            return;

        if (room.IsEnd || (!_BulletEnable && !bIsDeathSkill && !attacker.IsAlive))
        {
            Release();
            return;
        }

        if (!_BulletEnable)
            return;

        var life = _life;
        BulletUpdate();
        if (life == _life)
            AfterHitUnit();

        OnUpdateAfter();
    }

    public void BulletUpdate()
    {
        var seconds = TsTime.deltaTime;
        CurrentMoveTime += seconds;
        _steps++;
        if (!bIsDeath && CallScript(SCRIPT_NAME_Update) && m_eBulletState == BULLET_STATE_MOVING)
            Bullet_Moving(seconds);
    }

    public void Bullet_Moving(float fElapsedTime)
    {
        if (!IsValidBullet() || sBulletLib is not { } lib)
        {
            Die();
            return;
        }

        switch (lib.AttackType)
        {
            case BULLET_ATTACK_TYPE_DIRECTTISSIMA when aAttackerAgent is { } attacker:
                if (lib.IsSelf || _aBeAttackerAgent is null)
                    aBeAttackerAgent = attacker;

                if (!IsTargetChanged)
                    HitUnit(_aBeAttackerAgent);

                break;
            case BULLET_ATTACK_TYPE_TRAP or BULLET_ATTACK_TYPE_SELF_BOMB:
            case BULLET_ATTACK_TYPE_FOLLOW when HasUnitToFollow:
                m_fRemainderDuration -= fElapsedTime;
                break;
            case var type when Flies(type):
                Fly(lib, fElapsedTime);
                break;
            default:
                End(BULLET_DIE_TYPE_OVER_DIST);
                break;
        }
    }

    /// <summary>Ends one that does not fly, when its time is up.</summary>
    public void AfterHitUnit()
    {
        if (bIsDeath || !CallScript(SCRIPT_NAME_AfterHitUnit) || sBulletLib is not { } lib)
            return;

        switch (lib.AttackType)
        {
            case BULLET_ATTACK_TYPE_DIRECTTISSIMA when m_eBulletState != BULLET_STATE_DYING:
                End(m_nRemainderHitNum > 0 ? BULLET_DIE_TYPE_OVER_DIST : BULLET_DIE_TYPE_ON_OBJECT);
                break;

            // Contacts are told between two steps, so the second is the first by which it can have hit.
            case BULLET_ATTACK_TYPE_TRAP or BULLET_ATTACK_TYPE_SELF_BOMB when lib.KillAfterDoAttack && _steps >= 2:
            case BULLET_ATTACK_TYPE_TRAP or BULLET_ATTACK_TYPE_SELF_BOMB when m_fRemainderDuration <= 0:
            case BULLET_ATTACK_TYPE_FOLLOW when m_fRemainderDuration <= 0:
                End(BULLET_DIE_TYPE_OVER_DIST);
                break;
        }
    }

    public ENUM_BULLET_STATE GetBulletState() => m_eBulletState;

    /// <summary>A fired projectile starts its effects when it begins to move, and is released as soon as it is dying.</summary>
    public void SetBulletState(ENUM_BULLET_STATE eState)
    {
        m_eBulletState = eState;
        if (!_BulletEnable || sBulletLib is not { } lib)
            return;

        if (eState == BULLET_STATE_MOVING)
        {
            ShowFlight(lib);
        }
        else if (eState == BULLET_STATE_DYING)
        {
            ShowEnd(lib);
            Die();
        }
    }

    /// <summary>Tells a script that replaces it why the projectile ends.</summary>
    public void SetDieType(ENUM_BULLET_DIE_TYPE eType) { }

    private void Fly(BulletLib lib, float seconds)
    {
        var type = lib.AttackType;
        var stride = m_fBullet_Speed * seconds;
        m_fCurrentDistance += stride;
        if (IsBeyondRange(type))
        {
            EndOfRange(type);
            return;
        }

        if (HasNothingToFlyFor(type, stride))
        {
            End(BULLET_DIE_TYPE_OVER_DIST);
            return;
        }

        if (m_fBullet_Speed < 0.001f)
        {
            EndOfRange(type);
            return;
        }

        if (Homes(type) && !_IsHited)
            TurnToTarget(lib);

        m_vVirtualPos += m_vDir * stride;
        if (type != BULLET_ATTACK_TYPE_SELF_FAKE && lib.FlightMode != BULLET_FLIGHT_MODE_SLIDE)
            SetPos(m_vVirtualPos + Lift(lib) * Vector3.UnitY);
    }

    private bool IsBeyondRange(ENUM_BULLET_ATTACK_TYPE type) => type switch
    {
        BULLET_ATTACK_TYPE_FAKE => m_fCurrentDistance > Reach,

        // Only its script moves this one.
        BULLET_ATTACK_TYPE_SELF_FAKE => Vector3.Distance(Node.Position, m_vBeginPos) > Reach,
        _ => m_fCurrentDistance > m_fBullet_MaxRange,
    };

    /// <summary>Its target is dead, and it has reached the place that it was aimed at.</summary>
    private bool HasNothingToFlyFor(ENUM_BULLET_ATTACK_TYPE type, float stride) => type switch
    {
        // It may still meet others on its way.
        BULLET_ATTACK_TYPE_GENUINE => false,

        // This one might never get anywhere, and keep its attacker's body on the field for good.
        BULLET_ATTACK_TYPE_SELF_FAKE => IsTargetLost || aAttackerAgent is not { IsAlive: true },

        // The others home: they would step over the place, turn and do so again.
        _ => IsTargetLost && Vector3.Distance(Node.Position, m_vDestPos) < MathF.Max(Arrived, stride),
    };

    private void TurnToTarget(BulletLib lib)
    {
        if (_aBeAttackerAgent is not { } target)
            return;

        // An arc spans the whole range, whatever the way to the target: only aiming all the time brings it down there.
        var isArc = lib.FlightMode == BULLET_FLIGHT_MODE_PARABOLA;
        if (!isArc && (IsTargetLost || Vector3.DistanceSquared(m_vDestPos, target.Position) <= 1))
            return;

        // A body sinks into the ground. What was meant for it lands where it last stood.
        if (!IsTargetLost)
            m_vDestPos = AimPoint(target);

        SetDir(Normalized(m_vDestPos - Node.Position), false);
        SetRotation();
    }

    /// <summary>The height of the arc above the line of flight.</summary>
    private float Lift(BulletLib lib)
    {
        if (lib.FlightMode != BULLET_FLIGHT_MODE_PARABOLA || m_fBullet_Range == 0)
            return 0;

        return MathF.Max(0, 4 * lib.ParabolaParam * m_fCurrentDistance * (1 - m_fCurrentDistance / m_fBullet_Range));
    }

    /// <summary>A fake bullet never misses: one that has not touched its target hits it now.</summary>
    private void EndOfRange(ENUM_BULLET_ATTACK_TYPE type)
    {
        var life = _life;
        m_fCurrentDistance = m_fBullet_Range;
        m_vVirtualPos = m_fBullet_MaxRange > 0 ? m_vDestPos : m_vBeginPos;
        SetDieType(BULLET_DIE_TYPE_OVER_DIST);
        if (type != BULLET_ATTACK_TYPE_GENUINE)
            SetDieType(BULLET_DIE_TYPE_ON_OBJECT);

        if (type == BULLET_ATTACK_TYPE_FAKE)
        {
            if (_aBeAttackerAgent is not { } target || target.UnitId == targetUnitId)
                HitUnit(_aBeAttackerAgent);
            else if (Repo.IsFight)
                Repo.LogWarning($"Target {target.UnitId} Changed Bullet Cant Hit, (new is {targetUnitId})");
        }

        if (life == _life)
            SetBulletState(BULLET_STATE_DYING);
    }

    private void End(ENUM_BULLET_DIE_TYPE reason)
    {
        SetDieType(reason);
        SetBulletState(BULLET_STATE_DYING);
    }

    private void ClearFlight()
    {
        _steps = 0;
        CurrentMoveTime = m_fRemainderDuration = m_fCurrentDistance = m_fBullet_MaxRange = 0;
        m_fBullet_Range = m_fBullet_Speed = -1;
        m_vBeginPos = m_vDestPos = m_vLastDeathPos = m_vDir = m_vVirtualPos = Vector3.Zero;
        m_vSoleCenterBrim = m_vSoleCenterEdge = Vector3.Zero;
        IsUseSoleCenterEdge = false;
    }

    private static bool Lies(ENUM_BULLET_ATTACK_TYPE type) => type is BULLET_ATTACK_TYPE_DIRECTTISSIMA or BULLET_ATTACK_TYPE_TRAP;

    private static bool Flies(ENUM_BULLET_ATTACK_TYPE type) =>
        type is BULLET_ATTACK_TYPE_FAKE or BULLET_ATTACK_TYPE_GENUINE or BULLET_ATTACK_TYPE_SELF or BULLET_ATTACK_TYPE_SELF_FAKE;

    private static bool Homes(ENUM_BULLET_ATTACK_TYPE type) => type is BULLET_ATTACK_TYPE_FAKE or BULLET_ATTACK_TYPE_SELF;

    private static bool HitsTargetOnly(ENUM_BULLET_ATTACK_TYPE type) =>
        type is BULLET_ATTACK_TYPE_FAKE or BULLET_ATTACK_TYPE_SELF_FAKE;
}
