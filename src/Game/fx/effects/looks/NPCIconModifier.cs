namespace Meridel;

/// <summary>Where scripts put the icons of certain units, and how large.</summary>
public sealed class NPCIconModifier : Component
{
    public List<NPCIconParamNode> m_NPCIconParamList = [];

    public static NPCIconModifier? Instance { get; private set; }

    protected override void OnCreated() => Instance = this;

    protected override void OnDestroyed()
    {
        if (Instance == this)
            Instance = null;
    }

    public Vector2 GetPosition(int ID) => Find(ID)?.Position ?? Vector2.Zero;

    public float GetScale(int ID) => Find(ID)?.IconScale ?? 1;

    internal NPCIconParamNode? Find(int id) => m_NPCIconParamList.Find(node => node.NPCIconID == id);
}

public sealed class NPCIconParamNode
{
    internal static readonly Vector2 UsualPosition = new(0, 150);

    public int NPCIconID = 1000;
    public Vector2 Position = UsualPosition;
    public float IconScale = 1;
}

/// <summary>The same for any scene; an icon that is not listed has the usual place.</summary>
public static class npcIconPosition
{
    public static Vector2 GetPosition(int ID) => NPCIconModifier.Instance?.Find(ID)?.Position ?? NPCIconParamNode.UsualPosition;

    public static float GetScale(int id) => NPCIconModifier.Instance?.GetScale(id) ?? 1;
}
