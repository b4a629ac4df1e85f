/*
 * Startup reads from a config script which HUD template belongs to each combination of object
 * type, NPC kind, relation and stockade, and the names of the children that HUDs hang on.
 * CreateAgentHUD looks the name up and asks the HUD pool to build it; the pool answers through
 * OnHudBuilt, which checks that the unit still wants the HUD, hangs it on the unit and calls back.
 * The HUD later fetches its bar, numbers and icons through CreateHUD, and ReturnAgentHUDFromPool
 * undoes it all. Until Startup has run, the table is empty and lookups fail.
 */
namespace Meridel;

/// <summary>Gives each unit the HUD for its kind and side, and takes it back at its death.</summary>
public sealed class UIHUDManager
{
    /// <summary>
    /// Filled with type, kind, relation and 1 or 0 for a stockade: 1, 0, 2 and no stockade give
    /// "HUD.PrefabList._1020". The digits have no separator, so each value must stay below 10 to
    /// keep keys distinct.
    /// </summary>
    public const string NAME_PREFAB_KEY = "HUD.PrefabList._{0}{1}{2}{3}";

    /// <summary>
    /// Limits of the loops in Startup, 5 * 3 * 3 * 2 = 90 keys. A value beyond them is never read,
    /// and its lookup logs an error.
    /// </summary>
    private const int ObjectTypes = 5, NpcKinds = 3, Relations = 3;

    private readonly Dictionary<(int Type, int Kind, int Relation, bool IsStockade), string> _hudPrefabNameList = [];

    public static UIHUDManager Instance { get; } = new();

    /// <summary>The child of a unit that carries its HUD.</summary>
    public string DefaultLocatorName { get; private set; } = "";

    /// <summary>The child that does so instead where a unit has it.</summary>
    public string CustomLocatorName { get; private set; } = "";

    /// <summary>Some several times; empty where a kind of unit has none.</summary>
    internal IEnumerable<string> Templates => _hudPrefabNameList.Values;

    public void Startup()
    {
        // The switch is static and would keep its value from an earlier start. It is reset before
        // the script is asked for, so also when there is none.
        IsUseHud.SetShowHud(false);
        if (LuaScript.Acquire("Game.Config.GameParam") is not { } script)
            return;

        DefaultLocatorName = ReadLocator(script, "HUD.DefaultLocator");
        CustomLocatorName = ReadLocator(script, "HUD.CustomLocator");
        for (var type = 0; type < ObjectTypes; type++)
        {
            for (var kind = 0; kind < NpcKinds; kind++)
            {
                for (var relation = 0; relation < Relations; relation++)
                {
                    ReadTemplate(script, type, kind, relation, isStockade: true);
                    ReadTemplate(script, type, kind, relation, isStockade: false);
                }
            }
        }

        LuaScript.Release(script);
    }

    public void Shutdown()
    {
        Release();
        _hudPrefabNameList.Clear();
    }

    /// <summary>Does nothing: the HUDs end with their scene.</summary>
    public void Release() { }

    public string GetHUDPrefabKey(int objectType, int objectLevel, int relationType, bool isStockade) =>
        string.Format(NAME_PREFAB_KEY, objectType, objectLevel, relationType, isStockade ? 1 : 0);

    /// <summary>
    /// Null, with an error logged, when the combination is not in the table; an empty name comes
    /// back without one. The objectLevel is the unit's NPC kind, as CreateAgentHUD passes it.
    /// </summary>
    public string? GetHUDPrefabName(int objectType, int objectLevel, int relationType, bool isStockade)
    {
        if (!_hudPrefabNameList.TryGetValue((objectType, objectLevel, relationType, isStockade), out var name))
            Repo.LogErrorFormat("invalid hud prefab key, {0}", GetHUDPrefabKey(objectType, objectLevel, relationType, isStockade));

        return name;
    }

    public Node? GetLocator(Agent agent) => agent.CustomHudLocator.OrNull() ?? agent.DefaultHudLocator.OrNull();

    /// <summary>The callback gets the UIHUD. It is not called for what has none, nor when the unit has gone meanwhile.</summary>
    public void CreateAgentHUD(Agent agent, ResCallBackHandle? LoadCallBack)
    {
        var type = agent.GetObjectType();
        var needsNone = agent.IsForUseSkill || agent.Player is null || type is TsObjType.CtInvalid or TsObjType.CtItem;
        if (RootUIHUD.Instance is null || needsNone)
            return;

        if (agent.HUD.Exists())
        {
            // A unit that has its HUD gets the callback at once, before this method returns.
            LoadCallBack?.Invoke(agent.HUD, null, null);
            return;
        }

        if (Room.Current?.LocalPlayer is null)
            return;

        var (kind, relation) = ((int)agent.AttributeBasic.NpcKind, (int)agent.GetRelationType());
        var name = GetHUDPrefabName((int)type, kind, relation, agent.IsStockadeType());
        // UnitId is noted beside the unit, so that OnHudBuilt can tell when the same object has
        // come to stand for another unit.
        var request = new Request(agent, agent.UnitId, name, (int)type, kind, relation, LoadCallBack);
        NewPool.HUD?.BuildObj(name, OnHudBuilt, request);
    }

