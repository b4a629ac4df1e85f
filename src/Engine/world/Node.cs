namespace Engine;

/// <summary>A place in the world's tree, with components on it. Left-handed: x right, y up, z forward, metres, degrees.</summary>
public sealed partial class Node : EngineObject
{
    public Node(string name, Node? parent = null) => throw null!;
    public Node? Parent => throw null!;
    public int ChildCount => throw null!;
    public Node Child(int index) => throw null!;
    public int Index { get => throw null!; set => throw null!; }
    public void SetParent(Node? parent, bool keepWorld = true) => throw null!;
    /// <summary>"A/B" below this node, inactive ones too.</summary>
    public Node? Find(string path) => throw null!;
    public bool Active { get => throw null!; set => throw null!; }
    public bool ActiveInTree => throw null!;
    public bool IsTemplate => throw null!;
    public string Tag { get; set; } = "";
    public int Layer { get; set; }
    public T Add<T>() where T : Component, new() => throw null!;
    public Component? Add(string typeName) => throw null!;
    public T? Get<T>() where T : class => throw null!;
    public Component? Get(string typeName) => throw null!;
    public void GetAll<T>(List<T> into) where T : class => throw null!;
    /// <summary>Depth first, this node first; T may be Node.</summary>
    public T? GetBelow<T>(bool inactive = false) where T : class => throw null!;
    public void GetAllBelow<T>(List<T> into, bool inactive = false) where T : class => throw null!;
    public T? GetAbove<T>() where T : class => throw null!;
    public Node Clone(Node? parent = null) => throw null!;
    public void KeepAcrossScenes() => throw null!;

    // For the engine's own folders.

    /// <summary>Grows with every change of parents, order, active flags or components anywhere.</summary>
    internal static int TreeChanges => throw null!;
    /// <summary>All components, running or not, in order of creation.</summary>
    internal IReadOnlyList<Component> Components => throw null!;
    /// <summary>A dormant node: its components hold data and are never called.</summary>
    internal static Node NewTemplate(string name, Node? parent) => throw null!;
    /// <summary>Adds a component to a template.</summary>
    internal Component AddDormant(Type type) => throw null!;
    /// <summary>Turns dormant trees into live ones, as a scene: all created, parents first, then all enabled.</summary>
    internal static void Wake(IReadOnlyList<Node> roots) => throw null!;
}
