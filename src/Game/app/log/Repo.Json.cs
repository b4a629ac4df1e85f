/*
 * Reads members of JSON objects; a missing key, a JSON null or a node that is no object gives an
 * empty string.
 */
using System.Globalization;
using System.Text.Json.Nodes;

namespace Meridel;

// Look-ups in JSON answers, for scripts.
public sealed partial class Repo
{
    public static bool JsonDataContainsKey(JsonNode? data, string key) => data is JsonObject members && members.ContainsKey(key);

    public static string GetString(JsonNode? data, string key) => JsonDataContainsKey(data, key) ? data![key]?.ToString() ?? "" : "";

    /// <summary>
    /// Parses the member's text, so 12 and "12" both give 12, while 12.5 gives defaultValue.
    /// </summary>
    public static int GetInt(JsonNode? data, string key, int defaultValue) =>
        int.TryParse(GetString(data, key), NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : defaultValue;
}
