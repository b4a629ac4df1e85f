namespace Meridel;

/// <summary>The tint of all units in a scene, and other textures for some.</summary>
public sealed class AgentTintColorInScene : Component
{
    public const string GAME_OBJECT_CLONE_AFFIX = ParticlePlayer.AFFIX_NAME_CLONE;

    public Color m_agentTintColor = Color.White;
    public float m_colorIntensity = 1;
    public AgentInfoNode[] m_agentNameList = [];

    private readonly Dictionary<string, string> m_cAgentNameContainer = [];

    public static AgentTintColorInScene? Instance { get; private set; }

    protected override void OnCreated()
    {
        if (Instance is not null)
        {
            Node.Destroy();
            Repo.Warn("There is multiple AgentTintColorInScene instance!");
            return;
        }

        Instance = this;
        foreach (var pair in m_agentNameList)
        {
            if (!string.IsNullOrEmpty(pair.m_agentName) && !string.IsNullOrEmpty(pair.m_textureName))
                m_cAgentNameContainer.TryAdd(pair.m_agentName + GAME_OBJECT_CLONE_AFFIX, pair.m_textureName);
        }
    }

    protected override void OnDestroyed()
    {
        if (Instance == this)
            Instance = null;
    }

    /// <summary>By the name of the unit's node; empty when it keeps its own.</summary>
    public string GetAgentTextureAffixByName(string? strAgentName) => m_cAgentNameContainer.GetValueOrDefault(strAgentName ?? "", "");

    public sealed class AgentInfoNode
    {
        /// <summary>Of the template.</summary>
        public string m_agentName = "";
        /// <summary>In the folder of the units' textures.</summary>
        public string m_textureName = "";
    }
}