    /// <summary>The caller then forgets the HUD.</summary>
    public void ReturnAgentHUDFromPool(Agent? cHudAgent)
    {
        if (cHudAgent?.HUD.OrNull() is not { } hud)
            return;

        // Cleared before the pieces go back, since a HUD without a unit refuses to create new
        // ones.
        hud.Agent = null;
        hud.DestroyUIObject();
        if (Room.Current?.LocalPlayer is not null && NewPool.HUD is { } pool)
        {
            pool.Release(hud.Node);
            return;
        }

        NewPool.HUD?.ClearObj(hud.Node);
        hud.Node.Destroy();
    }

    /// <summary>A piece of a HUD. It lies on the HUD canvas and follows the unit from there.</summary>
    public static T? CreateHUD<T>(UIHUD? hud, Node? template, Vector3 hudPosition) where T : class
    {
        if (RootUIHUD.Instance is not { } root)
        {
            Repo.Warn("CreateHUD, RootUIHUD does not exist.");
            return null;
        }

        if (!hud.Exists())
        {
            Repo.LogError($"Create {template?.Name}, HUD does not exist.");
            return null;
        }

        if (!template.Exists())
            return null;

        // The template's name is also the name of the pool. A piece carries it as its own name and
        // is given back by it, so renaming a piece would keep it from returning.
        var piece = root.AddChild(root.Node, template, isLast: false, template.Name)!;
        // Before the piece is shown, as one from the pool still has the unit and place of its last
        // use.
        piece.Get<UIFollowTarget>()?.Init(hud.Agent?.Node, hud.Agent, hud.Node, root.UICamera, hudPosition);
        piece.Active = true;
        return piece.Get<T>();
    }

    private static void OnHudBuilt(EngineObject? built, object? param, LGObject? logic)
    {
        var (request, node) = ((Request)param!, built as Node);
        var unit = request.Unit;
        // Two requests can be under way for one unit; the later result finds a HUD in place and
        // goes back to the pool.
        if (!unit.Exists() || !unit.IsAlive || unit.UnitId != request.UnitId || unit.HUD.Exists())
        {
            NewPool.HUD?.Release(node);
            return;
        }

        // The pool has reported a template that it cannot load.
        if (node is null)
            return;

        if (node.Get<UIHUD>() is not { } hud)
        {
            Repo.LogErrorFormat(
                "Create HUD failed, prefab doesn't exist, Agent:{0}, ObjectType:{1}, ObjectLevel:{2}, RelationType:{3}",
                unit.Name, request.Type, request.Kind, request.Relation);
            NewPool.HUD?.Release(node);
            return;
        }

        // Scripts may have changed it for its last unit.
        if (NewPool.HUD?.GetPrefabObjectByName(request.Template)?.Get<UIHUD>() is { } template)
        {
            hud.isShowHud = template.isShowHud;
            hud.CopyHUDProperty(template);
            // Set apart because CopyHUDProperty leaves it out.
            hud.PropertyStateEffect = template.PropertyStateEffect;
        }

        RootUIHUD.PutBelow(Instance.GetLocator(unit) ?? unit.Node, node, isLast: false);
        hud.Agent = unit;
        // After the properties are restored, because it copies them into the table by which
        // numbers find their template.
        hud.CreateUIObject();
        node.Active = true;
        request.Done?.Invoke(hud, null, null);
    }

    private static string ReadLocator(LuaScript script, string key)
    {
        if (!script.Get(key, out string? name, ""))
            Repo.LogError($"Get {key} failed.");

        return name ?? "";
    }

    /// <summary>
    /// A failed read is silent and leaves the key out, so it is reported only when a unit asks for
    /// it.
    /// </summary>
    private void ReadTemplate(LuaScript script, int type, int kind, int relation, bool isStockade)
    {
        if (script.Get(GetHUDPrefabKey(type, kind, relation, isStockade), out string? name, ""))
            _hudPrefabNameList[(type, kind, relation, isStockade)] = name?.ToLowerInvariant() ?? "";
    }

    private sealed record Request(Agent Unit, int UnitId, string? Template, int Type, int Kind, int Relation, ResCallBackHandle? Done);
}

/// <summary>Makes all HUDs show numbers, whatever their own switch says.</summary>
public static class IsUseHud
{
    public static bool isShowHud;

    public static bool IsShowHud => isShowHud;

    /// <summary>
    /// Read whenever a number is added: a change counts from the next number on, and those on show
    /// run out.
    /// </summary>
    public static void SetShowHud(bool value) => isShowHud = value;
}
