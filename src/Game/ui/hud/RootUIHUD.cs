namespace Meridel;

/// <summary>The canvas on which the bars, numbers and icons of all units lie. It keeps a few of each for the next unit.</summary>
public sealed class RootUIHUD : Component
{
    // Until it follows its unit.
    private static readonly Vector3 OutOfSight = new(0, 1000, 0);

    /// <summary>Pieces of one template that are kept for the next unit.</summary>
    public int MostIdle = 3;

    private readonly Dictionary<string, HUDPool> hudFollowPoolDic = []; // by the template's name
    private Camera? uiCamera;

    public static RootUIHUD? Instance { get; private set; }

    public static Node? go => Instance?.Node;

    public Camera? UICamera => uiCamera = uiCamera.OrNull() ?? Scenes.FindTagged(CGameObjectTag.TagUICamera)?.Get<Camera>();

    protected override void OnCreated() => Instance = this;

    protected override void OnDestroyed()
    {
        if (Instance == this)
            Instance = null;
    }

    /// <summary>An empty node.</summary>
    public static Node AddChild(Node? parent) => PutBelow(parent, new Node("Node"), isLast: true);

    /// <summary>A copy of the template.</summary>
    public Node? AddChild(Node? parent, Node? template, bool isLast) =>
        template.Exists() ? PutBelow(parent, template.Clone(), isLast) : null;

    /// <summary>A piece from the pool of that name, inactive and as it was left; else a new one.</summary>
    public Node? AddChild(Node? parent, Node? template, bool isLast, string followName)
    {
        if (GetHud(followName) is { } idle)
            return idle;

        if (AddChild(parent, template, isLast) is not { } piece)
            return null;

        piece.Name = template!.Name;
        if (parent.Exists())
            piece.LocalPosition = OutOfSight;

        hudFollowPoolDic[followName].goUseList.Add(piece);
        return piece;
    }

    /// <summary>An idle piece, if there is one.</summary>
    public Node? GetHud(string followName)
    {
        if (!hudFollowPoolDic.TryGetValue(followName, out var pool))
            hudFollowPoolDic.Add(followName, pool = new HUDPool());

        while (pool.goUnUseList.TryPop(out var piece))
        {
            if (piece.Exists() && pool.goUseList.Add(piece))
                return piece;
        }

        return null;
    }

    /// <summary>Takes a piece back. What the pool has not handed out is left alone.</summary>
    public void ResetHUDPool(Node? go, string followName)
    {
        if (go is null || !hudFollowPoolDic.TryGetValue(followName, out var pool) || !pool.goUseList.Remove(go))
            return;

        go.Active = false;
        if (pool.goUnUseList.Count < MostIdle)
            pool.goUnUseList.Push(go);
        else
            go.Destroy();
    }

    internal static Node PutBelow(Node? parent, Node child, bool isLast)
    {
        if (!parent.Exists())
            return child;

        GlobalFun.CombinObj(parent, child);
        child.LocalScale = Vector3.One;
        child.Layer = parent.Layer;
        if (!isLast)
            child.Index = 0;

        return child;
    }

    private sealed class HUDPool
    {
        public readonly Stack<Node> goUnUseList = new();
        public readonly HashSet<Node> goUseList = [];
    }
}
