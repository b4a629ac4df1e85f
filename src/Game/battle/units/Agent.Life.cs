using System.Collections;

namespace Meridel;

// The start, once for each node; the set-up, once for each life; and the release of the body.
public abstract partial class Agent
{
    private const float PreLoadPatience = 3; // seconds of battle time

    public Vector3 BirthPos;

    /// <summary>Changes when a life begins and when its body is given back. What arrives late compares it.</summary>
    internal int Life;

    private Room? _room; // whose start and end it hears of
    private bool _startHasRun;
    private bool _awaitsBirth; // set up, but the planner has not been told of the birth yet
    private bool _isBorned;
    private float _preLoadTime;

    /// <summary>False for a new one until its start. It has no hit points before, and is not dead.</summary>
    internal bool HasBegun => _startHasRun;

    /// <summary>The birth has been played to its end.</summary>
    public bool IsBorned
    {
        get => _isBorned;
        set
        {
            _isBorned = value;
            if (value)
                ShowHp();
        }
    }

    /// <summary>Sets a unit up that comes from the pool. A new one waits for its start.</summary>
    public void InitializeAgent()
    {
        if (!_startHasRun)
            return;

        Initialize();
        AgentManager.Instance.UpdateAgentByCamp(this);
        OnLifeStart();
    }

    /// <summary>Forgets the life before. Whoever binds the unit enables it first, and sets these fields afterwards.</summary>
    public void InitializeField()
    {
        Life++;
        Unit = null;
        Player = null;
        _camp = CampType.Invalid;
        _npcType = TsObjType.CtInvalid;
        BirthSkill = -1;
        IsForUseSkill = false;
        mIsPrepareObj = false;
        BirthPos = Vector3.Zero;
        BodyStateLv = 1;

        _lifeTime = -1;
        m_fSinceTimeLogic = 0;
        _isBorned = false;
        _awaitsBirth = false;
        _preLoadTime = 0;
        ClearPreLoadWaits();

        _isReleased = false;
        _deathTime = 0;
        _delayDeathTime = 0;
        _blackBoard.DeathType = DeathType.Default;
        eDeathFormSur = DeathType.Default;
        beIsDeductingHP = false;
        beBulletUsedConut = 0;

        _isVisible = false;
        _onSelectEffect = false;
        RestoreMaterials();

        Master = null;
        HirelingPos = 0;
        DismissHirelings();
    }

    /// <summary>Begins a life by the unit's row.</summary>
    public void Initialize()
    {
        if (Room.Current is not { } room)
            return;

        JoinRoom(room);
        ForgetLastLife();
        InitializeLogicData();
        if (_isReleased)
            return; // its own effects have killed it

        _worldState.Initialize();
        _animFsm.Initialize();
        _sensorEye.Initialize();
        _skillManager.Initialize();
        _targetManager.Initialize();
        _animManager.InitAnimExtension();

        var isRestored = Unit is { IsSynCreate: true };
        if (isRestored)
            m_fSinceTimeLogic = Unit!.Age;
        else
            TakeCardSkill();

        if (_isReleased)
            return; // its birth skill has

        _navGridAgent?.BeginLife();
        StockadeSwtichMeshInDie(false);
        BirthPos = Node.Position;
        SetAreaGridData();
        ShowHp();
        _preLoadTime = TsTime.realtimeSinceStartup;
        Unit?.UpdateNpcInfo();
        InitializeHUD();
        _shadowObj?.IsStatic = false;

        if (isRestored)
            SkipBirth();
        else
            Run(CheckBirthState());

        ResetEffectInPrefab(true);
    }

    public void InitializeLogicData()
    {
        if (TableTool.GetNpcData(ExcelId) is not { } row)
        {
            if (Repo.IsLog)
                Repo.LogWarningFormat("无效的Agent，NPC数据不存在，ExcelId[{0}]", ExcelId);

            return;
        }

        _npcType = (TsObjType)row.BigType;
        _attributeBasic.IdName = row.IDName;
        _attributeBasic.IdIntro = row.IDIntro;
        SetBaseMaxHp(Formula.CalcAttribute(row.HPmax, Level, Difficulty));
        HP = MaxHP;
        _attributeEffect.SetFloat(AttributeType.AttPAtk, Formula.CalcAttribute(row.AtkValue, Level, Difficulty));
        _attributeBasic.MaxRunSpeed = row.MoveSpeed;
        _attributeBasic.SearchRange = row.SearchRange;

        UseInitEffect(row.InitEffect1, row.InitEffectLevel1);
        UseInitEffect(row.InitEffect2, row.InitEffectLevel2);
        UseInitEffect(row.InitEffect3, row.InitEffectLevel3);

        if (_lifeTime <= 0)
            _lifeTime = row.LifeCycle > 0 ? row.LifeCycle : -1;
    }

    /// <summary>Fills the skill slots anew, which preloads what the skills show.</summary>
    public void PreLoadSkillEffect()
    {
        _skillManager.Initialize();
        TakeCardSkill();
    }

    /// <summary>The body has lain long enough: the unit lets go of all that belongs to this life.</summary>
    public void Release()
    {
        ResetSync();
        _animFsm.Reset();
        _animFsm.Initialize();
        _animManager.AnimStop();
        _targetManager.Reset();
        _attackManager.Reset();
        _timerManager.ClearTimer();
        _attributeBasic.Clear();
        _extrudePower.Clear();
        _areaGridIndexList.Clear();

        // Once more: the death clip and hits on the body have added theirs.
        RemoveAttachedLooks();
        DismissHirelings();
        ReturnRoomUnit();
        Life++;
    }

