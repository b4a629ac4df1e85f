/*
 * Drives the scene manager of a running game through loads that are called off, that fail, or that
 * scripts ask for. A test starts a load, polls its progress or listens to its reports, and steps
 * in at a chosen moment. It then waits until the game has settled in the scene it expects. Signing
 * out is the way back to the login screen.
 */
namespace Whole.Tests;

public sealed class SceneChangeTests : WholeGame
{
    private readonly SceneManager _scenes = SceneManager.Instance;

    /// <summary>
    /// Both conditions count: the right scene must be current and no load may still be under way.
    /// </summary>
    private void WaitFor<T>() where T : Scene =>
        Until(() => _scenes is { EnteringScene: null, CurrentScene: T }, typeof(T).Name);

    private void SignOut() => Lua("include('Game.Data.Session').Close()");

    /// <summary>
    /// Signing out first gives every caller the same start. It returns while the load still runs,
    /// so that the caller can disturb it.
    /// </summary>
    private Scene BeginCity()
    {
        SignOut();
        WaitFor<LoginScene>();
        Click("LoginLobby/Play");
        Until(() => _scenes.EnteringScene is CityScene, "the city's load");
        return _scenes.EnteringScene!;
    }

    [Theory]
    [InlineData(5)]
    [InlineData(70)]
    [InlineData(85)] // the engine builds the scene
    [InlineData(95)]
    [InlineData(100)]
    public void The_citys_load_can_be_called_off_anywhere(int percent)
    {
        BeginCity();
        // Waiting for exactly 5 makes sure that the new load is reporting. A higher figure left
        // from an earlier load would satisfy the next wait at once.
        Until(() => _scenes.GetLoadProgress() == 5, "the first report");
        Until(() => _scenes.GetLoadProgress() >= percent, $"{percent} %");

        // Closing the session asks for the login scene in mid-load, which is logged as an error
        // and carried out all the same.
        SignOut();
        ExpectError("GotoScene Is Loading change!");
        WaitFor<LoginScene>();

        // A second, undisturbed load shows that the one called off left nothing behind that blocks
        // the city.
        Headless.GoToCity();
        Assert.NotNull(Shown("CityPanelBottom/Cards"));
    }

    [Fact]
    public void The_login_screens_load_can_be_called_off_while_the_engine_builds_it()
    {
        _scenes.GotoScene(SceneType.Login);
        var isBuilding = false;
        // Kept in a local, since the handler must later be taken off this very scene, whatever is
        // being entered by then.
        var login = _scenes.EnteringScene!;
        void Note(float progress) => isBuilding = true;
        login.LoadProgressHandler += Note;
        Until(() => isBuilding, "the first report");
        login.LoadProgressHandler -= Note;

        _scenes.GotoScene(SceneType.City);
        ExpectError("GotoScene Is Loading change!");
        WaitFor<CityScene>();

        Assert.NotNull(Shown("CityPanelBottom/Cards"));
    }

    [Fact]
    public void From_a_city_that_cannot_be_loaded_the_player_comes_to_the_login_screen_and_can_try_again()
    {
        var city = BeginCity();
        static void Fail(float progress) => throw new InvalidDataException("no city");
        // The exception is thrown from inside a progress report, so it strikes in the middle of
        // the load.
        city.LoadProgressHandler += Fail;
        Until(() => Shown("ResourceUpdateDialogBox") is not null, "the dialog");
        city.LoadProgressHandler -= Fail;
        ExpectError("no city");

        var ok = Shown("ResourceUpdateDialogBox")!.Get<ResourceUpdateDialogBox>()!.m_dialogBoxGroup2OkBtn!;
        // Raised directly instead of by the mouse; the login load has begun by the time the call
        // returns, as the next assertion needs.
        ok.Clicked.Raise(ok);

        Assert.IsType<LoginScene>(_scenes.EnteringScene);
        WaitFor<LoginScene>();
        Headless.GoToCity();
        Assert.NotNull(Shown("CityPanelBottom/Cards"));
    }

    [Fact]
    public void A_script_can_preload_a_whole_folder_of_panels()
    {
        var reported = 0f;
        void Note(float progress) => reported = progress;
        _scenes.CurrentScene!.LoadProgressHandler += Note;

        Lua("Game.Instance:Run(SceneManager.Instance.CurrentScene:PreLoadUIPrefab({ 'Battle' }, 0.5, 0.25, true))");
        // The last report is 0.5 + 0.25 = 0.75; the limit lies just below it to allow for float
        // rounding.
        Until(() => reported > 0.749f, "the last panel");

        _scenes.CurrentScene.LoadProgressHandler -= Note;
        // One panel lies in the folder itself and one in a subfolder, so both depths are covered.
        Assert.True(NewPool.UI!.IsPreLoadComplete("Battle/ResultPanel") && NewPool.UI.IsPreLoadComplete("Battle/HUD/HudRoot"));
    }

    [Fact]
    public void A_script_can_have_a_camera_built()
    {
        var before = ZoomCam.Instance;

        Lua("CameraManager.Instance:CreateCityCamera()");
        // The camera is not there when the script call returns, so the test waits for the instance
        // to be replaced.
        Until(() => ZoomCam.Instance != before, "the camera");

        Assert.NotNull(ZoomCam.Instance!.Node.GetBelow<Camera>());
        SignOut();
        WaitFor<LoginScene>();
    }

    [Fact]
    public void Scripts_reach_the_frames_small_members()
    {
        // The download must call back before it returns: isDone would otherwise still be nil and
        // be printed as such, not as false.
        var result = Lua("""
            GlobalFun.InitData()
            ApplicationStatus.OnApplicationFocus(true)
            ApplicationStatus.OnApplicationPause(false)
            EventSystem.Instance:Update()

            local file = TsBinaryFile()
            local isOpen = file:OpenFile('reached.rec', FileMode.Create, true)
            file:CloseFile()
            file:DeleteFile('reached.rec', true)

            local isDone
            Utility.DownloadPicture('ftp://nowhere', 'a.png', nil, function(_, _, _, success) isDone = success end)
            return table.concat({ ScriptFunctionName.Scene_OnLoadStart, ScriptFileName.LoadBattleScene,
              tostring(isOpen), tostring(isDone), AudioManager.Instance.maxSimultaneously }, ' ')
            """);

        ExpectError("this is no web address");
        Assert.Equal("OnLoadStart Game.UI.LoadBattleScene true false 10", result.ToString());
    }
}
