/*
 * Checks the battle clock TsTime and the FrameLimiter gate that reads it. The clock moves while a
 * room exists and its scale isn't 0, so the constructor creates a room and then resets the clock.
 * Tests advance the world and the clock together, one Update per frame, and ask the gate whether a
 * task may run. Dispose removes the room and resets the static clock for the next test.
 */
namespace Game.Tests;

public sealed class TsTimeTests : IDisposable
{
    private readonly TestWorld _world = new();

    public TsTimeTests()
    {
        Room.Create(new RoomCreateData());
        _world.ExpectError("has no table row"); // the clock needs no stage
        TsTime.Init();
    }

    public void Dispose()
    {
        Room.DestoryRoom();
        TsTime.Init();
        _world.Dispose();
    }

    /// <summary>
    /// Needs a room and a running clock: while battle time stands still, this loop would not end.
    /// </summary>
    private void RunTo(float time)
    {
        while (TsTime.time < time - 0.01f)
        {
            _world.Frame(1, 0.05f);
            TsTime.Update();
        }
    }

    [Fact]
    public void Battle_time_stands_still_without_a_battle_and_in_a_pause()
    {
        RunTo(1);
        TsTime.timeScale = 0;
        _world.Frame();
        TsTime.Update();
        Assert.True(TsTime.IsPause);
        Assert.Equal((0f, 1f), (TsTime.deltaTime, MathF.Round(TsTime.time, 3)));

        Room.DestoryRoom();
        // The scale is 3 again, but without a room the time stays at 1.
        TsTime.timeScale = 3;
        TsTime.Update();
        Assert.Equal((3f, 1f), (TsTime.timeScale, MathF.Round(TsTime.time, 3)));
    }

    // Each call: when, and whether the task may run.
    [Theory]
    [InlineData(2, 0f, true, 0.55f, true, 1f, true, 1.1f, false)] // late once, still in rhythm
    [InlineData(1, 0f, true, 3.5f, true, 3.6f, true, 4f, false, 4.5f, true)] // of a long gap one turn is made up
    public void A_gate_keeps_its_rhythm(float rate, params object[] calls)
    {
        var gate = new FrameLimiter(rate);
        for (var i = 0; i < calls.Length; i += 2)
        {
            // The values are unboxed, so times in the rows must be written as floats; an int would
            // throw here.
            RunTo((float)calls[i]);
            Assert.True((bool)calls[i + 1] == gate.FramePass(), $"at {calls[i]}");
        }
    }

    [Fact]
    public void A_gate_begins_anew_with_the_next_battle()
    {
        var gate = new FrameLimiter(0);
        _world.ExpectError("Invalid update controller fps 0.");
        RunTo(5);
        Assert.True(gate.FramePass());

        // The clock falls from 5 back to 0. A gate that still waited for a time after 5 would stay
        // shut.
        TsTime.Init();

        Assert.True(gate.FramePass());
        RunTo(0.5f);
        Assert.False(gate.FramePass());
    }

    [Theory]
    [InlineData(3)]
    [InlineData(10)]
    public void A_gate_passes_once_at_the_same_battle_time(int steps)
    {
        // The rate makes a turn last exactly this many steps, so 100 * steps frames must give 100
        // passes, with none lost or gained by rounding.
        var gate = new FrameLimiter(1 / (steps * Clock.StepLength));
        var passes = 0;
        for (var i = 0; i < 100 * steps; i++)
        {
            _world.Frame();
            TsTime.Update();
            passes += gate.FramePass() ? 1 : 0;
            Assert.False(gate.FramePass());
        }

        Assert.Equal(100, passes);
    }
}
