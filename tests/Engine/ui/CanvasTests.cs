/*
 * Checks how a canvas scales with the screen, fills the view of a camera, follows that camera's
 * layers and ranks among other canvases. Most tests change the screen, camera or nodes of a TestUi
 * and run a frame before they read scales, areas or hits; the order of canvases is read without
 * one.
 */
namespace Engine.Tests;

public class CanvasTests
{
    /// <summary>
    /// The screen is measured against 1280 x 720 and the two ratios are blended as powers, not as a
    /// mean: 2560 x 720 gives 2 and 1, and halfway 2^0.5 x 1^0.5 = 1.41421 rather than 1.5.
    /// </summary>
    [Theory]
    [InlineData(1280, 720, 0, 1)]
    [InlineData(2560, 720, 0, 2)]    // the width fits
    [InlineData(2560, 720, 1, 1)]    // the height fits
    [InlineData(2560, 720, 0.5f, 1.4142135f)]
    [InlineData(640, 1440, 0.5f, 1)] // half as wide and twice as high cancel out
    public void Canvases_scale_with_the_screen(float width, float height, float matchHeight, float expected)
    {
        using var ui = new TestUi();
        ui.Canvas.FixedScale = 0;
        ui.Canvas.MatchHeight = matchHeight;
        ui.Front.ScreenSize = new Vector2(width, height);

        ui.Frame();

        Assert.Equal(expected, ui.Canvas.Scale, 0.0001f);
        var area = ui.Root.Get<UiRect>()!.Area;
        Assert.Equal(width / expected, area.Width, 0.01f);
        Assert.Equal(height / expected, area.Height, 0.01f);
    }

    [Fact]
    public void Whoever_hears_of_another_screen_size_finds_the_canvas_in_order()
    {
        using var ui = new TestUi();
        var child = new Node("Child", ui.Root).Add<UiRect>();
        (child.AnchorLow, child.AnchorHigh, child.Extra) = (Vector2.Zero, Vector2.One, Vector2.Zero);
        var seen = Vector2.Zero;
        // The area is read inside the handler, so the canvas must be laid out anew before the
        // event is raised. Reading it after the frame would not prove that order.
        App.Resized += () => seen = new Vector2(child.Area.Width, child.Area.Height);

        ui.Front.ScreenSize = new Vector2(1024, 768);
        ui.Frame();

        Assert.Equal(new Vector2(1024, 768), seen);
    }

    [Fact]
    public void A_canvas_with_a_camera_fills_its_view()
    {
        using var ui = new TestUi();
        var camera = new Node("Camera").Add<Camera>();
        camera.Node.Position = new Vector3(5, 6, 7);
        camera.Node.Angles = new Vector3(0, 90, 0);
        ui.Canvas.Camera = camera;
        ui.Canvas.Distance = 20;
        var dot = TestUi.Element(ui.Root, 320, 180, 0, 0);

        ui.Frame();

        // Elements are placed downward from the top but screen points count upward, hence 720 -
        // 180 = 540. Z is the canvas's distance from the camera.
        var screen = camera.ToScreen(dot.Node.Position);
        Assert.Equal(320, screen.X, 0.05f);
        Assert.Equal(540, screen.Y, 0.05f);
        Assert.Equal(20, screen.Z, 0.001f);
        Assert.True(dot.Node.Parent!.Get<UiRect>()!.Contains(new Vector2(1, 1), camera));
        Assert.False(TestUi.Element(ui.Root, 0, 0, 10, 10).Contains(new Vector2(11, 719), camera));
    }

    [Fact]
    public void Elements_on_a_layer_that_the_camera_leaves_out_are_neither_shown_nor_hit()
    {
        using var ui = new TestUi();
        ui.Canvas.Camera = new Node("Camera").Add<Camera>();
        ui.Canvas.Camera.Layers = ~(1 << 4);
        var picture = TestUi.Element<Picture>(ui.Root, 0, 0, 1280, 720);
        ui.Frame();
        ui.Point(5, 5);
        Assert.Equal(1, UiDrawing.Layers[0].BatchCount);
        Assert.True(ui.Router.IsOverUi(-1));

        picture.Node.Layer = 4;
        // The picture was drawn and hit before this change, so the zeros below can only come from
        // its new layer.
        ui.Frame(2);

        Assert.Equal(0, UiDrawing.Layers[0].BatchCount);
        Assert.False(ui.Router.IsOverUi(-1));
    }

    [Fact]
    public void The_first_canvas_belongs_to_the_scene_if_it_has_one()
    {
        using var ui = new TestUi();
        // The kept canvas is older, yet the scene's own goes first; the kept one takes over only
        // once that is destroyed.
        ui.Root.KeepAcrossScenes();
        var scene = new Node("Scene").Add<Canvas>();
        var inner = new Node("Inner", scene.Node).Add<Canvas>();

        Assert.Same(scene, Canvas.First);
        Assert.Same(scene, inner.Root);

        scene.Node.Destroy();
        Assert.Same(ui.Canvas, Canvas.First);
    }
}
