/*
 * Checks how cameras map between world and screen, which target they paint on, how image effects
 * are chained and when listeners are told. Most tests set up a TestDrawing, draw a frame and read
 * the passes that the recording card got. The small components at the end are the effect and the
 * listeners that the tests hang on camera nodes; they act inside the frame, so their fields must
 * be set before it is drawn.
 */
namespace Engine.Tests;

public class CameraTests
{
    // The screen is 1280 x 720. With 90 degrees the view is as high at 10 m as 20 m, and 35.56 m wide.
    [Theory]
    [InlineData(0, 0, 640, 360)]
    [InlineData(0, 10, 640, 720)]
    [InlineData(17.7778f, 0, 1280, 360)]
    [InlineData(-17.7778f, -10, 0, 0)]
    public void Points_before_the_camera_have_their_place_on_the_screen_and_back(float x, float y, float screenX, float screenY)
    {
        using var drawing = new TestDrawing();
        // Half the view is 10 m high at 10 m, and 10 * 16 / 9 = 17.78 m wide. So x 17.7778 becomes
        // z -17.7778 and falls on the right edge, 1280, while y 10 falls on 720, as screen heights
        // count from the bottom.
        var world = new Vector3(100, 0, 0) + new Vector3(10, y, -x); // it looks along +x, so +z lies left
        (drawing.Camera.Node.Position, drawing.Camera.Node.Angles) = (new(100, 0, 0), new(0, 90, 0));

        var screen = drawing.Camera.ToScreen(world);
        var ray = drawing.Camera.ScreenRay(new(screenX, screenY));

        // The third number of a screen point is the distance along the view, here 10 m, and
        // ToWorld needs it to find the way back.
        Near(new(screenX, screenY, 10), screen);
        Near(world, drawing.Camera.ToWorld(screen));
        Near(Vector3.Normalize(world - new Vector3(100, 0, 0)), ray.Direction);
    }

    [Fact]
    public void Parallel_view_keeps_sizes()
    {
        using var drawing = new TestDrawing();
        (drawing.Camera.Orthographic, drawing.Camera.HalfHeight) = (true, 3.6f);

        // A half height of 3.6 m over 360 pixels is 100 pixels a metre, so x 1 lies at 640 + 100,
        // even 50 m away.
        Near(new(740, 360, 50), drawing.Camera.ToScreen(new(1, 0, 50)));
        // Even from the corner of the screen the ray runs straight ahead, where a perspective view
        // would slant it.
        Near(Vector3.UnitZ, drawing.Camera.ScreenRay(new(0, 0)).Direction);
    }

    [Fact]
    public void Camera_with_a_target_has_its_shape_and_without_it_the_screens()
    {
        using var drawing = new TestDrawing();
        var target = new RenderTarget(300, 100, 0);
        drawing.Camera.Target = target;
        drawing.Frame();
        Assert.Equal(3, drawing.Camera.Aspect);
        Assert.Equal(target.Handle, drawing.List.Passes[0].Target);

        // The camera still refers to the destroyed target, yet must fall back to the screen: 720
        // pixels high and target 0.
        target.DestroyNow();
        drawing.Frame();

        Assert.Equal(720, drawing.Camera.PixelHeight);
        Assert.Equal(0, drawing.List.Passes[0].Target);
    }

    [Fact]
    public void Image_effects_pass_the_picture_on_and_the_last_one_paints_the_target()
    {
        using var drawing = new TestDrawing();
        var own = drawing.Camera.Target = new RenderTarget(64, 64, 24);
        for (var i = 0; i < 2; i++)
            drawing.Camera.Node.Add<Effect>().Material = new(TestDrawing.Solid);

        drawing.Frame();

        // Pass 0 is the camera's picture, and passes 1 and 2 are the two effects. Only the last
        // may paint the camera's own target, as the ones before it need a place that the next can
        // read from.
        var passes = drawing.List.Passes;
        Assert.Equal(own.Handle, passes[2].Target);
        for (var i = 1; i <= 2; i++)
        {
            var item = drawing.List.Items[passes[i].FirstItem];
            Assert.Equal(passes[i - 1].Target, drawing.List.Uniforms[item.Uniform].Texture);
            // A pass must not read the texture that it is painting.
            Assert.NotEqual(passes[i - 1].Target, passes[i].Target);
        }
    }

