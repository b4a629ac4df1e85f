/*
 * Checks that the game's scripts turn to the outside services which the settings name: notices,
 * country lookup, sign-in and analytics. The test class implements three service interfaces itself
 * and puts itself into the static slots of OutsideServices. From there it writes down events and
 * page paths and keeps the sign-in callback, so that a test decides when and how the provider
 * answers. Slots, service settings and the stored account outlive a single test, so Dispose and
 * the ends of the tests put them back.
 */
using System.Text.Json;

namespace Whole.Tests;

/// <summary>The real scripts use the services that the settings name.</summary>
public sealed class OutsideServiceTests : WholeGame, IAppleSignIn, IAnalytics, IWebView
{
    /// <summary>
    /// Remembered before a test can replace it, so Dispose gives back the same object, while the
    /// other two slots get new ones.
    /// </summary>
    private readonly IAnalytics _analytics = OutsideServices.Analytics;
    private readonly List<string> _events = [];
    private readonly List<string> _pages = [];
    /// <summary>
    /// Set when the scripts call LogIn, and null until then.
    /// </summary>
    private Action<AppleIdLogin>? _answer;

    public override void Dispose()
    {
        OutsideServices.Apple = new NoAccounts();
        OutsideServices.Analytics = _analytics;
        OutsideServices.WebView = new BrowserView();
        // Some tests feed ServiceSettings a JSON with a single entry. That state is static and
        // would otherwise reach the tests that follow.
        Deployment.Read();
        base.Dispose();
    }

    [Fact]
    public void The_lobby_asks_the_notice_server()
    {
        Until(() => XNRMessageControl.LoadAnnouncementDataFinish, "the notices");

        Assert.Equal($"http://127.0.0.1:{Server.WebPort}", XNRMessageControl.NoticeServer);
        Assert.Equal(1, XNRMessageControl.LatestStamp);
    }

    /// <summary>
    /// Three triggers must open two pages: the first start shows the notice, the second start stays
    /// silent because it has been seen, and the button opens the list.
    /// </summary>
    [Fact]
    public void A_notice_opens_by_itself_once_and_the_list_by_its_button()
    {
        OutsideServices.WebView = this;
        // A notice marked as seen earlier would keep the first start silent as well.
        Settings.Delete("SeenNotice");

        for (var starts = 0; starts < 2; starts++)
        {
            XNRMessageControl.NeedShowAnnouncement = true;
            Lua("include('Game.UI.CityPanelTop').ShowAnnouncementLobby(true)");
        }

        Click("CityPanelTop/News");

        Assert.Equal(["/lobbylist", "/list"], _pages);
        XNRMessageControl.NeedShowAnnouncement = false;
    }

    [Fact]
    public void The_package_has_the_picture_for_posts() =>
        Assert.NotNull(Texture.Decode(File.ReadAllBytes(App.PackageFolder + "/Logo/share_icon_big.png")));

    [Theory]
    [InlineData("", "")]
    [InlineData("http://country.test", "http://country.test;")]
    public void The_country_is_asked_for_only_where_the_settings_say(string service, string expected)
    {
        ServiceSettings.Read(JsonSerializer.SerializeToElement(new { CountryService = service }));

        // Startup runs once more inside a running game and may overwrite globals, so their values
        // are copied first and written back. The override only notes the address. Each request
        // adds an entry ending in ";", so asking twice would fail too.
        var asked = Lua("""
            local asked, kept = '', {}
            ScriptOverrides.Set('IPLocation.Ip_Location', function(url) asked = asked .. url .. ';' end)
            for key, value in pairs(G) do kept[key] = value end
            include('Main').Startup()
            for key, value in pairs(kept) do G[key] = value end
            return asked
            """);

        Assert.Equal(expected, asked.Read<string>());
    }

