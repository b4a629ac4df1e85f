/*
 * Checks how a UiRect turns anchors, pivot, Place and Extra into an area and a position. The
 * anchors span a part of the parent, Extra is added to the size of that span, and Place is the way
 * from the span to the pivot. Area is measured from the rectangle's own pivot, with y pointing up.
 * TestUi.Element hangs things by their upper left corner, so places down from there are negative.
 * Apart from the panel from a file, results are read without another frame, as changes must show
 * at once.
 */
namespace Engine.Tests;

public class UiRectTests
{
    [Fact]
    public void A_rectangle_hangs_on_its_parents_points()
    {
        using var ui = new TestUi();
        var panel = TestUi.Element(ui.Root, 100, 50, 400, 200);
        var child = new Node("Child", panel.Node).Add<UiRect>();

        // From a quarter of the width to the right side, at the lower edge.
        child.AnchorLow = new Vector2(0.25f, 0);
        child.AnchorHigh = new Vector2(1, 0);
        child.Pivot = new Vector2(0, 0.5f);
        child.Place = new Vector2(10, 30);
        child.Extra = new Vector2(-40, 20);

        Assert.Equal(new Rect(0, -10, 260, 20), child.Area); // 300 wide between the anchors, less 40
        // The offsets are the ways from the anchors to the corners. The pivot lies 10 right of the
        // low anchor and 30 above it, and half the height goes below it: 30 - 10 = 20. The right
        // side is at 100 + 10 + 260 = 370 of 400, hence -30.
        Assert.Equal(new Vector2(10, 20), child.OffsetLow);
        Assert.Equal(new Vector2(-30, 40), child.OffsetHigh);

        // The panel's lower left corner is at (100, 470) on the screen.
        Span<Vector3> corners = stackalloc Vector3[4];
        child.GetCorners(corners);
        // The order is lower left, upper left, upper right, lower right. The left side is 100 for
        // the panel, 100 for the anchor and 10 for the place.
        Assert.Equal([new(210, 490, 0), new(210, 510, 0), new(470, 510, 0), new(470, 490, 0)], corners.ToArray());
    }

    [Fact]
    public void Offsets_move_one_corner_and_leave_the_other()
    {
        using var ui = new TestUi();
        var panel = TestUi.Element(ui.Root, 0, 0, 400, 200);
        var child = new Node("Child", panel.Node).Add<UiRect>();
        child.AnchorLow = Vector2.Zero;
        child.AnchorHigh = Vector2.One;

        child.OffsetLow = new Vector2(10, 20);
        child.OffsetHigh = new Vector2(-30, -40);

        // The size is 400 - 10 - 30 by 200 - 20 - 40, measured from a pivot in the middle. That
        // middle lies at (190, 90) in the panel, so Place is (-10, -10) from the panel's middle at
        // (200, 100).
        Assert.Equal(new Rect(-180, -70, 360, 140), child.Area);
        Assert.Equal(new Vector2(10, 20), child.OffsetLow);
        Assert.Equal(new Vector2(-10, -10), child.Place);
    }

    [Fact]
    public void Place_and_position_are_the_same_thing()
    {
        using var ui = new TestUi();
        var rect = TestUi.Element(ui.Root, 100, 50, 40, 20); // seen from the canvas's middle: (-540, 310)

        Assert.Equal(new Vector3(-540, 310, 0), rect.Node.LocalPosition);

        // Place takes over x and y from the node, and the depth of 3 has no part in it. Setting
        // Place afterwards must therefore leave z alone.
        rect.Node.LocalPosition += new Vector3(7, -5, 3);
        Assert.Equal(new Vector2(107, -55), rect.Place);

        rect.Place = new Vector2(0, 0);
        Assert.Equal(new Vector3(-640, 360, 3), rect.Node.LocalPosition);
    }

