/*
 * Tests a list that shows many data with few items by moving those that leave the view to the
 * other side. List builds the view, content, layout and item pool; Filled also sets the amount,
 * initialises and clears the record of callbacks. Scroll then moves the content and runs a frame,
 * so _told holds just what that move caused. The callback names each item after its index, and
 * AssertRight uses these names to compare the items with their places.
 */
namespace Game.Tests;

public class UIInfinityGridTests : WidgetTest
{
    /// <summary>
    /// The indices passed to the callback, in order of the calls.
    /// </summary>
    private readonly List<int> _told = [];

    /// <summary>A view of 300 x 300 on cells of 100 x 100 with gaps of 10.</summary>
    private UIInfinityGrid List(int items, int inLine, bool isVertical = true)
    {
        var view = Element(Root, 0, 0, 300, 300);
        view.Add<AreaMask>();
        var scroll = view.Add<ScrollView>();
        (scroll.Vertical, scroll.Horizontal, scroll.Kind) = (isVertical, !isVertical, ScrollKind.Clamped);
        var content = Element(view, 0, 0, 300, 300);
        scroll.Content = content.Get<UiRect>();

        var grid = content.Add<GridLayout>();
        (grid.CellSize, grid.Spacing, grid.Count) = (new Vector2(100), new Vector2(10), inLine);
        grid.Constraint = isVertical ? GridConstraint.Columns : GridConstraint.Rows;
        grid.Axis = isVertical ? GridAxis.Horizontal : GridAxis.Vertical;
        // The content grows along the scrolling axis alone; the other side keeps its 300.
        var fit = content.Add<FitSize>();
        (fit.Width, fit.Height) = isVertical ? (Fit.Off, Fit.Preferred) : (Fit.Preferred, Fit.Off);
        for (var i = 0; i < items; i++)
            Element(content, 0, 0, 100, 100).Add<Picture>();

        // Added last, when the layout and the pooled children are already in place.
        var list = content.Add<UIInfinityGrid>();
        list.minAmount = items;
        list.updateChildrenCallback = (index, item) =>
        {
            _told.Add(index);
            item.Name = $"{index}";
        };
        return list;
    }

    private UIInfinityGrid Filled(int items, int inLine, int amount, bool isVertical = true)
    {
        var list = List(items, inLine, isVertical);
        // The amount has to be known before the list is initialised; the two frames let the layout
        // settle.
        list.SetAmount(amount);
        list.FastInit();
        Frame(2);
        _told.Clear();
        return list;
    }

    private void Scroll(UIInfinityGrid list, float to)
    {
        _told.Clear();
        var content = list.Node.Get<UiRect>()!;
        var isVertical = list.Node.Get<GridLayout>()!.Constraint == GridConstraint.Columns;
        // Content moves up (positive y) to show later rows, but left (negative x) to show later
        // columns.
        content.Place = isVertical ? new Vector2(0, to) : new Vector2(-to, 0);
        Frame();
    }

    /// <summary>Every place in the view shows the data that belong there, and nothing else is on.</summary>
    private static void AssertRight(UIInfinityGrid list, int amount)
    {
        // Meant for vertical lists: it reads the y position and counts index / inLine as the row.
        var inLine = list.Node.Get<GridLayout>()!.Count;
        var from = list.Node.Get<UiRect>()!.Place.Y;
        var shown = new List<string>();
        for (var i = 0; i < list.Node.ChildCount; i++)
        {
            var item = list.Node.Child(i);
            if (!item.Active)
                continue;

            shown.Add(item.Name);
            var index = int.Parse(item.Name);
            Assert.InRange(index, 0, amount - 1);
            // The step is 110, a cell of 100 plus a gap of 10: with three in a line, index 7
            // belongs at (110, -220).
            Assert.Equal(new Vector2(index % inLine * 110, index / inLine * -110), item.Get<UiRect>()!.Place);
        }

        for (var line = (int)((from + 10) / 110); line * 110 < from + 300; line++)
        {
            for (var index = line * inLine; index < Math.Min((line + 1) * inLine, amount); index++)
                Assert.Contains($"{index}", shown);
        }
    }

    [Fact]
    public void Init_fills_all_items_one_frame_later()
    {
        var list = List(12, 3);
        list.SetAmount(5);
        list.Init();
        Assert.Empty(_told);

        Frame(2);

        // The callback also hears of indices 5 to 11, which have no data; AssertRight proves that
        // their items are switched off.
        Assert.Equal([0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11], _told);
        AssertRight(list, 5);
        Assert.Equal(210, list.Node.Get<UiRect>()!.Area.Height); // two of the four rows
    }

