/*
 * Checks the tween that is driven by a description: start, end, delay, loops, callbacks, chains
 * and copies. Tween puts one on a fresh square, and the tests fill in its description before
 * Begin, then let frames pass and read the element. Most runs last 0.33 s, which is ten frames of
 * 0.033 s, so five frames show the middle. To see the end the tests take eleven, one to spare for
 * rounding.
 */
namespace Game.Tests;

public class UITweenTests : WidgetTest
{
    private UITween Tween(UITweenType type, float duration = 0.33f)
    {
        var tween = Square(0, 0).Add<UITween>();
        tween.uiTweenClass = new UITweenClass { uiTweenType = type, duration = duration };
        return tween;
    }

    private static Vector2 PlaceOf(UITween tween) => tween.Node.Get<UiRect>()!.Place;

    [Fact]
    public void A_tween_goes_from_its_start_to_its_end_and_back()
    {
        var tween = Tween(UITweenType.MovePosition);
        tween.SetVectorFromTo(new Vector3(100, 0, 0), new Vector3(200, -100, 0));

        // Begin puts the element at the start value at once, before any frame. The backward run
        // needs no new values; it uses the same pair the other way round.
        tween.Begin();
        Assert.Equal(new Vector2(100, 0), PlaceOf(tween));
        Frame(5);
        Assert.Equal(150, PlaceOf(tween).X, 0.001f);
        Assert.Equal(-50, PlaceOf(tween).Y, 0.001f);
        Frame(6);
        Assert.Equal((new Vector2(200, -100), false), (PlaceOf(tween), tween.IsPlaying));

        tween.ReverseBegin();
        Frame(11);
        Assert.Equal(new Vector2(100, 0), PlaceOf(tween));
    }

    [Fact]
    public void Without_a_start_it_begins_where_the_element_is_after_the_delay()
    {
        var tween = Tween(UITweenType.MoveX);
        tween.uiTweenClass!.isUseFrom = false;
        tween.SetFloatFromTo(0, 100);
        tween.SetDelay(0.165f);

        // The delay of 0.165 s takes five frames, and the element is moved during it. The start is
        // read only afterwards, so the other five frames go halfway from 50 to 100, which is 75.
        // The 0 given as start is ignored, and Y is left alone.
        tween.Begin();
        tween.Node.Get<UiRect>()!.Place = new Vector2(50, -20);
        Frame(10);

        Assert.Equal(75, PlaceOf(tween).X, 0.1f);
        Assert.Equal(-20, PlaceOf(tween).Y);
    }

    [Fact]
    public void Each_type_changes_what_it_names()
    {
        var node = Square(0, 0);
        var slider = node.Add<Slider>();
        var group = node.Add<UiGroup>();
        var picture = node.Get<Picture>()!;

        Play(new() { uiTweenType = UITweenType.Alpha, toFloat = 0.25f });
        Play(new() { uiTweenType = UITweenType.Alpha, toFloat = 0.5f, isUseAlphaGroup = true });
        Play(new() { uiTweenType = UITweenType.FillAmount, toFloat = 0.75f });
        Play(new() { uiTweenType = UITweenType.Slider, toFloat = 0.4f });
        Play(new() { uiTweenType = UITweenType.Scale, toVector3 = new Vector3(2) });
        Play(new() { uiTweenType = UITweenType.SizeDelta, toVector3 = new Vector3(30, 40, 0) });
        // Stopped halfway on purpose: from 350 to 10 degrees the shorter way crosses 0 after five
        // frames, while the longer way would stand at 180.
        Play(
            new() { uiTweenType = UITweenType.Rotation, fromVector3 = new Vector3(0, 0, 350), toVector3 = new Vector3(0, 0, 10) },
            frames: 5);

        Assert.Equal((0.25f, 0.5f), (picture.Color.A, group.Alpha));
        Assert.Equal((0.75f, PictureKind.Filled), (picture.Fill, picture.Kind));
        Assert.Equal(0.4f, slider.Value);
        Assert.Equal((new Vector3(2), 30, 40), (node.LocalScale, node.Get<UiRect>()!.Area.Width, node.Get<UiRect>()!.Area.Height));
        Assert.True(node.LocalAngles.Z is < 0.01f or > 359.99f); // by the shorter way

        // Every call adds another tween to the same node, so the checks at the end also show that
        // a later type left the results of the earlier ones alone.
        void Play(UITweenClass what, int frames = 11)
        {
            var tween = node.Add<UITween>();
            tween.uiTweenClass = what;
            what.duration = 0.33f;
            tween.Begin();
            Frame(frames);
        }
    }

