namespace Meridel;

/// <summary>
/// Signs the player in with the account of a provider. What the provider answers goes to the login script, which shows
/// its choice again when there is nothing to give. The credentials never reach the log.
/// </summary>
public static partial class LandingMessageControl
{
    private const string LoginScript = "Game.UI.LoginLobby";

    /// <summary>For scripts.</summary>
    public static string AID_userId = "", AID_authorizationCode = "";

    public static bool UseSDK => true;

    /// <summary>How a player without an account signs in, as the settings say.</summary>
    public static LandingType FirstWay => ServiceSettings.SignIn;

    public static bool GetHasAppIdState() => false;

    /// <summary>The other ways to sign in need no provider: the scripts do them alone.</summary>
    public static void Init(LandingType type)
    {
        switch (type)
        {
            case LandingType.Google:
                StartGoogle();
                break;
            case LandingType.Apple:
                GameCenterManager.Instance.Startup();
                break;
            case LandingType.FaceBook:
                StartFacebook();
                break;
            case LandingType.AppleId:
                OutsideServices.Apple.LogIn(OnAppleIdLogin);
                break;
        }
    }

    /// <summary>Hands the script what the login server wants to see, and notes how this player came to the game.</summary>
    public static void LoginSuccessCallBack(LandingType type, string? AccessToken, GameCenterAccessToken? gameCenterAccessToken)
    {
        if (LuaScript.Acquire(LoginScript) is not { } script)
            return;

        var (function, method) = type switch
        {
            LandingType.Guest => (null, "guest"),
            LandingType.Google => ("AndroidGoogleLoginLobby", "google_play"),
            LandingType.Apple => ("AppleGameCenterLoginLobby", "apple_id"),
            LandingType.FaceBook => ("FaceBookLoginLobby", "facebook"),
            LandingType.AppleId => ("AppleIdLoginLobby", "apple_authId"),
            _ => default((string?, string?)),
        };
        if (function is not null)
            script.Action<object?>(function, type == LandingType.Apple ? gameCenterAccessToken : AccessToken);

        if (method is not null)
            CrashReporterInitialize.SetUserPropertyForSignUp(method);
    }

    public static void ShowSDKLoginPanel() => LuaScript.Acquire(LoginScript)?.Action("ShowSdkLoginPanel", true);

    public static void GameCenterCallBack(bool success, GameCenterAccessToken? accessToken)
    {
        if (success)
            LoginSuccessCallBack(LandingType.Apple, null, accessToken);
        else
            ShowSDKLoginPanel();
    }

    public static void OnAppleIdLogin(AppleIdLogin args)
    {
        if (Repo.IsInit)
            Repo.Log("SignInWithApple OnLogin");

        if (args.Error is { } error)
        {
            Repo.LogError("Errors occurred: " + error);
            ShowSDKLoginPanel();
        }
        else
        {
            LoginSuccessCallBack(LandingType.AppleId, args.IdToken, null);
        }
    }
}
