/*
 * Signs the player in with Google Play and gets the code that the login server asks for.
 * StartGoogle ends an earlier session, and LoginGoogle signs in, after WaitGoogleSignOut if that
 * session is still open. OnGoogleSignIn passes the code on, or leaves it to WaitGoogleAuthCode to
 * look for it frame by frame. A failure or a wait longer than OutTime ends in ShowSDKLoginPanel.
 */
using System.Collections;

namespace Meridel;

// Each sign-in is a fresh one: whoever is signed in is signed out first.
public static partial class LandingMessageControl
{
    /// <summary>Seconds to wait for the end of a session, and for a code.</summary>
    public static float OutTime = 5;

    public static bool HasInitGoogleSDK { get; private set; }

    private static IGooglePlay Google => OutsideServices.GooglePlay;

    private static void StartGoogle()
    {
        // Activate may be called only once and before all else, so the flag guards it on later
        // sign-ins.
        if (!HasInitGoogleSDK)
            Google.Activate();

        HasInitGoogleSDK = true;
        if (Google.IsSignedIn)
            Google.SignOut();

        LoginGoogle();
    }

    private static void LoginGoogle()
    {
        // Still signed in here means that the SignOut has not taken effect yet.
        if (Google.IsSignedIn)
        {
            Repo.Log(ELogType.Init, "WaitGoogleSignOut");
            Game.Instance!.Run(WaitGoogleSignOut());
        }
        else
        {
            Google.SignIn(OnGoogleSignIn);
        }
    }

    private static IEnumerator WaitGoogleSignOut()
    {
        for (var start = Clock.RealNow; Google.IsSignedIn && Clock.RealNow - start <= OutTime;)
            yield return null;

        if (Google.IsSignedIn)
        {
            Repo.Log("[WaitGoogleSignOut] Failed ");
            ShowSDKLoginPanel();
        }
        else
        {
            // Nobody is signed in now, so this call goes to SignIn and does not wait again.
            LoginGoogle();
        }
    }

    private static void OnGoogleSignIn(bool success)
    {
        if (!success)
        {
            ShowSDKLoginPanel();
            return;
        }

        Repo.Log(ELogType.Init, "Authenticate success");
        if (Google.ServerAuthCode is { Length: > 0 } code)
        {
            LoginSuccessCallBack(LandingType.Google, code, null);
            return;
        }

        Repo.Log("mAuthCode= empty");
        Game.Instance!.Run(WaitGoogleAuthCode());
    }

    private static IEnumerator WaitGoogleAuthCode()
    {
        var start = Clock.RealNow;
        do
        {
            yield return null;

            // Here continue jumps to the loop's condition, so the time limit is tested after each
            // frame without a code.
            if (Google.ServerAuthCode is not { Length: > 0 } code)
                continue;

            Repo.Log(ELogType.Init, "[GoogleLogin] Got the access token");
            LoginSuccessCallBack(LandingType.Google, code, null);
            yield break;
        }
        while (Clock.RealNow - start <= OutTime);

        Repo.Log("[GoogleLogin] Failed to get access token");
        ShowSDKLoginPanel();
    }
}
