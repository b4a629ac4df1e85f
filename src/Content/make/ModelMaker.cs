using System.Text.Json;
using System.Text.Json.Nodes;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;
using GltfNode = SharpGLTF.Schema2.Node;

namespace Meridel.Content;

/// <summary>Builds models of toy blocks and writes them as binary glTF.</summary>
internal sealed class ModelMaker(ModelRecipe recipe, Palette palette)
{
    private const float FrameRate = 30;

    // All models share one material; it lies beside them.
    private const string Material = "toy";

    private readonly List<(Vector3 Position, Vector3 Normal, Vector2 Uv, int Bone)> _vertices = [];
    private readonly List<int> _indices = [];
    private readonly List<string> _bones = [];
    private readonly Dictionary<string, Vector3> _places = [];

    public byte[] Make()
    {
        ListBones();
        foreach (var shape in recipe.Shapes ?? [])
            AddShape(shape);

        var file = ModelRoot.CreateModel();
        file.Asset.Generator = "content make";
        var scene = file.UseScene("Scene");
        var model = scene.CreateNode("Model");
        model.Mesh = WriteMesh(file);
        if (_bones.Count > 0)
            WriteBones(file, scene, model);

        using var glb = new MemoryStream();
        file.WriteGLB(glb);
        return glb.ToArray();
    }

    // glTF is right-handed: x is negated on the way out, as it is on the way in.
    private static Vector3 Mirror(Vector3 point) => point with { X = -point.X };

    private void ListBones()
    {
        foreach (var (name, bone) in recipe.Bones ?? [])
        {
            var parent = bone[0].GetString()!;
            if (parent.Length > 0 && !_places.ContainsKey(parent))
                throw new RecipeException($"bone {name}: there is no bone \"{parent}\" before it");

            _bones.Add(name);
            _places.Add(name, _places.GetValueOrDefault(parent) + Local(bone));
        }
    }

    private static Vector3 Local(JsonElement[] bone) => new(bone[1].GetSingle(), bone[2].GetSingle(), bone[3].GetSingle());

    private void AddShape(ShapeRecipe shape)
    {
        var size = new Vector3(shape.Size);
        var top = shape.Top is null ? Vector2.One : new Vector2(shape.Top);
        var lean = shape.Lean is null ? Vector2.Zero : new Vector2(shape.Lean);
        var solid = shape.Form switch
        {
            "box" => Solid.Box(size, top, lean, shape.Round),
            "cylinder" => Solid.Cylinder(size, top, lean, shape.Sides, shape.Round),
            "ball" => Solid.Ball(size, shape.Sides),
            _ => throw new RecipeException($"there is no form \"{shape.Form}\""),
        };

        var pose = Matrix4x4.CreateFromQuaternion(Turn(shape.Angles is null ? Vector3.Zero : new Vector3(shape.Angles)));
        pose.Translation = new Vector3(shape.At);
        var axis = shape.RingAt is null ? Vector3.Zero : new Vector3(shape.RingAt);
        for (var i = 0; i < shape.Ring; i++)
        {
            var turned = pose * Matrix4x4.CreateRotationY(i * MathF.Tau / shape.Ring, axis);
            AddSolid(solid, turned, shape, BoneOf(shape.Bone), isMirrored: false);
            if (shape.Mirror)
                AddSolid(solid, turned * Matrix4x4.CreateScale(-1, 1, 1), shape, BoneOf(shape.Bone?.Replace("_R", "_L")), isMirrored: true);
        }
    }

    private int BoneOf(string? name)
    {
        if (_bones.Count == 0)
            return 0;

        var bone = _bones.IndexOf(name ?? _bones[0]);
        return bone >= 0 ? bone : throw new RecipeException($"there is no bone \"{name}\"");
    }

    private void AddSolid(Solid solid, Matrix4x4 pose, ShapeRecipe shape, int bone, bool isMirrored)
    {
        var first = _vertices.Count;
        var (low, high) = (float.MaxValue, float.MinValue);
        foreach (var point in solid.Points)
        {
            var height = Vector3.Transform(point.Position, pose).Y;
            (low, high) = (MathF.Min(low, height), MathF.Max(high, height));
        }

        foreach (var point in solid.Points)
        {
            var position = Vector3.Transform(point.Position, pose);
            var uv = palette.Place(shape.Color, (position.Y - low) / MathF.Max(high - low, 0.001f));
            _vertices.Add((position, Vector3.TransformNormal(point.Normal, pose), uv, bone));
        }

        for (var i = 0; i < solid.Triangles.Count; i += 3)
        {
            var (a, b, c) = (solid.Triangles[i], solid.Triangles[i + 1], solid.Triangles[i + 2]);
            _indices.AddRange(isMirrored ? [first + a, first + c, first + b] : [first + a, first + b, first + c]);
        }
    }

