/*
 * Checks the background music by what is heard while scenes change and music is muted. AddFiles
 * writes the scenes, the list that ties them to audio sets, and clips that can be told apart by
 * level. Enter loads a scene between the two calls that tell the audio manager about it, and
 * WaitFor runs frames until the wanted clip plays. Login_Scene and City_Scene share the set Menu,
 * while Meadow plays Battle. Clock and settings outlive a test, so Dispose puts them back.
 */
namespace Game.Tests;

public sealed class BGMusicManagerTests : SoundTest
{
    /// <summary>
    /// Samples of 16 bits lie 1/32768, about 0.00003, apart, so a steady level comes back well
    /// within this.
    /// </summary>
    private const float Exact = 0.0002f;

    protected override void AddFiles()
    {
        foreach (var scene in (string[])["login", "city", "loading"])
            Add($"scenes/{scene}_scene.json", """{ "nodes": [] }""");

        Add("scenes/meadow.json", """{ "nodes": [] }""");
        Add("others/audiodata/musicbgaudiodata.json", """
            { "type": "MusicBGAudioData", "sceneBGAudioDataList": [
                { "sceneName": "Login_Scene", "audioDataName": "Menu" },
                { "sceneName": "City_Scene", "audioDataName": "Menu" },
                { "sceneName": "Meadow", "audioDataName": "Battle" } ] }
            """);
        Add("others/audiodata/menu.json", """
            { "type": "AudioData", "soundClassList": [ { "clipName": "rise.wav", "clipPath": "rise.wav", "is2D": true } ] }
            """);
        Add("others/audiodata/battle.json", """
            { "type": "AudioData", "soundClassList": [
                { "clipName": "one", "clipPath": "one.wav", "is2D": true },
                { "clipName": "two", "clipPath": "two.wav", "is2D": true },
                { "clipName": "three", "clipPath": "three.wav", "is2D": true } ] }
            """);
        // The level rises with the position, so what is heard tells where the clip stands: 0.1 at
        // the start, 0.15 after 5 seconds.
        Add("audio/rise.wav", Wave(20, time => 0.1f + time * 0.01f));
        AddClip("one", 0.1f, seconds: 0.5f);
        AddClip("two", 0.2f, seconds: 0.5f);
        AddClip("three", 0.3f, seconds: 0.5f);
    }

    public override void Dispose()
    {
        Clock.Scale = 1;
        GameSetting.Instance.PauseMusic = false;
        base.Dispose();
    }

    private static void Enter(string scene)
    {
        Audio.OnStartLoadScene();
        var load = Meridel.Game.Instance!.Run(SceneManager.Instance.LoadSceneAsync(scene));
        RunUntil(() => load.IsDone);
        Audio.OnFinishLoadScene();
    }

    private static void WaitFor(string track) =>
        RunUntil(() => BGMusicManager.Instance!.AudioSource is { IsPlaying: true } source && source.Sound!.Name.Contains(track));

    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void Tracks_follow_each_other_whatever_the_time_scale(int scale)
    {
        Clock.Scale = scale;
        var tape = Front.Sound!.Tape = [];
        Enter("Meadow");
        // Two channels at 48000 samples a second make this 4 seconds, enough for three clips of
        // half a second and the next round.
        RunUntil(() => tape.Count > 2 * 48000 * 4);

        var tracks = new List<float>();
        foreach (var level in tape)
        {
            // Steady levels are kept and others dropped: 0.09998 is near enough to 0.1, 0.104 is
            // not. A level equal to the last one kept belongs to the same track.
            var track = MathF.Round(level, 2);
            if (track > 0 && MathF.Abs(level - track) < Exact && track != tracks.LastOrDefault())
                tracks.Add(track);
        }

        Assert.Equal([0.1f, 0.2f, 0.3f, 0.1f], tracks.Take(4));
    }

    [Fact]
    public void Scenes_with_the_same_music_share_it_without_a_gap()
    {
        Enter("Login_Scene");
        WaitFor("rise");
        Frame(2);

        var tape = Front.Sound!.Tape = [];
        Enter("City_Scene");
        Frame(60);

        Assert.NotEqual(0, tape[0]);
        // Steps of 2 stay on the left side. The clip climbs by 0.01 a second, so a restart would
        // show as a fall.
        for (var i = 2; i < tape.Count; i += 2)
            Assert.InRange(tape[i] - tape[i - 2], 0, 0.0001f);
    }

    [Fact]
    public void Music_goes_on_where_it_was_muted()
    {
        Enter("City_Scene");
        WaitFor("rise");
        Frame(60);
        GameSetting.Instance.PauseMusic = true;
        Audio.PauseMusic(true);
        var before = BGMusicManager.Instance!.AudioSource!.Time;
        Assert.Equal(0, Heard);
        Frame(300);

        Audio.PauseMusic(false); // the player's setting holds
        Assert.Equal(0, Heard);

        GameSetting.Instance.PauseMusic = false;
        Audio.PauseMusic(false);
        Assert.Equal(0.1f + before * 0.01f, Heard, 0.001f); // a tenth of a second
    }

    [Fact]
    public void Unmuting_in_another_scene_starts_that_scenes_music()
    {
        Enter("City_Scene");
        WaitFor("rise");
        Audio.PauseMusic(true);
        Enter("Meadow");

        Audio.PauseMusic(false);
        WaitFor("one");
        Frame(2);

        Assert.Equal(0.1f, Heard, Exact);
    }

    [Fact]
    public void Only_the_lobby_and_the_login_screen_are_left_with_music()
    {
        Enter("City_Scene");
        WaitFor("rise");
        Audio.OnStartLoadScene();
        // City_Scene keeps its music while the next scene loads; Meadow, below, falls silent at
        // the same call.
        Assert.NotEqual(0, Heard);
        Audio.OnFinishLoadScene();

        Enter("Meadow");
        WaitFor("one");
        Audio.OnStartLoadScene();
        Assert.Equal(0, Heard);
    }
}