    [Fact]
    public void A_new_player_signs_in_with_the_provider_of_the_settings()
    {
        ServiceSettings.Read(JsonSerializer.SerializeToElement(new { SignIn = "AppleId" }));
        OutsideServices.Apple = this;
        SignOut();
        var account = Settings.Get(GameSetting.LOGIN_USER_NAME, "");
        // With a stored name the player would not count as new.
        Settings.Delete(GameSetting.LOGIN_USER_NAME);

        Click("LoginLobby/Play");
        _answer!(new AppleIdLogin("cancelled"));
        ExpectError("cancelled");
        // Emptied so that the second answer can only go to a callback from the second click.
        _answer = null;

        Run(1);
        Click("LoginLobby/Play");
        _answer!(new AppleIdLogin(null) { IdToken = "proof" });

        Assert.Equal("7 proof", Lua("return G.attempt.way .. ' ' .. G.attempt.proof").Read<string>());
        Until(() => Shown("QuestionPanel/Yes") is not null, "the refusal"); // the practice server knows only guests
        Click("QuestionPanel/No");
        Settings.Set(GameSetting.LOGIN_USER_NAME, account);
        Run(1);
    }

    [Fact]
    public void A_new_players_first_steps_are_counted()
    {
        OutsideServices.Analytics = this;
        // Signing up as a new guest replaces both values, so they are kept for the end of the
        // test.
        var (account, secret) = (Settings.Get(GameSetting.LOGIN_USER_NAME, ""), Settings.Get("LoginToken", ""));
        SignOut();
        Settings.Set(GameSetting.LOGIN_USER_NAME, "");
        Headless.GoToCity();
        Assert.Equal(["sign_up method=guest", "login"], _events);

        _events.Clear();
        Click("CityPanelBottom/Fight");
        Until(() => Shown("GuidePanel/Speech") is not null && Room.Current!.GetPlayer(1)?.GetBase()?.Agent is not null, "the tutorial");
        Assert.Equal(["tutorial_begin"], _events);
        // Takes 1200 hit points from player 1's base at one stroke, which brings the tutorial to
        // its end without playing it.
        Room.Current!.GetPlayer(1)!.GetBase()!.Agent!.SetCurHP(0, 1, 1, -1200, false);
        Until(() => _events.Contains("tutorial_complete"), "the end of the tutorial");

        _events.Clear();
        // Being told level 1 gives no event; only the step from 1 to 2 does, whatever the
        // experience says.
        Lua("include('Game.Data.Reward').OnTold({ level = 1, experience = 50 })");
        Lua("include('Game.Data.Reward').OnTold({ level = 2, experience = 10 })");
        Assert.Equal(["level_up old_level=1 new_level=2"], _events);

        SignOut();
        Settings.Set(GameSetting.LOGIN_USER_NAME, account);
        Settings.Set("LoginToken", secret);
    }

    /// <summary>
    /// Starts with a space, so that a name and its parameters join up: "sign_up" with method and
    /// guest becomes "sign_up method=guest", and an event without parameters stays a bare name.
    /// </summary>
    private static string Told((string Name, object Value) parameter) => $" {parameter.Name}={parameter.Value}";

    /// <summary>
    /// Closing the session does not change the scene at once, so this returns only when the login
    /// screen is there.
    /// </summary>
    private void SignOut()
    {
        Lua("include('Game.Data.Session').Close()");
        Until(() => HeadlessGame.IsIn(SceneType.Login), "the login screen");
    }

    void IAnalytics.LogEvent(string name, params (string Name, object Value)[] parameters) =>
        _events.Add(name + string.Concat(parameters.Select(Told)));

    void IAnalytics.Check(Action<AnalyticsStatus> done) { }

    void IAnalytics.Enable() { }

    void IAnalytics.SetUserId(string userId) { }

    void IAnalytics.SetUserProperty(string name, string value) { }

    void IAppleSignIn.LogIn(Action<AppleIdLogin> done) => _answer = done;

    /// <summary>
    /// Keeps just the path, so the expected values do not depend on the server's port or on a
    /// query.
    /// </summary>
    void IWebView.Show(string address, UiRect? over, Action<int> finished) => _pages.Add(new Uri(address).AbsolutePath);

    void IWebView.Close() { }
}
