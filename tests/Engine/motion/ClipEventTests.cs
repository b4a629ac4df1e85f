/*
 * Checks when a ClipPlayer tells the events of its clips, in which order and to whom. Each test
 * gets a fresh world and a unit with a player and a Listener, which hears the events as a
 * component of the same node. Step clears the listener's log, advances all motion by some seconds
 * and returns the names heard, so an expected text covers one step. Through Heard a test acts from
 * within an event, for example to stop the player.
 */
using System.Globalization;

namespace Engine.Tests;

public sealed class ClipEventTests : IDisposable
{
    private readonly TestWorld _world = new();
    private readonly Node _unit = new("Unit");
    private readonly ClipPlayer _player;
    private readonly Listener _listener;

    public ClipEventTests()
    {
        _player = _unit.Add<ClipPlayer>();
        _listener = _unit.Add<Listener>();
    }

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// With loops and steps of 0.5, 0.7 and 0.2 the clip goes to 0.5 (a, b, c), then over its end
    /// to 0.2 (d, e, and a of the next pass), then to 0.4 (b). Speed multiplies the step: 0.12 at
    /// speed 5 is 0.6. Backwards the clip starts at 1, so a step of 0.5 hears e and d; a looping
    /// one hears e again after passing 0.
    /// </summary>
    [Theory]
    [InlineData(false, 1, "0.25 0.25 0.25 0.25 0.25", "a|bc|d|e|")]
    [InlineData(false, 1, "0.9 0.9", "abcd|e")]
    [InlineData(true, 1, "0.5 0.7 0.2", "abc|dea|b")]
    [InlineData(true, 1, "2.5", "abcdeabcdeabc")]
    [InlineData(true, 5, "0.1 0.12", "abc|dea")]
    [InlineData(false, -1, "0.5 0.6", "ed|cba")]
    [InlineData(true, -1, "0.5 0.6", "ed|cbae")]
    public void Events_come_in_order_of_time_and_once_in_each_pass(bool loops, float speed, string steps, string expected)
    {
        // The event c is added before b, so the order heard has to come from the times.
        _player.Clips = [NewClip("Clip", loops, ("a", 0), ("c", 0.45f), ("b", 0.3f), ("d", 0.65f), ("e", 1))];
        _player.State("Clip")!.Speed = speed;
        _player.Rewind();
        _player.Play("Clip");

        var log = Array.ConvertAll(steps.Split(' '), step => Step(float.Parse(step, CultureInfo.InvariantCulture)));

        Assert.Equal(expected, string.Join('|', log));
    }

    [Fact]
    public void Rounding_never_drops_or_repeats_an_event()
    {
        // Ten steps of 0.07 make one pass of 0.7, so every event lies on the border between two
        // steps, where rounded sums fall just before or just after it.
        var clip = Clip.FromTracks("Clip", 0.7f, 30, true, []);
        clip.AddEvent(0, "s", null);
        clip.AddEvent(0.35f, "m", null);
        clip.AddEvent(0.7f, "e", null);
        _player.Clips = [clip];
        _player.Play("Clip");

        var log = "";
        for (var i = 0; i < 20_000; i++)
            log += Step(0.07f);

        // 1,400 s are 2,000 passes; the last one's end lies on the border.
        Assert.Equal(string.Concat(Enumerable.Repeat("sme", 1999)), log[..(3 * 1999)]);
        // The 1,999 passes compared above are 5,997 letters. The last pass adds one to three, and
        // the start of the next may add a fourth.
        Assert.InRange(log.Length, 5998, 6001);
    }

    [Fact]
    public void A_clip_tells_its_events_while_it_fades_out()
    {
        _player.Clips = [NewClip("Attack", false, ("shot", 0.5f)), NewClip("Idle", true)];
        _player.Play("Attack");
        Step(0.4f);

        // The event at 0.5 is still ahead at 0.4. The next step reaches 0.6 while the fade of 0.3
        // is not over, so Attack is still playing when it passes.
        _player.FadeTo("Idle", 0.3f);

        Assert.Equal("shot", Step(0.2f));
    }

