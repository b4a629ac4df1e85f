/*
 * Checks what the engine makes of a glTF model: a mirrored mesh, bones, clips and parts that can
 * be loaded by name. Flag builds the model in memory with SharpGLTF and returns its GLB bytes;
 * Load packs them into a bundle and gives the resulting template. The numbers expected in the
 * tests follow from those written in Flag, so both must change together.
 */
using System.Text.Json.Nodes;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;
using Node = Engine.Node;

namespace Engine.Tests;

public sealed class ModelTests : IDisposable
{
    private readonly TestPackage _package = new();

    public void Dispose() => _package.Dispose();

    [Fact]
    public void A_model_is_mirrored_into_the_left_handed_world()
    {
        var template = Load(Flag());

        var mesh = template.Find("Model")!.Get<SkinDrawable>()!.Mesh!;
        var corner = mesh.Vertices[0];
        // Flag wrote position (1, 2, 3) and picture place (0.25, 0.75): x changes its sign, and v
        // becomes 1 - 0.75 = 0.25.
        Assert.Equal(new Vector3(-1, 2, 3), corner.Position);
        Assert.Equal(new Vector2(0.25f, 0.25f), corner.Uv); // pictures begin at the bottom

        // Seen from its front a triangle still turns clockwise: its cross product is its normal.
        var (a, b, c) = (mesh.Vertices[mesh.Indices[0]], mesh.Vertices[mesh.Indices[1]], mesh.Vertices[mesh.Indices[2]]);
        // Negating x alone would turn the cross product to -z while the normal stays at +z, so the
        // order of the indices has to be reversed as well.
        var front = Vector3.Normalize(Vector3.Cross(b.Position - a.Position, c.Position - a.Position));
        Assert.Equal(a.Normal.Z, front.Z, 5);

        // 90 degrees towards +x there are 90 degrees towards -x here.
        Assert.Equal(-1, template.Find("Pole")!.Forward.X, 5);
    }

    [Fact]
    public void Bones_and_clips_come_with_the_model()
    {
        var template = Load(Flag());

        var drawable = template.Find("Model")!.Get<SkinDrawable>()!;
        Assert.Equal([template.Find("Pole")!], drawable.Bones);
        // The bind pose is mirrored like the vertices: Flag's shift of +1 along x becomes -1.
        Assert.Equal(new Vector3(-1, 0, 0), Vector3.Transform(Vector3.Zero, drawable.Mesh!.BindPoses[0]));
        // Four bone numbers and four weights are each packed into one uint. Weight 1 becomes 255
        // in the lowest byte, and the other three are 0.
        Assert.Equal((0u, 255u), (drawable.Mesh.Vertices[0].Bones, drawable.Mesh.Vertices[0].Weights));

        var wave = Assert.Single(template.Get<ClipPlayer>()!.Clips);
        // The length is the time of the last key, and looping comes from the "loops" entry in the
        // animation's extras.
        Assert.Equal(("Wave", 1f, true), (wave.Name, wave.Length, wave.Loops));
    }

    [Fact]
    public void Parts_of_a_model_can_be_referred_to()
    {
        var bundle = _package.OpenBytes(("models/flag.glb", Flag()));

        // The text before # finds the model, here by its stem, and the text after it names a part
        // of the requested type.
        Assert.Equal("Wave", bundle.Load("flag#Wave", typeof(Clip))?.Name);
        Assert.Null(bundle.Load("flag#Jump", typeof(Clip)));
        _package.World.ExpectError("no Clip \"Jump\"");
    }

    [Fact]
    public void A_damaged_model_is_refused_with_one_line()
    {
        var bytes = Flag();
        // The first half keeps the start of the file intact, so the damage shows only while the
        // rest is read.
        var bundle = _package.OpenBytes(("cut.glb", bytes[..(bytes.Length / 2)]));

        Assert.Null(bundle.Load("cut", typeof(Node)));
        _package.World.ExpectError("cut.glb");
    }

    private Node Load(byte[] model) => (Node)_package.OpenBytes(("flag.glb", model)).Load("flag", typeof(Node))!;

    /// <summary>One triangle that hangs on a bone, as other programs write it: right-handed.</summary>
    private static byte[] Flag()
    {
        var file = ModelRoot.CreateModel();
        var scene = file.UseScene("Scene");
        var model = scene.CreateNode("Model");
        var pole = scene.CreateNode("Pole");
        pole.LocalTransform = Matrix4x4.CreateRotationY(MathF.PI / 2);

        model.Mesh = file.CreateMesh("Cloth");
        var triangle = model.Mesh.CreatePrimitive();
        Set("POSITION", DimensionType.VEC3, [1, 2, 3, 2, 2, 3, 1, 3, 3]);
        Set("NORMAL", DimensionType.VEC3, [0, 0, 1, 0, 0, 1, 0, 0, 1]);
        Set("TEXCOORD_0", DimensionType.VEC2, [0.25f, 0.75f, 0, 0, 0, 0]);
        // All zeros: each of the three corners names joint 0 four times. The format wants whole
        // numbers here, hence bytes instead of floats.
        Set("JOINTS_0", DimensionType.VEC4, new float[12], EncodingType.UNSIGNED_BYTE);
        Set("WEIGHTS_0", DimensionType.VEC4, [1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0]);

        var skin = file.CreateSkin();
        // The matrix is the inverse bind matrix, which leads from the mesh into the space of the
        // bone.
        skin.BindJoints([(pole, Matrix4x4.CreateTranslation(1, 0, 0))]);
        model.Skin = skin;

        var wave = file.CreateAnimation("Wave");
        wave.Extras = new JsonObject { ["loops"] = true };
        wave.CreateTranslationChannel(pole, new Dictionary<float, Vector3> { [0] = Vector3.Zero, [1] = Vector3.UnitX });

        using var glb = new MemoryStream();
        file.WriteGLB(glb);
        return glb.ToArray();

        // Adds one attribute to the triangle. The count is fixed at 3 corners, so numbers must
        // hold 3 times the size of the dimension: 9 for VEC3, 12 for VEC4.
        void Set(string attribute, DimensionType dimension, float[] numbers, EncodingType encoding = EncodingType.FLOAT)
        {
            // Floats go in as their raw bytes; other numbers are cast one by one and must fit into
            // a byte.
            var bytes = encoding == EncodingType.FLOAT
                ? System.Runtime.InteropServices.MemoryMarshal.AsBytes(numbers.AsSpan()).ToArray()
                : Array.ConvertAll(numbers, number => (byte)number);
            var accessor = file.CreateAccessor();
            var view = file.UseBufferView(bytes, 0, null, 0, BufferMode.ARRAY_BUFFER);
            accessor.SetVertexData(view, 0, 3, new AttributeFormat(dimension, encoding));
            triangle.SetVertexAccessor(attribute, accessor);
        }
    }
}
