namespace Meridel;

internal interface IGooglePlay
{
    bool IsSignedIn { get; }

    /// <summary>With it the login server asks who the player is. It may come some time after the sign-in, or never.</summary>
    string? ServerAuthCode { get; }

    /// <summary>Once, before all else.</summary>
    void Activate();

    void SignIn(Action<bool> done);
    void SignOut();
}
