using static Meridel.CParamNode;

namespace Meridel;

/// <summary>
/// Gives units the looks of ice, honey or a card's aim, and takes them off again. Each unit has a stack of looks, of
/// which the last one shows. A look is copied into the unit's own materials; how those were before is saved once for
/// each material's name and camp, and copied back when the stack is empty.
/// </summary>
public sealed partial class MaterialModifier : Component
{
    /// <summary>Paints a unit's side colour as the enemy's.</summary>
    public const string AGENT_COLOR_SHADER_KEYWORD = "PARTIAL_COLOR_EXTEND";

    public static readonly int AGENT_COLOR_SHADER_PROPERTY = Shader.Id("_UsePartialColorEx");

    public List<CParamNode>? m_parameters = [];

    /// <summary>Off: the list is searched each time, so it may change.</summary>
    public bool m_bSetupParamsCache = true;

    private readonly Dictionary<(ELogicType, int), CParamNode> m_aParamQueryCache = [];
    private readonly Dictionary<int, CAgentNode> m_cAgentMatModifierSet = []; // by the unit's Id
    private readonly Stack<CAgentNode> _spareNodes = new();

    public static MaterialModifier? Instance { get; private set; }

    protected override void OnCreated()
    {
        if (Instance is not null)
        {
            Node.Destroy();
            Repo.Warn("There is multiple MaterialModifier instance!");
            return;
        }

        Instance = this;
        SetupParamsCache();
    }

    protected override void OnDestroyed()
    {
        if (Instance != this)
            return;

        Instance = null;
        m_parameters?.Clear();
        m_aParamQueryCache.Clear();
        m_cAgentMatModifierSet.Clear();
        CAgentNode.m_cAgentMaterialCache.Clear();
    }

    /// <summary>Of two with the same type and id the first counts.</summary>
    public void SetupParamsCache()
    {
        if (!m_bSetupParamsCache || m_parameters is null)
            return;

        foreach (var node in m_parameters)
            m_aParamQueryCache.TryAdd((node.m_logicType, node.m_id), node);
    }

    public CParamNode? QueryParam(ELogicType eLogicType, int nID)
    {
        if (eLogicType is < 0 or >= ELogicType.Max || nID == -1 || m_parameters is null)
            return null;

        if (m_bSetupParamsCache)
            return m_aParamQueryCache.TryGetValue((eLogicType, nID), out var known) ? known : null;

        foreach (var node in m_parameters)
        {
            if (node.m_logicType == eLogicType && node.m_id == nID)
                return node;
        }

        return null;
    }

    public void SetupMaterialForAgent(Agent? cAgent, ELogicType eLogicType, int nID)
    {
        if (!cAgent.Exists() || QueryParam(eLogicType, nID) is not { } look)
            return;

        if (LooksOf(cAgent) is not { } looks)
        {
            looks = _spareNodes.TryPop(out var spare) ? spare : new CAgentNode();
            looks.m_cAgent = cAgent;
            m_cAgentMatModifierSet.Add(cAgent.Id, looks);
        }

        looks.Prepare(look);
    }

    public void RecoveryMaterialForAgent(Agent? cAgent, ELogicType eLogicType, int nID)
    {
        if (LooksOf(cAgent) is not { } looks || QueryParam(eLogicType, nID) is not { } look)
            return;

        looks.Recovery(look);
        if (looks.HasMaterialEffect)
            return;

        m_cAgentMatModifierSet.Remove(cAgent!.Id);
        looks.m_cAgent = null;
        _spareNodes.Push(looks);
    }

    /// <summary>Takes all looks off.</summary>
    public void ResetMaterialForAgent(Agent? cAgent) => LooksOf(cAgent)?.Reset();

    /// <summary>Changes the look that shows; the next one, or the recovery, undoes it.</summary>
    public void ApplyMaterialPropertyForAgent(Agent? cAgent, MaterialPropertyVar[]? aProperties) =>
        LooksOf(cAgent)?.ApplyProperty(aProperties);

    private CAgentNode? LooksOf(Agent? unit) =>
        unit is not null && m_cAgentMatModifierSet.TryGetValue(unit.Id, out var looks) ? looks : null;
}
