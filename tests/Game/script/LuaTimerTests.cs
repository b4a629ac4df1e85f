/*
 * Checks when LuaTimer calls script functions, using a clock that moves only when told. Scripts
 * add timers and report through G.call, which notes the name together with the test's own time, so
 * "once300" means a call at 300 milliseconds. CallsUpTo moves the clock in steps of 100 and
 * updates the timers after each. Timers, clock and shared environment are static, so Dispose
 * clears or restores them.
 */
using Engine.Tests;
using Lua;
using Meridel;

namespace Game.Tests;

public class LuaTimerTests : IDisposable
{
    private readonly TestScripts _scripts = new();
    private readonly TestClock _clock = new();
    private readonly List<string> _calls = [];
    private int _now;

    public LuaTimerTests() => LuaManager.SharedEnv["call"] = ScriptValue.From<Action<string>>(name => _calls.Add($"{name}{_now}"));

    public void Dispose()
    {
        LuaTimer.ClearAll();
        LuaManager.SharedEnv["call"] = LuaValue.Nil;
        _clock.Dispose();
        _scripts.Dispose();
    }

    private string CallsUpTo(int milliseconds)
    {
        // The first step adds no time, so timers are also updated at 0. The limit itself is left
        // out: CallsUpTo(200) updates at 0 and 100, and a later call goes on at 200.
        for (; _now < milliseconds; _now += 100)
        {
            _clock.Elapsed += TimeSpan.FromMilliseconds(_now == 0 ? 0 : 100);
            LuaTimer.Update();
        }

        return string.Join(" ", _calls);
    }

    [Fact]
    public void A_timer_waits_for_its_delay_and_then_repeats_while_it_answers_true()
    {
        _scripts.Run("""
            LuaTimer.Add(300, function(id) G.call('once') return true end)
            LuaTimer.Add(0, 200, function(id) G.call('twice') calls = (calls or 0) + 1 return calls < 2 end)
            LuaTimer.Add(100, 500, function(id) G.call('silent') end)
            """);

        // With one time a timer runs once, even if it answers true. With delay 0 the first call
        // waits for a whole interval, so "twice" comes at 200 and 400, and then its answer false
        // ends it. No answer ends a timer too.
        Assert.Equal("silent100 twice200 once300 twice400", CallsUpTo(2000));
    }

    [Fact]
    public void A_failing_timer_ends_and_the_others_go_on()
    {
        _scripts.Run("""
            LuaTimer.Add(100, function() error('broken') end)
            LuaTimer.Add(100, function() G.call('next') end)
            """);

        Assert.Equal("next100", CallsUpTo(500));
        _scripts.World.ExpectError("test:1: broken");
    }

    [Fact]
    public void A_timer_deleted_in_the_same_frame_is_not_called()
    {
        _scripts.Run("""
            LuaTimer.Add(100, function() LuaTimer.Delete(other) end)
            other = LuaTimer.Add(100, function() G.call('other') end)
            """);

        Assert.Equal("", CallsUpTo(500));
    }

    [Fact]
    public void A_clock_that_is_set_back_stops_no_timer()
    {
        _scripts.Run("LuaTimer.Add(100, 200, function() G.call('tick') return true end)");
        CallsUpTo(200);
        // Only the time of day moves back; Elapsed, by which timers count, does not.
        _clock.Local -= TimeSpan.FromHours(1);

        Assert.Equal("tick100 tick300 tick500", CallsUpTo(600));
    }

    [Fact]
    public void The_end_of_a_pause_puts_off_first_and_later_calls_by_its_length()
    {
        _scripts.Run("""
            LuaTimer.Add(100, 500, function() G.call('a') return true end)
            LuaTimer.Add(400, function() G.call('b') end)
            """);
        CallsUpTo(300);
        LuaTimer.SetPause(true);
        // The repeated calls must change nothing, or the pause would be measured from a wrong
        // start or added twice.
        LuaTimer.SetPause(true);
        _clock.Elapsed += TimeSpan.FromSeconds(10);
        LuaTimer.SetPause(false);
        LuaTimer.SetPause(false);

        // Without the shift, ten seconds would make both timers due at 300. They keep their places
        // instead: b at 400, and a at 100 + 500 = 600.
        Assert.Equal("a100 b400 a600", CallsUpTo(1000));
    }
}
