/*
 * Checks which nodes a pointer hits and in what order they hear of it. Small components take on
 * pointer interfaces and, by way of Spy, write each call with their node's name to the static
 * Calls list, which the tests compare with the expected sequence. The constructor empties that
 * list; this suffices because xUnit makes a new instance for each test and runs the tests of one
 * class in turn. The last test writes the events of Gestures to the same list.
 */
namespace Engine.Tests;

public class PointerTests
{
    private static readonly List<string> Calls = [];

    public PointerTests() => Calls.Clear();

    private class Spy : Component
    {
        /// <summary>
        /// The node's name comes last, so a test can pick out the calls of one node by the end of
        /// the text.
        /// </summary>
        protected void Note(string call) => Calls.Add($"{call} {Node.Name}");
    }

    private sealed class Hover : Spy, IPointerEntered, IPointerLeft
    {
        public void PointerEntered(PointerData p) => Note("entered");
        public void PointerLeft(PointerData p) => Note("left");
    }

    private sealed class Presses : Spy, IPressed, IReleased
    {
        public void Pressed(PointerData p) => Note("pressed");
        public void Released(PointerData p) => Note("released");
    }

    /// <summary>
    /// Takes no presses, and so shows that a node can be released and clicked without asking for
    /// the press itself.
    /// </summary>
    private sealed class Clicks : Spy, IReleased, IClicked
    {
        public void Released(PointerData p) => Note("released");
        public void Clicked(PointerData p) => Note("clicked");
    }

    /// <summary>
    /// Also hears releases, so on a node that carries Presses as well, one lift leaves two
    /// "released" entries.
    /// </summary>
    private sealed class Drags : Spy, IDragBegan, IDragged, IDragEnded, IReleased
    {
        public void DragBegan(PointerData p) => Note("began");
        public void Dragged(PointerData p) => Note($"dragged {p.Delta.X}");
        public void DragEnded(PointerData p) => Note("ended");
        public void Released(PointerData p) => Note("released");
    }

    private sealed class Drops : Spy, IDropped
    {
        /// <summary>
        /// The name in front is that of the node being dragged; Note adds the one that receives it.
        /// </summary>
        public void Dropped(PointerData p) => Note($"{p.Dragged!.Name} dropped on");
    }

    private sealed class Shrinks : Component, IPressed, IReleased
    {
        public void Pressed(PointerData p) => Node.LocalScale = new(0.9f);
        public void Released(PointerData p) => Node.LocalScale = Vector3.One;
    }

    private sealed class Hole : Component, IPointerFilter
    {
        /// <summary>
        /// Looks at the screen position alone: an element at the left edge and 100 wide takes
        /// pointers only in its right half, and its children are bound by this too.
        /// </summary>
        public bool Takes(Vector2 screen, Camera? camera) => screen.X >= 50;
    }

    [Fact]
    public void Entered_and_left_reach_all_nodes_around_the_hit()
    {
        using var ui = new TestUi();
        var panel = TestUi.Element<Hover>(ui.Root, 0, 0, 200, 200, "panel");
        TestUi.Element<Hover>(panel.Node, 0, 0, 50, 50, "a");
        TestUi.Element<Hover>(panel.Node, 50, 0, 50, 50, "b");
        ui.Frame();

        ui.Point(10, 10);
        // From a to b the pointer stays within the panel, so the panel hears nothing. Entering
        // goes from the outer node inward, leaving from the inner outward.
        ui.Point(60, 10);
        ui.Point(500, 10);

        Assert.Equal(["entered panel", "entered a", "left a", "entered b", "left b", "left panel"], Calls);
    }

    [Fact]
    public void The_nearest_node_that_wants_an_event_gets_it()
    {
        using var ui = new TestUi();
        var button = TestUi.Element<Clicks>(ui.Root, 0, 0, 100, 100, "button");
        TestUi.Element<Hover>(button.Node, 0, 0, 50, 50, "icon");
        ui.Frame();

        // The icon lies on top but wants only hovering, so presses go up to the button. That is
        // why a lift at (90, 90), off the icon, still clicks, while one at (300, 90) only
        // releases.
        ui.Click(10, 10);
        ui.Press(10, 10);
        ui.Point(90, 90); // another part of the button
        ui.Lift();
        ui.Press(10, 10);
        ui.Point(300, 90); // away from it
        ui.Lift();

        // Leaves out the entered and left calls of the icon, which are not the matter here.
        Assert.Equal(
            ["released button", "clicked button", "released button", "clicked button", "released button"],
            Calls.Where(c => c.EndsWith("button")));
    }

