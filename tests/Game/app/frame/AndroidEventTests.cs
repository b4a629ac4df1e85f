/*
 * Drives the back key of AndroidEvent through simulated frames and checks who reacts to it. An
 * open panel comes first, the newest before the older; with none open in the current scene, a
 * script function chosen by the scene is asked. AndroidEvent and the client state outlive a test,
 * so their values are read at construction and put back in Dispose.
 */
namespace Game.Tests;

public class AndroidEventTests : TestGame
{
    private readonly AndroidEvent _back = AndroidEvent.Instance;
    /// <summary>
    /// Field initializers run before the base constructor, so this is the scene from before the
    /// test's own game setup.
    /// </summary>
    private readonly SceneType _before = AndroidEvent.Instance.CurrentSceneType;
    private readonly ENUM_CLIENT_STATE _state = ApplicationStatus.ClientState;

    public override void Dispose()
    {
        _back.CurrentSceneType = _before;
        _back.IsLockAndroidExit = false;
        ApplicationStatus.ClientState = _state;
        Frame();
        base.Dispose();
    }

    // Long enough after the last press to count as another.
    private void PressBack()
    {
        Frame(15);
        Front.Input.Keys[(int)Key.Escape] = true;
        // One frame down and one frame up, so that the next call starts from a released key.
        Frame();
        Front.Input.Keys[(int)Key.Escape] = false;
        Frame();
    }

    private Node Open(string name)
    {
        var panel = new Node(name);
        _back.AddOpenPanel(panel);
        return panel;
    }

    private void Show(SceneType scene)
    {
        _back.CurrentSceneType = scene;
        Frame();
    }

    [Fact]
    public void On_the_login_screen_back_hides_one_panel_after_the_other()
    {
        Show(SceneType.Login);
        var first = Open("first");
        var second = Open("second");
        // Already destroyed but added last, so the first press that counts has to pass over it and
        // hide the second panel.
        Open("gone").DestroyNow();

        _back.IsLockAndroidExit = true;
        PressBack();
        Assert.True(second.Active);

        _back.IsLockAndroidExit = false;
        PressBack();
        Assert.False(second.Active);
        Assert.True(first.Active);

        PressBack();
        Assert.False(first.Active);
        first.Destroy();
        second.Destroy();
    }

    [Theory]
    [InlineData(SceneType.City, "IsOpenSpecialPanel")]
    [InlineData(SceneType.Battle, "IsOpenSpecialBattlePanel")]
    [InlineData(SceneType.Loading, null)]
    public void Without_a_panel_the_scripts_decide(SceneType scene, string? asked)
    {
        var calls = Hear("Game.UI.Data.OpenPanelData", "IsOpenSpecialPanel", "IsOpenSpecialBattlePanel");
        // Opened before Show changes the scene: the script is still asked, so a panel left from
        // elsewhere does not count as open.
        var left = Open("of another scene");
        Show(scene);

        PressBack();

        Assert.Equal(asked is null ? [] : [asked], calls);
        left.Destroy();
    }

    [Fact]
    public void With_a_panel_open_the_scripts_are_not_asked()
    {
        var calls = Hear("Game.UI.Data.OpenPanelData", "IsOpenSpecialPanel", "IsOpenSpecialBattlePanel");
        Show(SceneType.City);
        var panel = Open("open");

        _back.OnCallBackLuaPanelData();
        _back.OnCallBackBattleLuaPanelData();
        // The two calls before this reach no script. Once the panel is gone the same call gets
        // through, which leaves one entry in the list.
        panel.DestroyNow();
        _back.OnCallBackLuaPanelData();

        Assert.Equal(["IsOpenSpecialPanel"], calls);
    }
}
