/*
 * Checks ranks, fades, limits, end callbacks and muting of sounds by the level that is heard. The
 * tests start sounds through Audio or PlayAudio, let time pass with Frame and compare Heard with
 * the expected sum of the sounds that play. Sounds of level 0 take part in the ranking without
 * adding to that sum, so a single audible sound shows its own factor. Callbacks write to a list,
 * which shows their number and order.
 */
namespace Game.Tests;

public sealed class AudioManagerTests : SoundTest
{
    /// <summary>
    /// Leaves room for rounding only; a level in the middle of a fade needs a wider margin.
    /// </summary>
    private const float Exact = 0.0002f;

    private readonly List<string> _heard = [];

    private SoundSource Play(SoundClass sound)
    {
        var source = Source();
        Audio.PlaySound(sound, source, null, -1);
        return source;
    }

    // Groups 1 and 2 stand well above the next one.
    [Theory]
    [InlineData(new[] { 1, 2 }, 0.5f / 8)]
    [InlineData(new[] { 1, 5 }, 0.5f / 128)]
    [InlineData(new[] { 1, 2, 5 }, 0.5f / 128)]
    [InlineData(new[] { 2, 3 }, 0.5f / 16)]
    [InlineData(new[] { 3, 4, 6 }, 0.5f / 4)]
    [InlineData(new[] { 4, 4 }, 0.5f)]
    public void Sounds_of_a_higher_number_are_softer(int[] priorities, float heard)
    {
        // These are silent, so what is heard is the last sound alone. Groups 1 and 2 are three
        // halvings apart and 2 and 3 are four, so 5 lies seven below 1 whether or not 2 plays: 0.5
        // / 128. From group 3 on, only groups that play count: 3, 4 and 6 are one halving apart
        // each.
        foreach (var priority in priorities[..^1])
            Play(Steady(0, priority));

        Play(Steady(0.5f, priorities[^1]));
        Frame(40);

        Assert.Equal(heard, Heard, Exact);
    }

    [Fact]
    public void Volumes_change_in_a_fade_of_one_second()
    {
        Play(Steady(0.4f, priority: 3));
        Play(Steady(0, priority: 2, seconds: 2)); // four ranks above

        Frame(15);
        Assert.Equal(0.2f, Heard, 0.03f); // 0.4 - 0.375 * 0.53

        Frame(20);
        // The fade is over, and four ranks are four halvings: 0.4 / 16 = 0.025.
        Assert.Equal(0.025f, Heard, Exact);

        // By now the silent sound of two seconds has ended and the fade back to full level is
        // complete.
        Frame(65);
        Assert.Equal(0.4f, Heard, Exact);
    }

    [Fact]
    public void A_sound_that_joins_its_group_late_is_as_loud_as_the_others()
    {
        Play(Steady(0, priority: 2));
        Play(Steady(0, priority: 3));
        Frame(300);

        Play(Steady(0.4f, priority: 3));

        // No frame has passed since the start, so the sound must begin at 0.4 / 16 and not fade
        // down from its full level.
        Assert.Equal(0.025f, Heard, Exact);
    }

    [Fact]
    public void The_sixth_sound_of_a_clip_is_refused()
    {
        var sound = Steady(0.1f);
        for (var i = 0; i < 5; i++)
            Play(sound);

        // A refused play reports its end at once and never its start, so an owner that waits for
        // the end is not left waiting.
        sound.ReleaseSoundClassEvent = _ => _heard.Add("ended");
        Audio.PlaySound(sound, Source(), (_, _) => _heard.Add("starts"), -1);

        Assert.Equal(["ended"], _heard);
        Assert.Equal(0.5f, Heard, Exact);
    }

    [Fact]
    public void A_sound_that_ends_in_any_way_makes_room_for_the_next()
    {
        var sound = Steady(0.1f);
        // Twenty plays are four times the limit of five, so a place that is not given back after
        // Stop or after the destruction of the node would soon block the clip.
        for (var i = 0; i < 20; i++)
        {
            var source = Play(sound);
            if (i % 2 == 0)
                source.Stop();
            else
                source.Node.DestroyNow();

            Frame();
        }

        Play(sound);

        Assert.Equal(0.1f, Heard, Exact);
        Assert.Equal(1, AudioPoolOptimizer.CountOfClipNameAudioSources(sound.clipName.ToUpperInvariant()));
    }

