/*
 * Checks the components that fit the interface to the shape of the screen: a notch adapter, border
 * fillers, particle scaling and stored anchor layouts. A test sets up nodes, changes
 * Front.ScreenSize or a setting, runs a frame so that the components react, and compares the
 * layout with fixed numbers. Fields are filled in before the frame that is to use them. The screen
 * size outlives a single step, so Dispose puts 1280 x 720 back before the base class cleans up.
 */
namespace Game.Tests;

public class ScreenFittingTests : WidgetTest
{
    public override void Dispose()
    {
        Front.ScreenSize = new Vector2(1280, 720);
        base.Dispose();
    }

    [Fact]
    public void A_screen_without_a_notch_moves_nothing_however_it_is_held()
    {
        var element = Square(10, 20);
        Frame();
        var place = element.LocalPosition;
        var adapter = element.Add<AdapterPhoneUI>();
        Frame();
        Assert.Equal((true, place), (adapter.IsLeft, element.LocalPosition));

        Settings.Set("Orientation", 2); // the other way round
        Frame();
        // Put back before the assertion, so a failure does not leave 2 behind. No frame follows,
        // so IsLeft still answers for the 2.
        Settings.Set("Orientation", 1);

        Assert.Equal((false, place), (adapter.IsLeft, element.LocalPosition));
    }

    [Fact]
    public void The_reference_stays_in_view_while_the_window_changes()
    {
        var canvas = Root.Get<Canvas>()!;
        canvas.Reference = new Vector2(1920, 1080);
        Root.Add<CanvasResolutionAdjuster>();
        var (beside, above) = (Border(ScreenBorderSizeFitter.FillMode.Width), Border(ScreenBorderSizeFitter.FillMode.Height));
        Frame();

        // At 1024 x 768 the width sets the scale, 1024 / 1920, so the canvas is 1440 high: 360
        // above the reference, and half of that plus 3 is 183. At 2340 x 1080 the surplus is 420
        // in width, hence 213. Without a surplus a border keeps its 50.
        AssertBorders(1024, 768, matchHeight: 0, width: 50, height: 183);
        AssertBorders(1920, 1080, matchHeight: 1, width: 50, height: 50);
        AssertBorders(2340, 1080, matchHeight: 1, width: 213, height: 50);

        UiRect Border(ScreenBorderSizeFitter.FillMode side)
        {
            var border = Element(Root, 0, 0, 50, 50);
            var fitter = border.Add<ScreenBorderSizeFitter>();
            (fitter.m_FillMode, fitter.m_canvasScaler) = (side, canvas);
            return border.Get<UiRect>()!;
        }

        void AssertBorders(float x, float y, float matchHeight, float width, float height)
        {
            Front.ScreenSize = new Vector2(x, y);
            Frame();
            Assert.Equal(matchHeight, canvas.MatchHeight);
            Assert.Equal(width, beside.Area.Width, 0.01f);
            Assert.Equal(height, above.Area.Height, 0.01f);
        }
    }

    /// <summary>
    /// The factor is the aspect ratio divided by 16:9, capped at 1: 1024 / 768 gives 1.333 / 1.778
    /// = 0.75, while 1440 / 720 would give 1.125 and stays at 1.
    /// </summary>
    [Theory]
    [InlineData(1024, 768, 0.75f)]
    [InlineData(1280, 720, 1)]
    [InlineData(1440, 720, 1)]
    public void Effects_shrink_with_the_interface_on_narrow_screens(float width, float height, float expected)
    {
        Front.ScreenSize = new Vector2(width, height);
        Frame();
        var effect = new Node("Effect", Root).Add<Emitter>();
        (effect.Size, effect.Speed, effect.ShapeSize) = (2, 4, 8);
        var scale = Root.Add<UIParticleScale>();
        Frame();
        Assert.Equal((2 * expected, 4 * expected, 8 * expected), (effect.Size, effect.Speed, effect.ShapeSize));

        // Scaling again must not compound: at 0.75 the size stays 1.5 and does not drop to 1.125.
        scale.SetScale(isRef: false);
        Assert.Equal((2 * expected, 4 * expected), (effect.Size, effect.Speed));
    }

    [Fact]
    public void A_stored_layout_is_applied_once()
    {
        var node = Element(Root, 0, 0, 10, 10);
        var layout = node.Add<AnchorPresetExtend>();
        layout.anchorsType = AnchorsType.MiddleCenter;
        (layout.posX, layout.posY) = (10.5f, -3.25f);
        (layout.width, layout.hight) = (200.9f, 80.2f);
        var rect = node.Get<UiRect>()!;

        Frame();
        // The position keeps its fractions, but the size is cut to whole units: 200.9 becomes 200.
        Assert.Equal((new Vector2(10.5f, -3.25f), new Vector2(200, 80)), (rect.Place, rect.Extra));

        // A moved rect shows whether a second start writes the stored 10.5 and -3.25 again.
        rect.Place = Vector2.Zero;
        layout.EnableStart();
        Assert.Equal(Vector2.Zero, rect.Place);

        // The static helper negates the last two values for the high offsets; the method of the
        // component below stores them with the sign they have.
        AnchorPresetSetRect.SetStretchStretch(rect, 10, 20, 30, 40);
        Assert.Equal((new Vector2(10, 20), new Vector2(-30, -40)), (rect.OffsetLow, rect.OffsetHigh));
        layout.SetStretchStretch(10, 20, 30, 40);
        Assert.Equal(new Vector2(30, 40), rect.OffsetHigh);
    }
}
