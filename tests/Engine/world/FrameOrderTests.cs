/*
 * Pins down the order of calls within a frame, the division of game time into steps, and what
 * happens when nodes appear, vanish or throw in the middle of a phase. Components write lines into
 * the static Diary, and the tests compare the whole text with the expected sequence. Diary.During
 * lets a test act inside a chosen call, since it runs just after the line is written. The usual
 * course is to build nodes, read the diary once to drop the lines of creation, run a frame and
 * read again. _world.Frame runs frames of ordinary length, while _world.World.Frame takes the
 * seconds directly.
 */
using System.Collections;

namespace Engine.Tests;

public class FrameOrderTests : IDisposable
{
    private readonly TestWorld _world = new();

    /// <summary>
    /// The diary is static and outlives a test, so lines and the During action of an earlier one
    /// must go before anything is written.
    /// </summary>
    public FrameOrderTests() => Diary.Begin();

    public void Dispose() => _world.Dispose();

    [Fact]
    public void A_frame_runs_in_its_fixed_order()
    {
        var a = new Node("a").Add<Diary>();
        a.Run(WriteAfter(Wait.FrameEnd, "end of the frame"));
        a.Run(WriteAfter(null, "next frame"));
        a.Run(WriteAfter(Wait.FixedStep, "after the step"));
        MainThread.Post(() => Diary.Write("posted"));
        _world.Front.Input.Focused = false;
        // Creating b during the step shows that it is started before routines waiting for the step
        // go on. Destroying a during its frame call shows that the end is put off, as "a after"
        // and the end-of-frame routine still come first.
        Diary.During = line =>
        {
            if (line == "a step")
                new Node("b").Add<LifeDiary>();
            else if (line == "a frame")
                a.Node.Destroy();
        };
        // Drops "a created, a enabled", which were written at once by Add.
        Diary.Read();

        _world.Frame();

        Assert.Equal(
            "posted, a started, a unfocused, a step, b created, b enabled, b started, after the step, "
            + "a frame, next frame, a after, end of the frame, a disabled, a destroyed",
            Diary.Read());
    }

    [Fact]
    public void The_engines_own_work_has_its_places_between_the_calls_and_its_components_come_first()
    {
        var clip = Clip.FromTracks("clip", 1, 30, loops: false, []);
        // An event at time 0 is due in the first frame, so a single frame is enough to see it.
        clip.AddEvent(0, "clip event", null);
        var a = new Node("a");
        a.Add<Diary>().Run(WriteAfter(null, "routine"));
        a.Add<Witness>();
        a.Add<Camera>();
        // Added after the diary, and yet its event is expected before "a step": the order of
        // adding does not decide here.
        var player = a.Add<ClipPlayer>();
        player.Clips = [clip];
        player.Play("clip");
        Tween.Create(a, 1, _ => Diary.Write("tween")).Play();
        var canvas = new Node("canvas");
        canvas.Add<Canvas>();
        canvas.Add<UiRect>();
        canvas.Add<Shape>();
        var list = canvas.Add<ScrollView>();
        list.Content = new Node("content", canvas).Add<UiRect>();
        list.Moved += () => Diary.Write("list after");
        Gestures.Pressed += (_, _) => Diary.Write("touch");
        // A button held down gives the press that "touch" reports, between the steps and the frame
        // calls.
        _world.Front.Input.Buttons[0] = true;
        Diary.Read();

        _world.Frame();

        Assert.Equal(
            "a started, clip event, a step, touch, a frame, routine, tween, list after, a after, shape built, camera drawn", Diary.Read());
    }

    [Fact]
    public void Each_step_is_a_full_round_with_starts_of_its_own()
    {
        new Node("a").Add<Diary>();
        Diary.During = line =>
        {
            if (line == "a started")
                new Node("b").Add<Diary>();
            else if (line == "b step")
                Diary.During = null;
        };
        Diary.Read();
        // Twice the speed makes one frame hold two steps, so the round "a step, b step" appears
        // twice.
        Clock.Scale = 2;

        _world.Frame();

        Assert.Equal(
            "a started, b created, b enabled, b started, a step, b step, a step, b step, a frame, b frame, a after, b after",
            Diary.Read());
    }

