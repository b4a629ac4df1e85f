namespace Meridel;

/// <summary>
/// A unit on the battlefield: soldier, machine, building, base, flag, or the unseen caster of a skill card.
/// It is made once with its node and lives many lives, each from an activation to the release of its body.
/// Its state lies in the components below; the unit ties them together and is what scripts talk to.
/// Whatever a life leaves behind is wiped by <see cref="InitializeField"/>, <see cref="Initialize"/> or <see cref="Release"/>.
/// </summary>
public abstract partial class Agent : TsObject
{
    /// <summary>None for a skill object, and once the body is released.</summary>
    public RoomUnit? Unit;
    public RoomPlayer? Player;

    /// <summary>Name of the record that tells what happens while the clips play. From the template.</summary>
    public string _animExtensionFile = "";

    /// <summary>A skill object: it casts the skill of a card and is gone. It has no room unit and no script.</summary>
    public bool IsForUseSkill;

    // Of a skill object, else -1.
    public int BirthSkill = -1;
    public int SkillUnitId = -1;

    /// <summary>The unit that this hireling follows.</summary>
    public Agent? Master;
    /// <summary>Its place in the master's formation, counted from 1.</summary>
    public byte HirelingPos;
    public readonly List<Agent> HirelingList = [];

    public byte BodyStateLv = 1;
    public bool mIsPrepareObj;

    // All made when the node is created.
    public CHateList HateList = null!;
    private readonly BlackBoard _blackBoard = new();
    private WorldState _worldState = null!;
    private GoapManager _goapManager = null!;
    private AnimSet _animSet = null!;
    private AnimManager _animManager = null!;
    private AnimFsm _animFsm = null!;
    private SensorEye _sensorEye = null!;
    private SkillManager _skillManager = null!;
    private TargetManager _targetManager = null!;
    private AttackManager _attackManager = null!;
    private AgentOrderManager _orderManager = null!;
    private AgentActionManager _actionManager = null!;
    private TimerManager _timerManager = null!;
    private AttributeBasic _attributeBasic = null!;
    internal AttributeEffect _attributeEffect = null!;

    private PathfindingAgent? _navGridAgent;
    private ClipPlayer? _clipPlayer;
    private string _gameObjectTag = "";

    public BlackBoard BlackBoard => _blackBoard;
    public WorldState WorldState => _worldState;
    public GoapManager GoapManager => _goapManager;
    public AnimSet AnimSet => _animSet;
    public AnimManager AnimManager => _animManager;
    public AnimFsm AnimFsm => _animFsm;
    public SensorEye SensorEye => _sensorEye;
    public SkillManager SkillManager => _skillManager;
    public TargetManager TargetManager => _targetManager;
    public AttackManager AttackManager => _attackManager;
    public AgentOrderManager AgentOrderManager => _orderManager;
    public AgentActionManager AgentActionManager => _actionManager;
    public TimerManager TimerManager => _timerManager;
    public AttributeBasic AttributeBasic => _attributeBasic;
    public AttributeEffect AttributeEffect => _attributeEffect;

    /// <summary>None before the start, and for a skill object.</summary>
    public PathfindingAgent? NavGridAgent => _navGridAgent;

    public Node Transform => Node;

    /// <summary>The template's tag; the tag by side that the node gets later does not change it.</summary>
    public string GameObjectTag => _gameObjectTag;

    public string AnimExtensionFile => _animExtensionFile;
    public int UnitId => Unit?.UnitId ?? -1;

    public int Level { get; set; } = 1;
    public int TechLevel { get; set; } = 1;
    public int Difficulty { get; set; } = 2;

    /// <summary>It stood there before the fight, or another unit made it: its birth is silent.</summary>
    public bool IsPrepareObj
    {
        get => mIsPrepareObj;
        set => mIsPrepareObj = value;
    }

    public override TsObjType GetObjectType()
    {
        if (_npcType == TsObjType.CtInvalid && TableTool.GetNpcData(ExcelId) is { } row)
            _npcType = (TsObjType)row.BigType;

        return _npcType;
    }

    protected override void OnCreated()
    {
        _gameObjectTag = Node.Tag;
        _isPusher = _gameObjectTag is CGameObjectTag.TagPlayer or CGameObjectTag.TagMonster;

        // Later ones look earlier ones up.
        _worldState = new WorldState();
        _goapManager = GoapManagerFactory.Create(this) ?? new GoapManager(this); // one without goals
        _animSet = new AnimSet();
        _animManager = new AnimManager(this);
        _animFsm = AnimFsmFactory.Create(this);
        _sensorEye = new SensorEye(this);
        _skillManager = new SkillManager(this);
        _targetManager = new TargetManager(this);
        _attackManager = new AttackManager(this);
        _orderManager = new AgentOrderManager(this);
        _actionManager = new AgentActionManager(this);
        _timerManager = new TimerManager(OnTimer);
        _attributeBasic = new AttributeBasic(this);
        _attributeEffect = new AttributeEffect(this);
        HateList = new CHateList(this);

        _shadowObj = Node.GetBelow<BlobShadow>(inactive: true);
        _clipPlayer = Node.GetBelow<ClipPlayer>();
        IsVisible = false;
        InitModelRenderers();
        InitializeCollider();
    }

    protected override void OnEnabled()
    {
        InitializeField();
        OnEnableAllSubComponents();
    }

    protected override void OnDisabled()
    {
        _goapManager.Release();
        OnDisableAllSubComponents();
    }

    protected override void OnDestroyed()
    {
        EndWaiting();
        if (_startHasRun)
            AgentManager.Instance.RemoveAgent(this);

        ClearAreaGridData();
        LeaveRoom();
        _hud.OrNull()?.Node.Destroy();
        _hud = null;

        _worldState.Reset();
        _goapManager.Release();
        _animFsm.Release();
        _animManager.Release();
        _sensorEye.Release();
        _skillManager.Release();
        _targetManager.Release();
        _attackManager.Release();
        _orderManager.Release();
        _actionManager.Release();
        _timerManager.Release();
        _attributeBasic.Release();
        _attributeEffect.Release();
        HateList.Release();
        mSyncNpcData.clear();

        DismissHirelings();
        _extrudePower.Clear();
        _animEffectList.Clear();
        _isReleased = true;
        Life++;
        ReturnRoomUnit();
        Player = null;
        _navGridAgent = null;
    }

    private void OnEnableAllSubComponents()
    {
        SwitchSubComponents(true);
        _shadowObj?.Enabled = _shadowObj.IsEnable;
    }

    private void OnDisableAllSubComponents()
    {
        SwitchSubComponents(false);
        DisableShadow();
        foreach (var mesh in _meshes)
            mesh.Enabled = false;
    }

    private void SwitchSubComponents(bool on)
    {
        _clipPlayer?.Enabled = on;
        _baseCollider?.Enabled = on;
        _navGridAgent?.Enabled = on;
    }
}
