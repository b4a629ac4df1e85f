namespace Meridel;

internal interface IPushMessages
{
    /// <param name="received">Called for each message.</param>
    /// <param name="registered">Called with the token under which this installation gets its messages.</param>
    void Listen(Action<PushMessage> received, Action<string> registered);
}

internal sealed record PushMessage(
    (string Title, string Body)? Notification, string From, string? Link, IReadOnlyDictionary<string, string> Data);

/// <summary>Nobody sends any here.</summary>
internal sealed class NoPushMessages : IPushMessages
{
    public void Listen(Action<PushMessage> received, Action<string> registered) { }
}
