namespace Engine;

/// <summary>Triangles, clockwise seen from their front. At most 65,535 vertices.</summary>
public sealed class Mesh : EngineObject
{
    private Vertex[] _vertices = [];
    private ushort[] _indices = [];
    private Box[]? _boneBoxes;
    private GpuHandle? _handle;

    /// <summary>Per bone of a skinned mesh: from the mesh's space into the bone's, at rest.</summary>
    internal Matrix4x4[] BindPoses { get; set; } = [];

    internal ReadOnlySpan<Vertex> Vertices => _vertices;
    internal ReadOnlySpan<ushort> Indices => _indices;
    internal Bounds Bounds { get; private set; }

    /// <summary>How many bones move a vertex at most: 1 for stiff parts, else 4.</summary>
    internal int BonesPerVertex { get; private set; } = 1;

    /// <summary>Around the vertices that each bone moves, in the mesh's space; empty where it moves none.</summary>
    internal Box[] BoneBoxes => _boneBoxes ??= MeasureBones();

    /// <summary>Any thread, until the graphics card has it from the first use.</summary>
    public void Set(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices)
    {
        if (vertices.Length > ushort.MaxValue)
            throw new ArgumentException($"Mesh {Name} has {vertices.Length} vertices, more than 65535");

        foreach (var index in indices)
            if (index >= vertices.Length)
                throw new ArgumentException($"Mesh {Name}: index {index} of {vertices.Length} vertices");

        Unload();
        _vertices = vertices.ToArray();
        _indices = indices.ToArray();
        Measure();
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

    internal override void Unload()
    {
        _handle?.Free();
        _handle = null;
    }

    internal override void Released()
    {
        Unload();
        _vertices = [];
        _indices = [];
    }

    private void Measure()
    {
        var box = Box.Empty;
        BonesPerVertex = 1;
        foreach (ref readonly var vertex in _vertices.AsSpan())
        {
            box.Add(vertex.Position);
            if ((byte)vertex.Weights != 255)
                BonesPerVertex = 4;
        }

        Bounds = box.Bounds;
        _boneBoxes = null;
    }

    private Box[] MeasureBones()
    {
        var boxes = new Box[ShaderHead.MaxBones];
        Array.Fill(boxes, Box.Empty);
        foreach (ref readonly var vertex in _vertices.AsSpan())
        {
            for (var i = 0; i < 32; i += 8)
            {
                var bone = (byte)(vertex.Bones >> i);
                if ((byte)(vertex.Weights >> i) != 0 && bone < boxes.Length)
                    boxes[bone].Add(vertex.Position);
            }
        }

        return boxes;
    }
}