    [Fact]
    public void Each_play_of_a_shared_record_tells_its_own_owner()
    {
        var sound = Steady(0.1f, seconds: 0.5f);
        foreach (var owner in (string[])["first", "second"])
        {
            PlayAudio.PlaySound(sound, _ => _heard.Add(owner), null, Track(new Node(owner)).Id, null);
            Frame(5);
        }

        // After these frames the first play is 19 frames old and the second 14, and only the first
        // has passed its half second.
        Frame(9);
        Assert.Equal(["first"], _heard);

        Frame(5);
        Assert.Equal(["first", "second"], _heard);
    }

    [Fact]
    public void An_object_has_one_flat_sound_at_a_time()
    {
        var button = Track(new Node("Button"));
        // Each play has a record of its own but the same node, so it ends the one before: nine end
        // and the tenth is heard.
        for (var i = 0; i < 10; i++)
            PlayAudio.PlaySound(Steady(0.1f), _ => _heard.Add("ended"), null, button.Id, null);

        Assert.Equal(0.1f, Heard, Exact);
        Assert.Equal(9, _heard.Count);
    }

    [Fact]
    public void The_players_volume_lasts()
    {
        SoundBus.Named("Sounds").Volume = 0.5f;
        SoundBus.Named("Music").Volume = 0;
        var music = Steady(0.2f);
        music.isBG = true;
        Play(music);

        // Sounds that come and go make the manager set volumes again and again, which must not
        // overwrite those of the buses.
        for (var i = 0; i < 10; i++)
        {
            Play(Steady(0.01f * i, seconds: 0.1f));
            Frame(2);
        }

        Frame(40);
        Play(Steady(0.3f));
        // Half of 0.3 is left by the Sounds bus, and the music adds nothing because its bus is at
        // 0.
        Assert.Equal(0.15f, Heard, Exact);
    }

    [Fact]
    public void Muted_music_waits_and_muted_sounds_are_over()
    {
        var music = Steady(0.2f);
        music.isBG = true;
        music.volume = 0.5f; // rank 0 doubles it
        Play(music);
        var sound = Steady(0.1f);
        sound.ReleaseSoundClassEvent = _ => _heard.Add("ended");
        Play(sound);
        Frame(40);
        Assert.Equal(0.3f, Heard, Exact);

        Audio.PauseMusic(true);
        Audio.PauseSound(true);
        Assert.Equal(0, Heard);
        // Muting ends the sound at once and calls its event, while the music is only held.
        Assert.Equal(["ended"], _heard);

        Audio.PauseMusic(false);
        Audio.PauseSound(false);
        // Only the music returns: 0.2 without the 0.1 of the sound that has ended.
        Assert.Equal(0.2f, Heard, Exact);
    }

    [Fact]
    public void Warm_plays_allocate_nothing()
    {
        var sources = Enumerable.Range(0, 10).Select(_ => Source()).ToArray();
        var sounds = Enumerable.Range(1, 10).Select(priority => Steady(priority * 0.001f, priority, seconds: 0.05f)).ToArray();
        // Each sound then plays on the source that is handed in.
        foreach (var sound in sounds)
            sound.is2D = false;

        PlayAll(sounds, sources, frames: 100);
        // Guards the measurement: plays that were refused might allocate nothing and prove
        // nothing.
        Assert.All(sources, source => Assert.True(source.IsPlaying));

        Assert.Equal(0, PlayAll(sounds, sources, frames: 100));
    }

    /// <summary>Plays them again and again, and tells how many bytes that took.</summary>
    private static long PlayAll(SoundClass[] sounds, SoundSource[] sources, int frames)
    {
        var bytes = 0L;
        for (var i = 0; i < frames; i++)
        {
            // The frame runs before the first reading, so only starting and clearing up sounds is
            // measured.
            Frame();
            var before = GC.GetAllocatedBytesForCurrentThread();
            for (var k = 0; k < sounds.Length; k++)
                PlayAudio.PlaySound(sounds[k], null, null, -1, sources[k]);

            Audio.DealStopAudioSource();
            bytes += GC.GetAllocatedBytesForCurrentThread() - before;
        }

        return bytes;
    }
}