    [Fact]
    public void A_tween_that_has_nothing_to_change_does_not_play()
    {
        var bare = new Node("Bare", Root).Add<UITween>();
        bare.Begin();
        Assert.False(bare.IsPlaying);

        // Now there is a description, but it asks for a group and the node has none.
        bare.uiTweenClass = new UITweenClass { uiTweenType = UITweenType.Alpha, isUseAlphaGroup = true };
        bare.Begin();
        Assert.False(bare.IsPlaying);
    }

    [Fact]
    public void Pushed_again_and_again_an_element_stays_in_its_place()
    {
        var tween = Tween(UITweenType.PunchPosition);
        (tween.uiTweenClass!.toVector3, tween.uiTweenClass.vibrato) = (new Vector3(20, 0, 0), 5);

        var farthest = 0f;
        // Each round stops at 0.3 of the time, which is 1.5 of the 5 half swings and so a peak.
        // There 0.7 of the push is left: 20 * 0.7 = 14. If Begin took the displaced place as its
        // new home, the distance would grow from round to round.
        for (var i = 0; i < 5; i++)
        {
            tween.Begin();
            Frame(3);
            farthest = Math.Max(farthest, Math.Abs(PlaceOf(tween).X));
        }

        Assert.Equal(14, farthest, 0.01f); // at 0.3 of the time, in the second half swing
        Frame(12);
        Assert.Equal(Vector2.Zero, PlaceOf(tween));
    }

    [Fact]
    public void At_its_end_it_calls_and_switches_the_element_off()
    {
        var tween = Tween(UITweenType.Active);
        var bridge = tween.Node.Add<UITweenEventBridge>();
        var calls = new List<string>();
        bridge.OnStartEvent = () => calls.Add("start event");
        bridge.OnFinishEvent = () => calls.Add("finish event");
        tween.uiTweenClass!.eventOnStartCallBackClassList = [new() { behaviour = bridge, eventName = "OnStart" }];
        tween.uiTweenClass.eventFinishCallBackClassList = [new() { behaviour = bridge, eventName = "Bridge/OnFinish" }];
        tween.SetStartCallBack(() => calls.Add("start"));
        tween.SetCompleteCallBack(() => calls.Add($"complete {tween.Node.Active}"));

        // The listed events come before the callback set by script, both at the start and at the
        // end. The element is switched off only after the last of them, so a callback still finds
        // it active. The part of an event name before the slash does not hinder the call.
        tween.Begin();
        Frame(11);

        Assert.Equal(["start event", "start", "finish event", "complete True"], calls);
        Assert.False(tween.Node.Active);
    }

    [Fact]
    public void With_an_interval_it_rests_after_each_loop()
    {
        var tween = Tween(UITweenType.MoveX);
        tween.SetFloatFromTo(0, 100);
        (tween.uiTweenClass!.loopType, tween.uiTweenClass.stepInterval) = (UITweenLoopType.Yoyo, 0.66f);
        var starts = 0;
        tween.SetStartCallBack(() => starts++);

        // One loop takes 10 frames and the rest another 20. Frame 20 is therefore in the middle of
        // the rest, and frame 36 is six frames into the second loop, which has called the start
        // callback again.
        tween.Begin();
        Frame(20);
        Assert.Equal((100, 1), (PlaceOf(tween).X, starts)); // rests
        Frame(16);
        Assert.InRange(PlaceOf(tween).X, 1, 99);            // from its beginning again
        Assert.Equal(2, starts);

        // Sixty frames would be enough for two more loops with their rests, so an unchanged place
        // and count mean that nothing is left running.
        tween.ReleaseTween();
        var place = PlaceOf(tween);
        Frame(60);
        Assert.Equal((place, 2), (PlaceOf(tween), starts));
    }

