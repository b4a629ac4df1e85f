using SharpGLTF.Schema2;

namespace Engine;

/// <summary>
/// Reads a binary glTF file. glTF is right-handed and the engine left-handed, so x is negated here, and only here.
/// </summary>
internal sealed class ModelReader
{
    // As many as a shader takes.
    private const int MostBones = 64;

    private const float FrameRate = 30;

    private readonly ModelRoot _file;
    private readonly List<SharpGLTF.Schema2.Node> _sources = [];

    public ModelReader(byte[] file)
    {
        try
        {
            _file = ModelRoot.ParseGLB(file);
        }
        // The library throws many kinds, down to those of its JSON reader.
        catch (Exception e)
        {
            throw new InvalidDataException($"no model that can be read: {e.Message}", e);
        }
    }

    public Model Read(string name)
    {
        if (_file.DefaultScene is not { } scene)
            throw new InvalidDataException("a model without a scene");

        var parents = new List<int>();
        foreach (var root in scene.VisualChildren)
            List(root, -1, parents);

        var nodes = new ModelNode[_sources.Count];
        for (var i = 0; i < nodes.Length; i++)
        {
            var source = _sources[i];
            var pose = source.LocalTransform.GetDecomposed();
            nodes[i] = new ModelNode(
                source.Name ?? $"Node{i}", parents[i], Mirror(pose.Translation), Mirror(pose.Rotation), pose.Scale, ReadParts(source));
        }

        var clips = new Clip[_file.LogicalAnimations.Count];
        for (var i = 0; i < clips.Length; i++)
            clips[i] = ReadClip(_file.LogicalAnimations[i], nodes);

        return new Model { Name = name, Nodes = nodes, Clips = clips };
    }

    private static Vector3 Mirror(Vector3 point) => point with { X = -point.X };

    private static Quaternion Mirror(Quaternion turn) => new(turn.X, -turn.Y, -turn.Z, turn.W);

    private static Matrix4x4 Mirror(Matrix4x4 matrix)
    {
        var flip = Matrix4x4.CreateScale(-1, 1, 1);
        return flip * matrix * flip;
    }

    private void List(SharpGLTF.Schema2.Node node, int parent, List<int> parents)
    {
        var index = _sources.Count;
        _sources.Add(node);
        parents.Add(parent);
        foreach (var child in node.VisualChildren)
            List(child, index, parents);
    }

    private ModelPart[] ReadParts(SharpGLTF.Schema2.Node node)
    {
        if (node.Mesh is not { } mesh)
            return [];

        var (bones, poses) = ReadBones(node);
        var parts = new List<ModelPart>();
        foreach (var primitive in mesh.Primitives)
        {
            foreach (var (vertices, indices) in Split(ReadVertices(primitive), primitive.GetTriangleIndices()))
            {
                var part = new Mesh { Name = mesh.Name ?? node.Name ?? "Mesh", BindPoses = poses };
                part.Set(vertices, indices);
                parts.Add(new ModelPart(part, bones, primitive.Material?.Name ?? "default"));
            }
        }

        return [.. parts];
    }

    private (int[] Bones, Matrix4x4[] Poses) ReadBones(SharpGLTF.Schema2.Node node)
    {
        if (node.Skin is not { } skin)
            return ([], []);

        if (skin.JointsCount > MostBones)
            throw new InvalidDataException($"mesh {node.Name} has {skin.JointsCount} bones, more than {MostBones}");

        var bones = new int[skin.JointsCount];
        var poses = new Matrix4x4[skin.JointsCount];
        for (var i = 0; i < bones.Length; i++)
        {
            bones[i] = _sources.IndexOf(skin.Joints[i]);
            poses[i] = Mirror(skin.InverseBindMatrices[i]);
            if (bones[i] < 0)
                throw new InvalidDataException($"bone {skin.Joints[i].Name} of mesh {node.Name} is not in the scene");
        }

        return (bones, poses);
    }

    private static Vertex[] ReadVertices(MeshPrimitive primitive)
    {
        var positions = primitive.GetVertexAccessor("POSITION")?.AsVector3Array()
            ?? throw new InvalidDataException("a mesh without positions");
        var normals = primitive.GetVertexAccessor("NORMAL")?.AsVector3Array();
        var uvs = primitive.GetVertexAccessor("TEXCOORD_0")?.AsVector2Array();
        var lightUvs = primitive.GetVertexAccessor("TEXCOORD_1")?.AsVector2Array();
        var colors = primitive.GetVertexAccessor("COLOR_0")?.AsColorArray();
        var joints = primitive.GetVertexAccessor("JOINTS_0")?.AsVector4Array();
        var weights = primitive.GetVertexAccessor("WEIGHTS_0")?.AsVector4Array();

        var vertices = new Vertex[positions.Count];
        for (var i = 0; i < vertices.Length; i++)
        {
            ref var vertex = ref vertices[i];
            vertex.Position = Mirror(positions[i]);
            vertex.Normal = normals is null ? Vector3.UnitY : Mirror(normals[i]);
            vertex.Uv = Upright(uvs, i);
            vertex.Uv2 = Upright(lightUvs, i);
            vertex.Color = colors is null ? uint.MaxValue : Vertex.Pack(new Color(colors[i].X, colors[i].Y, colors[i].Z, colors[i].W));
            if (joints is not null && weights is not null)
            {
                vertex.Bones = Pack(joints[i]);
                vertex.Weights = PackWeights(weights[i]);
            }
        }

        return vertices;
    }

