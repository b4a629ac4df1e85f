/*
 * Checks the mixed output of sound sources by recording what the device would be given. A test
 * sets up a TestWorld with sources and perhaps an Ear, then calls Play, which runs a frame of no
 * length to pass the settings on, lets the device take blocks onto the shared tape, and returns
 * the left side. Settled builds on Play and gives the last pair of samples, after changes have
 * faded in. Because Play drives the device one block further than asked, the place in a sound
 * moves on by blocks + 1.
 */
namespace Engine.Tests;

/// <summary>What the device is given, sample by sample. A block has 480 samples for each side.</summary>
public sealed class MixerTests
{
    private const int Block = 480;

    /// <summary>
    /// Left and right samples alternate. Play clears it, so it holds just the latest recording.
    /// </summary>
    private readonly List<float> _tape = [];

    [Fact]
    public void Volume_mute_and_buses_multiply()
    {
        using var world = new TestWorld();
        var source = Source(Steady(0.5f));
        source.Volume = 0.5f;
        source.Bus = SoundBus.Named("Music");
        source.Bus.Volume = 0.5f;
        SoundBus.Named("Master").Volume = 0.8f;
        source.Play();

        // 0.5 of the samples * 0.5 of the source * 0.5 of Music * 0.8 of Master = 0.1. The Music
        // bus thus feeds into Master.
        Assert.Equal((0.1f, 0.1f), Settled(world));

        source.Volume = 7; // held to 1
        Assert.Equal((0.2f, 0.2f), Settled(world));

        source.Volume = float.NaN;
        Assert.Equal((0, 0), Settled(world));

        source.Volume = 1;
        source.Mute = true;
        Assert.Equal((0, 0), Settled(world));
        // A muted source is silent but still plays.
        Assert.True(source.IsPlaying);
    }

    [Fact]
    public void A_new_volume_arrives_over_one_block()
    {
        using var world = new TestWorld();
        var source = Source(Steady(0.5f));
        source.Play();
        // A new source starts at full volume with its first sample. Only a later change is spread
        // over a block.
        Assert.Equal(0.5f, Play(world, 1)[0], 4);

        source.Volume = 0;
        var left = Play(world, 2);

        // The fade is a straight line: after 120 of 480 samples a quarter is gone, leaving 0.375,
        // and after 360 there is 0.125.
        Assert.Equal(0.5f * 3 / 4, left[Block / 4 - 1], 4);
        Assert.Equal(0.5f / 4, left[Block * 3 / 4 - 1], 4);
        Assert.Equal(0, left[Block - 1], 4);
        Assert.Equal(0, left[Block], 4);
    }

    [Theory]
    [InlineData(0, 0, 2, 1, 1)]
    [InlineData(2, 0, 0, 0, 1)]
    [InlineData(-2, 0, 0, 1, 0)]
    [InlineData(-3, 0, 4, 1, 0.4f)] // three fifths to the left
    [InlineData(0, 0, 0, 1, 1)]
    public void A_sound_in_space_is_heard_from_its_side(float x, float y, float z, float left, float right)
    {
        using var world = new TestWorld();
        var ear = new Node("Ear").Add<Ear>();
        ear.Node.Position = new Vector3(10, 0, 0);
        // The x, y and z of the test cases are right, up and front as the ear has them. The turn
        // and the shift to x = 10 show that the ear's place and angles both count.
        ear.Node.Angles = new Vector3(0, 90, 0); // its right is -z, its front +x
        var source = Source(Steady(0.5f));
        source.InSpace = true;
        // Farther than any case goes, so distance takes nothing away and only direction matters.
        // For (-3, 0, 4) the distance is 5, the share to the left 3/5, and the right side keeps 1
        // - 0.6 = 0.4.
        source.MinDistance = 10;
        source.Node.Position = new Vector3(10 + z, y, -x);
        source.Play();

        var heard = Settled(world);

        Assert.Equal(0.5f * left, heard.Left, 4);
        Assert.Equal(0.5f * right, heard.Right, 4);
    }

