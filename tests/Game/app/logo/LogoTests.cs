namespace Game.Tests;

public sealed class LogoTests : IDisposable
{
    private readonly string _package = Directory.CreateTempSubdirectory("meridel-").FullName;
    private readonly TestWorld _world;
    private readonly MRLLogoAnimation _logo;

    public LogoTests()
    {
        var bundle = new BundleWriter();
        bundle.Add("project.json", "{}"u8.ToArray());
        bundle.Add("scenes/update_scene.json", """{ "nodes": [ { "name": "Start" } ] }"""u8.ToArray());
        bundle.Add("drop.json", """{ "type": "Clip", "length": 0.5, "events": [[0.1, "Sound"]] }"""u8.ToArray());
        bundle.Add("states.json", """
            { "type": "StateGraph", "States": [ { "Name": "A" }, { "Name": "B", "Clip": "/drop" } ],
              "Transitions": [ { "From": "A", "To": "B", "Conditions": [ { "Name": "Play" } ] } ] }
            """u8.ToArray());
        bundle.Add("knock.wav", File.ReadAllBytes(ContentFiles.At("audio/hit_wood.wav")));
        bundle.Write(Path.Combine(_package, "start.bundle"));
        _world = new TestWorld(_package);

        var node = new Node("Logo") { Active = false };
        _logo = node.Add<MRLLogoAnimation>();
        _logo.m_MvPlayer = node.Add<PlayMV>();
        _logo.m_AudioSource = node.Add<SoundSource>();
        _logo.m_AudioSource.Sound = Assets.BuiltIn<Sound>("knock");
        _logo.m_Animtor = node.Add<StateAnimator>();
        _logo.m_Animtor.Graph = Assets.BuiltIn<StateGraph>("states");
        node.Active = true;
    }

    private static bool HasGoneOn => Scenes.ActiveName == "Update_Scene";

    public void Dispose()
    {
        _world.Dispose();
        Directory.Delete(_package, recursive: true);
    }

    [Theory]
    [InlineData(true, 0.5f)]
    [InlineData(false, 3)]
    public void The_game_begins_after_the_clip_or_after_three_seconds(bool clipEnds, float seconds)
    {
        _logo.m_Animtor!.Speed = clipEnds ? 1 : 0;

        _world.Frame((int)(seconds / Clock.StepLength));
        Assert.False(HasGoneOn);

        _world.Frame(7);
        Assert.True(HasGoneOn);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_key_or_a_click_goes_on_at_once(bool byKey)
    {
        _world.Frame(2);
        _world.Front.Input.Keys[(int)Key.Q] = byKey;
        _world.Front.Input.Buttons[0] = !byKey;

        _world.Frame(4);

        Assert.True(HasGoneOn);
    }

    [Fact]
    public void A_second_hand_over_neither_counts_nor_loads_again()
    {
        _logo.m_MvPlayer!.timesToPlay = 5;

        _logo.m_MvPlayer.StartToPlayMv();
        _logo.m_MvPlayer.StartToPlayMv();
        _world.Frame(3);
        var first = Scenes.Find("Start");
        _world.Frame(30);

        Assert.True(first.Exists());
        Assert.Equal(1, Settings.Get("startMovie", 0));
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void Only_the_first_start_shows_the_movie_and_is_counted_before_it(int startsBefore, bool showsMovie)
    {
        Settings.Set("startMovie", startsBefore);
        Directory.CreateDirectory(Path.Combine(_package, "StartMovie"));
        File.Copy(ContentFiles.At("startmovie/movie.mp4"), Path.Combine(_package, "StartMovie", "Movie.mp4"));

        _world.Frame(150);
        Assert.Equal(showsMovie, !HasGoneOn);
        Assert.Equal(1, Settings.Get("startMovie", 0));

        _world.Front.Input.Buttons[0] = true;
        _world.Frame(3);
        Assert.True(HasGoneOn);
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void It_knocks_unless_sounds_are_off(int pauseSound, bool isHeard)
    {
        Settings.Set("PauseSound", pauseSound);
        var tape = _world.Front.Sound!.Tape = [];

        _world.Frame(12);

        Assert.Equal(isHeard, tape.Exists(sample => sample != 0));
        Assert.True(_logo.m_Animtor!.Progress > 0.5f);
    }
}
