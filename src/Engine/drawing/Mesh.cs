namespace Engine;

/// <summary>Triangles, clockwise seen from their front. At most 65,535 vertices.</summary>
public sealed class Mesh : EngineObject
{
    private Vertex[] _vertices = [];
    private ushort[] _indices = [];
    private GpuHandle? _handle;

    /// <summary>Per bone of a skinned mesh: from the mesh's space into the bone's, at rest.</summary>
    internal Matrix4x4[] BindPoses { get; set; } = [];

    internal ReadOnlySpan<Vertex> Vertices => _vertices;
    internal ReadOnlySpan<ushort> Indices => _indices;
    internal Bounds Bounds { get; private set; }

    /// <summary>Any thread. The graphics card gets it at first use.</summary>
    public void Set(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices)
    {
        if (vertices.Length > ushort.MaxValue)
            throw new ArgumentException($"Mesh {Name} has {vertices.Length} vertices, more than 65535");

        foreach (var index in indices)
            if (index >= vertices.Length)
                throw new ArgumentException($"Mesh {Name}: index {index} of {vertices.Length} vertices");

        _handle?.Free();
        _handle = null;
        _vertices = vertices.ToArray();
        _indices = indices.ToArray();
        Bounds = BoundsOf(vertices);
    }

    /// <summary>The graphics card's handle, made at first use. 0 when there is nothing to draw.</summary>
    internal int Handle
    {
        get
        {
            if (IsDestroyed || _indices.Length == 0)
                return 0;

            var gpu = GpuHandle.Gpu;
            var handle = _handle?.On(gpu) ?? 0;
            if (handle == 0)
            {
                handle = gpu.MakeMesh(_vertices, _indices);
                _handle = new(gpu, handle);
            }

            return handle;
        }
    }

    internal override void Released()
    {
        _handle?.Free();
        _handle = null;
        _vertices = [];
        _indices = [];
    }

    private static Bounds BoundsOf(ReadOnlySpan<Vertex> vertices)
    {
        if (vertices.IsEmpty)
            return default;

        var (low, high) = (vertices[0].Position, vertices[0].Position);
        foreach (ref readonly var vertex in vertices)
        {
            low = Vector3.Min(low, vertex.Position);
            high = Vector3.Max(high, vertex.Position);
        }

        return new((low + high) / 2, (high - low) / 2);
    }
}
