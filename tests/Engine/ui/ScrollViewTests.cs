/*
 * Drives a scroll view of 100 x 100 with a simulated mouse and checks where its content ends up.
 * View builds the scene. A test then sets Position, Place or Extra directly, or sends presses,
 * moves and wheel turns that take effect as frames run, and reads the content's Place back.
 * Place.Y grows as the content moves up, while Position.Y falls from 1 at the top to 0 at the
 * bottom, so the two run against each other.
 */
namespace Engine.Tests;

public class ScrollViewTests
{
    [Fact]
    public void Position_runs_from_left_to_right_and_from_bottom_to_top()
    {
        using var ui = new TestUi();
        var view = View(ui, 300, 500);
        Assert.Equal(new Vector2(0, 1), view.Position);

        // Place becomes a share of what sticks out: 50 / 200 = 0.25 across, and 1 - 100 / 400 =
        // 0.75 down, since 1 is the top.
        view.Content!.Place = new Vector2(-50, 100); // of 200 and 400 that stick out
        Assert.Equal(new Vector2(0.25f, 0.75f), view.Position);

        view.Position = new Vector2(1, 0);
        Assert.Equal(new Vector2(-200, 400), view.Content.Place);

        view.Content.Extra = new Vector2(50, 100); // nothing sticks out
        Assert.Equal(Vector2.Zero, view.Position);
    }

    [Fact]
    public void Moved_comes_before_changed_and_only_after_a_movement()
    {
        using var ui = new TestUi();
        var view = View(ui, 100, 500);
        var calls = new List<string>();
        view.Moved += () => calls.Add("moved");
        view.Changed.Add(p => calls.Add($"changed {p.Y}"));
        ui.Frame(3);
        Assert.Empty(calls);

        view.Position = new Vector2(0, 0.5f);
        ui.Frame(3);
        Assert.Equal(["moved", "changed 0.5"], calls);

        calls.Clear();
        // With no listener left in Changed, the new height must still raise Moved, so content that
        // is resized counts as a movement too.
        view.Changed.Clear();
        view.Content!.SetHeight(600);
        ui.Frame(3);
        Assert.Equal(["moved"], calls);
    }

    [Fact]
    public void A_drag_moves_the_content_with_the_finger()
    {
        using var ui = new TestUi();
        var view = View(ui, 300, 500);
        view.Horizontal = false;
        view.Kind = ScrollKind.Clamped;

        ui.Press(50, 90);
        ui.Point(50, 50);
        // The finger went up 40 pixels, from 90 to 50, and the content follows by 40 - 10 = 30.
        // The next point adds its 5 in full, and its way to the side is lost because Horizontal is
        // off.
        Assert.Equal(new Vector2(0, 30), view.Content!.Place); // the first 10 pixels only begin the drag
        ui.Point(20, 45);
        Assert.Equal(new Vector2(0, 35), view.Content.Place);

        ui.Point(30, 700);
        Assert.Equal(new Vector2(0, 0), view.Content.Place); // it stops at its end
    }

    [Fact]
    public void An_elastic_list_yields_less_and_less_and_springs_back()
    {
        using var ui = new TestUi();
        var view = View(ui, 100, 500);

        // Kind is not set here, so this test rests on the elastic behaviour being the default. The
        // pull goes down from the top end, which makes Place.Y negative, hence the minus signs
        // below.
        ui.Press(50, 10);
        ui.Point(50, 60);
        var near = -view.Content!.Place.Y;
        ui.Point(50, 700);
        var far = -view.Content.Place.Y;
        Assert.InRange(near, 5, 49);
        Assert.InRange(far, near, 99); // less than the view is high
        Assert.True(view.Position.Y > 1);

        ui.Lift();
        ui.Frame(60);
        Assert.Equal(0, view.Content.Place.Y, 0.01f);
    }

    [Fact]
    public void A_flung_list_rolls_out_until_it_is_held()
    {
        using var ui = new TestUi();
        // The content is made very long to leave the fling room to roll.
        var view = View(ui, 100, 100_000);

        Fling();
        var lifted = view.Content!.Place.Y;
        ui.Frame(5);
        var rolled = view.Content.Place.Y;
        Assert.True(rolled > lifted + 20);

        ui.Press(50, 50);
        var held = view.Content.Place.Y;
        ui.Frame(5);
        Assert.Equal(held, view.Content.Place.Y);
        ui.Lift();

        Fling();
        ui.Frame(600);
        var end = view.Content.Place.Y;
        ui.Frame(10);
        Assert.Equal(end, view.Content.Place.Y);

        void Fling()
        {
            // Goes up through 80, 60, 40 and 20 in a frame each and lifts at once, so the view
            // still has a speed to roll on with.
            ui.Press(50, 90);
            for (var down = 80; down > 0; down -= 20)
                ui.Point(50, down);

            ui.Lift();
        }
    }

    [Fact]
    public void Wheel_and_bar_move_the_content()
    {
        using var ui = new TestUi();
        var view = View(ui, 100, 500);
        var track = TestUi.Element<ScrollBar>(ui.Root, 200, 0, 20, 100);
        track.Target = TestUi.Element<Picture>(track.Node, 0, 0, 20, 0);
        track.Target.Node.Get<UiRect>()!.Extra = new Vector2(20, 0);
        view.VerticalBar = track;
        ui.Frame(2);
        Assert.Equal((1, 0.2f), (track.Value, track.Size));

        // Input.Mouse counts from the lower edge, so 700 is 20 below the top and inside the view.
        // One wheel step moves the content by 60, and the bar follows to 1 - 60 / 400 = 0.85.
        ui.Front.Input.Mouse = new Vector2(50, 700);
        ui.Front.Input.Wheel = -1;
        ui.Frame(2);
        Assert.Equal(60, view.Content!.Place.Y);
        Assert.Equal(0.85f, track.Value, 0.0001f);

        ui.Press(210, 95); // below the handle, which jumps there
        Assert.Equal(0, track.Value);
        Assert.Equal(400, view.Content.Place.Y);
    }

    /// <summary>A view of 100 x 100 in the corner, on a content of the given size.</summary>
    private static ScrollView View(TestUi ui, float width, float height)
    {
        // The content hangs by its upper left corner, so a Place of zero is the start of the list.
        var view = TestUi.Element<ScrollView>(ui.Root, 0, 0, 100, 100);
        (view.Horizontal, view.Vertical) = (true, true);
        view.Content = TestUi.Element(view.Node, 0, 0, width, height, "Content");
        ui.Frame(2);
        return view;
    }
}
