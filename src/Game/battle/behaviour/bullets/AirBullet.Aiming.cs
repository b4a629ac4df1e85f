using static Meridel.ENUM_BULLET_ATTACK_TYPE;
using static Meridel.ENUM_BULLET_HIT_TYPE;

namespace Meridel;

// Where it starts and where it points. All of it is done twice: at the set-up ("Calc"), which keeps the points that
// the request gave, and at the firing ("ReCalc"), which takes them from the units. A zero point is one not yet known.
public partial class AirBullet
{
    private const float ChestHeight = 1.2f; // aimed at on a unit without a mark for it
    private const float AboveGround = 0.02f;

    /// <summary>The point of the target's surface that faces the projectile.</summary>
    public Vector3 m_vSoleCenterBrim;
    public Vector3 m_vSoleCenterEdge;

    /// <summary>Hit effects are placed at that point.</summary>
    public bool IsUseSoleCenterEdge;

    private static int _groundMask;

    public void SetPos(Vector3 vPos) => Node.Position = vPos;

    public void SetPosOffset(Vector3 vPosOffset)
    {
        if (vPosOffset != Vector3.Zero)
            Node.Move(vPosOffset, ownAxes: sBulletLib?.OffsetBySelf == ENUM_POS_BY_SELF.POS_BY_SELF_IS);
    }

    /// <param name="bModifyRo">The node turns that way too.</param>
    public void SetDir(Vector3 vDir, bool bModifyRo)
    {
        m_vDir = vDir;
        if (bModifyRo)
            Node.Rotation = SameMath.Facing(vDir);
    }

    /// <summary>Turns the model as the definition says: from the direction of flight, or from the world's axes.</summary>
    public void SetRotation()
    {
        if (sBulletLib is not { } lib)
            return;

        var from = lib.SelfDirBySelf == ENUM_POS_BY_SELF.POS_BY_SELF_IS ? SameMath.Facing(m_vDir) : Quaternion.Identity;
        Node.Rotation = lib.SelfDir == Vector3.Zero ? from : from * SameMath.Turn(lib.SelfDir);
    }

    public void ReCalcPos()
    {
        SetPos(m_vBeginPos);
        if (bIsDeath)
            return;

        if (StartsAtDestination)
            ReCalcPosAndDirByDest();
        else
            ReCalcPosAndDirByBegin();

        CalcSoleCenterBrim();
    }

    public void CalcPosAndDirByBegin() => PlaceAtAttacker(isFiring: false);

    public void ReCalcPosAndDirByBegin()
    {
        PlaceAtAttacker(isFiring: true);
        CalcAngleOffset(true);
    }

    public void CalcPosAndDirByDest()
    {
        if (sBulletLib is not { } lib || !Lies(lib.AttackType))
        {
            FollowTargetOrDie();
            return;
        }

        if (m_vDestPos == Vector3.Zero && _aBeAttackerAgent is { } target)
            m_vDestPos = BoneOf(target, lib).Position;

        if (m_vDestPos == Vector3.Zero && _aBeAttackerAgent is null)
        {
            Die();
            return;
        }

        if (m_vLastDeathPos != Vector3.Zero)
            m_vDestPos = m_vLastDeathPos;

        LieAtDestination();
    }

    public void ReCalcPosAndDirByDest()
    {
        if (sBulletLib is not { } lib || !Lies(lib.AttackType))
        {
            FollowTargetOrDie();
            CalcAngleOffset(true);
            return;
        }

        if (m_vLastDeathPos != Vector3.Zero)
            m_vDestPos = m_vBeginPos;
        else if (_aBeAttackerAgent is { } target && !IsTargetChanged)
            m_vDestPos = BoneOf(target, lib).Position;

        LieAtDestination();
        CalcAngleOffset(false);
    }

    public void CalcBeginPos()
    {
        if (m_vBeginPos == Vector3.Zero)
            ReCalcBeginPos();
    }

    public void ReCalcBeginPos()
    {
        if (aAttackerAgent is not { } attacker || sBulletLib is not { } lib)
            return;

        m_vBeginPos = BoneOf(attacker, lib).Position;
        YAOffset();
        SetPos(m_vBeginPos);
    }

    public void CalcDestPosByTarget()
    {
        if (m_vDestPos == Vector3.Zero)
            ReCalcDestPosByTarget();
    }

    public void ReCalcDestPosByTarget()
    {
        if (_aBeAttackerAgent is not { } target || IsTargetChanged)
            return;

        m_vDestPos = AimPoint(target);
        var way = m_vDestPos - m_vBeginPos;
        m_vDir = way.LengthSquared() < 1 && aAttackerAgent is { } attacker ? attacker.Forward : Normalized(way);
    }

    /// <summary>Fixes it to a bone of the unit.</summary>
    public void CalcFollowBullet(Agent? aFollower)
    {
        if (!aFollower.Exists() || sBulletLib is not { } lib)
        {
            Die();
            return;
        }

        var bone = BoneOf(aFollower!, lib);
        GlobalFun.CombinObj(bone, Node);
        SetDir(bone.Forward, true);
    }

