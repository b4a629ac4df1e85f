namespace Engine;

/// <summary>The triangles of one canvas that takes a place of its own in the drawing order.</summary>
internal sealed class UiLayer(Canvas canvas)
{
    /// <summary>The canvas itself: a root, or one below with an order of its own.</summary>
    public readonly Canvas Canvas = canvas;

    /// <summary>Null: drawn over everything, where 1 world unit is 1 pixel and the origin is bottom left.</summary>
    public Camera? Camera;

    public int Order;

    /// <summary>From the vertices to the world.</summary>
    public Matrix4x4 Matrix = Matrix4x4.Identity;

    public Vertex[] Vertices = [];
    public int VertexCount;
    public UiBatch[] Batches = [];
    public int BatchCount;

    /// <summary>Grows when a vertex or a batch has changed, so a buffer on the graphics card may be kept until then.</summary>
    public int Stamp;
}
