/*
 * Writes the answers of the attribution service to the log, a heading first and then a line for
 * each field. Tracking results share an overload that labels their fields, and the params overload
 * does the writing for all of them. AdjustSDK hands an instance over when it starts the service.
 */
namespace Meridel;

/// <summary>Nothing in the game depends on what the attribution service answers: it is only logged.</summary>
internal sealed class AttributionLog : IAttributionListener
{
    public void AttributionChanged(Attribution attribution) => Log("Attribution changed!",
        ("Tracker name: ", attribution.TrackerName),
        ("Tracker token: ", attribution.TrackerToken),
        ("Network: ", attribution.Network),
        ("Campaign: ", attribution.Campaign),
        ("Adgroup: ", attribution.Adgroup),
        ("Creative: ", attribution.Creative),
        ("Click label: ", attribution.ClickLabel),
        ("ADID: ", attribution.Adid));

    public void EventTracked(TrackingResult result) => Log("Event tracked successfully!", result);

    public void EventFailed(TrackingResult result) => Log("Event tracking failed!", result);

    public void SessionTracked(TrackingResult result) => Log("Session tracked successfully!", result);

    public void SessionFailed(TrackingResult result) => Log("Session tracking failed!", result);

    public void DeepLinkReported(string? url) =>
        Log("Deferred deeplink reported!", (url is null ? "Deeplink URL is null!" : "Deeplink URL: ", url ?? ""));

    private static void Log(string heading, TrackingResult result) => Log(heading,
        ("Message: ", result.Message),
        ("Timestamp: ", result.Timestamp),
        ("Adid: ", result.Adid),
        ("EventToken: ", result.EventToken),
        ("WillRetry: ", result.WillRetry?.ToString()),
        ("JsonResponse: ", result.JsonResponse));

    private static void Log(string heading, params (string Label, string? Value)[] fields)
    {
        if (!Repo.IsLog)
            return;

        Repo.Log(heading);
        foreach (var (label, value) in fields)
        {
            // Null fields are left out, while empty ones still show their label. A result with
            // only a message gives two lines.
            if (value is not null)
                Repo.Log(label + value);
        }
    }
}
