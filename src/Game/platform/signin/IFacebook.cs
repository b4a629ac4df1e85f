namespace Meridel;

/// <summary>Sign-in, sharing and the reports that its advertisers are paid by.</summary>
internal interface IFacebook
{
    bool IsInitialized { get; }

    /// <summary>Of the player who is signed in.</summary>
    FacebookToken? Token { get; }

    /// <param name="done">Called also when it has failed.</param>
    /// <param name="shown">Told whenever a screen of the service hides the game (false) or goes away (true).</param>
    void Initialize(Action done, Action<bool>? shown = null);

    void LogIn(string[] permissions, Action<FacebookResult> done);
    void LogOut();

    /// <summary>A question to the service's database.</summary>
    void Get(string query, Action<FacebookResult> done);

    void ShareLink(string url, Action<FacebookResult> done);

    /// <summary>Reports that the game was opened.</summary>
    void ActivateApp();

    /// <summary>The link that led the player to install the game.</summary>
    void FetchDeferredAppLink(Action<FacebookResult> done);

    void LogPurchase(float amount, string currency, string productId);
}

internal sealed record FacebookToken(string Text, string UserId);

internal sealed record FacebookResult(bool IsCancelled = false, string? Error = null, string? Raw = null)
{
    public bool HasFailed => IsCancelled || !string.IsNullOrEmpty(Error);
}

/// <summary>Whatever needs an account there is cancelled.</summary>
internal sealed class NoFacebook : IFacebook
{
    public bool IsInitialized => true;
    public FacebookToken? Token => null;

    public void Initialize(Action done, Action<bool>? shown) => done();
    public void LogIn(string[] permissions, Action<FacebookResult> done) => done(new(IsCancelled: true));
    public void LogOut() { }
    public void Get(string query, Action<FacebookResult> done) => done(new(Error: "there is no such service on this machine"));
    public void ShareLink(string url, Action<FacebookResult> done) => done(new(IsCancelled: true));
    public void ActivateApp() => EventFile.Write("facebook", "activate_app");
    public void FetchDeferredAppLink(Action<FacebookResult> done) => done(new());

    public void LogPurchase(float amount, string currency, string productId) =>
        EventFile.Write("facebook", "purchase", ("amount", amount), ("currency", currency), ("productId", productId));
}