    [Fact]
    public void What_appears_during_a_phase_waits_for_the_next()
    {
        new Node("a").Add<Diary>();
        _world.Frame();
        Diary.Read();
        Diary.During = line =>
        {
            if (line != "a frame")
                return;

            Diary.During = null;
            new Node("b").Add<Diary>();
        };

        _world.Frame();

        // There is no "b frame": b came during that phase. It is started before the next one and
        // takes part in it with "b after".
        Assert.Equal("a step, a frame, b created, b enabled, b started, a after, b after", Diary.Read());
    }

    [Fact]
    public void Calls_keep_the_order_of_creation_when_a_component_returns()
    {
        var a = new Node("a").Add<Diary>();
        var b = new Node("b").Add<Diary>();
        var c = new Node("c").Add<Diary>();
        _world.Frame();

        b.Enabled = false;
        _world.Frame();
        a.Enabled = false;
        b.Enabled = true;
        a.Enabled = true;
        // Neither the later return of a nor the new place of c among the roots may alter the
        // order, which follows creation.
        c.Node.Index = 0;
        Diary.Read();
        _world.Frame();

        Assert.Equal("a step, b step, c step, a frame, b frame, c frame, a after, b after, c after", Diary.Read());
    }

    [Fact]
    public void Who_ends_during_a_phase_is_not_called_any_more()
    {
        var nodes = new[] { "a", "b", "c", "d" }.Select(name => new Node(name).Add<Diary>().Node).ToArray();
        _world.Frame();
        Diary.Read();
        Diary.During = line =>
        {
            if (line != "b frame")
                return;

            // At this moment a has had its call, b is in the middle of its own and c is still to
            // come. Removing the three must neither call c nor make the phase skip d.
            nodes[0].DestroyNow();
            nodes[1].DestroyNow();
            nodes[2].Active = false;
        };

        _world.Frame();

        Assert.Equal(
            "a step, b step, c step, d step, a frame, b frame, " +
            "a disabled, a destroyed, b disabled, b destroyed, c disabled, d frame, d after",
            Diary.Read());
    }

    [Fact]
    public void An_exception_ends_its_own_call_only_and_is_logged_once_with_its_stack()
    {
        new Node("a").Add<Diary>();
        new Node("b").Add<Diary>();
        _world.Frame();
        Diary.Read();
        // The exception leaves Write after the line is stored, so "a frame" is in the diary
        // although the call failed.
        Diary.During = line =>
        {
            if (line == "a frame")
                throw new InvalidOperationException("broken");
        };

        _world.Frame();

        Assert.Equal("a step, b step, a frame, b frame, a after, b after", Diary.Read());
        // Single demands exactly one error, and the name of the method can only come from the
        // stack trace in it.
        Assert.Contains(nameof(Diary.EveryFrame), Assert.Single(_world.Errors));
        _world.ExpectError("InvalidOperationException: broken");
    }

    /// <summary>
    /// The limit of 0.33 s applies to the real seconds before they are scaled: 5 s at scale 1 give
    /// 0.33 / 0.033 = 10 steps, at scale 3 they give 0.99 / 0.033 = 30. Less than one step, a scale
    /// of 0 and NaN give none.
    /// </summary>
    [Theory]
    [InlineData(1, 0.033f, 1)]
    [InlineData(3, 0.033f, 3)]
    [InlineData(1, 0.02f, 0)]
    [InlineData(1, 5, 10)]
    [InlineData(3, 5, 30)]
    [InlineData(0, 5, 0)]
    [InlineData(1, float.NaN, 0)]
    public void Every_whole_step_of_game_time_is_run_for_a_third_of_a_second_at_most(float scale, float seconds, int steps)
    {
        var counter = new Node("a").Add<StepCounter>();
        Clock.Scale = scale;

        _world.World.Frame(seconds);

        Assert.Equal(steps, counter.Times.Count);
    }

