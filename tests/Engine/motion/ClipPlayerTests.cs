/*
 * Checks how a ClipPlayer plays, fades, repeats and ends clips, and how their values reach nodes
 * and components. Each test starts with a unit whose node Body/Arm is held at height 0, 1 or 5 by
 * the one-second clips Low, High and Once, so the height of the arm tells which clip counts and
 * how much. State gives what the player keeps for a named clip: speed, time, progress and weight.
 * Tests that need other tracks replace the list before they play.
 */
namespace Engine.Tests;

public sealed class ClipPlayerTests : IDisposable
{
    private readonly TestWorld _world = new();
    private readonly Node _unit = new("Unit");
    private readonly Node _arm;
    private readonly ClipPlayer _player;

    public ClipPlayerTests()
    {
        _arm = new Node("Arm", new Node("Body", _unit));
        _player = _unit.Add<ClipPlayer>();
        // The order matters to the test of the start clip, which takes High by its index 1.
        _player.Clips = [Hold("Low", 0), Hold("High", 1), Hold("Once", 5, loops: false)];
    }

    public void Dispose() => _world.Dispose();

    [Fact]
    public void A_clip_moves_position_rotation_and_scale()
    {
        // A quaternion holds the sine and cosine of half the angle, so an eighth of a half turn,
        // 22.5°, describes a turn by 45°. Halfway through the clip the arm has turned by 22.5°.
        var eighth = MathF.PI / 8;
        _player.Clips =
        [
            Clip.FromTracks("Swing", 1, 30, false,
            [
                new ClipTrack("Body/Arm", "position", [new ClipKey(0, Vector4.Zero), new ClipKey(1, new Vector4(2, 4, 6, 0))]),
                new ClipTrack("Body/Arm", "rotation",
                    [new ClipKey(0, Vector4.UnitW), new ClipKey(1, new Vector4(0, MathF.Sin(eighth), 0, MathF.Cos(eighth)))]),
                new ClipTrack("Body", "scale", [new ClipKey(0, Vector4.One), new ClipKey(1, new Vector4(3, 1, 1, 0))]),
            ]),
        ];

        _player.Play("Swing");
        MotionLoop.Step(0.5f);

        Assert.Equal(new Vector3(1, 2, 3), _arm.LocalPosition);
        Assert.Equal(22.5f, _arm.LocalAngles.Y, 0.01f);
        Assert.Equal(new Vector3(2, 1, 1), _arm.Parent!.LocalScale);
    }

    /// <summary>
    /// The keys rise from 0 to 8 within 0.5 s, so 0.125 is a quarter of the way. Linear gives 2,
    /// Smooth gives 8 * (3 * 0.25² - 2 * 0.25³) = 1.25, and Steps stays at 0 until the very time of
    /// the next key, where it is 8.
    /// </summary>
    [Theory]
    [InlineData("Linear", 0.125f, 2)]
    [InlineData("Smooth", 0.125f, 1.25f)]
    [InlineData("Steps", 0.125f, 0)]
    [InlineData("Steps", 0.5f, 8)]
    [InlineData("Linear", 0.75f, 8)] // after the last key
    public void Keys_are_blended_as_the_track_says(string blend, float time, float expected)
    {
        ClipKey[] keys = [new ClipKey(0, Vector4.Zero), new ClipKey(0.5f, new Vector4(0, 8, 0, 0))];
        var track = new ClipTrack("Body/Arm", "position", keys, Enum.Parse<KeyBlend>(blend));
        _player.Clips = [Clip.FromTracks("Rise", 1, 40, false, [track])];

        _player.Play("Rise");
        MotionLoop.Step(time);

        Assert.Equal(expected, _arm.LocalPosition.Y, 0.001f);
    }

    /// <summary>
    /// The first value names what is switched off and on again between the two clips; with
    /// "nothing" both stay on and Once has merely run out.
    /// </summary>
    [Theory]
    [InlineData("node", 0)]
    [InlineData("node", 0.2f)]
    [InlineData("player", 0.2f)]
    [InlineData("nothing", 0.2f)] // it waited in its pool with its last clip at its end
    public void What_comes_back_from_a_pool_is_drawn_in_its_new_pose_and_keeps_its_speeds(string switchedOff, float fade)
    {
        _player.State("High")!.Speed = 2;
        _player.Play("Once");
        _world.Frame(40);
        _unit.Active = switchedOff != "node";
        _player.Enabled = switchedOff != "player";

        _unit.Active = _player.Enabled = true;
        _player.FadeTo("High", fade);
        // No time passes, yet High must stand at its full height of 1, even with a fade of 0.2.
        // Nothing else plays that it could be blended with, and a blend from the old pose would
        // show the arm near 5. The time starts at 0, while the speed set before is kept.
        _world.Frame(seconds: 0);

        Assert.Equal(1, _arm.LocalPosition.Y);
        Assert.Equal((0, 2), (_player.State("High")!.Time, _player.State("High")!.Speed));
    }