    /// <summary>The end of the start, before the script hears of it.</summary>
    public virtual void OnStart() { }

    protected override void OnStarted()
    {
        if (Room.Current is null)
            return;

        ResetSync();
        _attributeEffect.SetFuncOnEffect(OnAfterChangeEffectValue, OnEffectChange, OnStatusChange, DealOtherEffect, SetStatusEffect);
        InitializeNavData();
        IgnoreGround();
        Initialize();
        Run(CheckPreLoad());
        OnStart();
        Script?.Action("Start", this);
        AgentManager.Instance.AddAgent(this);
        _startHasRun = true;
        OnLifeStart();
    }

    private void InitializeNavData()
    {
        if (IsForUseSkill)
            return;

        _navGridAgent = Node.Get<PathfindingAgent>() ?? Node.Add<PathfindingAgent>();
        _navGridAgent.Initialize(this);
    }

    private void JoinRoom(Room room)
    {
        if (_room == room)
            return;

        LeaveRoom();
        _room = room;
        room.StartHandler += OnCombatStart;
        room.EndHandler += OnCombatEnd;
    }

    private void LeaveRoom()
    {
        if (_room is null)
            return;

        _room.StartHandler -= OnCombatStart;
        _room.EndHandler -= OnCombatEnd;
        _room = null;
    }

    private void ForgetLastLife()
    {
        // First, since the goal of the last death writes to the other components when it is dropped.
        _goapManager.BeginLife();

        mIsSyncedPost = false;
        _attributeBasic.Clear();
        _attributeEffect.Clear();
        _heldStates.Clear();
        _animSet.ResetNames();
        _blackBoard.ResetGoals();
        _blackBoard.ActionDataCharge.ClearNode();
        _blackBoard.RestTime = 0;
        HateList.ClearHate();
        AnimEventPlayed.Clear();
        _preLoadsForLater.Clear();
    }

    private void UseInitEffect(int effectId, int level)
    {
        if (effectId > 0)
            _attributeEffect.DoUseSingleEffect(OwnerId, (short)UnitId, effectId, level, EffectSource.SelfData);
    }

    /// <summary>A skill object casts its card's skill at birth, and nobody can hit it.</summary>
    private void TakeCardSkill()
    {
        if (!IsForUseSkill || BirthSkill == -1)
            return;

        _skillManager.RemoveSkill((int)SkillIndexMonster.SkillBorn);
        _skillManager.AddSkillByIndex((int)SkillIndexMonster.SkillBorn, BirthSkill, 1);
        SetCannotBeHitStatus(true);
    }

    /// <summary>The server tells of a unit that was born while this client was away.</summary>
    private void SkipBirth()
    {
        EnsurePlannerInitialized();
        _blackBoard.MotionType = MotionType.None;
        IsBorned = true;
        IsVisible = true;
        EnableShadow();
    }

    private IEnumerator CheckPreLoad()
    {
        do
            yield return Wait.FixedStep;
        while (KeepsWaitingForPreLoads());

        EnsurePlannerInitialized();
    }

    private IEnumerator CheckBirthState()
    {
        _awaitsBirth = true;
        do
            yield return Wait.FixedStep;
        while (KeepsWaitingForPreLoads());

        EnsurePlannerInitialized();
        _awaitsBirth = false;
        _worldState.SetWsProperty(PropKey.InBorn, true);
        _goapManager.Reset();
        if (Room.HasCombat())
            _goapManager.OnCombatStart();
    }

    /// <summary>False when the birth has all that it needs, or has waited long enough.</summary>
    private bool KeepsWaitingForPreLoads()
    {
        if (!IsWaitingForPreLoads)
            return false;

        if (TsTime.realtimeSinceStartup - _preLoadTime <= PreLoadPatience)
            return true;

        Repo.LogError($"CheckPreLoad greater than 3 seconds. Agent.name={Name},WaitPreLoadBulletEffect={WaitPreLoadBulletEffect}"
            + $",WaitPreLoadAnimEffect={WaitPreLoadAnimEffect},WaitPreLoadAnimAudio={WaitPreLoadAnimAudio}");
        ClearPreLoadWaits();
        return false;
    }

    /// <summary>Only the first call has an effect, and whoever needs the planner first makes it.</summary>
    private void EnsurePlannerInitialized() => _goapManager.Initialize();

    /// <summary>No birth will follow.</summary>
    private void EndWaiting()
    {
        _awaitsBirth = false;
        ClearPreLoadWaits();
        StopRoutines();
    }

    /// <summary>Else they would follow this node into the pool, and into its next life.</summary>
    private void DismissHirelings()
    {
        foreach (var hireling in HirelingList)
        {
            if (hireling?.Master == this)
                hireling.Master = null;
        }

        HirelingList.Clear();
    }

    private void ReturnRoomUnit()
    {
        Unit?.Clear(); // a full pool would drop it as it is, still in its player's list
        NewObjectPoolManager.Instance.RoomUnitPool.ReturnObject(Unit);
        Unit = null;
    }
}
