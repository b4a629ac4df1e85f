/*
 * Checks how each way of signing in ends: with a credential for the login script, or with the
 * choice of ways shown again. The class plays Google Play and Facebook; its fields set their
 * answers, and _asked keeps the order of the requests made to them. _calls holds what the login
 * script was told, as function name and argument. Google's steps may wait for later frames, so
 * those tests move the game's time, while the Facebook tests end within the call.
 */
namespace Game.Tests;

public sealed class LandingMessageControlTests : TestGame, IGooglePlay, IFacebook
{
    private const string Panel = "ShowSdkLoginPanel true";
    private const string GoogleLogin = "AndroidGoogleLoginLobby code";
    private const string FacebookLogin = "FaceBookLoginLobby token";

    private readonly (IGooglePlay, IFacebook) _former = (OutsideServices.GooglePlay, OutsideServices.Facebook);
    private readonly List<string> _calls;
    private readonly List<string> _asked = [];
    /// <summary>
    /// _signsOut tells whether SignOut ends the session at once, _signsIn what SignIn answers.
    /// _isSignedIn is the session itself, which a test may also end by hand.
    /// </summary>
    private bool _isSignedIn, _signsOut = true, _signsIn = true;
    private string? _code;
    /// <summary>
    /// _initializes is the state that Initialize leaves behind, so false plays a start that fails.
    /// </summary>
    private bool _isInitialized = true, _initializes;
    private FacebookToken? _token;
    /// <summary>
    /// Logging in, queries and sharing all answer with this result.
    /// </summary>
    private FacebookResult _result = new();

    public LandingMessageControlTests()
    {
        // The login script is an empty module here. Hear records the calls to the functions named
        // below it.
        LuaModules.All["game.ui.loginlobby"] = [];
        _calls = Hear("Game.UI.LoginLobby", "ShowSdkLoginPanel",
            "AndroidGoogleLoginLobby", "FaceBookLoginLobby", "AppleIdLoginLobby", "AppleGameCenterLoginLobby");
        (OutsideServices.GooglePlay, OutsideServices.Facebook) = (this, this);
    }

    public override void Dispose()
    {
        (OutsideServices.GooglePlay, OutsideServices.Facebook) = _former;
        LuaModules.All.Remove("game.ui.loginlobby");
        base.Dispose();
    }

    /// <summary>
    /// A guest counts in the statistics but hands the script no credential, and a token login does
    /// neither.
    /// </summary>
    [Theory]
    [InlineData(LandingType.Google, "AndroidGoogleLoginLobby secret", "google_play")]
    [InlineData(LandingType.FaceBook, "FaceBookLoginLobby secret", "facebook")]
    [InlineData(LandingType.AppleId, "AppleIdLoginLobby secret", "apple_authId")]
    [InlineData(LandingType.Guest, null, "guest")]
    [InlineData(LandingType.Token, null, null)]
    public void A_credential_goes_to_the_script_and_its_provider_to_the_statistics(LandingType type, string? call, string? method)
    {
        var reporter = new Node("Reporter");
        reporter.Add<CrashReporterInitialize>();
        // Anything written while the reporter starts is removed before the login, so that the file
        // can hold one event at most.
        Frame();
        File.Delete(EventFile.Location);

        LandingMessageControl.LoginSuccessCallBack(type, "secret", null);

        // SingleOrDefault gives null for no call and throws for more than one, so a second call
        // would fail the test as well.
        Assert.Equal(call, _calls.SingleOrDefault());
        var written = method is null ? null : $$"""user_property {"sign_up_method":"{{method}}"}""";
        Assert.Equal(written, EventTests.Written().SingleOrDefault());
        reporter.DestroyNow();
    }

    [Fact]
    public void Ways_without_a_provider_are_left_to_the_scripts()
    {
        foreach (var type in (LandingType[])[LandingType.Develop, LandingType.Password, LandingType.Guest, LandingType.Token])
            LandingMessageControl.Init(type);

        Assert.Empty(_calls);
        Assert.Empty(_asked);
    }

    [Fact]
    public void Without_the_accounts_of_a_phone_the_choice_is_shown_again()
    {
        (OutsideServices.GooglePlay, OutsideServices.Facebook) = _former;
        // The services from before the test are back in place here. All four ways must come to the
        // panel within Init, since no frame is run.
        foreach (var type in (LandingType[])[LandingType.Google, LandingType.Apple, LandingType.FaceBook, LandingType.AppleId])
            LandingMessageControl.Init(type);

        ExpectError("Errors occurred: cancelled");
        Assert.Equal([Panel, Panel, Panel, Panel], _calls);
    }

    [Fact]
    public void A_signed_in_Google_player_signs_in_afresh()
    {
        (_isSignedIn, _code) = (true, "code");

        LandingMessageControl.Init(LandingType.Google);

        // The old session is ended first, even though a code is already at hand. Since the
        // sign-out works at once, all of it happens inside Init.
        Assert.Equal(["sign out", "sign in"], _asked);
        Assert.Equal([GoogleLogin], _calls);
    }

    [Fact]
    public void A_refused_Google_sign_in_shows_the_choice_again()
    {
        _signsIn = false;

        LandingMessageControl.Init(LandingType.Google);

        // A refusal shows the panel straight away, without waiting for a code.
        Assert.Equal([Panel], _calls);
    }

