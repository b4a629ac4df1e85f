/*
 * Works out where an effect stands, once at set-up and again after a frame if it follows its
 * owner. CalcInitEffectPos chooses between a fixed point, a bone, a spot around the unit and
 * attaching to the owner. It leaves _follows, _headBlone and _objHeight behind for PlaceAgain,
 * which writes the bare position and reports whether it did; Step then has ModifyPostion add the
 * offset. Owner and placing mode must have been copied from the request before any of this runs.
 */
using static Meridel.ENUM_ASS_OBJ_TYPE;
using static Meridel.ENUM_BULLET_ATTACK_TYPE;
using static Meridel.ENUM_SING_PLACE;

namespace Meridel;

// Where an effect sits on its owner, and how it follows.
public partial class ParticlePlayer
{
    private const float AboveHead = 1.2f; // metres
    private const float AboveSole = 0.1f; // of the owner's height

    public bool IsUseSoleCenterEdge;
    public Vector3 SoleCenterEdge;

    private ENUM_ASS_OBJ_TYPE _bIsAssType;
    private ENUM_SING_PLACE _eSingPlace = SING_PLACE_ANY_BONE_INDEX_BEGIN;
    private Vector3 _PosOffset, _DirOffset;
    private float _objHeight;
    private Node? _headBlone;
    private bool _follows; // it is placed anew after every frame

    private bool IsOnBone => _eSingPlace is >= SING_PLACE_BIP and < SING_PLACE_BODY_POS_MAX_NUM;

    public void CalcInitEffectPos()
    {
        // Decided before the early returns, since Step reads it for effects at a fixed point too.
        // Clear does not reset it, so each set-up has to assign it.
        _follows = _bIsAssType == ASS_OBJ_TYPE_NO_ALLWAY
            || (_bIsAssType == ASS_OBJ_TYPE_ALLWAY && _eSingPlace > SING_PLACE_BODY_POS_MAX_NUM);
        if (_ower is null)
        {
            // Otherwise HasLostItsCause would stop the effect on its first step for missing an
            // owner it never had. An animation's effect is stopped there all the same.
            _IsDisWithParent = false;
            return;
        }

        if (IsUseSoleCenterEdge)
        {
            SetFinallyPos();
            return;
        }

        // With an owner that is no unit and no attachment, the effect stays at Inipos for now.
        if (IsUnit(_ower))
            PlaceOnUnit(_ower);
        else if (_bIsAssType == ASS_OBJ_TYPE_ALLWAY)
            Attach();

        // Replaces the turn that Attach made; CreateParticlePlayer turns by _DirOffset afterwards.
        // If PlaceOnUnit found a bone, _ower is that bone and its rotation counts.
        if (_bIsAssType is ASS_OBJ_TYPE_BIRTH or ASS_OBJ_TYPE_ALLWAY)
            _particleObject?.Rotation = _ower.Rotation;
    }

    public void CalcEffectPos() => PlaceAgain();

    /// <summary>Adds the offset to where the effect is, so with every call once more.</summary>
    public void ModifyPostion()
    {
        // The offset is along the owner's axes: (0, 0, 1) on an owner turned 90 degrees about Y
        // moves the effect by 1 along world X.
        if (IsUseSoleCenterEdge)
            SetFinallyPos();
        else if (_PosOffset != Vector3.Zero && _ower is not null)
            _particleObject?.Position += Vector3.Transform(_PosOffset, _ower.Rotation);
    }

    public void ModifyRotation()
    {
        if (_DirOffset != Vector3.Zero)
            _particleObject?.Turn(_DirOffset);
    }

    public void SetFinallyPos() => _particleObject?.Position = SoleCenterEdge;

    private static bool IsUnit(Node owner) => owner.Tag is CGameObjectTag.TagMonster or CGameObjectTag.TagPlayer;