    [Fact]
    public void Card_that_cannot_draw_on_textures_shows_the_picture_without_effects_and_says_so_once()
    {
        using var drawing = new TestDrawing();
        drawing.Gpu.MakesTargets = false;
        drawing.Camera.Node.Add<Effect>().Material = new(TestDrawing.Solid);
        TestDrawing.Add(new(0, 0, 5), new(TestDrawing.Solid));

        // More than one frame, so that a message repeated in every frame would have its chance to
        // show.
        drawing.Frame(3);

        Assert.Equal(0, drawing.List.Passes[0].Target);
        Assert.Equal(1, drawing.Items.Length);
        Assert.False(Draw.SupportsEffects);
        drawing.ExpectError("does not draw on textures");
    }

    [Fact]
    public void Camera_that_switches_itself_off_once_drawn_hides_no_other()
    {
        using var drawing = new TestDrawing();
        drawing.Camera.Background = new(0.5f, 0.75f, 1);
        var first = new Node("First").Add<Camera>();
        // The lower depth puts this camera before the main one, so it switches itself off while
        // the frame still has a camera to draw.
        first.Depth = -1;
        first.Node.Add<OnceOnly>();

        drawing.Frame();

        // Only the main camera was given this background, so finding it shows that this camera was
        // not skipped.
        Assert.Equal(drawing.Camera.Background, drawing.List.Passes[0].Background);
    }

    // Whoever is told may paint on the picture, so it must have been drawn by then.
    [Fact]
    public void Listeners_hear_of_a_camera_when_it_has_drawn()
    {
        using var drawing = new TestDrawing();
        var listener = drawing.Camera.Node.Add<Listener>();
        listener.Gpu = drawing.Gpu;

        drawing.Frame();

        // Drawn would be 0 if the listener had been told before the card got the picture, or not
        // at all.
        Assert.Equal(1, listener.Drawn);
    }

    [Fact]
    public void Draw_fills_its_target_at_once()
    {
        using var drawing = new TestDrawing();
        var target = Draw.Target = new RenderTarget(8, 8, 0);

        Draw.Quad(new(TestDrawing.Solid));

        // No frame is run here: the list must be there as soon as Quad returns.
        var pass = drawing.List.Passes[0];
        Assert.Equal(target.Handle, pass.Target);
        Assert.False(pass.ClearColor);
        // The third corner is the upper right one: texture place (1, 1), and (1, 1) again once
        // view and projection are applied, so the quad reaches the edge of the target.
        var corner = drawing.List.Triangles[drawing.List.Items[0].First + 2];
        Assert.Equal(Vector2.One, corner.Uv);
        Near(new(1, 1, 0.5f), Vector3.Transform(corner.Position, pass.View * pass.Projection));
    }

    /// <summary>
    /// The tolerance leaves room for rounded inputs such as 17.7778; the message shows both points
    /// when the check fails.
    /// </summary>
    private static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.01f, $"{actual} instead of {expected}");

    private sealed class OnceOnly : Component, ICameraDrawn
    {
        public void CameraDrawn() => Node.Get<Camera>()!.Enabled = false;
    }

    private sealed class Effect : ImageEffect;

    private sealed class Listener : Component, ICameraDrawn
    {
        public RecordingGpu? Gpu;
        public int Drawn { get; private set; }
        /// <summary>
        /// Keeps the count as it stands at the moment of the call, since reading it after the frame
        /// would not show the order.
        /// </summary>
        public void CameraDrawn() => Drawn = Gpu!.DrawCount;
    }
}
