/*
 * Checks in which order things reach the graphics card, which camera draws them, when nodes hear
 * that they are seen, and that warm frames allocate nothing. Most tests give things a red value as
 * a label, draw frames through TestDrawing and read the labels back in drawing order. Solid things
 * are grouped to save changes of material, while see-through ones go by order and then by
 * distance, because blending depends on what is already painted.
 */
namespace Engine.Tests;

public class DrawOrderTests
{
    [Fact]
    public void Opaque_things_stand_together_by_texture_and_mesh_whatever_their_distance()
    {
        using var drawing = new TestDrawing();
        var (one, two) = (new Texture(1, 1), new Texture(1, 1));
        Material[] looks = [new(TestDrawing.Solid) { MainTexture = one }, new(TestDrawing.Solid) { MainTexture = two }];
        for (var i = 0; i < 6; i++)
            TestDrawing.Add(new(0, 0, 5 + i), looks[i % 2]);

        drawing.Frame();

        Assert.Equal(6, drawing.Items.Length);
        // The two looks alternate with distance, so sorting by distance would give 5 changes.
        // Grouped by look there is only the one between the groups.
        var changes = 0;
        for (var i = 1; i < 6; i++)
            changes += drawing.Items[i].Uniform == drawing.Items[i - 1].Uniform ? 0 : 1;
        Assert.Equal(1, changes);
    }

    [Fact]
    public void What_shows_through_comes_last_by_order_and_then_from_far_to_near()
    {
        using var drawing = new TestDrawing();
        TestDrawing.Add(new(0, 0, 5), TestDrawing.Painted(TestDrawing.Glass, 0.3f));
        TestDrawing.Add(new(0, 0, 9), TestDrawing.Painted(TestDrawing.Glass, 0.2f));
        TestDrawing.Add(new(0, 0, 7), TestDrawing.Painted(TestDrawing.Glass, 0.1f)).Order = -1;
        TestDrawing.Add(new(0, 0, 2), TestDrawing.Painted(TestDrawing.Glass, 0.4f)).Order = 1;
        // Solid, so it comes first although it is the farthest; the glass then goes by order -1,
        // 0, 0, 1, and of the two with order 0 the one at 9 m comes before the one at 5 m.
        TestDrawing.Add(new(0, 0, 50), TestDrawing.Painted(TestDrawing.Solid, 0));

        drawing.Frame();

        Assert.Equal([0, 0.1f, 0.2f, 0.3f, 0.4f], drawing.Reds());
        // Item 1 is the first glass one. It must not write depth, or it could hide glass drawn
        // after it.
        Assert.False(drawing.Items[1].DepthWrite);
        Assert.Equal(Blend.Alpha, drawing.Items[1].Blend);
    }

    [Fact]
    public void While_the_window_is_hidden_steps_go_on_and_nothing_is_drawn()
    {
        using var drawing = new TestDrawing();
        TestDrawing.Add(new(0, 0, 5), TestDrawing.Painted(TestDrawing.Solid, 0.1f));
        drawing.Frame();
        var (drawn, time) = (drawing.Gpu.DrawCount, Clock.Now);

        drawing.IsHidden = true;
        drawing.Frame(3);
        // The clock has gone on by three steps while the count of draws has stayed.
        Assert.Equal((drawn, time + 3 * Clock.StepLength), (drawing.Gpu.DrawCount, Clock.Now));

        drawing.IsHidden = false;
        drawing.Frame();
        Assert.Equal([0.1f], drawing.Reds());
    }

    [Fact]
    public void Materials_of_equal_value_send_their_values_once()
    {
        using var drawing = new TestDrawing();
        var shared = TestDrawing.Painted(TestDrawing.Solid, 0.5f);
        var first = TestDrawing.Add(new(0, 0, 5), shared);
        var second = TestDrawing.Add(new(0, 0, 5), shared);

        // Reading Own gives this thing a copy of the shared material; reading it again gives the
        // same copy.
        Assert.Equal("Solid (Instance)", first.Own!.Name);
        Assert.Same(first.Own, first.Own);
        drawing.Frame();
        // One thing now has its own copy and the other the shared material, but the values are
        // equal, so both items point to the same uniforms.
        Assert.Equal(drawing.Items[0].Uniform, drawing.Items[1].Uniform);

        second.Own!.Set(TestDrawing.Paint, new Color(0.7f, 0, 0));
        drawing.Frame();
        // Sorted before comparing, as the order of the two does not matter here. The 0.5 that is
        // left shows that the change did not reach the other thing.
        Assert.Equal([0.5f, 0.7f], drawing.Reds().Order());
    }