    [Fact]
    public void A_text_is_typed_at_its_speed_and_keeps_its_tags_whole()
    {
        var tween = Element(Root, 0, 0, 100, 20).Add<UITween>();
        var label = tween.Node.Add<Label>();
        tween.uiTweenClass = new UITweenClass { uiTweenType = UITweenType.Text, useSpeed = true, speed = 34 / 0.66f };
        tween.SetText("", "ab<color=#ff0000>cd</color>ef<b>gh</b>"); // 8 letters

        // The speed counts all 38 characters, tags included: 38 / (34 / 0.66) is about 0.74 s. The
        // typing below counts only the 8 letters.
        tween.Begin();
        Assert.Equal(0.66f * 38 / 34, tween.GetDuration(), 0.001f);
        tween.SetDuration(0.33f);
        tween.uiTweenClass.useSpeed = false;
        tween.Begin();
        // Four frames are 0.4 of the time, and 0.4 * 8 = 3.2 gives three letters. The colour is
        // still open at that point, so its closing tag is added.
        Frame(4);
        Assert.Equal("ab<color=#ff0000>c</color>", label.Text);
        Frame(7);
        Assert.Equal("ab<color=#ff0000>cd</color>ef<b>gh</b>", label.Text);
    }

    [Fact]
    public void A_chain_plays_one_after_the_other()
    {
        var chain = Square(0, 0).Add<UITweenQuence>();
        chain.uiTweenClassList =
        [
            new() { uiTweenType = UITweenType.MoveX, fromFloat = 10, toFloat = 110, duration = 0.33f },
            new()
            {
                uiTweenType = UITweenType.MoveX,
                fromFloat = 300,
                toFloat = 400,
                duration = 0.33f,
                loopType = UITweenLoopType.Restart,
            },
        ];
        var place = chain.Node.Get<UiRect>()!;

        // The second tween asks for an endless loop, which is reported as an error and played
        // once. After 15 frames it is halfway, at 350. After 35 it rests at 400, where a loop
        // would have started over.
        chain.Begin();
        ExpectError("an endless tween in a chain");
        Assert.Equal(10, place.Place.X);
        Frame(5);
        Assert.Equal(60, place.Place.X, 0.1f);
        Frame(10);
        Assert.Equal(350, place.Place.X, 0.1f);
        Frame(20);
        Assert.Equal(400, place.Place.X, 0.1f);
    }

    [Fact]
    public void A_copy_has_a_description_of_its_own_without_the_callbacks_of_scripts()
    {
        var tween = Tween(UITweenType.MoveX);
        tween.SetFloatFromTo(5, 6);
        tween.SetCompleteCallBack(() => { });
        tween.uiTweenClass!.eventFinishCallBackClassList = [new() { behaviour = tween, eventName = "Begin" }];

        // The values of the source change only after the copy is made, so a shared description
        // would show 7 and 8. An event that pointed at the source's own tween must point at the
        // copy's.
        var copy = tween.Node.Clone(Root).Get<UITween>()!;
        tween.SetFloatFromTo(7, 8);

        Assert.Equal((5, 6), (copy.uiTweenClass!.fromFloat, copy.uiTweenClass.toFloat));
        Assert.Null(copy.uiTweenClass.Complete);
        Assert.Same(copy, copy.uiTweenClass.eventFinishCallBackClassList[0].behaviour);
    }
}
