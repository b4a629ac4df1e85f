namespace Engine;

/// <summary>Where a shape stands and how it was drawn last. What still holds is not worked out again.</summary>
internal struct UiShapePlace
{
    public UiLayer? Layer;
    public UiRect? Rect;

    /// <summary>Its groups and masks.</summary>
    public int Scope;

    /// <summary>Its vertices in the layer; -1 while there are none.</summary>
    public int First, Count;

    /// <summary>They have to be written again.</summary>
    public bool IsStale;

    public int PoseStamp;

    /// <summary>It has moved since the frame before.</summary>
    public bool IsMoving;

    /// <summary>From the node to the root canvas: as it is, and as it is drawn.</summary>
    public Matrix4x4 Pose, ToCanvas;

    /// <summary>Around the mesh, on the root canvas.</summary>
    public Vector2 Low, High;

    public float Alpha;
    public int MaskStamp;
}