    [Fact]
    public void A_fade_blends_by_weight_and_then_ends_the_other_clip()
    {
        _player.Play("Low");
        MotionLoop.Step(0.3f);

        // Three steps of 0.25 in a fade of 1 s give High a weight of 0.75, and the height is 0.75
        // * 1 + 0.25 * 0. If each call began the fade anew, the weight would lag behind.
        for (var i = 0; i < 3; i++)
        {
            // Asked for again in every step, as walking units do, it still takes its time.
            _player.FadeTo("High", 1);
            MotionLoop.Step(0.25f);
        }

        Assert.Equal(0.75f, _arm.LocalPosition.Y, 0.001f);
        Assert.Equal(0.75f, _player.State("High")!.Progress, 0.001f);
        Assert.True(_player.IsPlaying("Low"));

        // This step brings the weight to 1, which is also what ends Low; a clip that is fully
        // covered doesn't go on unseen.
        MotionLoop.Step(0.25f);

        Assert.Equal(1, _arm.LocalPosition.Y);
        Assert.False(_player.IsPlaying("Low"));
        Assert.True(_player.IsPlaying("High"));
    }

    [Fact]
    public void Turns_are_blended_the_short_way()
    {
        // The two yaws are 20° apart across 0, so half a fade must look along Z. The plain mean of
        // the numbers, 180°, would give a Forward.Z of -1.
        _player.Clips = [Turn("Left", 350), Turn("Right", 10)];
        _player.Play("Left");
        MotionLoop.Step(0.1f);

        _player.FadeTo("Right", 1);
        MotionLoop.Step(0.5f);

        Assert.Equal(1, _arm.Forward.Z, 0.001f);

        static Clip Turn(string name, float yaw) =>
            Clip.FromTracks(name, 1, 30, true, [new ClipTrack("Body/Arm", "angles", [new ClipKey(0, new Vector4(0, yaw, 0, 0))])]);
    }

    [Fact]
    public void What_a_clip_leaves_out_is_at_rest_in_it()
    {
        // Set before anything plays, so 2 is the scale at rest. Low has no track for it and counts
        // as 2 in the blend: with Grow at a weight of 0.25 the scale is 0.75 * 2 + 0.25 * 4 = 2.5.
        _arm.LocalScale = new Vector3(2);
        _player.Clips =
        [
            Hold("Low", 0),
            Clip.FromTracks("Grow", 1, 30, true, [new ClipTrack("Body/Arm", "scale", [new ClipKey(0, new Vector4(4, 4, 4, 0))])]),
        ];
        _player.Play("Low");
        MotionLoop.Step(0.1f);
        _player.FadeTo("Grow", 1);
        MotionLoop.Step(0.25f);
        Assert.Equal(2.5f, _arm.LocalScale.X, 0.001f);
        MotionLoop.Step(0.75f);
        Assert.Equal(new Vector3(4), _arm.LocalScale);

        // On the way back the scale goes through 3, half of 4 and half of 2, to the rest value.
        // That value has to be restored before the player lets go of the scale, or the arm would
        // stay too large.
        _player.FadeTo("Low", 1);
        MotionLoop.Step(0.5f);
        Assert.Equal(3, _arm.LocalScale.X, 0.001f);
        MotionLoop.Step(0.5f);
        Assert.Equal(new Vector3(2), _arm.LocalScale);

        // From now on the scale is free for others.
        _arm.LocalScale = new Vector3(7);
        MotionLoop.Step(0.1f);
        Assert.Equal(new Vector3(7), _arm.LocalScale);
    }

