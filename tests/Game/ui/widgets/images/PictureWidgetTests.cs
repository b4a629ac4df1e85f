/*
 * Exercises the components that colour, fill, animate, release or hide pictures. Each test builds
 * a small node tree, sets the fields of one component directly and triggers it by a call, a
 * property or a few frames. The result is then read from the mesh, picture or node that the
 * component acts on, not from the component itself.
 */
namespace Game.Tests;

/// <summary>The small components that dress a picture.</summary>
public sealed class PictureWidgetTests : WidgetTest
{
    private static readonly Color Red = new(1, 0, 0, 1), ClearBlue = new(0, 0, 1, 0);

    /// <summary>
    /// Colours are packed as alpha, blue, green, red from the high byte down. Height 10 is the
    /// lowest and gets the bottom colour, 30 the top one, and 20 lies halfway, so each channel that
    /// differs becomes 0x80. With equal heights every vertex takes the bottom colour.
    /// </summary>
    [Theory]
    [InlineData(new[] { 10f, 30, 20 }, new uint[] { 0x00FF0000, 0xFF0000FF, 0x80800080 })]
    [InlineData(new[] { 5f, 5 }, new uint[] { 0x00FF0000, 0x00FF0000 })] // no height to divide by
    public void A_gradient_runs_from_the_lowest_corner_to_the_highest(float[] heights, uint[] colors)
    {
        var gradient = Square(0, 0).Add<ColorGradient>();
        (gradient.TopColor, gradient.BottomColor) = (Red, ClearBlue);
        var mesh = new UiMesh();
        mesh.Vertices.AddRange(heights.Select(y => new Vertex { Position = new Vector3(0, y, 0) }));

        gradient.ModifyMesh(mesh);

        Assert.Equal(colors, mesh.Vertices.Select(vertex => vertex.Color));
    }

    [Theory]
    [InlineData(true, 1)]
    [InlineData(false, -1)]
    public void The_mark_of_a_circle_stands_at_the_end_of_the_fill(bool isClockwise, float side)
    {
        var slider = Square(0, 0).Add<UICircleSlider>();
        (slider.m_Slider, slider.m_Affix, slider.m_Clockwise) = (slider.Node.Get<Picture>(), new Node("Mark", Root), isClockwise);

        // A quarter of the circle turns the mark by 90 degrees, so its up vector points to +X when
        // clockwise and to -X otherwise.
        slider.Value = 0.25f;

        Assert.Equal((0.25f, isClockwise), (slider.m_Slider!.Fill, slider.m_Slider.Clockwise));
        Assert.Equal(side, Vector3.Transform(Vector3.UnitY, slider.m_Affix.Rotation).X, 0.001f);
    }

    [Fact]
    public void An_animated_colour_reaches_the_picture_of_its_node()
    {
        var node = Square(0, 0);
        node.Add<UIColorAnimationHelper>().m_Color = Red;

        Frame(2);

        Assert.Equal(Red, node.Get<Picture>()!.Color);
    }

    [Fact]
    public void A_destroyed_panel_lets_go_of_its_pictures_even_of_hidden_ones()
    {
        var panel = new Node("Panel", Root);
        panel.Add<ImageSetToNullOnDestroy>();
        // The child is inactive before its components are added, so a search limited to active
        // nodes would miss them.
        var hidden = new Node("Hidden", panel) { Active = false };
        var (picture, toggle) = (hidden.Add<Picture>(), hidden.Add<Toggle>());
        picture.Sprite = toggle.Look.PressedSprite = new Sprite(new Texture(2, 2), new Rect(0, 0, 2, 2), Vector2.Zero, 1, Vector4.Zero);
        toggle.Target = toggle.Check = picture;

        panel.DestroyNow();

        // The locals still refer to the components after the panel is gone, which lets the test
        // see that the references were cleared.
        Assert.All(new object?[] { picture.Sprite, toggle.Look.PressedSprite, toggle.Target, toggle.Check }, Assert.Null);
    }

    [Fact]
    public void A_panel_out_of_sight_takes_no_clicks_until_it_is_back()
    {
        var (button, effect) = (Square(0, 0), new Node("Effect", Root));
        var clicks = 0;
        button.Add<Button>().Clicked.Add(_ => clicks++);
        var control = Root.Add<PanelDisplayObjectsControl>();
        // The empty slots in both lists must be skipped without an exception.
        control.m_objectsForLayer = [null, effect];
        control.m_objectsForEffect = [effect, null];
        control.m_GraphicRaycasters = [Root.Get<Canvas>()];
        Frame();

        control.SetActive(false);
        Click(button);
        // The canvas is listed as a raycaster, so the click finds nothing; the effect is switched
        // off by one list and moved to another layer by the other.
        Assert.Equal((0, false, Layers.Number("OutUI")), (clicks, effect.Active, effect.Layer));

        control.SetActive(true);
        Click(button);
        Assert.Equal((1, true, Layers.Number("UI")), (clicks, effect.Active, effect.Layer));
    }
}
