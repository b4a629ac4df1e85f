/*
 * Tests how pointer input becomes clicks, double clicks, long presses and drags, and how methods
 * named in templates are called. Button makes a trigger whose listeners write to _calls, and the
 * tests compare this log with an expected order. Time moves only with frames of 0.033 s, and a
 * click takes two, which gives the moments noted in the tests. The click lock, the global listener
 * and the guide callback are shared between triggers, so Dispose resets them.
 */
namespace Game.Tests;

public class UIEventTriggerTests : WidgetTest
{
    private readonly List<string> _calls = [];

    public override void Dispose()
    {
        UIEventTrigger.LockOnClick = false;
        UIEventTrigger.OnClickEvent = null;
        GameGuideData.Instance.clickUICallBack = null;
        base.Dispose();
    }

    private UIEventTrigger Button(string name, float right = 0)
    {
        // Get returns the trigger of the node and attaches one where there is none.
        var trigger = UIEventTrigger.Get(Square(right, 0));
        trigger.Node.Name = name;
        trigger.onClickOnce += go => _calls.Add(go.Name);
        trigger.onClickDouble += go => _calls.Add($"{go.Name} twice");
        Frame();
        return trigger;
    }

    [Fact]
    public void A_second_button_is_quiet_for_a_moment()
    {
        var (a, b, free) = (Button("a"), Button("b", 200), Button("free", 400));
        free.AllowFastClick(true);
        GameGuideData.Instance.clickUICallBack = go => _calls.Add($"tutorial {go?.Name}");

        Click(a.Node);    // accepted with the lift, at 0
        Click(free.Node); // at 0.066: two at once
        Frame(2);
        Click(free.Node); // at 0.2
        Click(b.Node);    // at 0.264
        Frame();
        Click(b.Node);    // at 0.363

        // The buttons free and b are each clicked twice, and one click of each gets through. The
        // guide callback follows the listener of the button.
        Assert.Equal(["a", "tutorial a", "free", "tutorial free", "b", "tutorial b"], _calls);
    }

    [Fact]
    public void Nobody_but_the_listener_of_all_clicks_hears_of_locked_ones()
    {
        var a = Button("a");
        UIEventTrigger.OnClickEvent = go => _calls.Add($"any {go.Name}");
        UIEventTrigger.LockOnClick = true;

        Click(a.Node);

        Assert.Equal(["any a"], _calls);
    }

    [Theory]
    [InlineData(0, "a")]        // one click
    [InlineData(3, "a twice")]  // the second after 0.165 s
    [InlineData(10, "a a")]     // after 0.396 s
    public void Double_clicks_are_told_from_two_clicks(int framesBetween, string expected)
    {
        var a = Button("a");
        a.useDoubleClick = true;

        Click(a.Node);
        if (framesBetween > 0)
        {
            Frame(framesBetween);
            Click(a.Node);
        }

        // A single click is held back until no second can follow, so 12 frames (0.396 s) must pass
        // before it is in the log. With 3 frames between, the second click comes (3 + 2) * 0.033 =
        // 0.165 s after the first and the two are joined; with 10 it comes too late.
        Frame(12);
        Assert.Equal(expected, string.Join(' ', _calls));
    }

    [Fact]
    public void A_held_card_repeats_its_press_and_is_long_pressed_once()
    {
        var card = UIEventTriggerT.Get(Square(0, 0));
        card.onLongPress += _ => _calls.Add("long");
        card.onLongContinuousPress += _ => _calls.Add("again");
        card.onUp += _ => _calls.Add("up");
        Frame();

        Press(card.Node);
        // The repeating press fires at once on the press, not after a first interval.
        Assert.Equal(["again"], _calls);
        Frame(29);
        Assert.Equal(["again", "long", "again", "again", "again", "again"], _calls);

        _calls.Clear();
        // The pointer stays down, but switching the node off ends the hold. The log was cleared
        // before, so even an "up" caused by this would show.
        card.Node.Active = false;
        card.Node.Active = true;
        Frame(10);
        Assert.Empty(_calls); // nobody holds it any more
    }

