using System.Runtime.CompilerServices;
using Lua;

namespace Game.Tests;

public sealed class SceneManagerTests : BundleTest
{
    private readonly SceneManager _scenes = SceneManager.Instance;
    private readonly List<string> _seen = [];
    private readonly ResourceUpdateDialogBox _dialog;
    private bool _scriptAnswers = true;

    public SceneManagerTests()
    {
        foreach (var scene in (string[])["login", "city", "loading"])
            Add($"scenes/{scene}_scene.json", $$"""{ "nodes": [ { "name": "{{scene}}" } ] }""");

        foreach (var panel in (string[])["city/uicityscene", "city/uiblurcanvas", "pvploadingpanel"])
            Add($"allprefabs/ui/{panel}.json", "{ }");

        LuaScript.Acquire("Game.UI.CitySceneUIPrefabLoad")!.module!["StartLoad"] = new LuaFunction("StartLoad", (context, _) =>
        {
            UIPrefabLoad.loadComplete = _scriptAnswers;
            return new(context.Return());
        });
        var place = new Node("DialogPanelTemp");
        place.KeepAcrossScenes();
        _dialog = new Node("ResourceUpdateDialogBox", place) { Active = false }.Add<ResourceUpdateDialogBox>();
        _dialog.m_dialogBoxGroup2OkBtn = _dialog.Node.Add<Button>();

        Start();
        Leave();
    }

    public override void Dispose()
    {
        _dialog.Node.Parent!.DestroyNow();
        Leave();
        base.Dispose();
    }

    // As after the start of the game.
    private void Leave()
    {
        _scenes.CurrentScene = _scenes.EnteringScene = null;
        AndroidEvent.Instance.CurrentSceneType = SceneType.Invalid;
        ApplicationStatus.ClientState = ENUM_CLIENT_STATE.ENUM_CLIENT_STATE_UPDATE_SRC;
        Frame();
    }

    private void Goto(SceneType scene)
    {
        _scenes.GotoScene(scene);
        RunUntil(() => _scenes.EnteringScene is null);
    }

    [Fact]
    public void The_login_screen_comes_first_without_a_loading_screen()
    {
        _scenes.GotoScene(SceneType.Login);
        RunUntil(() =>
        {
            _seen.Add(Scenes.ActiveName);
            return _scenes.EnteringScene is null;
        });

        Assert.DoesNotContain("Loading_Scene", _seen);
        Assert.Equal("Login_Scene", Scenes.ActiveName);
        Assert.IsType<LoginScene>(_scenes.CurrentScene);
        Assert.Equal(ENUM_CLIENT_STATE.ENUM_CLIENT_STATE_LOGINING, ApplicationStatus.ClientState);
        Assert.Equal((100, true), (_scenes.GetLoadProgress(), _scenes.GetLoadFinish()));
    }

    [Fact]
    public void The_city_loads_behind_the_loading_screen_and_builds_its_panels()
    {
        Goto(SceneType.Login);
        var city = new List<float>();
        void Note(float progress) => city.Add(MathF.Round(progress, 2));

        _scenes.GotoScene(SceneType.City);
        _scenes.EnteringScene!.LoadProgressHandler += Note;
        var entering = _scenes.EnteringScene;
        RunUntil(() =>
        {
            _seen.Add(Scenes.ActiveName);
            return _scenes.EnteringScene is null;
        });
        entering.LoadProgressHandler -= Note;

        Assert.Equal(["Login_Scene", "Loading_Scene", "City_Scene"], _seen.Distinct());
        Assert.Equal([0.05f, 0.1f, 0.1f, 0.7f, 0.85f], city.Take(5));
        Assert.Equal([0.95f, 1f], city.TakeLast(2));
        Assert.Same(entering, _scenes.CurrentScene);
        Assert.True(((CityScene)entering).UICityScene.Exists());
        Assert.Equal(ENUM_CLIENT_STATE.ENUM_CLIENT_STATE_IN_LOBBY, ApplicationStatus.ClientState);
    }

