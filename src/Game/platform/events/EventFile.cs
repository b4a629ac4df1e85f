/*
 * Appends each event as one JSON object per line, with UTC time, service, name and values.
 * Tracking calls and Start go through Write, which opens the file anew each time. Check answers
 * Available before it returns, so Enable can follow inside the same call. Start uses neither
 * config nor listener, so no callbacks come from here.
 */
using System.Text.Json.Nodes;

namespace Meridel;

/// <summary>Plays the services that count players and events: each thing they would get is a line of JSON in a file here.</summary>
internal sealed class EventFile : IAnalytics, IAttribution
{
    private const long MaxBytes = 1 << 20;

    internal static string Location => Path.Join(PathTool.PersistencePath_Repo, "events.jsonl");

    public static void Write(string service, string name, params (string Name, object Value)[] parameters)
    {
        var values = new JsonObject();
        // The indexer lets a repeated name replace the earlier value, where Add would throw.
        foreach (var (parameter, value) in parameters)
            values[parameter] = ToJson(value);

        var line = new JsonObject
        {
            ["time"] = TimeProvider.System.GetUtcNow(),
            ["service"] = service,
            ["name"] = name,
            ["values"] = values,
        };
        try
        {
            var file = new FileInfo(OwnFolders.Writable(Location));
            // The size is tested before appending, so the file may pass 1,048,576 bytes by one
            // line; the next write then deletes it whole and starts again.
            if (file.Exists && file.Length > MaxBytes)
                file.Delete();

            File.AppendAllText(file.FullName, line.ToJsonString() + "\n");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Repo.LogWarning(ELogType.SDK, $"Event {name} not written: {e.Message}");
        }
    }

    public void Check(Action<AnalyticsStatus> done) => done(AnalyticsStatus.Available);

    public void Enable() { }

    public void SetUserId(string userId) => Write("analytics", "user_id", ("value", userId));

    public void SetUserProperty(string name, string value) => Write("analytics", "user_property", (name, value));

    public void LogEvent(string name, params (string Name, object Value)[] parameters) => Write("analytics", name, parameters);

    public void Start(AttributionConfig config, IAttributionListener listener) => Write("attribution", "start");

    public void Track(string eventToken, (double Amount, string Currency)? revenue)
    {
        // This pattern matches only when revenue is not null.
        if (revenue is var (amount, currency))
            Write("attribution", eventToken, ("revenue", amount), ("currency", currency));
        else
            Write("attribution", eventToken);
    }

    /// <summary>
    /// Other types become text: a long 5 is written as "5", true as "True".
    /// </summary>
    private static JsonNode? ToJson(object value) => value switch
    {
        int number => number,
        float number => number,
        double number => number,
        _ => value.ToString(),
    };
}
