/*
 * Checks the tween that reads its values from curves: its delay and end, the axes it leaves alone,
 * its callbacks and what it does to its element. Curve puts one on a square at 30, 40, and a test
 * sets the curves it needs before Begin. Begin already takes the first step of 0.033 s, so a count
 * of frames is always one behind the steps taken.
 */
namespace Game.Tests;

public sealed class UITweenCurveTests : WidgetTest
{
    private const float Step = Clock.StepLength;

    // 100 a second.
    private static Curve Line => new(new(0, 0, 100, 100), new(10, 1000, 100, 100));

    private UITweenCurve Curve(UITweenType type, float total, float delay = 0)
    {
        var curve = Square(30, 40).Add<UITweenCurve>();
        curve.uiTweenType = type;
        curve.totalTime = total;
        curve.delayTime = delay;
        return curve;
    }

    private static Vector2 PlaceOf(Component curve) => curve.Node.Get<UiRect>()!.Place;

    [Fact]
    public void It_waits_moves_and_finishes_without_a_last_value()
    {
        var curve = Curve(UITweenType.MoveX, total: 0.1f, delay: 0.1f);
        curve.curveX = Line;
        curve.isRelativelyMove = true;
        var places = new List<float>();

        // Three steps reach 0.099 s, just inside the delay. The fourth is 0.032 s past it and adds
        // 3.2 to the starting 30. The sixth adds 9.8, and the seventh is beyond the total, so the
        // place stays at 39.8 and never becomes 40.
        curve.Begin();
        for (var i = 0; i < 7; i++)
        {
            places.Add(MathF.Round(PlaceOf(curve).X, 1));
            Frame();
        }

        // The first step comes with the beginning; the seventh reaches 0.231 s.
        Assert.Equal([30, 30, 30, 33.2f, 36.5f, 39.8f, 39.8f], places);
        Assert.Equal(-40, PlaceOf(curve).Y);
        Assert.False(curve.isStart);
    }

    [Fact]
    public void An_axis_without_a_curve_stays_as_it_is()
    {
        var curve = Curve(UITweenType.Scale, total: -1);
        curve.Node.LocalScale = new Vector3(2, 3, 4);
        curve.curveY = Line;

        // Both methods take a time and work without Begin. At 0.05 s the line gives 5 and at 0.5 s
        // it gives 50, set outright because the move is not relative; the axes without a curve
        // keep 2, 4 and 30.
        curve.Scale(0.05f);
        curve.MovePosition(0.5f);

        Assert.Equal(0, Vector3.Distance(new Vector3(2, 5, 4), curve.Node.LocalScale), 0.001f);
        Assert.Equal(0, Vector2.Distance(new Vector2(30, 50), PlaceOf(curve)), 0.001f);
    }

    [Theory]
    [InlineData(false, 0.25f, 1)]
    [InlineData(true, 1, 0.25f)]
    public void It_fades_the_picture_or_the_group(bool usesGroup, float picture, float group)
    {
        var curve = Curve(UITweenType.Alpha, total: 1);
        curve.Node.Add<UiGroup>();
        curve.curveX = new Curve(new CurveKey(0, 0.25f));
        curve.isUseAlphaGroup = usesGroup;

        curve.Begin();

        Assert.Equal((picture, group), (curve.Node.Get<Picture>()!.Color.A, curve.Node.Get<UiGroup>()!.Alpha));
    }

    [Fact]
    public void A_finish_callback_may_begin_it_anew()
    {
        var curve = Curve(UITweenType.Text, total: 0.09f);
        curve.eventOnFinishCallBackClassList.Add(new EventCallBackClass { behaviour = curve, eventName = "Begin" });

        // The third step, at 0.099 s, passes the total and calls Begin from within the finish. The
        // new run must survive what is left of that finish, with just its own first step counted.
        curve.Begin();
        Frame(2);

        Assert.Equal((true, Step), (curve.isStart, curve.currentTime));
    }

    [Fact]
    public void Two_kinds_end_their_element_and_a_hidden_one_begins_again_when_shown()
    {
        var hidden = Curve(UITweenType.Active, total: 0.09f);
        var destroyed = Curve(UITweenType.Destroy, total: 0.09f);
        hidden.enableStart = true;
        hidden.Begin();
        destroyed.Begin();
        Frame(2);
        Assert.Equal((false, false), (hidden.Node.Active, destroyed.Exists()));

        // Begin does nothing on an inactive element. Showing it is what starts the run, through
        // enableStart, and the first step is taken without waiting for a frame.
        hidden.Begin();
        Assert.False(hidden.isStart);

        hidden.Node.Active = true;
        Assert.Equal((true, Step), (hidden.isStart, hidden.currentTime));
    }

    [Fact]
    public void The_total_time_of_an_element_is_that_of_its_longest_curve()
    {
        // The delay counts: 1 + 0.75 is longer than the 1.5 of the second curve.
        var node = Curve(UITweenType.Alpha, total: 1, delay: 0.75f).Node;
        node.Add<UITweenCurve>().totalTime = 1.5f;

        Assert.Equal(1.75f, Utility.GetUITweenCurveTotalTime(node));
        Assert.Equal(0, Utility.GetUITweenCurveTotalTime(null));
    }
}