    [Fact]
    public void Replacing_the_list_repeats_nothing_and_loses_nothing()
    {
        var clip = NewClip("Clip", false, ("a", 0.5f), ("b", 0.5f), ("c", 0.6f));
        _player.Clips = [clip];
        _player.Play("Clip");
        // Each event swaps the whole list for an equal one while the player is going through it.
        // As a and b share the time 0.5, the time alone can't tell which of them was already told.
        _listener.Heard = _ =>
        {
            clip.ClearEvents();
            clip.AddEvent(0.5f, "a", null);
            clip.AddEvent(0.5f, "b", null);
            clip.AddEvent(0.6f, "c", null);
        };

        Assert.Equal("abc", Step(0.8f));
    }

    [Fact]
    public void A_listener_may_stop_restart_or_destroy_the_player()
    {
        _player.Clips = [NewClip("Clip", false, ("a", 0.1f), ("b", 0.2f))];

        _player.Play("Clip");
        _listener.Heard = _ => _player.Stop();
        // The step also passes b at 0.2, but after Stop nothing more of it may be told.
        Assert.Equal("a", Step(0.5f));
        Assert.False(_player.IsPlayingAny);

        _player.Play("Clip");
        _listener.Heard = _ =>
        {
            // Cleared first, so that the a of the restarted clip doesn't restart it once more. The
            // rest of this step isn't spent on the new run, which tells a and b in the next one.
            _listener.Heard = null;
            _player.Stop();
            _player.Play("Clip");
        };
        Assert.Equal("a", Step(0.5f));
        Assert.Equal("ab", Step(0.5f));

        _player.Stop();
        _player.Play("Clip");
        _listener.Heard = _ => _unit.DestroyNow();
        Assert.Equal("a", Step(0.5f));
        Assert.Equal("", Step(0.5f));
    }

    [Fact]
    public void Every_player_stands_in_its_pose_when_events_come()
    {
        var muzzle = new Node("Muzzle", new Node("Turret", _unit));
        var turret = muzzle.Parent!.Add<ClipPlayer>();
        turret.Clips = [Clip.FromTracks("Aim", 1, 30, false, [new ClipTrack("Muzzle", "position", [new ClipKey(0, Vector4.UnitZ)])])];
        _player.Clips = [NewClip("Shoot", false, ("shot", 0))];
        _player.Play("Shoot");
        turret.Play("Aim");

        var place = Vector3.Zero;
        // Both players move in the same step, and the unit's event reads a node that the turret's
        // player poses. All poses must therefore be written before the first event is told, or the
        // place would still be zero.
        _listener.Heard = _ => place = muzzle.Position;
        Step(0.1f);

        Assert.Equal(Vector3.UnitZ, place);
    }

    [Fact]
    public void A_listener_of_its_own_hears_them_alone_and_its_failure_stops_nobody()
    {
        var owner = new Node("Owner").Add<Listener>();
        owner.Heard = name => throw new InvalidOperationException(name + " failed");
        _player.Listener = owner;
        _player.Clips = [NewClip("Clip", false, ("a", 0), ("b", 0))];
        _player.Play("Clip");

        Assert.Equal("", Step(0.1f));

        // Log grows before Heard throws, so both names are in it. The failure of a is reported as
        // an error and does not keep b from coming.
        Assert.Equal("ab", owner.Log);
        _world.ExpectError("a failed");
        _world.ExpectError("b failed");
    }

    private string Step(float seconds)
    {
        _listener.Log = "";
        MotionLoop.Step(seconds);
        return _listener.Log;
    }

    /// <summary>A clip of 1 s.</summary>
    private static Clip NewClip(string name, bool loops, params (string Name, float Time)[] events)
    {
        var clip = Clip.FromTracks(name, 1, 30, loops, []);
        foreach (var e in events)
            clip.AddEvent(e.Time, e.Name, null);

        return clip;
    }

    private sealed class Listener : Component, IClipEvents
    {
        public string Log = "";
        public Action<string>? Heard;

        public void ClipEvent(string name, object? argument)
        {
            Log += name;
            Heard?.Invoke(name);
        }
    }
}