    /// <summary>The last step of firing: offset, final direction, and the effects begin.</summary>
    public void CalcAngleOffset(bool bIsModifDir)
    {
        if (sBulletLib is not { } lib)
            return;

        SetPosOffset(lib.BlastOffPointOffset);
        m_vVirtualPos = m_vBeginPos = Node.Position;

        // One that follows a unit has no destination.
        var lies = Lies(lib.AttackType);
        var aims = bIsModifDir && !lies && lib.AttackType != BULLET_ATTACK_TYPE_FOLLOW;
        if (aims && _aBeAttackerAgent is not null && m_vDestPos != m_vBeginPos)
            FaceDestination();

        if (lib.AttackType == BULLET_ATTACK_TYPE_GENUINE)
        {
            if (lib.bIsParallelFly || _aBeAttackerAgent is null)
                m_vDestPos.Y = m_vBeginPos.Y;

            FaceDestination();
            if (lib.Angle != Vector3.Zero)
                SetDir(Vector3.Transform(m_vDir, SameMath.Turn(lib.Angle)), true);
        }

        if (!lies)
            SetRotation();

        SetBulletState(ENUM_BULLET_STATE.BULLET_STATE_MOVING);
    }

    public void CalcSoleCenterBrim()
    {
        if (_aBeAttackerAgent is not { } target)
            return;

        var direction = Normalized(m_vDir);
        var size = target.ColliderSize;
        var depth = target.BaseCollider is BoxVolume
            ? Mathfx.CalcSoleBoxColliderCenterBrim(size.X, size.Z, direction, target.Forward)
            : target.CollideRadius;
        var point = target.Position - direction * depth;
        point.Y = MathF.Max(point.Y, 0.01f);
        m_vSoleCenterBrim = m_vSoleCenterEdge = point;
    }

    /// <summary>Lifts the begin point until the volume is clear of the ground.</summary>
    public void YAOffset()
    {
        var halfHeight = sBulletLib?.HitType switch
        {
            BULLET_HIT_TYPE_COLUMN => sBulletLib.Height / 2,
            BULLET_HIT_TYPE_SPHERE => sBulletLib.Radius,
            BULLET_HIT_TYPE_OBLONG => sBulletLib.ColliderSize.Y / 2,
            _ => 0,
        };
        m_vBeginPos.Y = MathF.Max(m_vBeginPos.Y, CurMapHeight(m_vBeginPos) + halfHeight);
    }

    /// <summary>Just above the ground below the point; where there is none, the point's own height.</summary>
    public float CurMapHeight(Vector3 vPos)
    {
        if (_groundMask == 0)
            _groundMask = Layers.Mask(Agent.LAYER_NAME_GROUND);

        if (Space.CastRay(new Ray(vPos with { Y = 100 }, -Vector3.UnitY), out var hit, 200, _groundMask))
            return hit.Point.Y + AboveGround;

        if (Repo.IsLog)
            Repo.LogWarning($"Get world position failed, {vPos}");

        return vPos.Y;
    }

    private void PlaceAtAttacker(bool isFiring)
    {
        if (aAttackerAgent is not { } attacker || sBulletLib is not { AttackType: var type })
            return;

        if (type == BULLET_ATTACK_TYPE_FOLLOW)
        {
            CalcFollowBullet(attacker);
            return;
        }

        if (!isFiring && HitsTargetOnly(type) && _aBeAttackerAgent is null)
        {
            Die();
            return;
        }

        if (isFiring)
            ReCalcBeginPos();
        else
            CalcBeginPos();

        if (Flies(type) || type == BULLET_ATTACK_TYPE_SELF_BOMB)
        {
            Aim(attacker, type, isFiring);
            return;
        }

        m_vDestPos = m_vBeginPos;
        m_vDir = attacker.Up;
        Node.Rotation = attacker.Rotation;
        SetPos(m_vBeginPos);
    }

    /// <summary>At the target, or straight ahead.</summary>
    private void Aim(Agent attacker, ENUM_BULLET_ATTACK_TYPE type, bool isFiring)
    {
        if (_aBeAttackerAgent is null && type != BULLET_ATTACK_TYPE_FAKE)
        {
            m_vDir = attacker.Forward;
            m_vDestPos = m_vBeginPos + m_vDir * m_fBullet_MaxRange;
        }
        else if (isFiring)
        {
            ReCalcDestPosByTarget();
        }
        else
        {
            CalcDestPosByTarget();
        }

        SetDir(m_vDir, true);
    }

    /// <summary>Of the types that do not lie on the ground, only one can start at its destination.</summary>
    private void FollowTargetOrDie()
    {
        if (sBulletLib?.AttackType == BULLET_ATTACK_TYPE_FOLLOW)
            CalcFollowBullet(_aBeAttackerAgent);
        else
            Die();
    }

    /// <summary>On the ground there, facing away from the attacker.</summary>
    private void LieAtDestination()
    {
        m_vBeginPos = m_vDestPos with { Y = CurMapHeight(m_vDestPos) };
        YAOffset();
        m_vDestPos = m_vBeginPos;
        SetPos(m_vBeginPos);
        var from = aAttackerAgent?.Position ?? m_vDestPos;
        SetDir((m_vDestPos - from) with { Y = 0 }, true);
    }

    /// <summary>A real bullet stays level when it is told to, or when the unit stands on level 0.</summary>
    private Vector3 AimPoint(Agent unit)
    {
        var feet = unit.Position;
        if (sBulletLib is { AttackType: BULLET_ATTACK_TYPE_GENUINE } lib && (lib.bIsParallelFly || feet.Y <= 0.01f))
            return feet with { Y = m_vBeginPos.Y };

        return unit.HitPosObj is { } mark ? mark.Position : feet + ChestHeight * Vector3.UnitY;
    }

    private void FaceDestination() => SetDir(Normalized(m_vDestPos - m_vBeginPos), true);

    private static Node BoneOf(Agent unit, BulletLib lib) => unit.GetBoneTransformBySingPlace(lib.BlastOffPointPlace) ?? unit.Node;

    private static Vector3 Normalized(Vector3 vector) => vector.LengthSquared() < 1e-10f ? Vector3.Zero : Vector3.Normalize(vector);
}
