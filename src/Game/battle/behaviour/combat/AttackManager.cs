namespace Meridel;

/// <summary>
/// The attack that a unit is about to make or is making. CreateAttack picks skill and target, SetAttackData holds them
/// while the planner moves and turns the unit, BeginAttack builds the shots, the events of the clip fire them,
/// FinishAttack drops what was not fired, and ClearAttackData returns to rest.
/// </summary>
public sealed partial class AttackManager
{
    private readonly Agent _agent;
    private readonly List<Skill> _usableSkillList = [];
    private Skill? _skill;
    private Agent? _target;
    private int _targetUnitId = -1; // the target's object may come back as another unit
    private Agent? _lastTarget;
    private bool _interruptible = true;
    private bool _isAttacking;
    private bool _bIsDeathSKill;

    public AttackManager(Agent agent)
    {
        _agent = agent;
        for (var i = 0; i < MaxBullet; i++)
            _bulletList[i] = new AttackBullet { Owner = this };
    }

    public Skill? Skill => _skill;
    public Agent? Target => _target;
    public Agent? LastTarget => _lastTarget;
    public bool IsAttacking => _isAttacking;

    /// <summary>Off between the break points of the clip.</summary>
    public bool Interruptible
    {
        get => _skill is null || _interruptible;
        set => _interruptible = value;
    }

    /// <summary>
    /// The player has asked for another skill than the one in use. An empty slot, or that of the birth or the death,
    /// does not count: no attack would ever come of it, and the unit would never strike again.
    /// </summary>
    public bool NeedForceInterrupt =>
        _skill is not null
        && _agent.SkillManager.DesiredSkill is { SkillIndex: <= (int)SkillIndexMonster.SkillManual } desired
        && desired.SkillIndex != _skill.SkillIndex;

    public float AttackRange => _skill?.SubSkillData?.AttackDistance ?? 0;

    /// <summary>The point of the target's body that is nearest to the unit.</summary>
    public Vector3 TargetPos => _target is null ? Vector3.Zero : AgentManager.GetTargetPos(_agent, _target);

    public bool TargetInAttackRange
    {
        get
        {
            if (_skill?.SubSkillData is not { } row)
                return false;

            if (!row.NeedTarget)
                return true;

            var range = row.AttackDistance;
            return _target is not null && Mathfx.SqrDistance(_agent.Position, TargetPos) <= range * range;
        }
    }

    /// <summary>With a little to spare, since nobody stops just where he is sent.</summary>
    internal bool ReachesTargetFrom(Vector3 place)
    {
        const float Spare = 0.2f; // metres
        if (_target is null)
            return true;

        // A search asks for hundreds of places, and most are too far off to look at the shape of the body.
        var reach = AttackRange - Spare;
        return Mathfx.Distance(place, _target.Position) < reach + _target.Reach
            && Mathfx.Distance(place, AgentManager.GetTargetPos(place, _target)) < reach;
    }

    public bool LookingAtTarget
    {
        get
        {
            if (_skill?.SubSkillData is not { } row)
                return false;

            if (!row.NeedTarget || _target is null)
                return true;

            return Mathfx.Angle(_agent.Forward, _target.Position - _agent.Position) < SensorEye.FacingAngle;
        }
    }

    /// <summary>Picks the first usable skill that needs no target or suits the desired one.</summary>
    public bool CreateAttack(out Skill? skill, out Agent? target)
    {
        _agent.SkillManager.GetUsableSkillList(_usableSkillList);
        var desired = _agent.TargetManager.DesiredTarget;
        foreach (var usable in _usableSkillList)
        {
            var row = usable.SubSkillData;
            if (row is null || (row.NeedTarget && !MayChoose(row, desired)))
                continue;

            skill = usable;
            target = row.NeedTarget ? desired : null;
            return true;
        }

        skill = null;
        target = null;
        return false;
    }

    public void SetAttackData(Skill? skill, Agent? target)
    {
        if (skill is null)
            return;

        _bIsDeathSKill = skill == _agent.SkillManager.DeathSkill;
        _lastTarget = _target;
        _skill = skill;
        _target = skill.SubSkillData is { NeedTarget: true } ? target : null;
        _targetUnitId = _target?.UnitId ?? -1;
        _interruptible = true;
    }

    public void ClearAttackData()
    {
        _bIsDeathSKill = false;
        _skill = null;
        _target = _lastTarget = null;
        _targetUnitId = -1;
        _interruptible = true;
    }

    /// <summary>The attack still has a use.</summary>
    public bool CanAttack()
    {
        if (_skill?.SubSkillData is not { } row)
            return false;

        if (!row.NeedTarget)
            return true;

        if (_target is not { IsAlive: true })
            return false;

        if (_target.UnitId != _targetUnitId)
        {
            if (Repo.IsFight)
                Repo.LogWarning($"Target {_target.UnitId} Changed Cant Attack, (new is {_targetUnitId})");

            return false;
        }

        return Suits(row, RelationTo(_target));
    }

    public void BeginAttack()
    {
        if (_isAttacking || _skill is not { } skill)
            return;

        FillBullet();
        _interruptible = true;
        if (skill == _agent.SkillManager.DesiredSkill)
            _agent.SkillManager.DesiredSkillIndex = -1;

        _isAttacking = true;
        _agent.OnSkillStart(_target, skill);
    }

    /// <summary>The shots of a death skill outlast the attack.</summary>
    public void FinishAttack()
    {
        if (_bIsDeathSKill)
            return;

        // An attack that was interrupted has lost its skill already.
        if (_skill is not null)
            _agent.OnSkillFinish(_target, _skill);

        ClearBullet();
        _interruptible = true;
        _isAttacking = false;
    }

    /// <summary>Goes from one attack straight into the next.</summary>
    public void SerialAttack(Skill? skill, Agent? target)
    {
        FireBullet(AllShots);
        FinishAttack();
        ClearAttackData();
        SetAttackData(skill, target);
        BeginAttack();
    }

    /// <summary>The unit goes back to its pool.</summary>
    public void Reset()
    {
        ClearAttackData();
        ClearBullet();
        _isAttacking = false; // a death skill is never finished
        _lostShots.Clear();
    }

    public void Release()
    {
        _skill?.Release();
        foreach (var skill in _usableSkillList)
            skill.Release();

        _usableSkillList.Clear();
        Reset();
    }

    /// <summary>A neutral unit can stay a target, but is never chosen as one.</summary>
    private bool MayChoose(SSkillDataSub row, Agent? unit)
    {
        if (unit is null)
            return false;

        var relation = RelationTo(unit);
        return relation != RelationType.Neutral && Suits(row, relation);
    }

    private RelationType RelationTo(Agent unit) => Room.Current?.RelationManager?.GetRelation(_agent, unit) ?? RelationType.Count;

    private static bool Suits(SSkillDataSub row, RelationType relation) => relation switch
    {
        RelationType.Neutral => row.CanUseToNeutral,
        RelationType.Allied => row.CanUseToFriend,
        RelationType.Opposed => row.CanUseToEnemy,
        _ => false,
    };
}
