using static Meridel.ENUM_BULLET_ATTACK_TYPE;

namespace Meridel;

// Whom it hits: those that its volume touches, and its target when its step says so.
public partial class AirBullet : IContacts, IAfterFrame
{
    // By the id of the unit's node: hit by this one, by those that let it loose, by either.
    private readonly Dictionary<int, BulletHit> m_listAlreadyHit = [];
    private readonly Dictionary<int, BulletHit> m_listAlreadyHitInFather = [];
    private readonly Dictionary<int, BulletHit> m_tAlreadyHitAllObj = [];

    private int m_nRemainderHitNum;
    private float _fAttackGap; // seconds before it may hit the same unit again
    private bool _IsHited;

    private static bool IsBattleRunning => Room.Current is { IsEnd: false } && !TsTime.IsPause;

    public bool IsValidBullet() => m_nRemainderHitNum > 0 && !bIsDeath;

    public void OnTriggerEnter(Volume other)
    {
        if (!_BulletEnable || sBulletLib?.AttackType == BULLET_ATTACK_TYPE_DIRECTTISSIMA || !IsBattleRunning)
            return;

        if (other.Node.Tag == CGameObjectTag.TagGround)
        {
            DealDyingState();
            return;
        }

        if (!IsValidBullet() || AgentManager.Instance.FindAgentByID(other.Node.Id) is not { } unit)
            return;

        if (!unit.IsAlive || unit.IsHaveStatus(StatusType.EffectSwitchStatusCannotBeHit))
            return;

        var life = _life;
        OnTriggerAfter(unit);
        HitUnit(unit);
        if (life == _life)
            CallScript(SCRIPT_NAME_OnTriggerEnter, other);
    }

    /// <summary>A unit that stays inside is tried again on every step.</summary>
    public void OnTriggerStay(Volume other)
    {
        if (_BulletEnable && CallScript(SCRIPT_NAME_OnTriggerStay, other))
            OnTriggerEnter(other);
    }

    public void OnTriggerExit(Volume other) => TellScript(SCRIPT_NAME_OnTriggerExit, other);

    /// <summary>One attempt to hit.</summary>
    public void HitUnit(Agent? aBeAttacker)
    {
        if (!IsValidBullet())
        {
            Repo.Warn("Bullet_Moving !valid");
            return;
        }

        if (aBeAttacker is not null && !CallScript(SCRIPT_NAME_HitUnit, aBeAttacker.ExcelId))
            return;

        if (!IsCanAttack(aBeAttacker) || aBeAttacker is not { } unit || sBulletLib is not { } lib)
            return;

        var life = _life;
        var unitId = unit.UnitId;
        m_nRemainderHitNum--;
        _IsHited = true;
        AddAlreadyHitCRID(unit.Node.Id, CurrentMoveTime);
        DealDamage.DealHitUnit(this, unit);
        if (life != _life)
            return;

        CalcGenuineDestPosByHitUnit(unit);
        ShowHit(lib.UnitBeHitEffectObj, unit);
        if (lib.AttackCreateDamageId > 0)
        {
            AirBulletPool.CreateBeHitBullet(
                aAttackerAgent, unit, unitId, lib.AttackCreateBulletName, lib.AttackCreateDamageId,
                m_dwSkillUnitID, m_tAlreadyHitAllObj);
        }
    }

    public bool IsCanAttack(Agent? aBeAttacker)
    {
        if (aBeAttacker is not { } unit)
        {
            Repo.Warn("aBeAttacker is null");
            return false;
        }

        if (Room.Current is not { } room || sBulletLib is not { } lib)
            return false;

        if (HitsTargetOnly(lib.AttackType) && (unit != _aBeAttackerAgent || IsTargetChanged))
            return false;

        return unit.IsAlive
            && SuitsKind(lib, unit)
            && (SuitsSide(lib, room, unit) || (lib.IsSelf && unit == aAttackerAgent))
            && !IsAlreadyHitCRID(unit.Node.Id, lib.RepetitiousHit);
    }