    [Fact]
    public void A_step_has_its_own_time_and_the_frame_has_all_of_it()
    {
        var counter = new Node("a").Add<StepCounter>();
        Clock.Scale = 2;

        _world.World.Frame(0.05f); // 0.1 s of game time: three steps and 1 ms
        _world.World.Frame(0.016f); // 0.032 s more: the fourth step is due at 0.132

        // Within a step Clock.Now is the time of that step, not of the frame. The first frame
        // gives 0.033, 0.066 and 0.099, and the remaining 1 ms plus 0.032 makes the fourth step
        // due.
        Assert.Equal([0.033f, 0.066f, 0.099f, 0.132f], counter.Times.Select(t => MathF.Round(t, 5)));
        Assert.Equal(0.132f, Clock.Now, 5);
        Assert.Equal(0.032f, Clock.Delta, 5);
        // Real time is not scaled: 0.05 + 0.016.
        Assert.Equal(0.066f, Clock.RealNow, 5);
        Assert.Equal(2, Clock.FrameCount);
    }

    [Fact]
    public void What_a_step_destroys_is_gone_before_the_next()
    {
        var a = new Node("a");
        a.Add<Diary>();
        new Node("b").Add<LifeDiary>();
        Diary.During = line =>
        {
            // In the second step b is already gone, hence the null check.
            if (line == "a step")
                Scenes.Find("b")?.Destroy();
        };
        Diary.Read();

        // Two steps in one frame: b must end between them, not at the end of the frame.
        _world.World.Frame(0.066f);

        Assert.StartsWith("a started, b started, a step, b disabled, b destroyed, a step", Diary.Read());
    }

    [Fact]
    public void Game_time_stands_still_while_the_machine_is_stalled()
    {
        _world.World.Frame(5);

        Assert.Equal(0.33f, Clock.Now, 4);
        Assert.Equal(0.33f, Clock.Delta, 4);
        // Only game time is limited; the real clock takes the full 5 s.
        Assert.Equal(5, Clock.RealNow);
    }

    [Fact]
    public void A_sleep_pauses_everybody_and_then_resumes_everybody()
    {
        new Node("a").Add<Diary>();
        new Node("b").Add<Diary>();
        _world.Frame();
        Diary.Read();

        _world.World.Frame(10);

        // The pause reaches everybody before the first resume. Only the beginning is compared,
        // because further steps follow in so long a frame.
        Assert.StartsWith("a paused, b paused, a resumed, b resumed, a step", Diary.Read());
    }

    [Fact]
    public void The_frame_in_which_quitting_is_asked_runs_whole()
    {
        new Node("a").Add<Diary>();
        Diary.During = line =>
        {
            if (line == "a step")
                App.Quit();
        };

        // The false result reports the wish to quit, and yet the phases after the step have run,
        // as the next line shows.
        Assert.False(_world.World.Frame(Clock.StepLength));
        Assert.EndsWith("a frame, a after", Diary.Read());
    }

    /// <summary>
    /// Nothing here runs until the routine is first advanced. The place of the line in the diary is
    /// then the place where the engine resumes that kind of wait; null waits for the next frame.
    /// </summary>
    private static IEnumerator WriteAfter(IWaitable? wait, string line)
    {
        yield return wait;
        Diary.Write(line);
    }

    private sealed class Witness : Component, IClipEvents, ICameraDrawn
    {
        public void ClipEvent(string name, object? argument) => Diary.Write(name);

        public void CameraDrawn() => Diary.Write("camera drawn");
    }

    private sealed class Shape : UiShape
    {
        protected override void Build(UiMesh mesh) => Diary.Write("shape built");
    }

    private sealed class StepCounter : Component, IFixedStep
    {
        public List<float> Times { get; } = [];

        public void FixedStep()
        {
            // A failure here throws before the time is added, so Times also comes out too short
            // and the count in the test fails.
            Assert.Equal(Clock.StepLength, Clock.Delta);
            Times.Add(Clock.Now);
        }
    }
}
