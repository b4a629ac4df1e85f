/*
 * Turns one model recipe into the bytes of a GLB file. Make first collects: AddBlocks lists the
 * bones, then adds the blocks of the recipe's own shapes and those of its copies, each built by a
 * further maker. Then it writes: one mesh for each node name, with one primitive for each
 * material, and after them the skeleton, skins and clips. Blocks and bone places are already
 * scaled but still in the recipe's left-handed space; x changes sign only as they are written. The
 * lists fill up as it goes, so a maker serves for one call of Make.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;
using GltfNode = SharpGLTF.Schema2.Node;

namespace Meridel.Content;

/// <summary>Builds models of toy blocks and writes them as binary glTF.</summary>
/// <param name="folder">Of the recipes that its copies name.</param>
internal sealed class ModelMaker(ModelRecipe recipe, Palette palette, string folder)
{
    // The node that carries all bones. A clip that moves it moves the whole toy.
    private const string Skeleton = "Bones";

    private readonly List<Block> _blocks = [];
    /// <summary>
    /// In the order of the recipe. A corner names its bone by the index in this list, and the
    /// joints of each skin follow the same order.
    /// </summary>
    private readonly List<string> _bones = [];
    /// <summary>
    /// Places in the model, not relative to the parent, with the scale applied.
    /// </summary>
    private readonly Dictionary<string, Vector3> _places = [];

    public byte[] Make()
    {
        AddBlocks();
        var file = ModelRoot.CreateModel();
        file.Asset.Generator = "content make";
        var scene = file.UseScene("Scene");
        foreach (var node in _blocks.GroupBy(block => block.Shape.Node))
            scene.CreateNode(node.Key).Mesh = WriteMesh(file, node);

        // Must come after the meshes: WriteBones takes whatever stands in the scene by then for a
        // mesh that needs a skin.
        if (_bones.Count > 0)
            WriteBones(file, scene);

        using var glb = new MemoryStream();
        file.WriteGLB(glb);
        return glb.ToArray();
    }

    // glTF is right-handed: x is negated on the way out, as it is on the way in.
    private static Vector3 Mirror(Vector3 point) => point with { X = -point.X };

    private static float[] Numbers(float[] numbers, int count, string key) =>
        numbers.Length == count
            ? numbers
            : throw new RecipeException($"\"{key}\" needs {count} numbers, not {JsonSerializer.Serialize(numbers)}");

    /// <param name="copied">The copies that this model is a part of.</param>
    private void AddBlocks(params string[] copied)
    {
        // Bones go first, because each shape looks up its bone in the list.
        ListBones();
        foreach (var shape in recipe.Shapes ?? [])
            AddShape(shape);

        foreach (var copy in recipe.Copies ?? [])
            AddCopy(copy, copied);
    }

    private void AddCopy(CopyRecipe copy, string[] copied)
    {
        // Read refuses a name that is already in copied, which ends circles. If A copies B and B
        // copies A, the lists grow from [] to [B] to [B, A], and the second reading of B throws.
        var original = new ModelMaker(ModelRecipe.Read(folder, copy.Of, copied), palette, folder);
        original.AddBlocks([.. copied, copy.Of]);
        var place = new Vector3(Numbers(copy.At, 3, "at"));
        var turn = Turn(copy.Turn * Vector3.UnitY);
        foreach (var block in original._blocks)
        {
            // The corners come with the copy's own recipe scale applied. With a copy scale of 2, a
            // place of 4 and a model scale of 0.5, a corner at x = 1 without a turn lands at (1 *
            // 2 + 4) * 0.5 = 3. Normals are only turned, as an even scale leaves their direction
            // alone. The copy's bones do not exist here, so all its corners go to index 0, the
            // first bone if there is one.
            _blocks.Add(block.Moved(corner => corner with
            {
                Position = (Vector3.Transform(corner.Position * copy.Scale, turn) + place) * recipe.Scale,
                Normal = Vector3.Transform(corner.Normal, turn),
                Bone = 0,
            }));
        }
    }

    private void ListBones()
    {
        foreach (var (name, bone) in recipe.Bones ?? [])
        {
            if (bone is not [{ ValueKind: JsonValueKind.String }, _, _, _] || !bone[1..].All(IsNumber))
                throw new RecipeException($"bone {name}: is not [parent, x, y, z]");

            var parent = bone[0].GetString()!;
            // An empty parent hangs the bone on the skeleton's root. Any other must be listed
            // earlier, since its place is needed for the sum below and its node in WriteBones.
            if (parent.Length > 0 && !_places.ContainsKey(parent))
                throw new RecipeException($"bone {name}: there is no bone \"{parent}\" before it");

            _bones.Add(name);
            // At scale 2, a bone 0.5 above a parent whose own y is 1 ends up at 2 + 1 = 3.
            _places.Add(name, _places.GetValueOrDefault(parent) + PlaceOf(bone));
        }
    }

    private static bool IsNumber(JsonElement value) => value.ValueKind == JsonValueKind.Number;

    private Vector3 PlaceOf(JsonElement[] bone) =>
        new Vector3(bone[1].GetSingle(), bone[2].GetSingle(), bone[3].GetSingle()) * recipe.Scale;

    private void AddShape(ShapeRecipe shape)
    {
        var size = new Vector3(Numbers(shape.Size, 3, "size"));
        var top = new Vector2(Numbers(shape.Top ?? [1, 1], 2, "top"));
        var lean = new Vector2(Numbers(shape.Lean ?? [0, 0], 2, "lean"));
        var solid = shape.Form switch
        {
            "box" => Solid.Box(size, top, lean, shape.Round),
            "cylinder" => Solid.Cylinder(size, top, lean, shape.Sides, shape.Round),
            "ball" => Solid.Ball(size, shape.Sides),
            "sheet" => Solid.Sheet(size),
            "disc" => Solid.Disc(size, shape.Sides),
            _ => throw new RecipeException($"there is no form \"{shape.Form}\""),
        };

        // The shape is turned about its own middle and only then moved to its place.
        var pose = Matrix4x4.CreateFromQuaternion(Turn(new Vector3(Numbers(shape.Angles ?? [0, 0, 0], 3, "angles"))));
        pose.Translation = new Vector3(Numbers(shape.At, 3, "at"));
        for (var i = 0; i < shape.Ring; i++)
        {
            // Multiplied after the pose, so the shape circles the model's upright axis: a ring of
            // 4 stands at 0, 90, 180 and 270 degrees. A ring of 0 adds nothing.
            var turned = pose * Matrix4x4.CreateRotationY(i * MathF.Tau / shape.Ring);
            AddSolid(solid, turned, shape, BoneOf(shape.Bone), isMirrored: false);
            // The flip comes last and so acts across the model's plane x = 0. "Arm_R" becomes
            // "Arm_L"; a bone without "_R" in its name carries both sides.
            if (shape.Mirror)
                AddSolid(
                    solid,
                    turned * Matrix4x4.CreateScale(-1, 1, 1),
                    shape,
                    BoneOf(shape.Bone?.Replace("_R", "_L")),
                    isMirrored: true);
        }
    }

    private int BoneOf(string? name)
    {
        // Without bones the index is never written, so a bone named by the shape is not checked
        // either.
        if (_bones.Count == 0)
            return 0;

        // A shape that names no bone hangs on the first one.
        var bone = _bones.IndexOf(name ?? _bones[0]);
        return bone >= 0 ? bone : throw new RecipeException($"there is no bone \"{name}\"");
    }

    private void AddSolid(Solid solid, Matrix4x4 pose, ShapeRecipe shape, int bone, bool isMirrored)
    {
        var size = new Vector3(shape.Size);
        var corners = new List<Corner>();
        // The lowest and highest point after turning, so that the colour's light edge is on top
        // however the shape lies.
        var (low, high) = (float.MaxValue, float.MinValue);
        foreach (var point in solid.Points)
        {
            var height = Vector3.Transform(point.Position, pose).Y;
            (low, high) = (MathF.Min(low, height), MathF.Max(high, height));
        }

        foreach (var point in solid.Points)
        {
            var position = Vector3.Transform(point.Position, pose);
            // Without a colour the picture lies on the shape from above and turns with it: x at
            // half the width gives u = 1, z at half the depth gives v = 0. With one, the height
            // picks the spot in the colour's cell; the 0.001 keeps a flat shape from dividing by
            // zero and gives it share 0.
            var uv = shape.Color is null
                ? new Vector2(point.Position.X, -point.Position.Z) / new Vector2(size.X, size.Z) + new Vector2(0.5f)
                : palette.Place(shape.Color, (position.Y - low) / MathF.Max(high - low, 0.001f));
            corners.Add(new Corner(position * recipe.Scale, Vector3.TransformNormal(point.Normal, pose), uv, bone));
        }

        // In a mirror the triangles turn the other way round.
        int[] triangles = [.. isMirrored ? Enumerable.Reverse(solid.Triangles) : solid.Triangles];
        _blocks.Add(new Block(shape, [.. corners], triangles));
    }

    /// <summary>
    /// Puts the blocks into one list of corners and renumbers their triangles to match. Corners
    /// that no visible triangle uses are left out. If 10 corners are there already, a block's
    /// triangles 4, 9, 6 and 6, 9, 2 become 10, 11, 12 and 12, 11, 13.
    /// </summary>
    private Part Join(IEnumerable<Block> blocks)
    {
        var part = new Part([], []);
        foreach (var block in blocks)
        {
            var places = new Dictionary<int, int>();
            // Visibility is asked against all blocks of the model, not just those of this material
            // or node.
            foreach (var corner in block.VisibleTriangles(_blocks))
            {
                if (places.TryAdd(corner, part.Vertices.Count))
                    part.Vertices.Add(block.Corners[corner]);

                part.Indices.Add(places[corner]);
            }
        }

        return part;
    }

    private SharpGLTF.Schema2.Mesh WriteMesh(ModelRoot file, IGrouping<string, Block> node)
    {
        var mesh = file.CreateMesh(node.Key);
        // Sorted by name, so that the order of shapes in the recipe does not decide the order of
        // the primitives.
        foreach (var blocks in node.GroupBy(block => block.Shape.Material).OrderBy(blocks => blocks.Key, StringComparer.Ordinal))
        {
            var part = Join(blocks);
            // Indices are written as 16 bits. At most 65535 corners means a highest index of
            // 65534, as glTF keeps 65535 itself free.
            if (part.Vertices.Count > ushort.MaxValue)
                throw new RecipeException($"node {node.Key}: has {part.Vertices.Count} corners, more than {ushort.MaxValue}");

            var primitive = mesh.CreatePrimitive();
            // Only the name is set here, no colour or texture.
            primitive.Material = file.CreateMaterial(blocks.Key);
            primitive.SetIndexAccessor(WriteIndices(file, part.Indices));

            void Set(string attribute, AttributeFormat format, Action<Corner, BinaryWriter> write) =>
                primitive.SetVertexAccessor(attribute, WriteVertices(file, part.Vertices, format, write));

            Set("POSITION", new(DimensionType.VEC3), (v, to) => WriteFloats(to, [-v.Position.X, v.Position.Y, v.Position.Z]));
            Set("NORMAL", new(DimensionType.VEC3), (v, to) => WriteFloats(to, [-v.Normal.X, v.Normal.Y, v.Normal.Z]));
            Set("TEXCOORD_0", new(DimensionType.VEC2), (v, to) => WriteFloats(to, [v.Uv.X, v.Uv.Y]));
            if (_bones.Count > 0)
            {
                // Each corner follows a single bone with full weight: the bytes are normalized, so
                // 255 means 1. The other three slots stay empty.
                Set("JOINTS_0", new(DimensionType.VEC4, EncodingType.UNSIGNED_BYTE), (v, to) => to.Write([(byte)v.Bone, 0, 0, 0]));
                Set("WEIGHTS_0", new(DimensionType.VEC4, EncodingType.UNSIGNED_BYTE, true), (_, to) => to.Write([255, 0, 0, 0]));
            }
        }

        return mesh;
    }

    // Mirroring turns the triangles round.
    private static Accessor WriteIndices(ModelRoot file, List<int> indices)
    {
        var bytes = new MemoryStream();
        var writer = new BinaryWriter(bytes);
        // Swapping the last two makes 0, 1, 2 into 0, 2, 1, which keeps the front in front once x
        // is negated.
        for (var i = 0; i < indices.Count; i += 3)
        {
            writer.Write((ushort)indices[i]);
            writer.Write((ushort)indices[i + 2]);
            writer.Write((ushort)indices[i + 1]);
        }

        var accessor = file.CreateAccessor();
        var view = file.UseBufferView(bytes.ToArray(), 0, null, 0, BufferMode.ELEMENT_ARRAY_BUFFER);
        accessor.SetIndexData(view, 0, indices.Count, IndexEncodingType.UNSIGNED_SHORT);
        return accessor;
    }

    /// <summary>
    /// The corners lie packed without gaps, so write must put out exactly the bytes of the format:
    /// 12 for three floats, 4 for four bytes.
    /// </summary>
    private static Accessor WriteVertices(
        ModelRoot file, List<Corner> vertices, AttributeFormat format, Action<Corner, BinaryWriter> write)
    {
        var bytes = new MemoryStream();
        var writer = new BinaryWriter(bytes);
        foreach (var vertex in vertices)
            write(vertex, writer);

        var accessor = file.CreateAccessor();
        accessor.SetVertexData(file.UseBufferView(bytes.ToArray(), 0, null, 0, BufferMode.ARRAY_BUFFER), 0, vertices.Count, format);
        return accessor;
    }

    private static void WriteFloats(BinaryWriter to, ReadOnlySpan<float> numbers)
    {
        foreach (var number in numbers)
            to.Write(number);
    }

    private void WriteBones(ModelRoot file, SharpGLTF.Schema2.Scene scene)
    {
        var nodes = new Dictionary<string, GltfNode>();
        // Copied to a list before the skeleton joins the scene, or the skeleton would be given a
        // skin too.
        var meshes = scene.VisualChildren.ToList();
        var root = nodes[Skeleton] = scene.CreateNode(Skeleton);
        foreach (var (name, bone) in recipe.Bones!)
        {
            // An empty parent is not among the nodes and falls back to the root. ListBones has
            // made sure that any other is there by now.
            var node = nodes.GetValueOrDefault(bone[0].GetString()!, root).CreateNode(name);
            node.LocalTransform = Matrix4x4.CreateTranslation(Mirror(PlaceOf(bone)));
            nodes.Add(name, node);
        }

        foreach (var mesh in meshes)
        {
            var skin = file.CreateSkin();
            // The matrices lead from the model's space into that of the bone. Bones have no turn
            // at rest, so moving back by the bone's place is enough: one written at (-2, 3, 0)
            // gets (2, -3, 0).
            skin.BindJoints([.. _bones.Select(name => (nodes[name], Matrix4x4.CreateTranslation(-Mirror(_places[name]))))]);
            mesh.Skin = skin;
        }

        foreach (var (name, clip) in recipe.Clips ?? [])
            WriteClip(file.CreateAnimation(name), clip, nodes);
    }

    private void WriteClip(Animation animation, Dictionary<string, JsonElement> clip, Dictionary<string, GltfNode> nodes)
    {
        // A fraction such as 2.5 is refused as well, and so is anything below 1.
        if (!clip.TryGetValue("frames", out var length) || !IsNumber(length) || !length.TryGetInt32(out var frames) || frames < 1)
            throw new RecipeException($"clip {animation.Name}: needs a number of \"frames\"");

        if (clip.TryGetValue("loops", out var loops) && loops.GetBoolean())
            animation.Extras = new JsonObject { ["loops"] = true };

        foreach (var (name, rows) in clip)
        {
            if (name is "frames" or "loops" or "steady")
                continue;

            if (!nodes.TryGetValue(name, out var node))
                throw new RecipeException($"clip {animation.Name}: there is no bone \"{name}\"");

            // For "steady" it counts that the key is there, not what it says.
            var motion = new BoneMotion(rows, frames, clip.ContainsKey("steady"));
            var rest = node.LocalTransform.Translation;
            animation.CreateRotationChannel(node, motion.Keys(k => Mirror(Turn(k.Angles))));
            // A translation channel replaces the node's own translation, so the rest place is
            // added to each key. At scale 2, rest (0, 2, 0) and offset (1, 0, 0) give (-2, 2, 0).
            if (motion.Moves)
                animation.CreateTranslationChannel(node, motion.Keys(k => rest + Mirror(k.Offset) * recipe.Scale));

            if (motion.Grows)
                animation.CreateScaleChannel(node, motion.Keys(k => new Vector3(k.Scale)));
        }
    }

    /// <summary>
    /// Negating x leaves turns about x as they are and reverses those about y and z: 90 degrees
    /// about y become -90.
    /// </summary>
    private static Quaternion Mirror(Quaternion turn) => new(turn.X, -turn.Y, -turn.Z, turn.W);

    /// <summary>
    /// Takes degrees about x, y and z. The turn about z acts first, then x, then y.
    /// </summary>
    private static Quaternion Turn(Vector3 angles)
    {
        var radians = angles * (MathF.PI / 180);
        return Quaternion.CreateFromYawPitchRoll(radians.Y, radians.X, radians.Z);
    }

    /// <summary>All triangles of one material.</summary>
    private sealed record Part(List<Corner> Vertices, List<int> Indices);
}
