using System.Collections;

namespace Meridel;

// What he needs is loaded before he needs it: the stage's units behind the loading screen, a card's when it is dealt.
public sealed partial class RoomPlayer
{
    private const byte StageUnit = 0, StageBuilding = 1; // UnitType
    private const string MeshForm = "_Mesh"; // of a bullet that is drawn as a model

    private static readonly string[] BulletShapes = ["Bullet_Oblong", "Bullet_Sphere", "Bullet_Column"];

    private List<StageUnitConfig> StageUnits => mStagePlayerConfig?.UnitConfigList ?? [];

    public void LoadScenePreObj(bool loadAsync)
    {
        foreach (var unit in StageUnits)
        {
            var isBase = unit.UnitType == StageBuilding && GlobalFun.IsStockadeJidiType(unit.ExcelId);
            if (isBase && FindSkin(SkinKind.Base) is { } skin)
                unit.PrefabName = skin.PrefabName;

            TemplateOf(unit).Start(loadAsync);
        }

        foreach (var shape in BulletShapes)
        {
            Preload.Template(NewPool.Bullet, shape).Start(loadAsync);
            Preload.Template(NewPool.Bullet, shape + MeshForm).Start(loadAsync);
        }
    }

    public IEnumerator IsComplateLoadScenePre(float currentProgress, float loadStride)
    {
        var share = loadStride / (StageUnits.Count + BulletShapes.Length);
        foreach (var unit in StageUnits)
        {
            yield return TemplateOf(unit).Await();
            Scene.Report(currentProgress += share);
            yield return Wait.FrameEnd;
        }

        foreach (var shape in BulletShapes)
        {
            yield return Preload.Template(NewPool.Bullet, shape).Await();
            yield return Preload.Template(NewPool.Bullet, shape + MeshForm).Await();
            Scene.Report(currentProgress += share);
            yield return Wait.FrameEnd;
        }
    }

    /// <summary>Loads what the card summons or casts, and leaves an instance of each unit in its pool.</summary>
    public void PreLoadCallGroup(RoomCard card)
    {
        if (card.CallGroupId > 0)
        {
            if (TableTool.GetCardCallGroupData(card.CallGroupId) is not { } group)
            {
                Repo.LogError($"groupData is null  CardID :{card.ExcelId}     groupID:{card.CallGroupId}");
                return;
            }

            // Nobody knows the other's hand, and spares for it would make the pools of two games differ.
            if (!mRoom.IsLockstep)
                Room.BuildPreloadNpcGameObjectFromCallGroup(group, OnCreatObj, -1);

            Room.BuildPreloadNpcAllResourceDataFromCallGroup(group);
        }

        if (card.BindSkillId <= 0)
            return;

        if (mRoom.IsLockstep || UnitSkill.Build(card.BindSkillId, OnCreatObj, card.BindSkillId))
            Room.BuildPreloadNpcSkillEffectFromSubSkillId(card.BindSkillId);
    }

    /// <summary>An instance that was built ahead goes straight back to its pool.</summary>
    /// <param name="paramObjs">The card's skill, or -1 for a unit of its call group.</param>
    public void OnCreatObj(EngineObject? prefabObj, object? paramObjs, LGObject? _In_LgObject)
    {
        if (prefabObj is null || paramObjs is not IConvertible skill)
            return;

        if (prefabObj is not Node node || !node.Exists())
        {
            Repo.LogError("OnCreateObj not gameObject");
            return;
        }

        if ((_In_LgObject as Agent ?? node.Get<Agent>()) is not { } agent)
        {
            Repo.LogError("OnCreateObj no Agent " + node.Name);
            return;
        }

        if (!IsDestroyed)
            SetUpSpare(agent, skill.ToInt32(null));

        agent.Enabled = false;
        if (RoomUnit.PoolOf(node) is { } pool)
            pool.Release(node, asPreloadObject: true);
        else
            Repo.LogError((agent.IsBuild() ? "OnCreateObj no Buildings " : "OnCreateObj no Npc ") + node.Name);
    }

    private void SetUpSpare(Agent agent, int skillId)
    {
        if (skillId > 1)
        {
            UnitSkill.MakeCaster(agent, skillId, this);
            return;
        }

        RoomUnit.Enlist(agent, this, birthSkill: -1);
        agent.BlackBoard.Destination = mTeam.GetDestination();
    }

    private static Preload TemplateOf(StageUnitConfig unit) => Preload.Template(
        unit.UnitType switch { StageUnit => NewPool.Npc, StageBuilding => NewPool.Buildings, _ => null },
        unit.PrefabName);
}
