/*
 * Checks how rows, columns, grids and fitted lists size and place their children. A test builds a
 * layout below ui.Root, lets a frame arrange it and compares the places of the children, often
 * again after a change. Cell makes a child with set widths for a row, Cells lists the children in
 * node order, and UpperLeft gives a child's corner in whole units, right and down.
 */
namespace Engine.Tests;

public class LayoutTests
{
    /// <summary>
    /// At 140 the row has 40 more than its minimum of 100, half of the 80 that lead to the
    /// preferred 180, so each cell gets half of its own difference: 35, 45 and 40. At 220 the spare
    /// 40 is split by the flexible shares 0, 1 and 3 into 0, 10 and 30.
    /// </summary>
    [Theory]
    [InlineData(100, "0..20 30..70 80..100")]   // 100 - 2 gaps of 10 = the minimum of 20 + 40 + 20
    [InlineData(140, "0..35 45..90 100..140")]  // halfway from the minimum to the preferred 50 + 50 + 60
    [InlineData(180, "0..50 60..110 120..180")]
    [InlineData(220, "0..50 60..120 130..220")] // the 40 left over go 1 to 3
    public void A_row_gives_minimum_then_preferred_size_and_shares_the_rest(float width, string expected)
    {
        using var ui = new TestUi();
        var row = TestUi.Element<RowLayout>(ui.Root, 0, 0, width, 50);
        row.Spacing = new Vector2(10, 0);
        Cell(row, 20, 50, 0);
        Cell(row, 40, 50, 1);
        Cell(row, 20, 60, 3);

        ui.Frame();

        Assert.Equal(expected, string.Join(" ", Cells(row).Select(c => $"{c.Place.X:0}..{c.Place.X + c.Area.Width:0}")));
    }

    [Fact]
    public void A_column_places_its_children_inside_the_padding()
    {
        using var ui = new TestUi();
        var column = TestUi.Element<ColumnLayout>(ui.Root, 0, 0, 200, 300);
        column.Padding = new Vector4(10, 20, 30, 40); // left, bottom, right, top
        column.Spacing = new Vector2(0, 5);
        column.Align = TextAlign.BottomRight;
        TestUi.Element(column.Node, 0, 0, 50, 60);
        // A pivot in the middle must not shift the child: the layout places edges, whatever the
        // pivot.
        TestUi.Element(column.Node, 0, 0, 100, 40).Pivot = new Vector2(0.5f, 0.5f);

        // The last child sits on the lower edge, its top at 280 - 40 = 240; the first is above it
        // at 240 - 5 - 60 = 175. Their left edges are 170 - 100 = 70 and 170 - 50 = 120.
        ui.Frame();

        // Lower edge at 280, right edge at 170.
        Assert.Equal([(120, 175), (70, 240)], Cells(column).Select(UpperLeft));
    }

    [Fact]
    public void Inactive_and_ignored_children_take_no_cell()
    {
        using var ui = new TestUi();
        var row = TestUi.Element<RowLayout>(ui.Root, 0, 0, 500, 50);
        var ignored = TestUi.Element<LayoutItem>(row.Node, 333, 0, 40, 40);
        ignored.Ignore = true;
        var hidden = TestUi.Element(row.Node, 0, 0, 40, 40);
        var last = TestUi.Element(row.Node, 0, 0, 40, 40);
        hidden.Node.Active = false;
        ui.Frame();
        Assert.Equal((0, 0), UpperLeft(last));
        Assert.Equal((333, 0), UpperLeft(ignored.Node.Get<UiRect>()!));

        // Both now take a cell of 40 ahead of the last child, which moves to 80; the place of 333
        // no longer counts.
        hidden.Node.Active = true;
        ignored.Ignore = false;
        ui.Frame();
        Assert.Equal((80, 0), UpperLeft(last));
    }

    [Fact]
    public void A_disabled_layout_leaves_its_children_alone()
    {
        using var ui = new TestUi();
        var row = TestUi.Element<RowLayout>(ui.Root, 0, 0, 500, 50);
        var child = TestUi.Element(row.Node, 0, 0, 40, 40);
        ui.Frame();

        row.Enabled = false;
        // Place counts upward, so -5 means 5 down. The new spacing would move things in a working
        // layout; here the child must stay where it was put.
        child.Place = new Vector2(77, -5);
        row.Spacing = new Vector2(50, 0);
        ui.Frame();

        Assert.Equal((77, 5), UpperLeft(child));
    }