    private void PlaceOnUnit(Node unit)
    {
        if (IsOnBone)
        {
            // From here on the owner is the bone, if there is one; _wholeOwner still names the
            // unit, by which OwnerLeaves finds the effect.
            _ower = BoneAt(_eSingPlace) ?? unit;
            if (_bIsAssType == ASS_OBJ_TYPE_ALLWAY)
                Attach();
            else
                _particleObject?.Position = FindHitPoint() ?? _ower.Position;

            return;
        }

        // Extents are half sizes: 0.9 at scale 1 gives a height of 1.8, of which PlaceAround takes
        // a tenth, 0.18. A unit without a volume gives 0.
        if (_eSingPlace == SING_PLACE_SOLE_CENTER_UP)
            _objHeight = (unit.Get<Volume>()?.Bounds.Extents.Y ?? 0) * 2 * unit.LocalScale.Y;

        // Remembered for ASS_OBJ_TYPE_ALLWAY alone; other effects that follow are measured from
        // the owner's own position.
        var head = _eSingPlace == SING_PLACE_OVERHEAD ? BoneAt(SING_PLACE_HEAD) : null;
        if (_bIsAssType == ASS_OBJ_TYPE_ALLWAY)
            _headBlone = head;

        _particleObject?.Position = PlaceAround(unit, head);
    }

    // The set-up adds the offset a second time; templates count on that.
    private void Attach()
    {
        GlobalFun.CombinObj(_ower, _particleObject);
        ModifyRotation();
        ModifyPostion();
    }

    /// <summary>False when the effect stays where it is.</summary>
    private bool PlaceAgain()
    {
        if (_ower is null)
            return false;

        if (IsUseSoleCenterEdge)
        {
            SetFinallyPos();
            return true;
        }

        // Following would pull a hit effect from its point of impact to the owner's position.
        var keepsHitPoint = _IsHitEffect && _eSingPlace == SING_PLACE_HIT_POS_CALC;
        // On a bone, ASS_OBJ_TYPE_ALLWAY went through Attach at set-up and is not placed here.
        var isPlacedHere = _bIsAssType == ASS_OBJ_TYPE_NO_ALLWAY || (_bIsAssType == ASS_OBJ_TYPE_ALLWAY && !IsOnBone);
        if (keepsHitPoint || !isPlacedHere)
            return false;

        _particleObject?.Position = PlaceAround(_ower, _headBlone.OrNull());
        return true;
    }

    private Vector3 PlaceAround(Node owner, Node? head) => _eSingPlace switch
    {
        SING_PLACE_SOLE_CENTER_UP => owner.Position + Vector3.UnitY * (AboveSole * _objHeight),
        SING_PLACE_OVERHEAD => (head ?? owner).Position + Vector3.UnitY * AboveHead,
        _ => owner.Position,
    };

    private Node? BoneAt(ENUM_SING_PLACE place) => _OwerAgent.OrNull()?.GetBoneTransformBySingPlace(place).OrNull();

    /// <summary>Where the way of a flying projectile enters the unit.</summary>
    private Vector3? FindHitPoint()
    {
        const int Tries = 3;
        const float StepBack = 0.15f; // metres

        if (!_IsHitEffect || _eSingPlace != SING_PLACE_HIT_POS_CALC || !_OwerAgent.Exists())
            return null;

        // Null sends PlaceOnUnit back to the position of the bone or unit.
        if (_OwnerAirBullet.OrNull() is not { Released: false } bullet || !Flies(bullet.sBulletLib))
            return null;

        // It may be inside already, and a ray does not see the volume in which it starts.
        for (var i = 1; i <= Tries; i++)
        {
            // Starts 0.15, then 0.3, then 0.45 m behind the projectile, until a ray to its
            // destination meets something on the unit's layers. A length of 0 has no direction and
            // is passed over.
            var from = bullet.Node.Position - bullet.m_vDir * (StepBack * i);
            var way = bullet.m_vDestPos - from;
            var length = way.Length();
            if (length > 0 && Space.CastRay(new Ray(from, way / length), out var hit, length, _OwerAgent.LayerMaskCurrent))
                return hit.Point;
        }

        return null;
    }

    private static bool Flies(BulletLib? kind) => kind?.AttackType
        is BULLET_ATTACK_TYPE_FAKE or BULLET_ATTACK_TYPE_GENUINE
        or BULLET_ATTACK_TYPE_SELF or BULLET_ATTACK_TYPE_SELF_BOMB or BULLET_ATTACK_TYPE_SELF_FAKE;
}
