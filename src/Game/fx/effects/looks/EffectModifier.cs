using System.Globalization;

namespace Meridel;

/// <summary>Gives certain units an effect of their own for a status, in place of the one that its table names.</summary>
public sealed class EffectModifier : Component
{
    private const uint OnItsWay = 0; // no effect has this key

    public List<CEffectParamNode> m_EffectParamList = [];

    /// <summary>Ends the card's id in a unit's name.</summary>
    public char split = '_';

    private readonly Dictionary<int, AgentBuffEffectNode> agentBuffEffectDic = []; // by the unit's Id

    public static EffectModifier? Instance { get; private set; }

    protected override void OnCreated() => Instance = this;

    // The loading screen is still up.
    protected override void OnStarted()
    {
        foreach (var node in m_EffectParamList)
        {
            foreach (var place in node.m_templateEffectList)
                place.effectNameList.ForEach(name => Preload.Template(NewPool.Particle, name).Start());
        }
    }

    protected override void OnDestroyed()
    {
        if (Instance == this)
            Instance = null;
    }

    /// <param name="result">An effect was asked for.</param>
    public void SetupEffectForAgent(Agent? cAgent, int nID, out bool result)
    {
        result = false;
        if (cAgent.OrNull() is not { IsAlive: true } unit || PlaceFor(unit, nID, out var name) is not { } place)
            return;

        if (!agentBuffEffectDic.TryGetValue(unit.Id, out var effects))
            agentBuffEffectDic.Add(unit.Id, effects = new AgentBuffEffectNode());

        effects.effectKeyDic.TryAdd((name, nID), OnItsWay);

        var info = SParticleInfo.Create();
        info.ParticleObjName = name;
        info.ESingPlace = place.SingPlace;
        info.BIsAssType = place.BIsAssType;
        info.Ower = unit.Node;
        info._OwerAgent = unit;
        info._OwerUnitId = unit.UnitId;
        info.RelationType = unit.GetRelationType();
        info.HCreateAfterFun = OnBulletEffectFunCall;
        info.CreateFunParam = new object[] { unit.Id, name, nID };
        ParticleManager.BuildParticle(info);
        result = true;
    }

    /// <summary>Ends the effect of one status, or all of the unit.</summary>
    public void RecoveryMaterialForAgent(Agent? cAgent, int nID, bool removeAll)
    {
        if (cAgent is null)
            return;

        var name = "";
        if (removeAll || PlaceFor(cAgent, nID, out name) is not null)
            RemoveMoveEffect(cAgent.Id, nID, name, removeAll);
    }

    public string GetAgentCardID(Agent cAgent) => cAgent.Name.IndexOf(split) is >= 0 and var end ? cAgent.Name[..end] : cAgent.Name;

    public PlaceEffect? QueryParam(string cardID, int nID, out string effectName)
    {
        effectName = "";
        return NodeOf(nID)?.GetPlaceEffect(cardID, nID, out effectName);
    }

    /// <summary>The effect has arrived. False when its status has ended meanwhile, or its unit died.</summary>
    /// <param name="paramObjs">The unit's Id, the effect's name and the status.</param>
    public bool OnBulletEffectFunCall(object? paramObjs, uint iKeyIndex)
    {
        if (paramObjs is not object[] { Length: 3 } request || request[1] is not string effect)
            return false;

        var entry = (effect, Convert.ToInt32(request[2], CultureInfo.InvariantCulture));
        if (!agentBuffEffectDic.TryGetValue(Convert.ToInt32(request[0], CultureInfo.InvariantCulture), out var effects))
            return false;

        if (!effects.effectKeyDic.TryGetValue(entry, out var older))
            return false;

        ParticleManager.RemoveElem(older);
        effects.effectKeyDic[entry] = iKeyIndex;
        return true;
    }

    public void RemoveMoveEffect(int instanceID, int id, string effectName, bool removeAll)
    {
        if (!agentBuffEffectDic.TryGetValue(instanceID, out var effects))
            return;

        if (!removeAll)
        {
            if (effects.effectKeyDic.Remove((effectName, id), out var key))
                ParticleManager.RemoveElem(key);

            return;
        }

        agentBuffEffectDic.Remove(instanceID);
        foreach (var key in effects.effectKeyDic.Values)
            ParticleManager.RemoveElem(key);
    }

    // Most statuses have no node, and need not have the name cut.
    private PlaceEffect? PlaceFor(Agent unit, int status, out string name)
    {
        name = "";
        return status > 0 && NodeOf(status) is not null ? QueryParam(GetAgentCardID(unit), status, out name) : null;
    }

    private CEffectParamNode? NodeOf(int status)
    {
        foreach (var node in m_EffectParamList)
        {
            if (node.m_id == status)
                return node;
        }

        return null;
    }

    private sealed class AgentBuffEffectNode
    {
        public readonly Dictionary<(string Effect, int Status), uint> effectKeyDic = [];
    }
}

/// <summary>The effects for one status.</summary>
public sealed class CEffectParamNode
{
    public int m_id = -1;
    public List<PlaceEffect> m_templateEffectList = [];

    public PlaceEffect? GetPlaceEffect(string cardID, int damageID, out string effectName)
    {
        foreach (var place in m_templateEffectList)
        {
            effectName = place.GetEffectName(cardID, damageID);
            if (effectName.Length > 0)
                return place;
        }

        effectName = "";
        return null;
    }
}

/// <summary>Effects for one place on a unit. Each name begins with the id of the card that it is for.</summary>
public sealed class PlaceEffect(ENUM_SING_PLACE place)
{
    [UseAliasName] public ENUM_ASS_OBJ_TYPE bIsAssType = ENUM_ASS_OBJ_TYPE.ASS_OBJ_TYPE_ALLWAY;
    [UseAliasName] public ENUM_SING_PLACE eSingPlace = place;
    public List<string> effectNameList = [];

    public PlaceEffect() : this(ENUM_SING_PLACE.SING_PLACE_BIP) { }

    public ENUM_SING_PLACE SingPlace => eSingPlace;
    public ENUM_ASS_OBJ_TYPE BIsAssType => bIsAssType;

    public string GetEffectName(string? cardID, int damageID)
    {
        if (string.IsNullOrEmpty(cardID))
            return "";

        foreach (var name in effectNameList)
        {
            if (name.StartsWith(cardID, StringComparison.Ordinal))
                return name;
        }

        return "";
    }
}