    /// <summary>
    /// Cells of 25 x 15 with gaps of 5 repeat every 30 across and 20 down. Four fit into 120, as 4
    /// x 25 + 3 x 5 = 115. From the lower right the block is filled backward, so the odd fifth cell
    /// ends up alone at the top right.
    /// </summary>
    [Theory]
    [InlineData(GridConstraint.Columns, 3, GridAxis.Horizontal, GridCorner.UpperLeft, "0,0 30,0 60,0 0,20 30,20")]
    [InlineData(GridConstraint.Rows, 3, GridAxis.Vertical, GridCorner.UpperLeft, "0,0 0,20 0,40 30,0 30,20")]
    [InlineData(GridConstraint.Flexible, 0, GridAxis.Horizontal, GridCorner.UpperLeft, "0,0 30,0 60,0 90,0 0,20")] // four fit
    [InlineData(GridConstraint.Columns, 2, GridAxis.Horizontal, GridCorner.LowerRight, "30,40 0,40 30,20 0,20 30,0")]
    public void A_grid_fills_line_after_line(GridConstraint constraint, int count, GridAxis axis, GridCorner corner, string expected)
    {
        using var ui = new TestUi();
        var grid = TestUi.Element<GridLayout>(ui.Root, 0, 0, 120, 100);
        (grid.CellSize, grid.Spacing) = (new Vector2(25, 15), new Vector2(5, 5));
        (grid.Constraint, grid.Count, grid.Axis, grid.Corner) = (constraint, count, axis, corner);
        for (var i = 0; i < 5; i++)
            TestUi.Element(grid.Node, 0, 0, 10, 10);

        ui.Frame();

        Assert.Equal(expected, string.Join(" ", Cells(grid).Select(c => $"{c.Place.X:0},{-c.Place.Y:0}")));
    }

    [Fact]
    public void A_list_grows_with_its_texts()
    {
        using var ui = new TestUi();
        var list = TestUi.Element<ColumnLayout>(ui.Root, 0, 0, 45, 0);
        list.Spacing = new Vector2(0, 10);
        list.Node.Add<FitSize>().Height = Fit.Preferred;
        var line = TestUi.Element<Label>(list.Node, 0, 0, 10, 10);
        var item = line.Node.Add<LayoutItem>();
        // The flexible width lets the label take the full 45 of the list, and its wrapped height
        // depends on that width.
        item.Flexible = new Vector2(1, 0);
        line.Style = new TextStyle { Size = 20, Wrap = true };
        line.Text = "One";
        TestUi.Element(list.Node, 0, 0, 30, 30);
        ui.Frame();
        Assert.Equal(60, list.Node.Get<UiRect>()!.Area.Height, 0.01f); // 20 + 10 + 30

        line.Text = "wide wide wide"; // each word fills a line
        // Lays out at once, without a frame. Three lines of 20 plus 10 and 30 make 100, and the
        // second child starts at 60 + 10 = 70.
        list.Node.Get<UiRect>()!.LayOutNow();
        Assert.Equal(100, list.Node.Get<UiRect>()!.Area.Height, 0.01f);
        Assert.Equal((0, 70), UpperLeft(list.Node.Child(1).Get<UiRect>()!));
    }

    [Fact]
    public void Layouts_inside_layouts_hand_their_needs_up()
    {
        using var ui = new TestUi();
        var outer = TestUi.Element<RowLayout>(ui.Root, 0, 0, 500, 100);
        var inner = TestUi.Element<RowLayout>(outer.Node, 0, 0, 10, 10);
        inner.Padding = new Vector4(5, 5, 5, 5);
        TestUi.Element(inner.Node, 0, 0, 40, 40);
        var grown = TestUi.Element(inner.Node, 0, 0, 40, 40);
        var after = TestUi.Element(outer.Node, 0, 0, 20, 20);
        ui.Frame();
        // The inner row needs 5 + 40 + 40 + 5 = 90, which overrules the 10 it was made with.
        // Widening a grandchild by 60 must then reach the outer row and give 150.
        Assert.Equal((90, 0), UpperLeft(after));

        grown.SetWidth(100);
        ui.Frame();
        Assert.Equal((150, 0), UpperLeft(after));
    }

    /// <summary>
    /// Only widths are given; heights stay 0 because the row test looks at horizontal places alone.
    /// </summary>
    private static void Cell(Layout layout, float min, float preferred, float flexible)
    {
        var item = TestUi.Element<LayoutItem>(layout.Node, 0, 0, 10, 10);
        (item.Min, item.Preferred, item.Flexible) = (new Vector2(min, 0), new Vector2(preferred, 0), new Vector2(flexible, 0));
    }

    private static IEnumerable<UiRect> Cells(Layout layout) =>
        Enumerable.Range(0, layout.Node.ChildCount).Select(i => layout.Node.Child(i).Get<UiRect>()!);

    /// <summary>
    /// Offsets count upward, so the upper one is negated to count down. Rounding allows exact
    /// comparison with whole numbers.
    /// </summary>
    private static (int Right, int Down) UpperLeft(UiRect rect) =>
        ((int)MathF.Round(rect.OffsetLow.X), (int)MathF.Round(-rect.OffsetHigh.Y));
}
