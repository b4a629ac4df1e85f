/*
 * Checks that many things with the same mesh and material are merged into one draw item without
 * losing corners, bones, scale or order, and that warming a tree prepares what it needs of the
 * graphics card. The merging tests fill a TestDrawing with copies, draw one frame and look at the
 * items and at the corners in the list's triangles, which are in world space.
 */
namespace Engine.Tests;

public class CrowdTests
{
    [Theory]
    [InlineData(11, 11)]
    [InlineData(150, 1)]
    public void Many_copies_of_a_small_mesh_are_one_item(int count, int items)
    {
        using var drawing = new TestDrawing();
        var look = new Material(TestDrawing.Solid);
        for (var i = 0; i < count; i++)
            TestDrawing.Add(new(0, 0, 10 + i), look);

        drawing.Frame();

        Assert.Equal(items, drawing.Items.Length);
        // Merged or not, each copy must bring its 3 corners, so 150 copies give 450.
        Assert.Equal(count * 3, drawing.Items.ToArray().Sum(item => item.Count));
    }

    [Fact]
    public void In_a_crowd_a_mesh_still_follows_its_bones()
    {
        using var drawing = new TestDrawing();
        var look = new Material(TestDrawing.Solid);
        var mesh = new Mesh();
        // This corner hangs wholly on bone 1, while its two copies hang on bone 0, the arrow's own
        // node.
        var tip = new Vertex { Position = Vector3.UnitZ, Normal = Vector3.UnitZ, Bones = 1, Weights = 255 };
        mesh.Set([tip, tip with { Bones = 0 }, tip with { Bones = 0 }], [0, 1, 2]);
        // Twelve copies are enough to be merged, while the eleven of the test above stay apart.
        for (var i = 0; i < 12; i++)
        {
            var arrow = new Node("Arrow") { Position = new(0, 0, 10) }.Add<SkinDrawable>();
            (arrow.Mesh, arrow.Shared) = (mesh, look);
            arrow.Bones = [arrow.Node, new Node("Bent", arrow.Node) { LocalAngles = new(0, 90, 0) }];
        }

        drawing.Frame();

        var corners = drawing.List.Triangles.AsSpan(Assert.Single(drawing.Items.ToArray()).First);
        // The bent bone turns +z by 90 degrees to +x, so the tip goes to (1, 0, 10); the corners
        // on bone 0 stay at (0, 0, 11).
        Assert.True(Vector3.Distance(new(1, 0, 10), corners[0].Position) < 0.001f);
        Assert.True(Vector3.Distance(Vector3.UnitX, corners[0].Normal) < 0.001f);
        Assert.Equal(new Vector3(0, 0, 11), corners[1].Position);
    }

    [Fact]
    public void Marks_on_the_ground_are_one_item_and_take_the_size_of_their_nodes()
    {
        using var drawing = new TestDrawing();
        var look = new Material(TestDrawing.Glass);
        for (var i = 0; i < 200; i++)
            new Node("Shadow") { Position = new(0, -2, 10 + i), LocalScale = new(4, 1, 2) }.Add<GroundMark>().Shared = look;

        drawing.Frame();

        var item = Assert.Single(drawing.Items.ToArray());
        Assert.Equal(200 * 6, item.Count);
        // The farthest mark comes first: it lies at z 10 + 199 = 209, and its scale of 4 by 2 puts
        // the corner 2 m to the left and 1 m nearer, at 208.
        Assert.Equal(new Vector3(-2, -2, 208), drawing.List.Triangles[item.First].Position);
    }

    [Fact]
    public void A_warmed_tree_needs_nothing_new_of_the_graphics_card_whatever_its_keyword()
    {
        using var drawing = new TestDrawing();
        var shader = Shader.FromSource("Cold", "// property: _MainTex texture white\n// keyword: WET");
        var thing = TestDrawing.Add(new(0, 0, 5), new Material(shader) { MainTexture = new Texture(2, 2) });
        // Switched off, so that this frame does not itself prepare the thing and leave Warm
        // nothing to prove.
        thing.Node.Active = false;
        drawing.Frame();

        Draw.Warm(thing.Node);
        // The handle serves as a counter: if the next one asked for is just one higher, the frames
        // in between have made nothing on the card, with the keyword off or on.
        var handleBefore = drawing.Gpu.MakeTarget(1, 1, depth: false);
        thing.Node.Active = true;
        drawing.Frame();
        thing.Own!.SetKeyword("WET", on: true);
        drawing.Frame();

        // Without this the test would also pass if the thing were not drawn at all.
        Assert.Equal(1, drawing.Items.Length);
        Assert.Equal(handleBefore + 1, drawing.Gpu.MakeTarget(1, 1, depth: false));
    }
}