    [Fact]
    public void A_button_that_shrinks_away_from_the_pointer_is_still_clicked()
    {
        using var ui = new TestUi();
        var button = TestUi.Element<Clicks>(ui.Root, 0, 0, 100, 100, "button");
        button.Node.Add<Shrinks>();
        ui.Frame();

        // Pressed near the corner that the button draws back from when Shrinks scales it to 0.9;
        // the click must survive although the pointer has not moved.
        ui.Click(95, 95);

        Assert.Equal(["released button", "clicked button"], Calls);
    }

    [Fact]
    public void A_drag_begins_after_ten_pixels_and_takes_the_click()
    {
        using var ui = new TestUi();
        var list = TestUi.Element<Drags>(ui.Root, 0, 0, 500, 500, "list");
        TestUi.Element<Clicks>(list.Node, 0, 0, 100, 100, "row");
        TestUi.Element<Drops>(ui.Root, 600, 0, 100, 100, "bin");
        ui.Frame();

        ui.Press(10, 10);
        // 9 from the press, still short of a drag; the next point is 12 away and starts one. The
        // first delta is nevertheless 3, since it counts from the last position and not from the
        // press.
        ui.Point(19, 10);
        Assert.Empty(Calls);
        ui.Point(22, 10);
        ui.Point(650, 10);
        ui.Lift();

        // The row does not drag, so the list around it does. The row is released as the drag
        // begins and gets no click, and the drop comes before the end.
        Assert.Equal(
            ["began list", "released row", "dragged 3 list", "dragged 628 list", "list dropped on bin", "ended list"], Calls);
    }

    [Fact]
    public void A_card_that_is_pressed_and_dragged_is_released_before_the_drop()
    {
        using var ui = new TestUi();
        var card = TestUi.Element<Drags>(ui.Root, 0, 0, 100, 100, "card");
        card.Node.Add<Presses>();
        TestUi.Element<Drops>(ui.Root, 600, 0, 100, 100, "field");
        ui.Frame();

        // Here the same node is pressed and dragged, so it is not released when the drag begins,
        // as a row inside a list would be, but at the lift.
        ui.Press(10, 10);
        ui.Point(610, 10);
        ui.Lift();

        Assert.Equal(
            ["pressed card", "began card", "dragged 600 card", "released card", "released card", "card dropped on field", "ended card"],
            Calls);
    }

    [Fact]
    public void Whatever_is_drawn_last_is_hit_first()
    {
        using var ui = new TestUi();
        var low = TestUi.Element<Picture>(ui.Root, 0, 0, 100, 100, "low");
        TestUi.Element<Picture>(low.Node, 0, 0, 100, 100, "child");
        TestUi.Element<Picture>(ui.Root, 0, 0, 100, 100, "high");
        var popup = TestUi.Element<Canvas>(low.Node, 0, 0, 100, 100, "popup");
        (popup.OwnOrder, popup.Order) = (true, 5);
        // The veil covers the whole screen above the others but takes no pointer, so it must be
        // missing from the hits.
        var veil = TestUi.Element<Picture>(ui.Root, 0, 0, 1280, 720, "veil");
        veil.TakesPointer = false;
        ui.Frame();

        var hits = new List<Node>();
        // Screen points count from the lower edge, so 700 is 20 below the top of 720. The popup's
        // own order of 5 lifts it over "high" although it hangs below "low"; the rest follow in
        // reverse order of drawing.
        ui.Router.HitAll(new Vector2(50, 700), hits);
        Assert.Equal(["popup", "high", "child", "low"], hits.Select(n => n.Name));

        hits.Clear();
        // With a canvas given, only hits on that canvas are listed.
        ui.Router.HitAll(new Vector2(50, 700), hits, popup);
        Assert.Equal(["popup"], hits.Select(n => n.Name));
    }

