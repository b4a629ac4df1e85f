/*
 * Takes a unit from its creation record to a bound agent in the battle, and a base's flag along
 * with it. SetRoomUnitData stores the owner and the grounded record before it asks a pool for the
 * object, since the load callbacks read both. Each callback checks anew whether the player still
 * lives, then either discards the object or sets it up. Bases take a path of their own, because
 * one skin can replace the model and another can add a flag.
 */
namespace Meridel;

/// <summary>Travels with the load of a player's flag.</summary>
public sealed class LoadFlagParam
{
    public RoomPlayer? player;
    /// <summary>The flag's row of "skin".</summary>
    public int FlagExcelId;
}

// Its object comes from a pool: inside the call when the template is there, else some frames later.
public sealed partial class RoomUnit
{
    /// <summary>
    /// A flag skin with this text as its PrefabName, or with an empty one, gets no flag object.
    /// </summary>
    private const string NoFlag = "-1";

    // The battle has been left while the object was loading, which is no error.
    private bool IsAbandoned => mPlayer is null or { IsDestroyed: true };

    public void SetRoomUnitData(RoomPlayer player, UnitCreateData createData)
    {
        mPlayer = player;
        mCreateData = createData;
        // Must be settled before the build starts: a load that ends inside the call copies this
        // position to the node straight away.
        createData.Position = GetWorldPosition(StageConfig.ClampToStage(createData.Position));
        if (TableTool.GetNpcData(createData.ExcelId) is not { } row)
        {
            Repo.LogErrorFormat("Create unit failed, invalid excelid, {0}", createData.ExcelId);
            return;
        }

        var isBase = IsStockadeType();
        if (isBase)
            BuildBase(player, row);
        else
            PoolOf(row)?.BuildObj(row.PrefabName, _onLoaded, null);

        OnCreate();
        if (!player.IsComputer && !isBase)
            GameGuideData.Instance.Click3DCallBack();
    }

    public void OnLoadComplete(EngineObject? unitObject, object? param, LGObject? _In_LgObject)
    {
        if (unitObject is not Node node)
        {
            if (!IsAbandoned)
                Repo.LogErrorFormat("Load unit failed，gameobject is null, {0}", ExcelId);

            return;
        }

        // A unit destroyed during the load still receives its object, which must go at once or it
        // would stay on the stage unbound. Only with a living player is this an error.
        if (mHasDestroyed || IsAbandoned)
        {
            Discard(node);
            if (!IsAbandoned)
                Repo.LogErrorFormat("Load unit failed，gameobject is Destroyed, {0}", ExcelId);

            return;
        }

        node.Position = mCreateData!.Position;
        mAgent = _In_LgObject as Agent ?? node.Get<Agent>();
        if (mAgent is null)
            Repo.LogErrorFormat("Load unit failed，agent is null, {0}", ExcelId);
        else
            Bind(mAgent, mPlayer!, mCreateData);
    }

    public void OnLoadFlagComplete(EngineObject? flagObject, object? param, LGObject? _In_LgObject)
    {
        // Goes by the player in param rather than mPlayer. With no player or a destroyed one the
        // object is dropped, and Discard accepts the null of a failed load.
        if (param is not LoadFlagParam { player: { IsDestroyed: false } player } flag)
        {
            Discard(flagObject as Node);
            return;
        }

        if (flagObject is not Node node)
        {
            Repo.LogErrorFormat("Load unit failed，gameobject is null, {0}", ExcelId);
            return;
        }

        if ((_In_LgObject as Agent ?? node.Get<Agent>()) is not { } agent)
            return;

        agent.Enabled = true;
        player.SetFlagAgent(agent);
        agent.ExcelId = flag.FlagExcelId;
        agent.EnableRenders();
        agent.EnableShadow();
        node.Position = mCreateData!.Position;
        AddYaw(node, player.Team.IsLocalTeam ? 180 : 0);
        // Last, so that the script finds the flag already registered and placed.
        player.OnFlagLoaded(agent);
    }

    internal static NewSpawnPool? PoolOf(SNPCData row) =>
        row.BigType == (int)TsObjType.CtBuilding ? NewPool.Buildings : NewPool.Npc;

    /// <summary>The pool that has built it; an agent that has never been bound does not know what it is.</summary>
    internal static NewSpawnPool? PoolOf(Node unit) =>
        NewPool.Buildings is { } buildings && buildings.HasHandedOut(unit) ? buildings : NewPool.Npc;

    /// <summary>Destroys a unit's object at once: it takes part in no further step.</summary>
    internal static void Discard(Node? unit)
    {
        if (unit is null)
            return;

        PoolOf(unit)?.ClearObj(unit);
        unit.Active = false;
        unit.Destroy();
    }

    /// <summary>What all agents of a player get.</summary>
    internal static void Enlist(Agent agent, RoomPlayer player, int birthSkill)
    {
        agent.BirthSkill = birthSkill;
        agent.IsForUseSkill = false;
        agent.Player = player;
        agent.Camp = player.Camp;
        agent.Level = 1;
        agent.Difficulty = -1;
    }

    private void BuildBase(RoomPlayer player, SNPCData row)
    {
        if (player.FindSkin(SkinKind.Flag) is { PrefabName: { Length: > 0 } and not NoFlag } flag)
        {
            var param = new LoadFlagParam { player = player, FlagExcelId = flag.SkinId };
            NewPool.Buildings?.BuildObj(flag.PrefabName, OnLoadFlagComplete, param);
        }

        var skin = player.FindSkin(SkinKind.Base);
        // LoadScenePreObj picks the base skin through FindSkin as well, so both name the same
        // prefab as long as the skins stay unchanged. Without such a skin the row's own model is
        // used.
        NewPool.Buildings?.BuildObj(skin?.PrefabName ?? row.PrefabName, _onLoaded, null);
        if (skin is not null)
            CreateSkinEvent.CallDestroy(player.PlayerId, mCreateData!.Position);
    }

    private void Bind(Agent agent, RoomPlayer player, UnitCreateData record)
    {
        // First, for that wipes what is left of an earlier life.
        agent.Enabled = true;

        agent.Unit = this;
        agent.ExcelId = record.ExcelId;
        Enlist(agent, player, birthSkill: -1);
        agent.BlackBoard.Destination = player.Team.GetDestination();
        agent.IsPrepareObj = record.IsPrepareObj;
        agent.TechLevel = TableTool.GetNpcData(record.ExcelId)?.TechLevel ?? 1;

        Pose(agent, player, record);
        // Starts from the position that Pose leaves, and overrides the IsPrepareObj copied from
        // the record with true.
        if (record.HasCreator)
            StepOutOfCreator(agent, player, record.CreatorId);

        // Owner, level, destination and position are in place before the agent is initialized.
        agent.InitializeAgent();
        agent.SyncFlag(SyncNpcInfoFlag.Postion);
    }
}
