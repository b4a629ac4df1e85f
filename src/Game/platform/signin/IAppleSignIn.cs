namespace Meridel;

internal interface IAppleSignIn
{
    void LogIn(Action<AppleIdLogin> done);
}

/// <summary>What comes of it: an error, or who the player is.</summary>
public sealed record AppleIdLogin(
    string? Error, string UserId = "", string Email = "", string DisplayName = "", string IdToken = "", string AuthorizationCode = "");
