namespace Engine;

/// <summary>Something to see on an interface element.</summary>
public abstract class UiShape : Component
{
    private Color _color = Color.White;
    private Material? _material;

    public bool TakesPointer = true;

    [Stored]
    public Color Color
    {
        get => _color;
        set
        {
            if (value == _color || IsDestroyed)
                return;

            _color = value;
            MarkDirty();
        }
    }

    /// <summary>Null: the interface's own.</summary>
    [Stored]
    public Material? Material
    {
        get => _material;
        set
        {
            if (value == _material || IsDestroyed)
                return;

            _material = value;
            MarkDirty();
        }
    }

    /// <summary>Gives it a copy of its material, which no other shape shares.</summary>
    public Material MakeOwnMaterial() => Material = Material is { } shared ? new Material(shared) : new Material(Shader.Interface);

    /// <summary>Multiplies with the colours of the mesh, which stays as it is.</summary>
    internal Color Tint
    {
        get;
        set
        {
            if (value == field)
                return;

            field = value;
            Drawn.IsStale = true;
        }
    } = Color.White;

    /// <summary>Where the shape stands among all others, and what was drawn of it last.</summary>
    internal UiShapePlace Drawn;

    internal UiMesh Mesh { get; } = new();

    /// <summary>The mesh no longer shows the shape as it is.</summary>
    internal bool IsDirty { get; private set; } = true;

    /// <summary>What the mesh's texture coordinates belong to. Null: the material's own picture, or plain colour.</summary>
    internal virtual Texture? Texture => null;

    /// <summary>Rests on whole pixels, so that its thin lines stay sharp.</summary>
    internal virtual bool KeepsToPixels => false;

    /// <summary>Is built as for a node of scale 1.</summary>
    internal virtual bool IgnoresScale => false;

    private protected Rect Area => Node.Get<UiRect>()?.Area ?? default;

    /// <summary>Has the mesh built anew before the next frame is drawn.</summary>
    public void MarkDirty() => IsDirty = true;

    protected abstract void Build(UiMesh mesh);

    internal virtual void Resized() => MarkDirty();

    /// <summary>Once a frame: takes note of changed fields. False when there is nothing to show.</summary>
    internal virtual bool Check(float pixelsPerUnit, bool isMoving) => true;

    internal override void Left() => Drawn.Layer = null;

    internal void BuildNow()
    {
        IsDirty = false;
        Mesh.Clear();
        Guard.Call(this, static shape => shape.Build(shape.Mesh));

        var components = Node.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is { IsRunning: true } and IMeshEdit edit)
                Guard.Call((edit, Mesh), static call => call.edit.Edit(call.Mesh));
        }

        Mesh.Close();
    }
}