    [Fact]
    public void A_dragged_card_is_not_held()
    {
        var card = UIEventTriggerT.Get(Square(0, 0));
        card.onBeginDrag += (_, _) => _calls.Add("began");
        card.onDrag += (_, p) => _calls.Add($"by {p.Delta.X}");
        card.onEndDrag += (_, _) => _calls.Add("ended");
        card.onLongPress += _ => _calls.Add("long");
        Frame();

        Press(card.Node);
        Front.Input.Mouse += new Vector2(30, 0);
        Frame(10);
        Lift();

        // The movement is reported once although ten frames pass, since the pointer rests after
        // the first. The long press must not fire during a drag.
        Assert.Equal(["began", "by 30", "ended"], _calls);
    }

    private sealed class Panel : Component
    {
        /// <summary>
        /// Open adds one, while the methods that must not be called set -1000, so a single wrong
        /// call spoils the count.
        /// </summary>
        public int Opened;

        public void Open() => Opened++;
        public void GetReady() => Opened = -1000;
        public void Fail() => throw new InvalidOperationException("broken panel");
        private void Hidden() => Opened = -1000;
    }

    [Fact]
    public void Templates_name_the_methods_that_an_event_calls()
    {
        var a = Button("a");
        var panel = Root.Add<Panel>();
        string[] names = ["Open", "Missing", "Destroy", "GetReady", "Hidden", "Fail", "Panel/Open"];
        // One bit for each event type. Up is left out, so its template below must stay silent
        // during the click.
        a.uiEventType = 1 << (int)UIEventTriggerType.Down;
        var calls = names.Select(name => new EventCallBackClass { behaviour = panel, eventName = name });
        a.triggerEventList =
        [
            new() { uiEventType = UIEventTriggerType.Down, eventTriggerList = [new(), .. calls] },
            new() { uiEventType = UIEventTriggerType.Up, eventTriggerList = [new() { behaviour = panel, eventName = "Open" }] },
        ];

        Click(a.Node);

        // The two calls come from "Open" and "Panel/Open". The latter stands after Fail, so an
        // exception in one entry does not stop the next, and the empty entry in front is skipped.
        Assert.Equal(2, panel.Opened);
        foreach (var refused in (string[])["Panel.Missing", "Panel.Destroy", "Panel.GetReady", "Panel.Hidden", "broken panel"])
            ExpectError(refused);

        // The offered methods follow the same rule as the calls: Destroy, GetReady and Hidden are
        // missing. Fail is listed, as it is refused by nothing but its own exception.
        var offered = DelegateEventEditor.GetMethods(Root).Where(method => method.behaviour == panel);
        Assert.Equal(["Open", "Fail"], offered.Select(method => method.eventName));
    }

    [Fact]
    public void A_held_element_leaves_the_drag_to_its_list_whose_template_hears_of_the_end()
    {
        var list = UIEventTriggerT.Get(Element(Root, 0, 0, 300, 300));
        var panel = list.Node.Add<Panel>();
        list.uiEventType = 1 << (int)UIEventTriggerTType.OnEndDrag;
        list.triggerEventList =
            [new() { uiEventType = UIEventTriggerTType.OnEndDrag, eventTriggerList = [new() { behaviour = panel, eventName = "Open" }] }];
        var card = Element(list.Node, 0, 0, 100, 100);
        card.Add<Picture>();
        // A repeated Get must not attach a second trigger.
        Assert.Same(UIEventTriggerNoDrag.Get(card), UIEventTriggerNoDrag.Get(card));
        Frame();

        Press(card);
        Front.Input.Mouse += new Vector2(30, 0);
        Frame(2);
        // The drag that starts on the card goes to the list, whose template is bound to the end
        // and so waits for the lift.
        Assert.Equal(0, panel.Opened);

        Lift();
        Assert.Equal(1, panel.Opened);
    }

    [Fact]
    public void A_tap_over_the_interface_is_known()
    {
        var square = Square(0, 0);
        // Mouse y counts upwards, so 700 of 720 lies near the top edge, inside the square at the
        // left; x 500 in the second check lies beside it.
        Front.Input.Mouse = new Vector2(50, 700);
        Frame();
        Assert.True(ClickIsOverUI.Instance.IsPointerOverUIObject());
        Assert.False(ClickIsOverUI.Instance.IsPointerOverUIObject(Root.Get<Canvas>(), new Vector2(500, 700)));

        square.Get<Picture>()!.TakesPointer = false;
        Assert.False(ClickIsOverUI.Instance.IsPointerOverUIObject());
        Root.Get<PointerRouter>()!.Enabled = false;
        Assert.False(ClickIsOverUI.Instance.IsPointerOverUIObject());
    }
}
