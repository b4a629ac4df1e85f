/*
 * Turns the scene of a binary glTF file into a Model with nodes, meshes and clips. The static Read
 * opens the file and makes a reader for that one file; the private Read then works in a fixed
 * order. AddNode lays out the tree first and fills _places, which maps node numbers of the file to
 * places in _nodes. Meshes and clips come after, because bones and animation channels are looked
 * up through that map. Positions, turns, normals and bind poses go through Mirror on the way, and
 * Split restores the winding of the triangles.
 */
using System.Text.Json;

namespace Engine;

/// <summary>
/// Makes a model of a binary glTF file. glTF is right-handed and the engine left-handed, so x is negated here, and only
/// here.
/// </summary>
internal sealed class ModelReader
{
    // As many as a shader takes.
    private const int MostBones = 64;

    /// <summary>
    /// Bounds the recursion of AddNode, and with it that of PathOf. Roots have depth 0.
    /// </summary>
    private const int DeepestTree = 100;
    /// <summary>
    /// The glTF number for separate triangles, which is also what a missing "mode" means.
    /// </summary>
    private const int Triangles = 4;
    private const float FrameRate = 30;

    /// <summary>
    /// A delegate of its own because Action cannot pass a ref, and the vertices are structs that
    /// must be changed in their array.
    /// </summary>
    private delegate void Take(ref Vertex vertex, ReadOnlySpan<float> numbers);

    private readonly GltfFile _file;
    private readonly List<ModelNode> _nodes = [];

    // Where the file's nodes stand in ours; -1 for those outside the scene.
    private readonly int[] _places;

    /// <summary>
    /// Filled with -1 because 0 is a valid place, that of the first root.
    /// </summary>
    private ModelReader(GltfFile file)
    {
        _file = file;
        _places = new int[file.Root.GetProperty("nodes").GetArrayLength()];
        Array.Fill(_places, -1);
    }

    /// <exception cref="InvalidDataException">The file is damaged.</exception>
    public static Model Read(string name, byte[] file)
    {
        // InvalidDataException from deeper down is not in the list and passes through with its own
        // message. ArgumentException also covers spans and slices cut out of range.
        try
        {
            return new ModelReader(new GltfFile(file)).Read(name);
        }
        // What looking for keys and places throws when they are missing.
        catch (Exception e) when (e is JsonException or KeyNotFoundException or InvalidOperationException
            or FormatException or IndexOutOfRangeException or ArgumentException)
        {
            throw new InvalidDataException($"no model that can be read: {e.Message}", e);
        }
    }

    private Model Read(string name)
    {
        var scene = _file.Item("scenes", GltfFile.Number(_file.Root, "scene", 0));
        foreach (var root in scene.GetProperty("nodes").EnumerateArray())
            AddNode(root.GetInt32(), -1, 0);

        // Skins refer to nodes anywhere in the scene.
        for (var source = 0; source < _places.Length; source++)
        {
            // ModelNode is immutable, so a copy with the parts takes its place at the same index.
            // Meshes on nodes outside the scene are not read.
            if (_places[source] >= 0)
                _nodes[_places[source]] = _nodes[_places[source]] with { Parts = ReadParts(_file.Item("nodes", source)) };
        }

        var clips = new List<Clip>();
        foreach (var animation in Items(_file.Root, "animations"))
            clips.Add(ReadClip(animation, $"Clip{clips.Count}"));

        return new Model { Name = name, Nodes = [.. _nodes], Clips = [.. clips] };
    }

    /// <summary>
    /// Source is a number of the file, parent an index into _nodes. A node is added before its
    /// children, which gives the order that Model.Nodes promises. Its place is also set before
    /// them, so a loop in the tree meets a filled place and is refused instead of recursing on.
    /// </summary>
    private void AddNode(int source, int parent, int depth)
    {
        if (_places[source] >= 0 || depth > DeepestTree)
            throw new InvalidDataException($"node {source} stands in two places, or too deep in the tree");

        var node = _file.Item("nodes", source);
        // What the node leaves out stays at identity. Separate values are read after the matrix
        // and win over it.
        var (scale, turn, place) = (Vector3.One, Quaternion.Identity, Vector3.Zero);
        if (node.TryGetProperty("matrix", out var matrix))
            Matrix4x4.Decompose(MatrixOf(Floats(matrix), 0), out scale, out turn, out place);

        if (node.TryGetProperty("translation", out var translation))
            place = new Vector3(Floats(translation));

        if (node.TryGetProperty("rotation", out var rotation))
            turn = new Vector4(Floats(rotation)).AsQuaternion();

        if (node.TryGetProperty("scale", out var size))
            scale = new Vector3(Floats(size));

        _places[source] = _nodes.Count;
        // Scale is not mirrored: negating x before and after scaling along the axes cancels out.
        _nodes.Add(new ModelNode(NameOf(node, $"Node{source}"), parent, Mirror(place), Mirror(turn), scale, []));
        foreach (var child in Items(node, "children"))
            AddNode(child.GetInt32(), _places[source], depth + 1);
    }

