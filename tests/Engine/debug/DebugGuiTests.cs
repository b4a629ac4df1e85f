/*
 * Checks the debug GUI, whose controls are drawn anew by code in each pass. Show hands a drawing
 * action to the Tool component and runs a frame, so the controls are there before a test sends
 * pointer or keys through TestUi. Results are read back as pieces found by their text, or as
 * clicks that Count adds up.
 */
namespace Engine.Tests;

public sealed class DebugGuiTests : IDisposable
{
    /// <summary>
    /// Must stay above _tool: fields are set in this order, and the node needs the world that
    /// TestUi brings.
    /// </summary>
    private readonly TestUi _ui = new();
    private readonly Tool _tool = new Node("Tool").Add<Tool>();
    private int _clicks;

    public void Dispose() => _ui.Dispose();

    [Fact]
    public void A_tool_that_draws_nothing_makes_no_node_and_no_garbage()
    {
        // The first frames may allocate while things are set up; only the 30 after them must stay
        // free of it.
        _ui.Frame(5);

        var before = GC.GetAllocatedBytesForCurrentThread();
        _ui.Frame(30);

        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
        Assert.Equal(["Canvas", "Tool"], World.Running.Roots.Select(root => root.Name));
    }

    [Fact]
    public void Controls_flow_below_the_title_and_go_through_the_matrix()
    {
        Show(() =>
        {
            // Scales first, then shifts: x becomes 2x + 100 and y becomes 2y. Left starts at x =
            // 10 + 6 = 16, so 132, and at y = 20 + 19 + 3 = 42, so 84. Below is as wide as the
            // window allows: 200 - 12 = 188, so 376.
            DebugGui.Matrix = Matrix3x2.CreateScale(2) * Matrix3x2.CreateTranslation(100, 0);
            DebugGui.Window(1, new Rect(10, 20, 200, 100), "Title", () =>
            {
                DebugGui.BeginRow();
                DebugGui.Button("Left", 50);
                DebugGui.Button("Right", 40);
                DebugGui.EndRow();
                DebugGui.Button("Below");
            });
        });

        // A line is 19 high, with 3 to the next; the window keeps 6 free at its sides.
        Assert.Equal(new Rect(132, 84, 100, 38), Piece("Left").Area);
        Assert.Equal(new Rect(238, 84, 80, 38), Piece("Right").Area);
        Assert.Equal(new Rect(132, 128, 376, 38), Piece("Below").Area);
    }

    [Theory]
    [InlineData(20, 30, 1)]
    [InlineData(20, 300, 0)]
    [InlineData(300, 20, 0)]
    public void A_button_is_clicked_when_the_pointer_goes_down_and_up_on_it(float down, float up, int clicks)
    {
        // The button is 100 wide, so 300 is beside it. Count runs in each pass, so a result of 1
        // also shows that a click is reported only once.
        Show(() => Count(DebugGui.Button("Go", 100)));

        _ui.Press(down, 10);
        _ui.Point(up, 10);
        _ui.Lift();
        _ui.Frame(2);

        Assert.Equal(clicks, _clicks);
    }

    [Fact]
    public void A_window_takes_the_pointer_from_all_below_it_and_a_box_does_not()
    {
        var reached = 0;
        // An ordinary button of the UI, below both the window and the box.
        TestUi.Element<Button>(_ui.Root, 0, 0, 600, 100).Clicked.Add(_ => reached++);
        Show(() =>
        {
            Count(DebugGui.Button("Covered", 100));
            DebugGui.Window(1, new Rect(0, 0, 200, 100), "Over", () => { });
            DebugGui.Place(new Rect(300, 0, 200, 100));
            DebugGui.Box("Beside");
        });

        // This point lies on the window, the covered debug button and the UI button; neither
        // button may react.
        _ui.Click(50, 10);
        Assert.Equal((0, 0), (_clicks, reached));

        _ui.Click(350, 10);
        Assert.Equal(1, reached);

        // With nothing drawn the window is gone, and the same point reaches the UI button again.
        Show(null);
        _ui.Click(50, 10);
        Assert.Equal(2, reached);
    }

