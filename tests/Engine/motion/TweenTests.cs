/*
 * Checks when tweens start, loop, pause and end, by letting each write what it does into _log.
 * NewTween logs each value applied, Listen adds the start, step and done callbacks, and NewChain
 * joins tweens into one. Frames runs a frame for each length and puts | between their logs, so an
 * expected text shows what happened in which frame. Listen makes its tweens unscaled, so frame
 * lengths count in full for them.
 */
using System.Globalization;

namespace Engine.Tests;

public sealed class TweenTests : IDisposable
{
    private readonly TestWorld _world = new();
    private readonly Node _target = new("Target");
    private string _log = "";

    public void Dispose() => _world.Dispose();

    [Fact]
    public void A_tween_waits_for_Play_and_for_its_delay()
    {
        var tween = NewTween("", 1);
        tween.Delay = 0.5f;
        Assert.Equal("", Frames(1));

        tween.Play();

        // The first two frames use up 0.375 of the delay. The third passes its end and spends the
        // other 0.25 on the tween, and only then does it start.
        Assert.Equal("||start 0.25|0.75|1 step done|", Frames(0.25f, 0.125f, 0.375f, 0.5f, 0.5f, 0.5f));
        Assert.False(tween.IsPlaying);
    }

    /// <summary>
    /// The second frame reaches 1.5: the last value of the first loop is applied, its step is told,
    /// and the second loop stands at its middle. That is 0.5 for Restart and Yoyo and 1 + 0.5 for
    /// Incremental. At 2.25 Yoyo has first come back to 0.
    /// </summary>
    [Theory]
    [InlineData("Restart", "start 0.75|1 step 0.5|1 step 0.25|1 step done")]
    [InlineData("Yoyo", "start 0.75|1 step 0.5|0 step 0.25|1 step done")]
    [InlineData("Incremental", "start 0.75|1 step 1.5|2 step 2.25|3 step done")]
    public void Loops_follow_their_kind(string kind, string expected)
    {
        var tween = NewTween("", 1);
        tween.Loops = 3;
        tween.LoopKind = Enum.Parse<LoopKind>(kind);
        tween.Play();

        Assert.Equal(expected, Frames(0.75f, 0.75f, 0.75f, 0.75f));
    }

    [Fact]
    public void An_endless_tween_ends_several_loops_in_a_long_frame()
    {
        var tween = NewTween("", 1);
        tween.Loops = -1;
        tween.Play();

        Assert.Equal("start 1 step 1 step 0.5|1 step 0.5", Frames(2.5f, 1));
    }

    [Fact]
    public void Pause_in_a_callback_holds_at_once_and_Restart_repeats_the_delay_alone()
    {
        var tween = NewTween("", 1);
        tween.Delay = 0.25f;
        tween.Loops = -1;
        // This replaces the callback that logs, so no step is written. The pause also drops the
        // other 4 s of the long frame.
        tween.StepDone = tween.Pause;
        tween.Play();
        Assert.Equal("start 1|", Frames(5, 1));

        tween.Restart();

        // The 0 is written by Restart itself, before any frame. The delay then uses the first
        // frame and half of the 0.375 - 0.125 left... leaving 0.25 for the tween, and start is not
        // told again.
        Assert.Equal("0 |0.25", Frames(0.125f, 0.375f));
    }

    [Fact]
    public void A_completed_tween_plays_again_after_Restart_only()
    {
        var tween = NewTween("", 1);
        tween.Play();
        Frames(1);

        tween.Play();
        Assert.Equal("", Frames(1));

        tween.Restart();
        Assert.Equal("0 0.5|1 step done", Frames(0.5f, 0.5f));
    }

    [Fact]
    public void A_tween_ends_with_Kill_or_with_its_target()
    {
        var killed = NewTween("k", 1);
        var orphan = NewTween("o", 1);
        // Kill runs inside the step callback, so the killed tween never gets to done, while the
        // other one does in the same frame.
        killed.StepDone = killed.Kill;
        killed.Play();
        orphan.Play();
        Assert.Equal("k-start k-1 o-start o-1 o-step o-done", Frames(1));

        orphan.Restart();
        _target.DestroyNow();
        killed.Restart();

        // Only the Restart before the target went wrote a value. A killed tween doesn't answer to
        // Restart, and the frame moves neither of them.
        Assert.Equal("o-0 ", Frames(0.5f));
        Assert.False(orphan.IsPlaying);
    }

