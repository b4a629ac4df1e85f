/*
 * Checks helpers that stand beside the node tree: curves, signals and layer masks. The tests that
 * log an error or define layers open a TestWorld for their own duration; the others run without
 * one.
 */
namespace Engine.Tests;

public class BaseTests
{
    [Theory]
    [InlineData(0, 1)]
    [InlineData(1, 1)]
    [InlineData(2, 2)] // half way from 1 to 3, level at both ends
    [InlineData(1.5f, 1.3125f)] // a quarter: 1 + 2 * (3/16 - 2/64)
    [InlineData(3, 3)]
    [InlineData(4, 4.5f)] // from 3 with slope 1 to 5 with slope -1: 4 + 2 * (1 + 1) / 8
    [InlineData(9, 5)]
    public void A_curve_is_cubic_between_its_keys_and_constant_outside(float time, float value)
    {
        // The keys are given out of order on purpose: the expected values hold only if the curve
        // sorts them by time.
        var curve = new Curve(new CurveKey(5, 5, SlopeIn: -1), new CurveKey(1, 1), new CurveKey(3, 3, SlopeOut: 1));

        Assert.Equal(value, curve.At(time), 5);
    }

    [Fact]
    public void A_signal_runs_over_its_list_as_it_was()
    {
        var signal = new Signal<int>();
        var heard = new List<string>();
        void Second(int value) => heard.Add($"second {value}");
        signal.Add(value =>
        {
            heard.Add($"first {value}");
            signal.Remove(Second);
            signal.Add(Second);
            signal.Add(Second);
        });
        // Registered once when Raise begins, so "second 1" is heard once, although the first
        // listener removes it and adds it twice during that call.
        signal.Add(Second);

        signal.Raise(1);
        Assert.Equal(["first 1", "second 1"], heard);

        signal.Clear();
        signal.Raise(2);
        Assert.Equal(2, heard.Count);
    }

    [Fact]
    public void A_listener_that_fails_does_not_stop_the_others()
    {
        using var world = new TestWorld();
        var signal = new Signal<int>();
        var heard = 0;
        signal.Add(_ => throw new InvalidOperationException("deaf"));
        signal.Add(value => heard = value);

        signal.Raise(3);

        Assert.Equal(3, heard);
        world.ExpectError("deaf");
    }

    [Fact]
    public void Layer_masks_ignore_unknown_names()
    {
        using var world = new TestWorld();
        Layers.Define(["Default", "", "IgnoreRays", "Ground", "Player"]);

        // The bit is the place in the defined list: Ground is 3 and Player 4, so 8 + 16 = 0b11000,
        // and "Nowhere" adds no bit.
        Assert.Equal(0b11000, Layers.Mask("Ground", "Player", "Nowhere"));
        Assert.Equal((3, -1, -1), (Layers.Number("Ground"), Layers.Number("Nowhere"), Layers.Number("")));
        Assert.Equal(0, Layers.ForRays & Layers.Mask("IgnoreRays"));
    }
}
