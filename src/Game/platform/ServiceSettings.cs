using System.Text.Json;

namespace Meridel;

/// <summary>The game's accounts at outside services, from "settings.json" of its package. They never reach the log.</summary>
internal static class ServiceSettings
{
    public static string AttributionToken { get; private set; } = "";

    /// <summary>Four numbers each.</summary>
    public static uint[] AndroidAttributionSecret { get; private set; } = [];
    public static uint[] OtherAttributionSecret { get; private set; } = [];

    public static string AdvertGameId { get; private set; } = "";
    public static string TwitterKey { get; private set; } = "";
    public static string TwitterSecret { get; private set; } = "";

    /// <summary>The address that tells a player's country; empty when nobody is asked.</summary>
    public static string CountryService { get; private set; } = "";

    /// <summary>How a player without an account signs in.</summary>
    public static LandingType SignIn { get; private set; } = LandingType.Guest;

    public static void Read(JsonElement settings)
    {
        AttributionToken = Text(nameof(AttributionToken));
        AndroidAttributionSecret = Numbers(nameof(AndroidAttributionSecret));
        OtherAttributionSecret = Numbers(nameof(OtherAttributionSecret));
        AdvertGameId = Text(nameof(AdvertGameId));
        TwitterKey = Text(nameof(TwitterKey));
        TwitterSecret = Text(nameof(TwitterSecret));
        CountryService = Text(nameof(CountryService));
        SignIn = Text(nameof(SignIn)) is { Length: > 0 } way ? Enum.Parse<LandingType>(way) : LandingType.Guest;

        string Text(string key) => settings.TryGetProperty(key, out var value) ? value.GetString() ?? "" : "";
        uint[] Numbers(string key) => settings.TryGetProperty(key, out var list) ? list.Deserialize<uint[]>() ?? [] : [];
    }
}