    [Fact]
    public void A_clip_that_does_not_loop_ends_itself_and_plays_again_from_its_start()
    {
        // At speed 2 the clip lasts 0.5 s, so a step of 0.4 reaches 0.8. The next one passes the
        // end, where progress stays at 1 and the arm at 5. Play leaves a running clip as it is,
        // but starts an ended one from 0.
        _player.State("Once")!.Speed = 2;
        _player.Play("Once");
        MotionLoop.Step(0.4f);
        _player.Play("Once"); // goes on
        Assert.Equal(0.8f, _player.State("Once")!.Progress, 0.001f);

        MotionLoop.Step(0.4f);
        Assert.False(_player.IsPlayingAny);
        Assert.Equal(1, _player.State("Once")!.Progress);
        Assert.Equal(5, _arm.LocalPosition.Y);

        _player.Play("Once");
        MotionLoop.Step(0.1f);
        Assert.Equal(0.2f, _player.State("Once")!.Progress, 0.001f);
    }

    [Fact]
    public void A_second_run_begins_at_once_and_vanishes_at_its_end()
    {
        _player.Play("Once");
        MotionLoop.Step(0.5f);

        // FadeAgain returns a state of its own, so the speed set on it leaves the first run alone.
        // In the step of 0.3 the fade of 0.2 completes, and the second run gets to 0.3 * 0.5 =
        // 0.15.
        var second = _player.FadeAgain("Once", 0.2f, now: true)!;
        second.Speed = 0.5f;
        MotionLoop.Step(0.3f);

        Assert.Equal(0.15f, second.Time, 0.001f);
        Assert.Equal(0, _player.State("Once")!.Weight); // the first has faded out
        // IsPlaying goes by the name of the clip, so the second run answers for it although the
        // first one has no weight left.
        Assert.True(_player.IsPlaying("Once"));

        // The second run has 0.85 s of its clip left, which takes 1.7 s at half speed; 2 s end it.
        MotionLoop.Step(2);
        Assert.False(_player.IsPlaying("Once"));
    }

    [Fact]
    public void A_waiting_run_follows_without_a_gap()
    {
        _player.Play("Once");
        var next = _player.FadeAgain("Once", 0, now: false)!;
        MotionLoop.Step(0.9f);
        Assert.Equal(0, next.Weight);

        // The first run ends at 1.0, within this step from 0.9 to 1.1. The waiting run takes over
        // with its full weight in the same step, but the 0.1 left over is not added to its time,
        // which starts at 0.
        MotionLoop.Step(0.2f);
        Assert.True(_player.IsPlaying("Once"));
        Assert.Equal((1, 0), (next.Weight, next.Time));

        MotionLoop.Step(0.2f);
        Assert.Equal(0.2f, next.Time, 0.001f);
    }

    [Fact]
    public void A_player_switched_off_plays_nothing()
    {
        _player.Play("High");
        _player.Enabled = false;
        Assert.False(_player.IsPlayingAny);

        // While the player is off, Play does nothing and FadeAgain gives null. Neither the clip
        // that was playing nor the one asked for here comes back when it is switched on.
        _player.Play("High");
        Assert.Null(_player.FadeAgain("High", 0, now: true));

        _player.Enabled = true;
        MotionLoop.Step(0.1f);
        Assert.False(_player.IsPlayingAny);
        Assert.Equal(0, _arm.LocalPosition.Y);
    }

    [Fact]
    public void The_start_clip_plays_whenever_the_node_appears()
    {
        _player.PlayOnStart = _player.Clips[1];
        // The node had already appeared when the start clip was set, so it has to go and come back
        // for the clip to play.
        _unit.Active = false;
        _unit.Active = true;
        MotionLoop.Step(0.1f);

        Assert.True(_player.IsPlaying("High"));
        Assert.Equal(1, _arm.LocalPosition.Y);
    }

    [Fact]
    public void A_missing_clip_changes_nothing()
    {
        _player.Play("High");

        _player.Play("None");
        _player.FadeTo("None", 1);
        _player.Stop("None");
        _player.Stop(null!);

        Assert.Null(_player.State("None"));
        Assert.Null(_player.FadeAgain("None", 1, now: true));
        Assert.False(_player.Has("None") || _player.IsPlaying("None"));
        // A full weight shows that no unknown name, nor null, has begun a fade or stopped the clip
        // that was playing.
        Assert.Equal(1, _player.State("High")!.Weight);
    }

