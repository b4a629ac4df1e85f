namespace Meridel;

/// <summary>Finds out which advert brought a player, and what he has brought in since.</summary>
internal interface IAttribution
{
    void Start(AttributionConfig config, IAttributionListener listener);

    /// <param name="revenue">With its currency; null for a mere event.</param>
    void Track(string eventToken, (double Amount, string Currency)? revenue);
}

internal sealed class AttributionConfig(string appToken, int secretId, uint[] secret)
{
    public string AppToken => appToken;
    public int SecretId => secretId;
    public uint[] Secret => secret;

    /// <summary>Else what is tracked does not count.</summary>
    public required bool IsProduction { get; init; }

    /// <summary>The least that the service itself logs.</summary>
    public required LogKind LogLevel { get; init; }
}

/// <summary>What the service leaves out is null.</summary>
internal interface IAttributionListener
{
    void AttributionChanged(Attribution attribution);
    void EventTracked(TrackingResult result);
    void EventFailed(TrackingResult result);
    void SessionTracked(TrackingResult result);
    void SessionFailed(TrackingResult result);
    void DeepLinkReported(string? url);
}

internal sealed record Attribution(
    string? TrackerName, string? TrackerToken, string? Network, string? Campaign, string? Adgroup, string? Creative,
    string? ClickLabel, string? Adid);

internal sealed record TrackingResult(
    string? Message, string? Timestamp, string? Adid, string? EventToken = null, bool? WillRetry = null, string? JsonResponse = null);
