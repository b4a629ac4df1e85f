/*
 * Signs the player in with Facebook, checks a kept token and shares links. These jobs go through
 * WhenFacebookIsReady, which initializes the service first if need be. A login runs from
 * StartFacebook to OnFacebookLogin and ends either in LoginSuccessCallBack with the token's text
 * or in ShowSDKLoginPanel. The token check and the sharing answer through the callback of their
 * caller instead.
 */
namespace Meridel;

public static partial class LandingMessageControl
{
    private static IFacebook Facebook => OutsideServices.Facebook;

    /// <summary>Tells whether a token that the game has kept is still good.</summary>
    public static void FaceBookAPI(string token, Action<bool>? callback)
    {
        if (Facebook.IsInitialized)
            Facebook.ActivateApp();

        // The token is escaped because it becomes part of a query: an "&" in it turns into "%26"
        // and cannot begin another parameter.
        WhenFacebookIsReady(() => Facebook.Get("/me?access_token=" + Uri.EscapeDataString(token), result =>
        {
            // A request that failed for another reason, such as a lost connection, counts like a
            // refused token: the session is ended and the callback gets false.
            if (result.HasFailed)
            {
                Facebook.LogOut();
                Repo.Log(ELogType.Init, "FaceBookAPICallBack result.Error = " + result.Error);
            }

            callback?.Invoke(!result.HasFailed);
        }));
    }

    /// <summary>Lets the player share a link, and tells whether that was done.</summary>
    public static void FaceBookShareLink(string url, Action<bool>? callback) => WhenFacebookIsReady(() =>
    {
        Repo.Log(ELogType.Init, "LandingMessageControl FaceBookShareLink uri=" + url);
        Facebook.ShareLink(url, result =>
        {
            if (result.HasFailed)
                Repo.Log("ShareLink Error: " + result.Error);

            // No error is not enough: a result without raw text also counts as not shared.
            var isShared = !result.HasFailed && !string.IsNullOrEmpty(result.Raw);
            callback?.Invoke(isShared);
            if (isShared)
                Repo.Log("result.RawResult =" + result.Raw);
        });
    });

    public static void FaceBookLoginCallBack(
        object? requestId, object? responState, object? platformType, object? message, object? results)
    { }

    private static void StartFacebook() => WhenFacebookIsReady(() =>
    {
        // Asked again because the action also runs after a failed initialization. Then the login
        // choice is shown instead.
        if (Facebook.IsInitialized)
        {
            Facebook.ActivateApp();
            Facebook.LogIn(["public_profile", "user_friends"], OnFacebookLogin);
            return;
        }

        ShowSDKLoginPanel();
        Repo.Log(ELogType.Init, "user cancelled login");
        Repo.Log(ELogType.Init, "failed to initialize the facebook sdk");
    });

    private static void OnFacebookLogin(FacebookResult result)
    {
        if (result.HasFailed)
        {
            // A session from before may still be there after a failed login. It is ended only if
            // there is one.
            if (Facebook.Token is not null)
                Facebook.LogOut();

            ShowSDKLoginPanel();
            Repo.Log(ELogType.Init, "User cancelled login");
        }
        else if (Facebook.Token is { } token)
        {
            Repo.Log(ELogType.Init, "Facebook loginTokenUserId = " + token.UserId);
            LoginSuccessCallBack(LandingType.FaceBook, token.Text, null);
        }
        else
        {
            // Neither an error nor a token: there is nothing to give the login server, so this is
            // handled like a cancelled login.
            ShowSDKLoginPanel();
            Repo.Log("User cancelled login");
        }
    }

    /// <summary>
    /// Runs the action at once when the service is up, otherwise when Initialize is done, be it
    /// with success or not. The action must therefore cope with a service that is not initialized.
    /// </summary>
    private static void WhenFacebookIsReady(Action action)
    {
        if (Facebook.IsInitialized)
            action();
        else
            Facebook.Initialize(action);
    }
}