    /// <summary>
    /// One part per primitive, or more where Split has to cut. This runs for each node, so two
    /// nodes with the same mesh get Mesh objects of their own, each with the bones of its node's
    /// skin.
    /// </summary>
    private ModelPart[] ReadParts(JsonElement node)
    {
        if (!node.TryGetProperty("mesh", out var index))
            return [];

        var mesh = _file.Item("meshes", index.GetInt32());
        var (bones, poses) = node.TryGetProperty("skin", out var skin) ? ReadBones(_file.Item("skins", skin.GetInt32())) : ([], []);
        var parts = new List<ModelPart>();
        foreach (var primitive in mesh.GetProperty("primitives").EnumerateArray())
        {
            if (GltfFile.Number(primitive, "mode", Triangles) != Triangles)
                throw new InvalidDataException("a mesh of lines or points");

            // Model looks for the material by this name in the "materials" folder beside the file,
            // so renaming one in the model changes which asset is found.
            var material = primitive.TryGetProperty("material", out var number)
                ? NameOf(_file.Item("materials", number.GetInt32()), "default")
                : "default";
            foreach (var (vertices, indices) in Split(ReadVertices(primitive.GetProperty("attributes"), bones.Length), primitive))
            {
                var part = new Mesh { Name = NameOf(mesh, "Mesh"), BindPoses = poses };
                part.Set(vertices, indices);
                parts.Add(new ModelPart(part, bones, material));
            }
        }

        return [.. parts];
    }

    /// <summary>
    /// Bones and poses keep the order of "joints", because the vertices name their bones by
    /// position in that list. Without inverse bind matrices the poses are identity. Needs _places
    /// filled for the whole scene, as a joint may stand anywhere in it.
    /// </summary>
    private (int[] Bones, Matrix4x4[] Poses) ReadBones(JsonElement skin)
    {
        var joints = skin.GetProperty("joints");
        var bones = new int[joints.GetArrayLength()];
        if (bones.Length > MostBones)
            throw new InvalidDataException($"{bones.Length} bones, more than {MostBones}");

        var matrices = skin.TryGetProperty("inverseBindMatrices", out var accessor) ? _file.Numbers(accessor, 16) : null;
        var poses = new Matrix4x4[bones.Length];
        for (var i = 0; i < bones.Length; i++)
        {
            bones[i] = _places[joints[i].GetInt32()];
            poses[i] = matrices is null ? Matrix4x4.Identity : Mirror(MatrixOf(matrices, i * 16));
            if (bones[i] < 0)
                throw new InvalidDataException($"bone {i} is not in the scene");
        }

        return (bones, poses);
    }

    /// <summary>
    /// Positions set the number of vertices, and another attribute must have just as many. What the
    /// file leaves out keeps the values from this loop: a normal straight up and a colour with all
    /// bits set. Texture coordinates stay zero.
    /// </summary>
    private Vertex[] ReadVertices(JsonElement attributes, int boneCount)
    {
        var positions = _file.Numbers(attributes.GetProperty("POSITION"), 3);
        var vertices = new Vertex[positions.Length / 3];
        for (var i = 0; i < vertices.Length; i++)
        {
            vertices[i].Position = Mirror(new Vector3(positions.AsSpan(i * 3)));
            vertices[i].Normal = Vector3.UnitY;
            vertices[i].Color = uint.MaxValue;
        }

        Each("NORMAL", 3, (ref Vertex vertex, ReadOnlySpan<float> normal) => vertex.Normal = Mirror(new Vector3(normal)));

        // Pictures begin at the top in glTF, at the bottom in the engine.
        Each("TEXCOORD_0", 2, (ref Vertex vertex, ReadOnlySpan<float> uv) => vertex.Uv = new Vector2(uv[0], 1 - uv[1]));
        Each("TEXCOORD_1", 2, (ref Vertex vertex, ReadOnlySpan<float> uv) => vertex.Uv2 = new Vector2(uv[0], 1 - uv[1]));
        Each("COLOR_0", 4, (ref Vertex vertex, ReadOnlySpan<float> color) =>
            vertex.Color = Vertex.Pack(new Color(color[0], color[1], color[2], color[3])));
        // A mesh without a skin has no list that its joint numbers could refer to, so they are not
        // read.
        if (boneCount > 0)
        {
            Each("JOINTS_0", 4, (ref Vertex vertex, ReadOnlySpan<float> bones) => vertex.Bones = PackBones(bones, boneCount));
            Each("WEIGHTS_0", 4, (ref Vertex vertex, ReadOnlySpan<float> weights) => vertex.Weights = PackWeights(weights));
        }

        return vertices;

        // A missing attribute is no fault and leaves the vertices as they are. A wrong count is
        // one.
        void Each(string attribute, int perVertex, Take take)
        {
            if (!attributes.TryGetProperty(attribute, out var accessor))
                return;

            var numbers = _file.Numbers(accessor, perVertex);
            if (numbers.Length != vertices.Length * perVertex)
                throw new InvalidDataException($"{numbers.Length} numbers of {attribute} for {vertices.Length} vertices");

            for (var i = 0; i < vertices.Length; i++)
                take(ref vertices[i], numbers.AsSpan(i * perVertex, perVertex));
        }
    }