    [Fact]
    public void Tracks_move_members_of_components_and_switch_nodes()
    {
        var lamp = _arm.Add<Lamp>();
        // A member is named by its component and its own name, and a track can reach fields as
        // well as the stored property. After half the clip each value is half of its last key; for
        // the int member 2.5 becomes 2. The unknown member is reported as an error and doesn't
        // hold up the other tracks.
        _player.Clips =
        [
            Clip.FromTracks("Glow", 1, 10, false,
            [
                To("Body/Arm", "Lamp.Power", new Vector4(4, 0, 0, 0)),
                To("Body/Arm", "Lamp.Glow", new Vector4(1, 0.5f, 0, 1)),
                To("Body/Arm", "Lamp.Place", new Vector4(2, 6, 0, 0)),
                To("Body/Arm", "Lamp.Count", new Vector4(5, 0, 0, 0)),
                To("Body", "Node.Active", Vector4.Zero),
                To("Body/Arm", "Lamp.Missing", Vector4.Zero),
            ]),
        ];

        _player.Play("Glow");
        MotionLoop.Step(0.5f);
        Assert.Equal((2, new Color(0.5f, 0.25f, 0, 0.5f), new Vector2(1, 3), 2), (lamp.Power, lamp.Glow, lamp.Place, lamp.Count));
        _world.ExpectError("Lamp.Missing");

        MotionLoop.Step(0.5f);
        Assert.False(_arm.Parent!.Active);

        // The tracks start from zero, except the one for Node.Active, which starts at one so that
        // Body is on before it is switched off at the end.
        static ClipTrack To(string path, string member, Vector4 value) =>
            new(path, member, [new ClipKey(0, member == "Node.Active" ? Vector4.One : Vector4.Zero), new ClipKey(1, value)]);
    }

    /// <summary>
    /// The text gives the length, the frame rate and then the keys as time:value. The first case
    /// has its keys out of order. In the last, 90,000 s at 900 frames a second would be 81,000,000
    /// frames.
    /// </summary>
    [Theory]
    [InlineData("1 30 1:1 0:1", "bad key at 0")]
    [InlineData("1 30 0:NaN", "bad key at 0")]
    [InlineData("1 30", "no keys")]
    [InlineData("NaN 30 0:1", "length")]
    [InlineData("1 0 0:1", "frame rate")]
    [InlineData("90000 900 0:1", "too long")]
    public void Damaged_clips_are_refused(string clip, string fault)
    {
        var parts = clip.Split(' ');
        var keys = Array.ConvertAll(parts[2..], k => new ClipKey(Number(k.Split(':')[0]), new Vector4(Number(k.Split(':')[1]))));

        var refusal = Assert.Throws<InvalidDataException>(() =>
            Clip.FromTracks("Bad", Number(parts[0]), Number(parts[1]), false, [new ClipTrack("A", "position", keys)]));

        // The message has to name the clip as well as the fault, so that the damaged one can be
        // found among many.
        Assert.Contains("Bad", refusal.Message);
        Assert.Contains(fault, refusal.Message);

        static float Number(string text) => float.Parse(text, System.Globalization.CultureInfo.InvariantCulture);
    }

    [Fact]
    public void Two_hundred_players_advance_without_garbage()
    {
        // All players share these two clips, so whatever changes during play has to be kept in the
        // players.
        var clips = new[] { Hold("Low", 0), Hold("High", 1) };
        var players = new ClipPlayer[200];
        for (var i = 0; i < players.Length; i++)
        {
            var unit = new Node("Unit");
            _ = new Node("Arm", new Node("Body", unit));
            players[i] = unit.Add<ClipPlayer>();
            players[i].Clips = clips;
        }

        // The first steps may allocate for compiled code and for runs that are used again later.
        // Only the 300 steps after them are measured, on this thread alone.
        Run(60);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Run(300);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void Run(int steps)
        {
            for (var i = 0; i < steps; i++)
            {
                foreach (var player in players)
                {
                    // Every tenth step starts a new run in each player, Low and High in turn. In
                    // the measured part these are 30 * 200 = 6,000 runs, which must come from
                    // memory already there.
                    if (i % 10 == 0)
                        player.FadeAgain(i % 20 == 0 ? "Low" : "High", 0.2f, now: true);
                }

                MotionLoop.Step(Clock.StepLength);
            }
        }
    }

    /// <summary>Holds the arm at this height for a second.</summary>
    private static Clip Hold(string name, float height, bool loops = true) =>
        Clip.FromTracks(name, 1, 30, loops, [new ClipTrack("Body/Arm", "position", [new ClipKey(0, new Vector4(0, height, 0, 0))])]);

    /// <summary>
    /// Offers the tracks members of different types: a number, a color, a vector and a whole number
    /// behind a property.
    /// </summary>
    private sealed class Lamp : Component
    {
        public float Power;
        public Color Glow;
        public Vector2 Place;

        [Stored]
        public int Count { get; set; }
    }
}