    [Fact]
    public void Google_may_take_some_frames_to_end_the_last_session_and_to_send_a_code()
    {
        (_isSignedIn, _signsOut) = (true, false);
        LandingMessageControl.Init(LandingType.Google);
        Frame(3);
        // While the session lasts, the sign-out is asked for once and not again in each frame, and
        // the sign-in is held back.
        Assert.Equal(["sign out"], _asked);

        // The session ends late, as on a slow phone. The sign-in follows, and then the wait for
        // the code begins.
        _isSignedIn = false;
        Frame(3);
        Assert.Equal(["sign out", "sign in"], _asked);
        Assert.Empty(_calls);

        _code = "code";
        Frame();
        // A frame longer than the time limit shows that the limit died with the success: no panel
        // may follow the login.
        Frame(1, seconds: 6);
        Assert.Equal([GoogleLogin], _calls);
    }

    [Theory]
    [InlineData(true)]  // the last session does not end
    [InlineData(false)] // no code comes
    public void Google_has_five_seconds(bool isSignedIn)
    {
        (_isSignedIn, _signsOut) = (isSignedIn, false);
        LandingMessageControl.Init(LandingType.Google);
        // Four seconds are within the limit; 4 + 1.5 = 5.5 are beyond it.
        Frame(1, seconds: 4);
        Assert.Empty(_calls);

        Frame(1, seconds: 1.5f);
        // One more frame leaves room for what follows the end of the wait.
        Frame();

        Assert.Equal([Panel], _calls);
    }

    /// <summary>
    /// A service that is not ready is initialized first, and if that fails nothing more is asked,
    /// even with a token there. An error outweighs a token: the player is logged out and sees the
    /// panel. Without a token there is nothing to log out from, and the panel is shown with or
    /// without an error.
    /// </summary>
    [Theory]
    [InlineData(true, false, "", true, "activate, log in", FacebookLogin)]
    [InlineData(false, true, "", true, "initialize, activate, log in", FacebookLogin)]
    [InlineData(false, false, "", true, "initialize", Panel)]
    [InlineData(true, false, "no net", true, "activate, log in, log out", Panel)]
    [InlineData(true, false, "no net", false, "activate, log in", Panel)]
    [InlineData(true, false, "", false, "activate, log in", Panel)]
    public void A_Facebook_sign_in_ends_in_a_token_or_in_the_choice(
        bool isInitialized, bool initializes, string error, bool hasToken, string asked, string call)
    {
        (_isInitialized, _initializes) = (isInitialized, initializes);
        _result = new(Error: error);
        _token = hasToken ? new("token", "4711") : null;

        LandingMessageControl.Init(LandingType.FaceBook);

        Assert.Equal(asked, string.Join(", ", _asked));
        Assert.Equal([call], _calls);
    }

    /// <summary>
    /// A link counts as shared when it was not cancelled, has no error and the raw answer is not
    /// empty; missing any one of these gives false.
    /// </summary>
    [Theory]
    [InlineData(false, null, "id=5", true)]
    [InlineData(false, null, "", false)]
    [InlineData(true, null, "id=5", false)]
    [InlineData(false, "no net", "id=5", false)]
    public void A_link_is_shared_only_when_the_service_says_so(bool isCancelled, string? error, string raw, bool isShared)
    {
        _result = new(isCancelled, error, raw);
        var heard = new List<bool>();

        LandingMessageControl.FaceBookShareLink("https://game", heard.Add);

        Assert.Equal([isShared], heard);
    }

    [Fact]
    public void A_bad_Facebook_token_signs_the_player_out()
    {
        var heard = new List<bool>();
        LandingMessageControl.FaceBookAPI("good", heard.Add);
        // The first check used the default result, which has no error. From here on the same query
        // fails, which reports false and logs out.
        _result = new(Error: "expired");
        LandingMessageControl.FaceBookAPI("bad", heard.Add);

        Assert.Equal([true, false], heard);
        Assert.Equal(["activate", "/me?access_token=good", "activate", "/me?access_token=bad", "log out"], _asked);
    }

    /// <summary>
    /// Text that cannot be read as a number gives 0 instead of throwing.
    /// </summary>
    [Theory]
    [InlineData("42", 42)]
    [InlineData("", 0)]
    [InlineData("abc", 0)]
    public void A_time_that_is_no_number_is_zero(string text, long expected) =>
        Assert.Equal(expected, new GameCenterAccessToken { Timestamp = text }.GetTimestamp());

    bool IGooglePlay.IsSignedIn => _isSignedIn;
    string? IGooglePlay.ServerAuthCode => _code;
    void IGooglePlay.Activate() { }

    void IGooglePlay.SignIn(Action<bool> done)
    {
        _asked.Add("sign in");
        done(_signsIn);
    }

    void IGooglePlay.SignOut()
    {
        _asked.Add("sign out");
        // With _signsOut true the session becomes false; with _signsOut false it stays as it was.
        _isSignedIn &= !_signsOut;
    }

    bool IFacebook.IsInitialized => _isInitialized;
    FacebookToken? IFacebook.Token => _token;

    void IFacebook.Initialize(Action done, Action<bool>? shown)
    {
        _asked.Add("initialize");
        _isInitialized = _initializes;
        // The callback comes after a failed start too, so the caller has to look at IsInitialized
        // before it goes on.
        done();
    }

    void IFacebook.LogIn(string[] permissions, Action<FacebookResult> done)
    {
        _asked.Add("log in");
        done(_result);
    }

    void IFacebook.Get(string query, Action<FacebookResult> done)
    {
        _asked.Add(query);
        done(_result);
    }

    void IFacebook.LogOut() => _asked.Add("log out");
    void IFacebook.ShareLink(string url, Action<FacebookResult> done) => done(_result);
    void IFacebook.ActivateApp() => _asked.Add("activate");
    void IFacebook.FetchDeferredAppLink(Action<FacebookResult> done) { }
    void IFacebook.LogPurchase(float amount, string currency, string productId) { }
}
