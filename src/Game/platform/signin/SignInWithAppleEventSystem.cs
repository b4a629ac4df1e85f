/*
 * Receives the native side's answers about an Apple id as text and has NativeAnswer.Read take them
 * apart. Each handler of such an answer looks at the error first and reads the fields only without
 * one. A failed login brings back the login choice, while a successful one only sets userId and
 * writes to the log.
 */
using System.Globalization;

namespace Meridel;

/// <summary>Hears from the phone's native side about the player's Apple id. The sign-in does not depend on it.</summary>
public sealed class SignInWithAppleEventSystem : Component
{
    /// <summary>
    /// The numbers are those of the native answer: "1" becomes Authorized. A number without a name
    /// here passes the cast and is logged as a number.
    /// </summary>
    public enum CredentialState { Revoked = 0, Authorized = 1, NotFound = 2 }

    /// <summary>Of the last answer.</summary>
    public string userId { get; private set; } = "";

    public void OnAppleIdCredentialState(string arg) => NativeAnswer.Read(arg, answer =>
    {
        if (answer.Error is { } error)
        {
            Repo.LogError("OnCredentialState Errors occurred: " + error);
            return;
        }

        // Text that is no whole number throws here, before userId is changed.
        var state = (CredentialState)int.Parse(answer["credentialState"], CultureInfo.InvariantCulture);
        userId = answer["userId"];
        if (Repo.IsInit)
            Repo.Log($"User credential state is: {state}");
    });

    public void OnAppleIdLogin(string arg) => NativeAnswer.Read(arg, answer =>
    {
        if (answer.Error is { } error)
        {
            Repo.LogError("Sign in with Apple Errors occurred: " + error);
            LandingMessageControl.ShowSDKLoginPanel();
            return;
        }

        Repo.Log(ELogType.Init, "SendMsg: OnAppleIdLogin ===");
        userId = answer["userId"];
        var login = new AppleIdLogin(null, userId, answer["email"], answer["displayName"], answer["idToken"], answer["authorizationCode"]);
        Repo.Log(login.DisplayName);
        Repo.Log(login.Email);
        Repo.Log(login.UserId);
    });

    public void OnAppleIdError(string error)
    {
        if (Repo.IsInit)
            Repo.Log($"A Sign in with Apple error has occured! {error}");
    }
}