    /// <param name="dwCRID">The id of the unit's node.</param>
    /// <param name="bCheckHitTime">A hit of its own counts only until the gap has passed.</param>
    public bool IsAlreadyHitCRID(int dwCRID, bool bCheckHitTime)
    {
        if (sBulletLib is { IsAttackParentObj: false } && Recalls(m_listAlreadyHitInFather, dwCRID, out _))
            return true;

        return Recalls(m_listAlreadyHit, dwCRID, out var time) && (!bCheckHitTime || CurrentMoveTime - time < _fAttackGap);
    }

    public void AddAlreadyHitCRID(int dwCRID, float fHitTime) =>
        m_listAlreadyHit[dwCRID] = m_tAlreadyHitAllObj[dwCRID] = new BulletHit(fHitTime, LifeOf(dwCRID));

    public void CalcGenuineDestPosByHitUnit(Agent cBeAttacker)
    {
        if (sBulletLib?.AttackType == BULLET_ATTACK_TYPE_GENUINE)
            m_vDestPos = AimPoint(cBeAttacker);
    }

    /// <summary>It touches the ground, which ends only one that was told to die before it was fired.</summary>
    public void DealDyingState()
    {
        if (m_eBulletState != ENUM_BULLET_STATE.BULLET_STATE_DYING || sBulletLib is not { } lib)
            return;

        var life = _life;
        SetDieType(ENUM_BULLET_DIE_TYPE.BULLET_DIE_TYPE_ON_LAND);
        if (lib.AttackType != BULLET_ATTACK_TYPE_GENUINE)
        {
            SetDieType(ENUM_BULLET_DIE_TYPE.BULLET_DIE_TYPE_ON_OBJECT);
            HitUnit(_aBeAttackerAgent);
        }

        if (life == _life)
            SetBulletState(ENUM_BULLET_STATE.BULLET_STATE_DYING);
    }

    /// <summary>A summoning shot spends its last hit on calling units. For a death skill the server does that by itself.</summary>
    public void CallUnitBySkill()
    {
        if (_sdamageData is not { CalcType: DealDamage.Summons } || aAttackerAgent is not { } caller)
            return;

        if (!bIsDeathSkill && m_nRemainderHitNum != 1)
            return;

        m_nRemainderHitNum = 0;
        if (!bIsDeathSkill)
            DealDamage.CallUnitBySkill(caller, m_dwSkillUnitID, m_dwSkillDamageID, Node.Position, caller.Rotation);
    }

    void IContacts.ContactBegan(Volume other) => OnTriggerEnter(other);

    void IContacts.ContactStayed(Volume other) => OnTriggerStay(other);

    void IContacts.ContactEnded(Volume other) => OnTriggerExit(other);

    void IAfterFrame.AfterFrame()
    {
        if (_BulletEnable)
            CallUnitBySkill();
    }

    /// <summary>Camps are friends or foes: only a script that replaces the room's answer makes one neutral.</summary>
    private bool SuitsSide(BulletLib lib, Room room, Agent unit) =>
        room.RelationManager?.GetRelation((int)AttackCamp, (int)(unit.Player?.Camp ?? CampType.Invalid)) switch
        {
            RelationType.Opposed => lib.IsEnemy,
            RelationType.Neutral => lib.IsNeutral,
            RelationType.Allied => lib.IsFriend,
            _ => false,
        };

    private static bool SuitsKind(BulletLib lib, Agent unit) => unit.GetObjectType() switch
    {
        TsObjType.CtMonster => lib.IsAtkMonster,
        TsObjType.CtHuman => lib.IsAtkHuman,
        TsObjType.CtMachine => lib.IsAtkMachine,
        TsObjType.CtBuilding => lib.IsAtkBuilding,
        _ => false,
    };

    /// <summary>A hit on an earlier life of the node is none on the unit that it is now.</summary>
    private static bool Recalls(Dictionary<int, BulletHit> hits, int nodeId, out float time)
    {
        var isKnown = hits.TryGetValue(nodeId, out var hit) && hit.Life == LifeOf(nodeId);
        time = hit.Time;
        return isKnown;
    }

    private static int LifeOf(int nodeId) => AgentManager.Instance.FindAgentByID(nodeId)?.Life ?? 0;

    private void ClearHits()
    {
        m_nRemainderHitNum = 0;
        _fAttackGap = -1;
        _IsHited = false;
        m_listAlreadyHit.Clear();
        m_listAlreadyHitInFather.Clear();
        m_tAlreadyHitAllObj.Clear();
    }
}
