namespace Meridel;

/// <summary>A skill card is cast by an unseen unit that lives for this alone. It is in no player's list.</summary>
public static class UnitSkill
{
    internal const int CasterRow = 1; // of "npcdata"

    public static void Create(UnitCreateData record) => Build(record.ExcelId, OnLoadUnit, record);

    public static void OnLoadUnit(EngineObject? prefabObj, object? paramObjs, LGObject? _In_LgObject)
    {
        if (prefabObj is not Node node)
        {
            // A load that outlives its battle ends without an object, which is no error.
            if (Room.Current is not null)
                Repo.LogError("Load unit skill failed，gameobject is null");

            return;
        }

        if (paramObjs is not UnitCreateData record)
            return;

        if (Room.Current?.GetPlayer(record.PlayerId) is not { } owner)
        {
            RoomUnit.Discard(node);
            return;
        }

        node.Position = GetWorldPosition(StageConfig.ClampToStage(record.Position));
        if ((_In_LgObject as Agent ?? node.Get<Agent>()) is not { } agent)
        {
            Repo.LogErrorFormat("Load unitskill failed，agent is null, {0}", record.ExcelId);
            return;
        }

        agent.Enabled = true;
        agent.Unit = null;
        agent.SkillUnitId = record.UnitId;
        MakeCaster(agent, record.ExcelId, owner);
        agent.InitializeAgent();

        // Along the map, towards the enemy.
        node.LookAt(owner.Team.GetDestination() with { X = node.Position.X });
        if (!owner.IsComputer)
            GameGuideData.Instance.Click3DCallBack();
    }

    /// <summary>The ground below; without any, the point itself.</summary>
    public static Vector3 GetWorldPosition(Vector3 position) => RoomUnit.FindGround(position) ?? position;

    /// <summary>False when the table has no caster.</summary>
    internal static bool Build(int skillId, ResCallBackHandle done, object param)
    {
        if (TableTool.GetNpcData(CasterRow) is not { } caster)
        {
            Repo.LogErrorFormat("Create unit Skill failed, invalid Skill excelid, {0}", skillId);
            return false;
        }

        NewPool.Npc?.BuildObj(caster.PrefabName, done, param);
        return true;
    }

    internal static void MakeCaster(Agent agent, int skillId, RoomPlayer owner)
    {
        agent.ExcelId = CasterRow;
        RoomUnit.Enlist(agent, owner, skillId);
        agent.IsForUseSkill = true;
        agent.LifeTime = -1;
    }
}
