namespace Meridel;

internal interface ITwitter
{
    /// <summary>Of the player who is signed in.</summary>
    object? Session { get; }

    void Start(string key, string secret);
    void LogIn(Action<object?> done, Action<string> failed);
    void LogOut();

    /// <summary>Asks for the player's e-mail address.</summary>
    void RequestEmail(object? session, Action<string> done, Action<string> failed);

    /// <summary>Lets the player write a post that begins with this text and picture.</summary>
    void Compose(object? session, string image, string text, Action<string> sent, Action<string> failed, Action cancelled);
}

/// <summary>Asks for no account, and closes the post unsent as soon as it is opened.</summary>
internal sealed class NoTwitter : ITwitter
{
    public object? Session => this;

    public void Start(string key, string secret) { }
    public void LogIn(Action<object?> done, Action<string> failed) => done(Session);
    public void LogOut() { }
    public void RequestEmail(object? session, Action<string> done, Action<string> failed) => failed("there is no account on this machine");
    public void Compose(object? session, string image, string text, Action<string> sent, Action<string> failed, Action cancelled) =>
        cancelled();
}