    [Fact]
    public void A_row_that_has_left_the_view_is_filled_anew_on_the_other_side()
    {
        var list = Filled(15, 3, 16);

        Scroll(list, 99); // a last line of pixels is still to be seen
        Assert.Empty(_told);
        Scroll(list, 100);
        // Row 0 moves to the free place below row 4. Only 15 has data, yet the whole row is told.
        Assert.Equal([15, 16, 17], _told);
        AssertRight(list, 16);

        Scroll(list, 130);
        Scroll(list, 80);
        // On the way back the row is filled from its last item to its first.
        Assert.Equal([2, 1, 0], _told);
        AssertRight(list, 16);
    }

    [Fact]
    public void A_list_that_scrolls_sideways_hears_of_real_data_only()
    {
        var list = Filled(10, 2, 11, isVertical: false);

        Scroll(list, 100);
        // Unlike the vertical list, index 11, beyond the data, is not told. Index 10 opens column
        // 5, at 5 * 110 = 550.
        Assert.Equal([10], _told);
        Assert.Equal(new Vector2(550, 0), list.Node.Find("10")!.Get<UiRect>()!.Place);

        Scroll(list, 0);
        Assert.Equal([1, 0], _told);
    }

    [Fact]
    public void Ten_thousand_rows_are_at_hand_at_once()
    {
        var list = Filled(15, 3, 30_000);

        Scroll(list, 9_999 * 110 + 100 - 300); // flung to the end
        AssertRight(list, 30_000);
        // A jump over thousands of rows fills each pooled item once, not once per row passed.
        Assert.Equal(15, _told.Count);

        Scroll(list, 0);
        AssertRight(list, 30_000);
        Assert.Equal(15, list.Node.ChildCount);
    }

    [Fact]
    public void No_frame_of_a_fling_shows_a_gap()
    {
        var list = Filled(15, 3, 30_000);
        list.Node.Parent!.Get<ScrollView>()!.Kind = ScrollKind.Elastic;

        for (var swipe = 0; swipe < 3; swipe++)
        {
            Press(list.Node.Parent);
            for (var i = 0; i < 3; i++)
                MoveUp(180);

            Lift();
            // The check comes before Frame in each round, so the state right after the lift is
            // tested too.
            for (var i = 0; i < 20; i++, Frame())
                AssertRight(list, 30_000);
        }

        // The drags add up to at most 3 * 3 * 180 = 1620 pixels, so inertia must have done the
        // rest.
        Assert.True(list.Node.Get<UiRect>()!.Place.Y > 5000);

        void MoveUp(float pixels)
        {
            Front.Input.Mouse += new Vector2(0, pixels);
            Frame();
            AssertRight(list, 30_000);
        }
    }

    [Theory]
    [InlineData(27, 680)] // by a row
    [InlineData(20, 460)] // by any number
    public void A_shorter_list_ends_where_the_view_ends(int amount, float expected)
    {
        var list = Filled(15, 3, 30);
        // The end of ten rows: 1100 - 10 - 300 = 790. With 27 data nine rows remain, 980 - 300 =
        // 680; with 20 there are seven, 760 - 300 = 460.
        Scroll(list, 10 * 110 - 10 - 300);

        list.SetAmount(amount);
        list.ForceUpdateChildren();
        // The content is already pulled back before a frame runs, and the frames below must not
        // move it again.
        Assert.Equal(expected, list.Node.Get<UiRect>()!.Place.Y);
        Frame(10);

        Assert.Equal(expected, list.Node.Get<UiRect>()!.Place.Y);
        AssertRight(list, amount);
    }

    [Fact]
    public void A_list_can_grow_from_a_few_data_to_many_and_be_reset()
    {
        var list = Filled(15, 3, 4);
        // With 4 data most items were off; they have to come back when the amount grows.
        list.SetAmount(60);
        list.ForceUpdateChildren();
        Scroll(list, 20 * 110 - 10 - 300);
        AssertRight(list, 60);

        list.ResetUI();
        list.SetAmount(60);
        // Initialising a second time must not make a later scroll fill the same items twice.
        list.FastInit();
        _told.Clear();
        Scroll(list, 100);
        Assert.Equal([15, 16, 17], _told); // told once
        AssertRight(list, 60);
    }

    [Fact]
    public void A_warm_fling_allocates_nothing()
    {
        var list = Filled(15, 3, 30_000);
        // The usual callback builds strings and extends a list, which would count as allocation.
        list.updateChildrenCallback = (_, _) => { };
        var content = list.Node.Get<UiRect>()!;
        Fling(1000); // the game around it gets warm too
        var before = GC.GetAllocatedBytesForCurrentThread();
        Fling(300);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void Fling(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                // More than one row of 110 per frame, so items are recycled in each. 1300 frames
                // make 221,000 pixels, well short of the 1,100,000 of the content.
                content.Place += new Vector2(0, 170);
                Frame();
            }
        }
    }
}