    [Fact]
    public void Cameras_draw_by_depth_and_only_their_layers_and_the_first_one_clears_the_screen()
    {
        using var drawing = new TestDrawing();
        TestDrawing.Add(new(0, 0, 5), TestDrawing.Painted(TestDrawing.Solid, 0.1f));
        TestDrawing.Add(new(0, 0, 5), TestDrawing.Painted(TestDrawing.Solid, 0.2f)).Node.Layer = 7;
        drawing.Camera.ClearColor = false;
        // Sees layer 7 only and draws first because of its depth, so pass 0 holds just the 0.2
        // thing while the main camera's pass holds both.
        var below = new Node("Below").Add<Camera>();
        (below.Depth, below.Layers, below.ClearColor) = (-1, 1 << 7, false);

        drawing.Frame();

        Assert.Equal([0.2f], drawing.Reds());
        // Neither camera asks for clearing, but the first on the screen must do it, or the last
        // frame's picture would show through.
        Assert.True(drawing.List.Passes[0].ClearColor);
        Assert.False(drawing.List.Passes[1].ClearColor);
        Assert.Equal(2, drawing.List.Passes[1].ItemCount);
    }

    [Fact]
    public void Only_what_a_camera_sees_is_drawn_and_its_node_hears_of_it()
    {
        using var drawing = new TestDrawing();
        var thing = TestDrawing.Add(new(0, 0, 5), TestDrawing.Painted(TestDrawing.Solid, 0));
        var watcher = thing.Node.Add<Watcher>();

        drawing.Frame(2);
        // Two frames but one word: the node hears of changes, not of every frame.
        Assert.Equal("visible ", watcher.Heard);

        thing.Node.Position = new(0, 0, -5);
        drawing.Frame(2);
        Assert.Equal("visible hidden ", watcher.Heard);
        Assert.False(thing.IsVisible);
        Assert.Equal(0, drawing.Items.Length);

        thing.Node.Position = new(5.9f, 0, 5); // its edge is still in view
        drawing.Frame();
        thing.Enabled = false;
        // No frame is drawn after the switch, so a thing that is switched off while in view must
        // tell its node at once.
        Assert.Equal("visible hidden visible hidden ", watcher.Heard);
    }

    [Fact]
    public void Things_below_a_canvas_stand_over_its_pictures_or_under_them_with_a_negative_order()
    {
        using var drawing = new TestDrawing();
        var canvas = new Node("Canvas").Add<Canvas>();
        canvas.Node.Add<Picture>();
        foreach (var order in new[] { 1, -1 })
        {
            // The label is the same number as the order, so the checks below can tell the two
            // things apart.
            var thing = TestDrawing.Add(new(640, 360, 0), TestDrawing.Painted(TestDrawing.Glass, order));
            thing.Node.SetParent(canvas.Node);
            thing.Order = order;
        }

        drawing.Frame();

        var (list, screen) = (drawing.List, drawing.List.Passes[1]);
        // What hangs below a canvas is left out of the camera's pass and goes into the canvas's
        // own pass: the thing with -1, the picture, the thing with 1.
        Assert.Equal(0, list.Passes[0].ItemCount);
        Assert.Equal(3, screen.ItemCount);
        Assert.Equal(-1, drawing.Value(list.Items[screen.FirstItem], "_Color").X);
        Assert.Equal(1, drawing.Value(list.Items[screen.FirstItem + 2], "_Color").X);
    }

    [Fact]
    public void Warm_frames_allocate_nothing()
    {
        using var drawing = new TestDrawing();
        for (var i = 0; i < 50; i++)
        {
            // Reading Own makes the copy of the material now, before the measuring starts.
            _ = TestDrawing.Add(new(i % 10 - 5, 0, 10), TestDrawing.Painted(TestDrawing.Solid, i)).Own;
            var sparks = new Node("Sparks") { Position = new(0, 0, 9) }.Add<Emitter>();
            (sparks.Shared, sparks.Loop, sparks.Rate) = (new(TestDrawing.Glass), true, 30);
        }

        new Node("Sun").Add<Light>();
        new Node("Line") { Position = new(0, 0, 8) }.Add<LineDrawable>().Shared = new(TestDrawing.Glass);
        drawing.Camera.Node.Add<Blur>().Material = new(TestDrawing.Glass);
        // Long enough for lists and particle stores to reach their full size; what they allocate
        // while growing is not counted.
        drawing.Frame(100);

        var before = GC.GetAllocatedBytesForCurrentThread();
        drawing.Frame(300);

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    private sealed class Watcher : Component, ISeen
    {
        public string Heard { get; private set; } = "";
        /// <summary>
        /// The trailing space parts the words, so that one string shows both the order and the
        /// number of calls.
        /// </summary>
        public void BecameVisible() => Heard += "visible ";
        public void BecameHidden() => Heard += "hidden ";
    }

    private sealed class Blur : ImageEffect;
}