    private SharpGLTF.Schema2.Mesh WriteMesh(ModelRoot file)
    {
        var mesh = file.CreateMesh("Model");
        var primitive = mesh.CreatePrimitive();
        primitive.Material = file.CreateMaterial(Material);
        SetVertices(file, primitive, "POSITION", DimensionType.VEC3, (v, to) => WriteFloats(to, [-v.Position.X, v.Position.Y, v.Position.Z]));
        SetVertices(file, primitive, "NORMAL", DimensionType.VEC3, (v, to) => WriteFloats(to, [-v.Normal.X, v.Normal.Y, v.Normal.Z]));
        SetVertices(file, primitive, "TEXCOORD_0", DimensionType.VEC2, (v, to) => WriteFloats(to, [v.Uv.X, v.Uv.Y]));
        if (_bones.Count > 0)
        {
            SetVertices(file, primitive, "JOINTS_0", DimensionType.VEC4, (v, to) => to.Write([(byte)v.Bone, 0, 0, 0]), EncodingType.UNSIGNED_BYTE);
            SetVertices(file, primitive, "WEIGHTS_0", DimensionType.VEC4, (_, to) => to.Write([255, 0, 0, 0]), EncodingType.UNSIGNED_BYTE, normalized: true);
        }

        // Mirroring turns the triangles round.
        var indices = new MemoryStream();
        var writer = new BinaryWriter(indices);
        for (var i = 0; i < _indices.Count; i += 3)
        {
            writer.Write((ushort)_indices[i]);
            writer.Write((ushort)_indices[i + 2]);
            writer.Write((ushort)_indices[i + 1]);
        }

        var accessor = file.CreateAccessor();
        accessor.SetIndexData(file.UseBufferView(indices.ToArray(), 0, null, 0, BufferMode.ELEMENT_ARRAY_BUFFER), 0, _indices.Count, IndexEncodingType.UNSIGNED_SHORT);
        primitive.SetIndexAccessor(accessor);
        return mesh;
    }

    private void SetVertices(
        ModelRoot file, MeshPrimitive primitive, string attribute, DimensionType dimension,
        Action<(Vector3 Position, Vector3 Normal, Vector2 Uv, int Bone), BinaryWriter> write,
        EncodingType encoding = EncodingType.FLOAT, bool normalized = false)
    {
        var bytes = new MemoryStream();
        var writer = new BinaryWriter(bytes);
        foreach (var vertex in _vertices)
            write(vertex, writer);

        var accessor = file.CreateAccessor();
        var view = file.UseBufferView(bytes.ToArray(), 0, null, 0, BufferMode.ARRAY_BUFFER);
        accessor.SetVertexData(view, 0, _vertices.Count, new AttributeFormat(dimension, encoding, normalized));
        primitive.SetVertexAccessor(attribute, accessor);
    }

    private static void WriteFloats(BinaryWriter to, ReadOnlySpan<float> numbers)
    {
        foreach (var number in numbers)
            to.Write(number);
    }

    private void WriteBones(ModelRoot file, Scene scene, GltfNode model)
    {
        var nodes = new Dictionary<string, GltfNode>();
        var root = scene.CreateNode("Bones");
        foreach (var (name, bone) in recipe.Bones!)
        {
            var node = nodes.GetValueOrDefault(bone[0].GetString()!, root).CreateNode(name);
            node.LocalTransform = Matrix4x4.CreateTranslation(Mirror(Local(bone)));
            nodes.Add(name, node);
        }

        var skin = file.CreateSkin();
        skin.BindJoints([.. _bones.Select(name => (nodes[name], Matrix4x4.CreateTranslation(-Mirror(_places[name]))))]);
        model.Skin = skin;
        foreach (var (name, clip) in recipe.Clips ?? [])
            WriteClip(file.CreateAnimation(name), clip, nodes);
    }

    private static void WriteClip(Animation animation, Dictionary<string, JsonElement> clip, Dictionary<string, GltfNode> nodes)
    {
        var frames = clip["frames"].GetInt32();
        if (clip.TryGetValue("loops", out var loops) && loops.GetBoolean())
            animation.Extras = new JsonObject { ["loops"] = true };

        foreach (var (name, rows) in clip)
        {
            if (name is "frames" or "loops")
                continue;

            if (!nodes.TryGetValue(name, out var node))
                throw new RecipeException($"clip {animation.Name}: there is no bone \"{name}\"");

            var motion = new BoneMotion(rows, frames);
            var rest = node.LocalTransform.Translation;
            animation.CreateRotationChannel(node, motion.Keys(k => Mirror(Turn(k.Angles))));
            if (motion.Moves)
                animation.CreateTranslationChannel(node, motion.Keys(k => rest + Mirror(k.Offset)));

            if (motion.Grows)
                animation.CreateScaleChannel(node, motion.Keys(k => new Vector3(k.Scale)));
        }
    }

    private static Quaternion Mirror(Quaternion turn) => new(turn.X, -turn.Y, -turn.Z, turn.W);

    private static Quaternion Turn(Vector3 angles)
    {
        var radians = angles * (MathF.PI / 180);
        return Quaternion.CreateFromYawPitchRoll(radians.Y, radians.X, radians.Z);
    }
}