    [Fact]
    public void A_list_follows_wheel_and_drag_up_to_its_end_and_hides_what_is_outside()
    {
        var position = Vector2.Zero;
        Show(() =>
        {
            DebugGui.BeginScroll(ref position, new Vector2(200, 100));
            for (var i = 0; i < 10; i++)
                Count(DebugGui.Button($"Row {i}"));

            DebugGui.EndScroll();
        });

        // Rows are 22 apart, so the sixth covers 110 to 129, below the 100 that can be seen.
        _ui.Click(50, 120); // where the sixth row would be
        _ui.Press(50, 80);
        _ui.Point(50, 50);
        _ui.Lift();
        // Dragging from 80 to 50 scrolls by 30. The pointer stays on the same row, which moved
        // along with it, yet a drag is no click.
        Assert.Equal((30, 0), (position.Y, _clicks));

        _ui.Front.Input.Wheel = -20;
        _ui.Frame();
        // The content is 217 high and 100 of it shows, so the wheel stops at 117 however far it
        // turns.
        Assert.Equal(117, position.Y); // 10 rows of 19 and 9 gaps of 3
        Assert.Equal(0, Piece("Row 0").Visible.Height);
    }

    [Fact]
    public void A_label_wraps_and_shows_tags_as_they_are()
    {
        const string Text = "<size=200>one</size> two three four five six seven";
        Show(() => DebugGui.Label(Text, 150));

        // Two lines of 13 and 6 of margin; a size tag that took effect would make it far higher.
        Assert.Equal(2 * 13 + 6, Piece(Text).Area.Height);
    }

    [Fact]
    public void A_failure_inside_a_window_leaves_nothing_behind_for_the_next()
    {
        new Node("Next").Add<Tool>().Draws = () => DebugGui.Box("Clean");
        Show(() =>
        {
            // Cleared first, so the action fails in one pass only and leaves a single error line.
            _tool.Draws = null;
            DebugGui.Matrix = Matrix3x2.CreateScale(3);
            DebugGui.Color = Color.Black;
            DebugGui.Window(1, new Rect(50, 50, 100, 100), "Failing", () =>
            {
                DebugGui.BeginRow();
                DebugGui.Place(new Rect(1, 2, 3, 4));
                throw new InvalidOperationException("halfway");
            });
        });

        _ui.ExpectError("halfway");
        // Matrix, place, row and window are all back at their start: the box lies at the top left,
        // as wide as the screen and one line high.
        Assert.Equal(new Rect(0, 0, 1280, 19), Piece("Clean").Visible);
        var labels = new List<Label>();
        Scenes.Find("DebugGui")!.GetAllBelow(labels);
        Assert.Equal(Color.White, labels.Single(label => label.Text == "Clean").Color);
        Assert.Throws<InvalidOperationException>(() => DebugGui.Box("Outside the pass"));
    }

    [Fact]
    public void A_field_has_the_keys_from_a_click_on_it_to_a_click_beside_it()
    {
        var text = "ab";
        Show(() => text = DebugGui.TextField(text, 200));

        _ui.Type("lost");
        // The click puts the cursor behind "ab". Left moves it between the letters, "xy" makes
        // "axyb", and Backspace takes the y. What is typed before this click or after the one
        // outside is ignored.
        _ui.Click(50, 10);
        _ui.Type(Key.Left);
        _ui.Type("xy");
        _ui.Type(Key.Backspace);
        _ui.Click(500, 500);
        _ui.Type("lost");

        Assert.Equal("axb", text);
    }

    /// <summary>
    /// Single also fails when a text is shown twice, so each test needs texts of its own.
    /// </summary>
    private static DebugPiece Piece(string text) => DebugCanvas.Shown.ToArray().Single(piece => piece.Text == text);

    private void Show(Action? draws)
    {
        _tool.Draws = draws;
        _ui.Frame();
    }

    private void Count(bool isClicked) => _clicks += isClicked ? 1 : 0;

    private sealed class Tool : Component, IDebugGui
    {
        public Action? Draws { get; set; }

        public void DrawDebugGui() => Draws?.Invoke();
    }
}