    [Theory]
    [InlineData(RollOff.Logarithmic, 1, 1)]
    [InlineData(RollOff.Logarithmic, 8, 0.25f)]
    [InlineData(RollOff.Logarithmic, 99, 0.1f)] // as at 20 m
    [InlineData(RollOff.Linear, 2, 1)]
    [InlineData(RollOff.Linear, 11, 0.5f)]
    [InlineData(RollOff.Linear, 99, 0)]
    [InlineData(RollOff.Custom, 5, 0.3f, true)]
    [InlineData(RollOff.Custom, 11, 0.5f)] // no curve: linear
    public void Distance_makes_a_sound_softer(RollOff rollOff, float distance, float gain, bool hasCurve = false)
    {
        using var world = new TestWorld();
        _ = new Node("Ear").Add<Ear>();
        var source = Source(Steady(0.5f));
        source.InSpace = true;
        source.MinDistance = 2;
        source.MaxDistance = 20;
        source.RollOff = rollOff;
        source.RollOffCurve = hasCurve ? new Curve(new CurveKey(5, 0.3f)) : null;
        // Straight ahead of the ear both sides are equally loud, so the left one is enough to
        // measure the gain.
        source.Node.Position = new Vector3(0, 0, distance);
        source.Play();

        // Logarithmic gives MinDistance / distance: 2 / 8 = 0.25, with the distance held to 20, so
        // 99 gives 2 / 20 = 0.1. Linear falls from 1 at 2 m to 0 at 20 m: (20 - 11) / 18 = 0.5.
        Assert.Equal(0.5f * gain, Settled(world).Left, 4);
    }

    [Fact]
    public void The_last_enabled_ear_hears_and_without_one_space_is_silent()
    {
        using var world = new TestWorld();
        var near = new Node("Near").Add<Ear>();
        var far = new Node("Far").Add<Ear>();
        far.Node.Position = new Vector3(0, 0, 4);
        var source = Source(Steady(0.5f));
        source.InSpace = true;
        source.Play();

        // The later ear is 4 away and hears a quarter of 0.5. The near one, at the source itself,
        // would hear all of it.
        Assert.Equal(0.125f, Settled(world).Left, 4);

        far.Node.Active = false;
        Assert.Equal(0.5f, Settled(world).Left, 4);

        near.Enabled = false;
        Assert.Equal(0, Settled(world).Left);
    }

    [Fact]
    public void Pitch_reads_faster_and_ends_earlier()
    {
        using var world = new TestWorld();
        var source = Source(Ramp(Block * 2));
        source.Pitch = 1.5f;
        source.Play();

        var left = Play(world, 2);

        // Sample n of the output reads place n * 1.5: 200 reads 300, and 201 reads 301.5, halfway
        // between two samples that differ by 1/1024.
        Assert.Equal(Ramp(Block * 2).Samples[300] / 32768f, left[200], 5);
        Assert.Equal(Ramp(Block * 2).Samples[301] / 32768f + 0.5f / 1024, left[201], 5); // between two samples
        // The 960 samples last 960 / 1.5 = 640 samples of output, so index 639 is the last one
        // heard.
        Assert.NotEqual(0, left[639]);
        Assert.Equal(0, left[640]);
    }

    [Fact]
    public void A_sound_of_another_rate_keeps_its_length()
    {
        using var world = new TestWorld();
        var source = Source(new Sound("half", Ramp(100).Samples, 1, 24000));
        source.Play();

        var left = Play(world, 1);

        // At half the device's rate each sample lasts for two, so output 100 reads sample 50 and
        // the 100 samples end after 200.
        Assert.Equal(Ramp(100).Samples[50] / 32768f, left[100], 5);
        Assert.NotEqual(0, left[199]);
        Assert.Equal(0, left[200]);
    }

    [Fact]
    public void A_loop_has_no_seam()
    {
        using var world = new TestWorld();
        // 100 does not divide 480, so the wrap falls inside blocks and at a different place in
        // each of the three.
        var sound = Ramp(100);
        var source = Source(sound);
        source.Loop = true;
        source.Play();

        var left = Play(world, 3);

        for (var i = 0; i < left.Length; i++)
            Assert.Equal(sound.Samples[i % 100] / 32768f, left[i], 5);
    }

    [Fact]
    public void A_sound_ends_by_itself_and_starts_anew()
    {
        using var world = new TestWorld();
        var source = Source(Ramp(Block + 10));
        source.Play();

        var left = Play(world, 2);
        Assert.NotEqual(0, left[Block + 9]);
        Assert.Equal(0, left[Block + 10]);

        // The end is reached while the device plays, after the frame in Play has run. The source
        // learns of it in the next frame.
        world.Frame();
        Assert.False(source.IsPlaying);
        Assert.Equal(0, source.Time);

        source.Play();
        Assert.Equal(left[..Block], Play(world, 1));
    }

    [Fact]
    public void Pause_keeps_the_place_and_stop_forgets_it()
    {
        using var world = new TestWorld();
        var sound = Ramp(Block * 10);
        var source = Source(sound);
        source.Play();
        Play(world, 3);

        source.Pause();
        Play(world, 3);
        Assert.False(source.IsPlaying);
        // Play(world, 3) drives four blocks of 10 ms, which makes 0.04 s. The three asked for
        // during the pause add nothing.
        Assert.Equal(0.04f, source.Time, 5);

        source.Play();
        var left = Play(world, 2);
        // Reading goes on at block 4, so the second block returned begins with block 5.
        Assert.Equal(sound.Samples[Block * 5] / 32768f, left[Block], 5);

        source.Stop();
        Assert.Equal(0, source.Time);
        // Gives the stop a block to arrive before silence is demanded.
        Play(world, 1);
        Assert.Equal(0, Play(world, 1)[0]);
    }

