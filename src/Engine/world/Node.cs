using System.Diagnostics;

namespace Engine;

/// <summary>A place in the world's tree, with components on it. Left-handed: x right, y up, z forward, metres, degrees.</summary>
public sealed partial class Node : EngineObject
{
    private static readonly List<Node> NoNodes = [];

    private List<Node> _children = NoNodes;

    // The children as a chain, too: a step moves thousands of nodes, and need not fetch the list of each.
    private Node? _firstChild, _next;

    private bool _active = true, _isKept;
    private string _tag = "";
    private int _layer;

    public Node(string name, Node? parent = null) : this(name, parent, isTemplate: parent is { IsTemplate: true })
    {
    }

    private Node(string name, Node? parent, bool isTemplate)
    {
        Name = name;
        IsTemplate = isTemplate;
        Join(parent);
    }

    /// <summary>Grows with every change of parents, order, switches or components in the living tree.</summary>
    internal static int TreeChanges { get; private set; }

    public Node? Parent { get; private set; }

    public int ChildCount => _children.Count;

    /// <summary>Place among the parent's children, or among the world's roots.</summary>
    public int Index
    {
        get => Siblings is { } siblings ? PlaceIn(siblings) : 0;
        set
        {
            if (IsDestroyed || Siblings is not { } siblings)
                return;

            var index = Math.Clamp(value, 0, siblings.Count - 1);
            RemoveFromSiblings();
            AddToSiblings(index);
            NoteChange();
        }
    }

    /// <summary>This node's own switch.</summary>
    public bool Active
    {
        get => _active;
        set
        {
            if (value == _active || IsEnding)
                return;

            _active = value;
            NoteChange();
            UpdateActivity();
        }
    }

    /// <summary>This node and all above are active.</summary>
    public bool ActiveInTree { get; private set; }

    /// <summary>A dormant node from a bundle: its components hold data and are never called.</summary>
    public bool IsTemplate { get; private set; }

    public string Tag
    {
        get => _tag;
        set
        {
            if (!IsDestroyed)
                _tag = value ?? "";
        }
    }

    /// <summary>Of this node alone, not of its children.</summary>
    public int Layer
    {
        get => _layer;
        set
        {
            if (value == _layer || IsDestroyed)
                return;

            _layer = value;
            MarkPose(); // who watches it has noted the layer, too
        }
    }

    /// <summary>The whole tree around this node survives scene changes.</summary>
    internal bool IsKept => Root._isKept;

    private Node Root
    {
        get
        {
            var root = this;
            while (root.Parent is { } parent)
                root = parent;

            return root;
        }
    }

    /// <summary>The list that holds this node; none for the root of a template.</summary>
    private List<Node>? Siblings
    {
        get
        {
            if (Parent is null)
                return IsTemplate ? null : World.Running.Roots;

            if (Parent._children == NoNodes)
                Parent._children = [];

            return Parent._children;
        }
    }

    public Node Child(int index) => _children[index];

    /// <summary>
    /// Moves this node with all below it. A node cannot go below itself, nor between a template and the living tree.
    /// The last calls of a node above may still take it to safety.
    /// </summary>
    public void SetParent(Node? parent, bool keepWorld = true)
    {
        if (parent == Parent || IsEnding || _isPastSaving || parent is { IsEndingInTree: true })
            return;

        if (parent is not null && (parent.IsBelow(this) || parent.IsTemplate != IsTemplate) || parent is null && IsTemplate)
        {
            EngineLog.Write(LogKind.Error, $"{Name} stays where it is: it cannot be moved below {parent?.Name ?? "the world"}");
            return;
        }

        var (position, rotation, scale) = (Position, Rotation, WorldScale);
        var wasKept = IsKept;
        RemoveFromSiblings();
        Parent = parent;
        AddToSiblings();
        _isKept = parent is null && wasKept;
        NoteChange();

        if (keepWorld)
            SetWorldPose(position, rotation, scale);
        else
            MarkPose();

        UpdateActivity();
    }

    /// <summary>"A/B" below this node, inactive ones too.</summary>
    public Node? Find(string path) => Find(path.AsSpan());

    /// <summary>Scene changes leave the tree around this node alone.</summary>
    public void KeepAcrossScenes() => Root._isKept = true;

    // Templates are also built on worker threads; nobody caches anything about them.
    internal void NoteChange()
    {
        if (IsTemplate)
            return;

        Debug.Assert(MainThread.IsCurrent, "The living tree belongs to the main thread");
        TreeChanges++;
    }

    private Node? Find(ReadOnlySpan<char> path)
    {
        if (path.IsEmpty)
            return this;

        var slash = path.IndexOf('/');
        var name = slash < 0 ? path : path[..slash];
        var rest = slash < 0 ? default : path[(slash + 1)..];
        foreach (var child in _children)
        {
            if (name.SequenceEqual(child.Name) && child.Find(rest) is { } found)
                return found;
        }

        return null;
    }

    private bool IsBelow(Node other)
    {
        for (var node = this; node is not null; node = node.Parent)
        {
            if (node == other)
                return true;
        }

        return false;
    }

    // The newest are moved and destroyed most often.
    private int PlaceIn(List<Node> siblings)
    {
        var place = siblings.Count - 1;
        while (siblings[place] != this)
            place--;

        return place;
    }

    private void AddToSiblings(int place = int.MaxValue)
    {
        if (Siblings is not { } siblings)
            return;

        place = Math.Min(place, siblings.Count);
        siblings.Insert(place, this);
        LeadTo(place, siblings);
        LeadTo(place + 1, siblings);
    }

    private void RemoveFromSiblings()
    {
        if (Siblings is not { } siblings)
            return;

        var place = PlaceIn(siblings);
        siblings.RemoveAt(place);
        LeadTo(place, siblings);
        _next = null; // whoever keeps a destroyed node must not keep all that came after it
    }

    /// <summary>Brings the chain in line with the list, from what is before this place.</summary>
    private void LeadTo(int place, List<Node> siblings)
    {
        var node = place < siblings.Count ? siblings[place] : null;
        if (place > 0)
            siblings[place - 1]._next = node;
        else
            Parent?._firstChild = node;
    }
}