    /// <summary>
    /// One byte per bone, the first lowest: bones 3, 7, 0, 0 give 3 + 7 * 256 = 1795. The limit of
    /// MostBones keeps a number within its byte. Slots with no weight are checked too.
    /// </summary>
    private static uint PackBones(ReadOnlySpan<float> bones, int boneCount)
    {
        uint packed = 0;
        for (var i = 0; i < 4; i++)
        {
            if (bones[i] >= boneCount)
                throw new InvalidDataException($"a vertex hangs on bone {bones[i]} of {boneCount}");

            packed |= (uint)bones[i] << (8 * i);
        }

        return packed;
    }

    /// <summary>
    /// Scales four weights to bytes that add up to exactly 255, the first lowest. Weights 2, 1, 1,
    /// 0 are cut to 127, 63, 63, 0, which makes 253; the 2 left go to the first, giving 129.
    /// </summary>
    private static uint PackWeights(ReadOnlySpan<float> weights)
    {
        var sum = weights[0] + weights[1] + weights[2] + weights[3];
        // Written as a negation so that NaN ends here too. The result hangs the vertex wholly on
        // its first bone.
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

        // Share and remainder together are at most 255, so the sum does not carry into the next
        // byte.
        return packed + (left << (8 * largest));
    }

    /// <summary>
    /// Cuts a mesh into pieces that 16-bit indices can count. Mirroring turned the triangles round, so they are turned
    /// back.
    /// </summary>
    private List<(Vertex[] Vertices, ushort[] Indices)> Split(Vertex[] vertices, JsonElement primitive)
    {
        var corners = primitive.TryGetProperty("indices", out var accessor) ? _file.Numbers(accessor, 1) : null;
        // Rounds down to whole triangles. Without indices the vertices are the corners, in their
        // order.
        var count = (corners?.Length ?? vertices.Length) / 3 * 3;
        var pieces = new List<(Vertex[], ushort[])>();
        var piece = new List<Vertex>();
        var indices = new List<ushort>();
        // From a vertex of the file to its place in the current piece. It is cleared with the
        // piece, so a vertex used on both sides of a cut is copied into both.
        var places = new Dictionary<int, ushort>();
        for (var i = 0; i < count; i += 3)
        {
            indices.Add(Place(i));
            // The last two corners change places: 0, 1, 2 becomes 0, 2, 1.
            indices.Add(Place(i + 2));
            indices.Add(Place(i + 1));
            // Another triangle may add three vertices. With 65532 there is still room, up to 65535
            // vertices and a highest index of 65534; with more the piece is closed. The last
            // triangle closes it in any case.
            if (piece.Count <= ushort.MaxValue - 3 && i + 3 < count)
                continue;

            pieces.Add(([.. piece], [.. indices]));
            piece.Clear();
            indices.Clear();
            places.Clear();
        }

        return pieces;

        ushort Place(int corner)
        {
            var vertex = corners is null ? corner : (int)corners[corner];
            if (!places.TryGetValue(vertex, out var place))
            {
                place = (ushort)piece.Count;
                places.Add(vertex, place);
                piece.Add(vertices[vertex]);
            }

            return place;
        }
    }