    [Fact]
    public void Children_follow_a_parent_that_grows()
    {
        using var ui = new TestUi();
        var panel = TestUi.Element(ui.Root, 0, 0, 400, 200);
        var half = new Node("Half", panel.Node).Add<UiRect>();
        (half.AnchorLow, half.AnchorHigh, half.Extra) = (Vector2.Zero, new Vector2(0.5f, 1), Vector2.Zero);
        var corner = new Node("Corner", half.Node).Add<UiRect>();
        (corner.AnchorLow, corner.AnchorHigh, corner.Place) = (Vector2.One, Vector2.One, new Vector2(-10, -10));

        panel.SetWidth(600);
        panel.SetHeight(100);

        // Half of 600 by the full 100. The panel hangs by its upper left corner and grows to the
        // right, so the right edge of the half lies at 300 on the screen, and the corner 10 inside
        // it.
        Assert.Equal(new Rect(-150, -50, 300, 100), half.Area);
        Assert.Equal(new Vector3(290, 710, 0), corner.Node.Position); // right at once
    }

    [Theory]
    [InlineData(false, 10, -10)]  // hangs on the new parent as it did on the old
    [InlineData(true, 60, -40)]   // stays where it is on the screen
    public void Another_parent_keeps_place_or_position(bool keepWorld, float x, float y)
    {
        using var ui = new TestUi();
        var from = TestUi.Element(ui.Root, 100, 50, 200, 200);
        var to = TestUi.Element(ui.Root, 50, 20, 400, 300);
        var child = TestUi.Element(from.Node, 10, 10, 20, 20);

        child.Node.SetParent(to.Node, keepWorld);

        // The child is at (110, 60) on the screen, counted from the upper left. Seen from the new
        // parent at (50, 20) that is 60 to the right and 40 down.
        Assert.Equal(new Vector2(x, y), child.Place);
    }

    [Fact]
    public void A_copy_hangs_on_its_new_parent_like_the_original()
    {
        using var ui = new TestUi();
        var panel = TestUi.Element(ui.Root, 0, 0, 400, 200);
        var original = new Node("Original", panel.Node).Add<UiRect>();
        (original.AnchorLow, original.AnchorHigh) = (Vector2.Zero, Vector2.One);
        (original.Extra, original.Place) = (new Vector2(-20, -20), new Vector2(3, 4));
        var wide = TestUi.Element(ui.Root, 0, 0, 1000, 100);

        var copy = original.Node.Clone(wide.Node).Get<UiRect>()!;

        // The copy keeps anchors and Extra, not the size it had: 1000 - 20 by 100 - 20 under the
        // wider parent.
        Assert.Equal(new Rect(-490, -40, 980, 80), copy.Area);
        Assert.Equal(new Vector2(3, 4), copy.Place);
    }

    [Fact]
    public void Values_that_are_no_numbers_change_nothing()
    {
        using var ui = new TestUi();
        var rect = TestUi.Element(ui.Root, 10, 10, 20, 20);

        rect.Place = new Vector2(float.NaN, 0);
        rect.SetWidth(float.PositiveInfinity);
        rect.OffsetLow = new Vector2(0, float.NaN);

        // A value is refused as a whole: the y of 0 that came with the NaN is not taken either.
        Assert.Equal(new Vector2(10, -10), rect.Place);
        Assert.Equal(new Vector2(20, 20), rect.Extra);
    }

    [Fact]
    public void A_panel_from_a_file_hangs_where_it_is_put()
    {
        using var package = new TestPackage();
        // Extra stands before the anchors and they stand high before low, so the result must not
        // depend on the order in which the file sets the values.
        var template = package.Template("""
            { "components": [ { "type": "UiRect", "Extra": [-100, -20], "AnchorHigh": [1, 1], "AnchorLow": [0, 0] } ],
              "children": [ { "name": "Corner", "position": [0, 0, 5], "components": [
                { "type": "UiRect", "Place": [-10, -10], "Pivot": [1, 1],
                  "AnchorLow": [1, 1], "AnchorHigh": [1, 1], "Extra": [30, 10] } ] } ] }
            """);
        var canvas = new Node("Canvas").Add<Canvas>();
        canvas.FixedScale = 1;

        var panel = template.Clone(canvas.Node);
        package.World.Frame();

        Assert.Equal(new Rect(-590, -350, 1180, 700), panel.Get<UiRect>()!.Area);
        // The panel ends 50 from the right and 10 from the top, at (1230, 710), and the corner
        // lies 10 inside that. The depth of 5 comes from the node's position in the file, while
        // Place decides x and y.
        Assert.Equal(new Vector3(1220, 700, 5), panel.Child(0).Position); // the screen is 1280 x 720
    }
}