    // Pictures begin at the top in glTF, at the bottom in the engine.
    private static Vector2 Upright(IList<Vector2>? uvs, int index) =>
        uvs is null ? Vector2.Zero : uvs[index] with { Y = 1 - uvs[index].Y };

    private static uint Pack(Vector4 bytes) =>
        (uint)bytes.X & 255 | ((uint)bytes.Y & 255) << 8 | ((uint)bytes.Z & 255) << 16 | ((uint)bytes.W & 255) << 24;

    private static uint PackWeights(Vector4 weights)
    {
        var sum = weights.X + weights.Y + weights.Z + weights.W;
        if (!(sum > 0))
            return 255;

        // The largest takes what rounding leaves of 255.
        uint packed = 0, left = 255;
        var largest = 0;
        for (var i = 0; i < 4; i++)
        {
            var share = (uint)(weights[i] / sum * 255);
            packed |= share << (8 * i);
            left -= share;
            if (weights[i] > weights[largest])
                largest = i;
        }

        return packed + (left << (8 * largest));
    }

    /// <summary>Cuts a mesh into pieces that 16-bit indices can count. Mirroring turned the triangles round, so they are turned back.</summary>
    private static IEnumerable<(Vertex[] Vertices, ushort[] Indices)> Split(Vertex[] vertices, IEnumerable<(int A, int B, int C)> triangles)
    {
        var places = new Dictionary<int, ushort>();
        var piece = new List<Vertex>();
        var indices = new List<ushort>();
        foreach (var (a, b, c) in triangles)
        {
            if (piece.Count > ushort.MaxValue - 3)
            {
                yield return ([.. piece], [.. indices]);
                places.Clear();
                piece.Clear();
                indices.Clear();
            }

            indices.Add(Place(a));
            indices.Add(Place(c));
            indices.Add(Place(b));
        }

        if (indices.Count > 0)
            yield return ([.. piece], [.. indices]);

        ushort Place(int vertex)
        {
            if (!places.TryGetValue(vertex, out var place))
            {
                place = (ushort)piece.Count;
                places.Add(vertex, place);
                piece.Add(vertices[vertex]);
            }

            return place;
        }
    }

    private Clip ReadClip(Animation animation, ModelNode[] nodes)
    {
        var name = animation.Name ?? $"Clip{animation.LogicalIndex}";
        var rate = animation.Extras?["frameRate"]?.GetValue<float>() ?? FrameRate;
        var loops = animation.Extras?["loops"]?.GetValue<bool>() ?? false;
        var tracks = new List<ClipTrack>();
        foreach (var channel in animation.Channels)
        {
            var node = channel.TargetNode is null ? -1 : _sources.IndexOf(channel.TargetNode);
            if (node < 0)
                continue;

            var path = PathOf(nodes, node);
            if (channel.GetTranslationSampler() is { } positions)
                tracks.Add(ReadTrack(path, "position", positions, v => new Vector4(Mirror(v), 0), animation.Duration));
            else if (channel.GetRotationSampler() is { } turns)
                tracks.Add(ReadTrack(path, "rotation", turns, q => Mirror(q).AsVector4(), animation.Duration));
            else if (channel.GetScaleSampler() is { } scales)
                tracks.Add(ReadTrack(path, "scale", scales, v => new Vector4(v, 0), animation.Duration));
        }

        return Clip.FromTracks(name, animation.Duration, rate, loops, [.. tracks]);
    }

    private static ClipTrack ReadTrack<T>(string path, string member, IAnimationSampler<T> sampler, Func<T, Vector4> convert, float length)
    {
        var keys = new List<ClipKey>();
        if (sampler.InterpolationMode == AnimationInterpolationMode.CUBICSPLINE)
        {
            // Straight lines from frame to frame look the same.
            var curve = sampler.CreateCurveSampler();
            for (var frame = 0; frame <= MathF.Ceiling(length * FrameRate); frame++)
            {
                var time = MathF.Min(frame / FrameRate, length);
                keys.Add(new ClipKey(time, convert(curve.GetPoint(time))));
            }

            return new ClipTrack(path, member, [.. keys]);
        }

        foreach (var (time, value) in sampler.GetLinearKeys())
            keys.Add(new ClipKey(time, convert(value)));

        var steps = sampler.InterpolationMode == AnimationInterpolationMode.STEP;
        return new ClipTrack(path, member, [.. keys], steps ? KeyBlend.Steps : KeyBlend.Linear);
    }

    private static string PathOf(ModelNode[] nodes, int index)
    {
        var node = nodes[index];
        return node.Parent < 0 ? node.Name : $"{PathOf(nodes, node.Parent)}/{node.Name}";
    }
}
