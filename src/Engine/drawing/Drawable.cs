namespace Engine;

/// <summary>Something that cameras see.</summary>
public abstract class Drawable : Component
{
    internal static readonly List<Drawable> Running = [];
    private static readonly List<ISeen> Watchers = [];

    private Material? _own;
    private int _place; // in Running

    /// <summary>The look that several may have together.</summary>
    [Stored]
    public Material? Shared
    {
        get;
        set
        {
            field = value;
            _own = null;
        }
    }

    /// <summary>A copy of its own, made at the first read.</summary>
    public Material? Own
    {
        get
        {
            if (_own == null && Shared.Exists())
                _own = new Material(Shared) { Name = Shared.Name + " (Instance)" };
            return _own;
        }
        set => _own = value;
    }

    /// <summary>Of what shows through, the lowest is drawn first.</summary>
    public int Order;
    /// <summary>Index in <see cref="SceneLook.LightMaps"/>; -1 = none.</summary>
    public int LightMap = -1;
    public Vector4 LightMapArea = new(1, 1, 0, 0);

    /// <summary>Whether any camera saw it in the last frame.</summary>
    public bool IsVisible { get; private set; }

    /// <summary>Whatever it is drawn with.</summary>
    internal Material? Surface => _own ?? Shared;

    /// <summary>The frame in which a camera saw it last.</summary>
    internal int SeenIn { get; set; }

    /// <summary>The canvas below which it stands; null = the world.</summary>
    internal UiLayer? CanvasLayer { get; private set; }

    /// <summary>Whether there is anything to draw in this frame.</summary>
    internal bool HasShape { get; private set; }

    /// <summary>In the world, in this frame.</summary>
    internal Bounds Bounds { get; private protected set; }

    /// <summary>How many bones move a vertex at most: 0, 1 or 4.</summary>
    internal virtual int BonesPerVertex => 0;

    /// <summary>Null: it writes plain triangles.</summary>
    internal virtual Mesh? Model => null;

    /// <summary>Its mesh on the graphics card; 0 = plain triangles.</summary>
    internal int MeshHandle => Model?.Handle ?? 0;

    /// <summary>From its mesh into the world, in this frame: one for each bone, or one for all.</summary>
    internal virtual ReadOnlySpan<Matrix4x4> Pose => new(in Node.Matrix);

    /// <summary>Brings the bounds up to date. False when there is nothing to draw.</summary>
    private protected abstract bool Measure();

    /// <summary>Adds its matrices or triangles and completes the item.</summary>
    internal abstract void Write(RenderListBuilder list, in Viewpoint view, ref DrawItem item);

    /// <summary>Once a frame, before the first camera.</summary>
    internal static void MeasureAll()
    {
        foreach (var drawable in Running)
        {
            drawable.HasShape = drawable.Measure();
            drawable.CanvasLayer = UiDrawing.LayerOf(drawable.Node);
        }
    }

    /// <summary>After the last camera of this frame.</summary>
    internal static void TellWatchers(int frame)
    {
        // Callbacks may remove some: another one then takes the place, which has been told before.
        for (var i = Running.Count - 1; i >= 0; i--)
            if (i < Running.Count)
                Running[i].ShowAs(Running[i].SeenIn == frame);
    }

    internal override void Entered()
    {
        _place = Running.Count;
        Running.Add(this);
    }

    internal override void Left()
    {
        var last = Running[^1];
        Running[_place] = last;
        last._place = _place;
        Running.RemoveAt(Running.Count - 1);
        ShowAs(false);
    }

    /// <summary>Tells the node's components when its first drawable comes into view or the last one leaves it.</summary>
    private void ShowAs(bool visible)
    {
        if (visible == IsVisible)
            return;

        var others = OtherVisible();
        IsVisible = visible;
        if (others)
            return;

        var first = Watchers.Count; // a callback may hide another node's drawables
        Node.GetAll(Watchers);
        for (var i = first; i < Watchers.Count; i++)
        {
            if (Watchers[i] is Component { IsRunning: true })
                Guard.Call(Watchers[i], visible ? static w => w.BecameVisible() : static w => w.BecameHidden());
        }

        Watchers.RemoveRange(first, Watchers.Count - first);
    }

    private bool OtherVisible()
    {
        var components = Node.Components;
        for (var i = 0; i < components.Count; i++)
            if (components[i] is Drawable { IsVisible: true } other && other != this)
                return true;
        return false;
    }
}