    /// <summary>
    /// Keeps the channels that move, turn or scale a node of the scene and passes over others, such
    /// as morph weights. Tracks find their nodes by the path of names that PathOf builds.
    /// </summary>
    private Clip ReadClip(JsonElement animation, string otherName)
    {
        var name = NameOf(animation, otherName);
        var loops = animation.TryGetProperty("extras", out var extras) && extras.TryGetProperty("loops", out var flag)
            && flag.GetBoolean();
        JsonElement[] samplers = [.. animation.GetProperty("samplers").EnumerateArray()];
        var tracks = new List<ClipTrack>();
        var length = 0f;
        foreach (var channel in animation.GetProperty("channels").EnumerateArray())
        {
            var target = channel.GetProperty("target");
            var node = target.TryGetProperty("node", out var source) ? _places[source.GetInt32()] : -1;
            var member = target.GetProperty("path").GetString() switch
            {
                "translation" => "position",
                "rotation" => "rotation",
                "scale" => "scale",
                _ => "",
            };
            if (node < 0 || member.Length == 0)
                continue;

            var keys = ReadKeys(samplers[channel.GetProperty("sampler").GetInt32()], member, out var blend);
            tracks.Add(new ClipTrack(PathOf(node), member, keys, blend));
            // The clip lasts as long as its longest track, taking the last key of a track as its
            // latest: ends at 1.2 and 2 seconds give 2.
            length = keys.Length == 0 ? length : MathF.Max(length, keys[^1].Time);
        }

        return Clip.FromTracks(name, length, FrameRate, loops, [.. tracks]);
    }

    /// <summary>
    /// Input holds one time per key, output three or four numbers. Too few numbers make AsSpan
    /// throw, which Read reports as a damaged file.
    /// </summary>
    private ClipKey[] ReadKeys(JsonElement sampler, string member, out KeyBlend blend)
    {
        var kind = sampler.TryGetProperty("interpolation", out var named) ? named.GetString() : "LINEAR";
        // Such a sampler stores three values per key, two of them tangents, so the reading below
        // would pair times with the wrong numbers.
        if (kind == "CUBICSPLINE")
            throw new InvalidDataException("a clip with curves between its keys: export it with sampled animations");

        blend = kind == "STEP" ? KeyBlend.Steps : KeyBlend.Linear;
        var perKey = member == "rotation" ? 4 : 3;
        var times = _file.Numbers(sampler.GetProperty("input"), 1);
        var values = _file.Numbers(sampler.GetProperty("output"), perKey);
        var keys = new ClipKey[times.Length];
        for (var i = 0; i < keys.Length; i++)
        {
            var value = values.AsSpan(i * perKey, perKey);
            // A key has four numbers whatever it moves: a turn fills them, position and scale
            // leave the last at 0.
            keys[i] = new ClipKey(times[i], member switch
            {
                "rotation" => Mirror(new Vector4(value).AsQuaternion()).AsVector4(),
                "position" => new Vector4(Mirror(new Vector3(value)), 0),
                _ => new Vector4(new Vector3(value), 0),
            });
        }

        return keys;
    }

    /// <summary>
    /// Names from the scene's root down, as in "Hips/Spine/Head". The template that the roots hang
    /// below is not part of it.
    /// </summary>
    private string PathOf(int node) => _nodes[node].Parent < 0 ? _nodes[node].Name : $"{PathOf(_nodes[node].Parent)}/{_nodes[node].Name}";

    private static string NameOf(JsonElement thing, string other) =>
        thing.TryGetProperty("name", out var name) ? name.GetString()! : other;

    /// <summary>
    /// A default enumerator yields nothing, so a missing list reads as an empty one.
    /// </summary>
    private static JsonElement.ArrayEnumerator Items(JsonElement owner, string key) =>
        owner.TryGetProperty(key, out var list) ? list.EnumerateArray() : default;

    private static float[] Floats(JsonElement list)
    {
        var floats = new float[list.GetArrayLength()];
        for (var i = 0; i < floats.Length; i++)
            floats[i] = list[i].GetSingle();

        return floats;
    }

    // Both write the columns of the one as the rows of the other.
    private static Matrix4x4 MatrixOf(float[] numbers, int at) => new(
        numbers[at], numbers[at + 1], numbers[at + 2], numbers[at + 3],
        numbers[at + 4], numbers[at + 5], numbers[at + 6], numbers[at + 7],
        numbers[at + 8], numbers[at + 9], numbers[at + 10], numbers[at + 11],
        numbers[at + 12], numbers[at + 13], numbers[at + 14], numbers[at + 15]);

    private static Vector3 Mirror(Vector3 point) => point with { X = -point.X };

    /// <summary>
    /// A turn about x looks the same in the mirror, those about y and z run backwards: a quarter
    /// turn about y (0, 0.707, 0, 0.707) becomes (0, -0.707, 0, 0.707).
    /// </summary>
    private static Quaternion Mirror(Quaternion turn) => new(turn.X, -turn.Y, -turn.Z, turn.W);

    /// <summary>
    /// Goes into the mirrored space and out again; the flip is its own inverse. This negates the
    /// first row and first column except where they cross, and so the x of the translation, in step
    /// with mirrored points.
    /// </summary>
    private static Matrix4x4 Mirror(Matrix4x4 matrix)
    {
        var flip = Matrix4x4.CreateScale(-1, 1, 1);
        return flip * matrix * flip;
    }
}