    [Fact]
    public void A_failing_callback_ends_that_call_only()
    {
        var tween = Tween.Create(_target, 1, _ => throw new InvalidOperationException("apply fails"));
        tween.Completed = () => Log("done");
        tween.Unscaled = true;
        tween.Play();

        // The failure is reported, but the tween still reaches its end and tells that it is done.
        Assert.Equal("done", Frames(1));
        _world.ExpectError("apply fails");
    }

    [Fact]
    public void Game_time_moves_a_tween_unless_it_is_unscaled()
    {
        var scaled = NewTween("s", 1);
        // Has to come after NewTween, which makes the tween unscaled. At a scale of 0.5 the frame
        // of 0.25 then counts as 0.125 for it.
        scaled.Unscaled = false;
        scaled.Play();
        NewTween("u", 1).Play();
        Clock.Scale = 0.5f;

        Assert.Equal("s-start s-0.125 u-start u-0.25", Frames(0.25f));
    }

    [Fact]
    public void A_chain_runs_its_steps_one_after_another()
    {
        var (first, second) = (NewTween("a", 1), NewTween("b", 1));
        second.Delay = 0.5f;
        second.Loops = 2;
        var chain = NewChain(first, second);
        chain.Play();

        // The first step ends 0.25 into the second frame, and the rest of that frame goes into the
        // delay of the second. The third frame uses up the delay and leaves 0.5 for b, which then
        // runs its own two loops before the chain ends.
        Assert.Equal(
            "start a-start a-0.75|a-1 a-step a-done|b-start b-0.5|b-1 b-step b-0.5|b-1 b-step b-done step done",
            Frames(0.75f, 0.5f, 0.75f, 1, 1));
    }

    [Theory]
    [InlineData("Restart", "b-0 a-0 a-0.5")] // both show their start again
    [InlineData("Yoyo", "b-0.5|b-0 a-0.5|a-0 step done")] // back without the steps' callbacks
    [InlineData("Incremental", "a-1.5")]
    public void A_chain_loops_as_a_whole(string kind, string expected)
    {
        var chain = NewChain(NewTween("a", 1), NewTween("b", 1));
        chain.Loops = 2;
        chain.LoopKind = Enum.Parse<LoopKind>(kind);
        chain.Play();
        // Two seconds are exactly one loop of the chain, so what comes next shows how the second
        // loop begins.
        Assert.EndsWith("b-1 b-step b-done step", Frames(2));

        // The expected text decides the number of frames. The first is half a second, so that the
        // frames end in the middle of a tween; the last Yoyo frame is longer than needed.
        var frames = new float[expected.Split('|').Length];
        Array.Fill(frames, 1);
        frames[0] = 0.5f;

        Assert.Equal(expected, Frames(frames));
    }

    [Fact]
    public void Five_hundred_tweens_run_without_garbage()
    {
        for (var i = 0; i < 500; i++)
        {
            var tween = Tween.Create(_target, 0.5f, part => _target.LocalPosition = new Vector3(part, 0, 0));
            tween.Loops = -1;
            tween.Ease = Ease.InOutBack;
            tween.Play();
        }

        // Lets the tweens start and run first, so that what they allocate once isn't counted.
        // After that only MotionLoop.Tweens runs, not the whole frame.
        _world.Frame(30);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 300; i++)
            MotionLoop.Tweens();

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    private void Log(string text) => _log += text + " ";

    /// <summary>Runs a frame for each length and gives what the tweens wrote down in each.</summary>
    private string Frames(params float[] lengths)
    {
        // Keeps what was written before the first frame, for example by Restart, with its space at
        // the end; that is why some expected texts begin with "0 ".
        var log = _log;
        for (var i = 0; i < lengths.Length; i++)
        {
            _log = "";
            _world.World.Frame(lengths[i]);
            log += (i > 0 ? "|" : "") + _log.TrimEnd();
        }

        _log = "";
        return log;
    }

    private Tween NewTween(string name, float seconds)
    {
        var prefix = name.Length > 0 ? name + "-" : "";
        var tween = Tween.Create(_target, seconds, part => Log(prefix + part.ToString(CultureInfo.InvariantCulture)));
        Listen(tween, prefix);
        return tween;
    }

    private Tween NewChain(params Tween[] steps)
    {
        var chain = Tween.Chain(_target, [.. steps]);
        Listen(chain, "");
        return chain;
    }

    private void Listen(Tween tween, string prefix)
    {
        tween.Unscaled = true;
        tween.Started = () => Log(prefix + "start");
        tween.StepDone = () => Log(prefix + "step");
        tween.Completed = () => Log(prefix + "done");
    }
}