    [Fact]
    public void A_playing_source_goes_on_from_a_new_time()
    {
        using var world = new TestWorld();
        var sound = Ramp(Block * 10);
        var source = Source(sound);
        source.Play();
        Play(world, 1);

        source.Time = 0.05f;
        source.Play(); // changes nothing, it plays

        // 0.05 s is the start of block 5, so the second block returned is block 6. Three blocks
        // are driven in all, which brings the time to 0.08 s.
        Assert.Equal(sound.Samples[Block * 6] / 32768f, Play(world, 2)[Block], 5);
        Assert.Equal(0.08f, source.Time, 5);
    }

    [Fact]
    public void An_inactive_source_neither_plays_nor_goes_on()
    {
        using var world = new TestWorld();
        var source = Source(Steady(0.5f));
        source.PlayOnStart = true;
        source.Play();
        Play(world, 1);

        source.Node.Active = false;
        // Play on an inactive node is ignored. It is PlayOnStart that lets the source play again
        // once the node is active.
        source.Play();
        Assert.False(source.IsPlaying);
        Play(world, 1);
        Assert.Equal(0, Play(world, 1)[0]);

        source.Node.Active = true;
        Assert.True(source.IsPlaying);
    }

    [Fact]
    public void Without_a_device_sounds_still_end()
    {
        using var world = new TestWorld();
        world.Front.Sound = null;
        var source = Source(Ramp(10));
        source.Play();
        Assert.True(source.IsPlaying);

        // With no device to pull samples, only the frames can carry the source to its end, so they
        // are repeated until it is reached.
        Patience.Until(() => !source.IsPlaying, () => world.Frame());

        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void Warm_frames_with_sounds_allocate_nothing()
    {
        using var world = new TestWorld();
        _ = new Node("Ear").Add<Ear>();
        var sources = new List<SoundSource>();
        for (var i = 0; i < 64; i++)
        {
            sources.Add(Source(Ramp(700)));
            sources[i].InSpace = true;
        }

        // The first frames may allocate while buffers grow and code is compiled. Only the 100
        // after them are counted, and only on this thread.
        PlayAll(world, sources, frames: 10);
        var before = GC.GetAllocatedBytesForCurrentThread();
        PlayAll(world, sources, frames: 100);

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    private static void PlayAll(TestWorld world, List<SoundSource> sources, int frames)
    {
        for (var i = 0; i < frames; i++)
        {
            // A foreach over List itself uses a struct enumerator. With an interface as the
            // parameter type it would allocate and spoil the count.
            foreach (var source in sources)
                source.Play();

            world.Frame();
        }
    }

    private static SoundSource Source(Sound sound)
    {
        var source = new Node("Source").Add<SoundSource>();
        source.Sound = sound;
        return source;
    }

    private static Sound Steady(float level)
    {
        // Ten seconds at 48000 Hz, long enough not to end during a test. The level must stay below
        // 1, since 32768 does not fit a short.
        var samples = new short[Block * 1000];
        Array.Fill(samples, (short)(level * 32768));
        return new Sound("steady", samples, 1, 48000);
    }

    /// <summary>Sample i is (i + 1) / 1024 of full, so that a wrong place shows.</summary>
    private static Sound Ramp(int length)
    {
        // The rise starts again after 512 samples: sample 511 is 16384, half of full, and sample
        // 512 is 32. No sample is 0, so a 0 in the output means that the sound is not heard.
        var samples = new short[length];
        for (var i = 0; i < length; i++)
            samples[i] = (short)(i % 512 * 32 + 32);

        return new Sound("ramp", samples, 1, 48000);
    }

    /// <summary>The sides after a change has arrived.</summary>
    private (float Left, float Right) Settled(TestWorld world)
    {
        Play(world, 3);
        return (MathF.Round(_tape[^2], 5), MathF.Round(_tape[^1], 5));
    }

    /// <summary>
    /// A frame without length, then so many blocks of the device: their left side. They are heard one block late, so one
    /// more is played.
    /// </summary>
    private float[] Play(TestWorld world, int blocks)
    {
        // Passes the latest settings of the sources on without letting any time go by.
        world.Frame(seconds: 0);
        _tape.Clear();
        world.Front.Sound!.Tape = _tape;
        world.Front.Sound.Play((blocks + 1) * 0.01f);
        // The first block, 960 values for both sides, was mixed before this call's changes and is
        // dropped.
        _tape.RemoveRange(0, 2 * Block);
        var left = new float[_tape.Count / 2];
        for (var i = 0; i < left.Length; i++)
            left[i] = _tape[2 * i];

        return left;
    }
}
