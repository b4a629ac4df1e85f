namespace Meridel;

/// <summary>Finds out which advert brought a player, and what he has brought in since.</summary>
internal interface IAttribution
{
    /// <summary>The token and the secrets of the game's account are settings of the service's own.</summary>
    void Start(IAttributionListener listener);

    /// <param name="revenue">With its currency; null for a mere event.</param>
    void Track(string eventToken, (double Amount, string Currency)? revenue);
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