    [Fact]
    public void Masks_groups_filters_and_canvases_let_pointers_through()
    {
        using var ui = new TestUi();
        var window = TestUi.Element<AreaMask>(ui.Root, 0, 0, 100, 100, "window");
        TestUi.Element<Picture>(window.Node, 0, 50, 100, 500, "long");
        var group = TestUi.Element<UiGroup>(ui.Root, 200, 0, 100, 100, "group");
        var filter = TestUi.Element<Hole>(ui.Root, 0, 300, 100, 100, "filter");
        TestUi.Element<Picture>(filter.Node, 0, 0, 100, 100, "inside");
        ui.Frame();

        Assert.Equal("long", HitAt(10, 60));
        // The picture reaches from 50 to 550 down, but the mask ends at 100, so 160 lies in the
        // picture and yet is not hit.
        Assert.Null(HitAt(10, 160)); // cut off
        Assert.Equal("group", HitAt(210, 10));
        Assert.Null(HitAt(10, 310)); // the hole
        Assert.Equal("inside", HitAt(60, 310));

        group.TakesPointer = false;
        Assert.Null(HitAt(210, 10));
        ui.Canvas.TakesPointer = false;
        Assert.Null(HitAt(10, 60));

        // Takes positions downward from the top and turns them for HitAll. Only the first hit is
        // named, and null means that nothing takes the pointer.
        string? HitAt(float right, float down)
        {
            var hits = new List<Node>();
            ui.Router.HitAll(new Vector2(right, 720 - down), hits);
            return hits.FirstOrDefault()?.Name;
        }
    }

    [Fact]
    public void Fingers_are_pointers_of_their_own()
    {
        using var ui = new TestUi();
        TestUi.Element<Clicks>(ui.Root, 0, 0, 100, 100, "left");
        TestUi.Element<Clicks>(ui.Root, 200, 0, 100, 100, "right");
        ui.Frame();

        ui.Front.Input.Fingers.Add(new Touch(0, new Vector2(10, 710), default, TouchPhase.Began));
        ui.Front.Input.Fingers.Add(new Touch(1, new Vector2(210, 710), default, TouchPhase.Began));
        ui.Frame();
        Assert.True(ui.Router.IsOverUi(1));

        // The ended finger is still in the list for this frame, which is when its release and
        // click are told. Afterwards it is over nothing, while the other finger keeps its place.
        ui.Front.Input.Fingers[1] = ui.Front.Input.Fingers[1] with { Phase = TouchPhase.Ended };
        ui.Frame();
        Assert.Equal(["released right", "clicked right"], Calls);
        Assert.False(ui.Router.IsOverUi(1));
        Assert.True(ui.Router.IsOverUi(0));
    }

    [Fact]
    public void A_gesture_that_began_on_the_interface_does_not_move_the_map()
    {
        using var ui = new TestUi();
        TestUi.Element<Picture>(ui.Root, 0, 0, 100, 100);
        var camera = new Node("Camera").Add<Camera>();
        camera.IsMain = true;
        var ball = new Node("ball").Add<SphereVolume>();
        (ball.Radius, ball.Node.Position) = (3, new Vector3(0, 0, 10));
        Gestures.Pressed += (node, isDown) => Calls.Add($"{(isDown ? "down" : "up")} {node?.Name}");
        Gestures.DragBegan += node => Calls.Add($"began {node?.Name}");
        Gestures.Dragged += (node, delta) => Calls.Add($"dragged {delta.X}");
        Gestures.DragEnded += node => Calls.Add($"ended {node?.Name}");
        Gestures.Scrolled += (node, steps) => Calls.Add($"scrolled {steps} {node?.Name}");
        ui.Frame();

        // The press lands on the picture, so no node is named and neither the 40 moved nor the
        // wheel brings a DragBegan or Scrolled; the plain movement is still told.
        ui.Press(50, 50);
        ui.Point(90, 50);
        ui.Front.Input.Wheel = 1;
        ui.Frame();
        ui.Lift();
        Assert.Equal(["down ", "dragged 40", "up "], Calls);

        Calls.Clear();
        // The middle of the screen, where the ball stands straight ahead of the camera. A move of
        // 5 is told without a drag; at 15 in total the drag begins, just before its delta of 10.
        ui.Press(640, 360);
        ui.Point(645, 360);
        ui.Point(655, 360);
        ui.Lift();
        ui.Front.Input.Wheel = -2;
        ui.Frame();
        Assert.Equal(["down ball", "dragged 5", "began ball", "dragged 10", "up ball", "ended ball", "scrolled -2 ball"], Calls);
        Assert.Null(Gestures.TouchPosition);
    }
}