    [Fact]
    public void The_newest_request_wins()
    {
        Goto(SceneType.Login);
        _scenes.GotoScene(SceneType.City);
        var city = _scenes.EnteringScene!;
        var ends = 0;
        void End() => ends++;
        city.LoadFinishHandler += End;
        RunUntil(() => _scenes.GetLoadProgress() == 70);

        _scenes.GotoScene(SceneType.Login);
        ExpectError("GotoScene Is Loading change!");
        Assert.Equal(1, ends);
        RunUntil(() => _scenes.EnteringScene is null);
        Frame(30);

        Assert.Equal(1, ends);
        Assert.Equal("Login_Scene", Scenes.ActiveName);
        Assert.IsType<LoginScene>(_scenes.CurrentScene);
        city.LoadFinishHandler -= End;
    }

    [Fact]
    public void From_a_scene_that_cannot_be_opened_the_player_goes_back()
    {
        Goto(SceneType.Login);
        File.Delete(Path.Combine(App.PackageFolder, "AssetBundle/scenes/city_scene.bundle"));

        _scenes.GotoScene(SceneType.City);
        RunUntil(() => _dialog.Node.Active);
        ExpectError("city_scene.bundle");
        ExpectError("Load scene asset bundle failed at: scenes/city_scene.bundle");
        ExpectError("The bundle of scene City_Scene cannot be opened");

        _dialog.m_dialogBoxGroup2OkBtn!.Clicked.Raise(_dialog.m_dialogBoxGroup2OkBtn);
        RunUntil(() => _scenes.EnteringScene is null);
        Assert.IsType<LoginScene>(_scenes.CurrentScene); // nobody is signed in
    }

    [Theory]
    [InlineData("uicityscene")]
    [InlineData("uiblurcanvas")]
    public void A_city_without_its_panels_says_so(string template)
    {
        Goto(SceneType.Login);
        NewPool.UI?.Destroy(); // with what it has from the tests before
        File.Delete(Path.Combine(App.PackageFolder, $"AssetBundle/allprefabs/ui/city/{template}.bundle"));

        _scenes.GotoScene(SceneType.City);
        RunUntil(() => _dialog.Node.Active);

        ExpectError(template);
        ExpectError("City not loaded: its panels cannot be built");
        Assert.IsType<LoginScene>(_scenes.CurrentScene);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_scene_asked_for_at_the_end_of_a_load_comes_after_it(bool listensToManager)
    {
        Goto(SceneType.Login);
        _scenes.GotoScene(SceneType.City);
        var city = _scenes.EnteringScene!;
        if (listensToManager)
            _scenes.LoadSceneEndHandler += TurnBack;
        else
            city.LoadFinishHandler += TurnBack;

        RunUntil(() => _scenes.EnteringScene != city);
        Assert.Same(city, _scenes.CurrentScene);
        RunUntil(() => _scenes.EnteringScene is null);

        ExpectError("GotoScene Is Loading change!");
        Assert.IsType<LoginScene>(_scenes.CurrentScene);
        Assert.Equal("Login_Scene", Scenes.ActiveName);

        void TurnBack()
        {
            _scenes.LoadSceneEndHandler -= TurnBack;
            city.LoadFinishHandler -= TurnBack;
            _scenes.GotoScene(SceneType.Login);
        }
    }

    [Fact]
    public void A_script_that_never_answers_ends_the_load_after_a_minute()
    {
        _scriptAnswers = false;
        Goto(SceneType.Login);
        _scenes.GotoScene(SceneType.City);
        RunUntil(() => _scenes.GetLoadProgress() == 95);

        Frame(58, seconds: 1);
        Assert.False(_dialog.Node.Active);
        Frame(4, seconds: 1);

        Assert.True(_dialog.Node.Active);
        ExpectError("Scene City not loaded: no progress for 60 s after 95 %");
    }

    [Fact]
    public void The_panels_of_a_scene_that_was_left_are_gone()
    {
        var first = VisitCity();
        VisitCity();
        Frame(3);
        GC.Collect();

        Assert.False(first.IsAlive);
    }

    // Apart, so that the test itself holds nothing.
    [MethodImpl(MethodImplOptions.NoInlining)]
    private WeakReference VisitCity()
    {
        Goto(SceneType.City);
        var panels = new WeakReference(((CityScene)_scenes.CurrentScene!).UICityScene);
        Goto(SceneType.Login);
        return panels;
    }
}
