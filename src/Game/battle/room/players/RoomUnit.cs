namespace Meridel;

/// <summary>
/// The room's handle of a unit: the server's record, the unit's own script and, once its object is loaded, its agent.
/// The agent gives the handle back to the pool when its body goes.
/// </summary>
public sealed partial class RoomUnit : NewObject
{
    private const float LeastCorrection = 1.5f; // metres, squared: a smaller one is not worth a jump

    private readonly ResCallBackHandle _onLoaded; // one for all lives

    internal Agent? mAgent;
    internal bool mHasDestroyed;

    private RoomPlayer? mPlayer;
    private UnitCreateData? mCreateData;
    private LuaScript? mScript;
    private bool _isDying;

    public RoomUnit() => _onLoaded = OnLoadComplete;

    public RoomUnit(RoomPlayer player, UnitCreateData createData) : this() => SetRoomUnitData(player, createData);

    public RoomPlayer? Player => mPlayer;
    public int UnitId => mCreateData?.UnitId ?? -1;
    /// <summary>Its row of "npcdata".</summary>
    public int ExcelId => mCreateData?.ExcelId ?? -1;
    public LuaScript? Script => mScript;
    /// <summary>None until its object is loaded.</summary>
    public Agent? Agent => mAgent;
    public Node? Transform => mAgent?.Node;
    public bool IsHasDestroyed => mHasDestroyed;

    /// <summary>It lived on the server already, and appears without a birth.</summary>
    public bool IsSynCreate => mCreateData is { bIsSyn: true };

    /// <summary>Seconds since its birth frame.</summary>
    internal float Age => Math.Max(mPlayer!.Room.mFrameCount - mCreateData!.BirthFrameNum, 0) * Clock.StepLength;

    public Vector3 Position
    {
        get => mAgent?.Position ?? Vector3.Zero;
        set => mAgent?.Position = value;
    }

    /// <summary>It is a player's base.</summary>
    public bool IsStockadeType() => mAgent?.IsStockadeType() ?? GlobalFun.IsStockadeJidiType(ExcelId);

    public bool IsFlag() => mAgent is not null && mAgent.IsItem();

    public override void Init()
    {
        Clear();
        mHasDestroyed = _isDying = false;
        mCreateData = null;
    }

    // A script may have killed the agent directly: then the player still lists this handle, and the module lives.
    public override void Clear()
    {
        mPlayer?.Unlist(UnitId, this);
        DestroyScript();
        mPlayer = null;
        mAgent = null;
    }

    public void OnCreate()
    {
        if (TableTool.GetNpcData(ExcelId)?.ScriptFile is { Length: > 0 } file)
            mScript = LuaScript.Create("Game.RoomUnit." + file);

        mScript?.Action("OnCreate", this);
        mAgent?.OnScriptCreated();
    }

    public void OnDestroy(DeathType eDeathType, int attackerPlayerId, int attackerUnitId)
    {
        if (_isDying)
            return;

        // While it dies, it can still be found.
        _isDying = true;
        mScript?.Action("OnDestroy", this);
        if (mAgent.Exists())
            mAgent!.OnDeath(eDeathType, attackerPlayerId, attackerUnitId);

        DestroyScript();
        mHasDestroyed = true;
    }

    /// <summary>The server says whom it attacks. A unit that is not there means nobody.</summary>
    public void SetTarget(int targetPlayerId, int targetUnitId)
    {
        if (Room.Current is { } room && !mHasDestroyed)
            mAgent?.TargetManager.SetDesiredTargetFromGS(room.GetUnit(targetPlayerId, targetUnitId)?.Agent);
    }

    /// <summary>Its agent asks for this when it has set itself up.</summary>
    public void UpdateNpcInfo()
    {
        if (mCreateData is { bIsSyn: true, IsEnableOffset: false } record)
            SetCurInfoFromGS(record.MaxHp, record.CurHp, record.Position, record.TargetPlayerId, record.TargetUnitId);
    }

    /// <summary>Applies the server's state. What is 0 stays as it is.</summary>
    public void SetCurInfoFromGS(short maxHp, short curHp, Vector3 postion, byte targetPalyerId, short targetunitId)
    {
        if (mAgent is not { } agent)
            return;

        if (maxHp > 0 && curHp > 0)
            agent.ResetHp(maxHp, curHp);

        if (targetunitId != 0)
            SetTarget(targetPalyerId, targetunitId);

        if (postion != Vector3.Zero)
            CorrectPosition(agent, postion);
    }

    private void CorrectPosition(Agent agent, Vector3 position)
    {
        if (!RoomPlayer.IsFinite(position))
        {
            Repo.LogError($"Unit {UnitId} of player {mPlayer?.PlayerId} not moved: position {position}");
            return;
        }

        position = StageConfig.ClampToStage(position);
        if (Mathfx.SqrDistance(position, agent.Position) <= LeastCorrection)
            return;

        agent.NavMeshCarve();
        agent.Position = position;
    }

    private void DestroyScript()
    {
        LuaScript.Destroy(mScript);
        mScript = null;
    }
}
