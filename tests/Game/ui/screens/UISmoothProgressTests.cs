/*
 * Checks the motion of UISmoothProgress without a running game, by calling Move with a thirtieth
 * of a second. Init must come first, as Start does it. SetProgress or Follow then gives the
 * target, and Move takes the value there until ReachedEndProgress holds.
 */
namespace Game.Tests;

public sealed class UISmoothProgressTests
{
    // At 30 frames a second.
    [Theory]
    [InlineData(1, 30, 15)]
    [InlineData(1, 45, 10)]
    [InlineData(2, 200, 4)]
    public void A_run_takes_as_long_down_as_up(float speedScale, float formulaA, int frames)
    {
        var progress = Start(speedScale, formulaA);

        progress.SetProgress(1);
        // 15 frames are half a second, 10 a third. The way back must take the same number, and
        // both ends are met exactly, without overshoot.
        Assert.Equal(frames, FramesToEnd(progress));
        Assert.Equal(1, progress.CurrentProgress);

        progress.SetProgress(0);
        Assert.Equal(frames, FramesToEnd(progress));
        Assert.Equal(0, progress.CurrentProgress);
    }

    [Fact]
    public void What_is_reported_in_every_frame_does_not_hold_it_up()
    {
        var progress = Start(speedScale: 1, formulaA: 30);

        for (var frame = 1; frame <= 60; frame++)
        {
            // The target rises by a sixtieth per frame and is 1 after two seconds. If each report
            // started the motion afresh, the value would lag; it must have passed 0.7 by then.
            progress.Follow(frame / 60f);
            progress.Move(1 / 30f);
        }

        Assert.InRange(progress.CurrentProgress, 0.7f, 1);
        FramesToEnd(progress);
        Assert.Equal(1, progress.CurrentProgress);
    }

    [Fact]
    public void A_lower_value_cuts_in()
    {
        var progress = Start(speedScale: 1, formulaA: 30);
        progress.Follow(1);
        progress.Move(1 / 30f);
        progress.Move(1 / 30f);

        progress.Follow(0.05f);
        for (var frame = 0; frame < 30; frame++)
        {
            progress.Move(1 / 30f);
            // The run towards 1 is dropped, not finished first: from the next Move on the value
            // may not exceed 0.05.
            Assert.InRange(progress.CurrentProgress, 0, 0.05f);
        }

        Assert.Equal(0.05f, progress.CurrentProgress);
    }

    private static UISmoothProgress Start(float speedScale, float formulaA)
    {
        var progress = new UISmoothProgress();
        progress.Init(new UISmoothProgress.QuadraticFormulaParameter(speedScale, formulaA));
        return progress;
    }

    private static int FramesToEnd(UISmoothProgress progress)
    {
        var frames = 0;
        // The limit turns a run that does not end into a wrong count instead of a hang. A value
        // already at its end counts 0 frames.
        for (; !progress.ReachedEndProgress && frames < 1000; frames++)
            progress.Move(1 / 30f);

        return frames;
    }
}
