using System.Collections;
using System.Text.Json;

namespace Meridel;

/// <summary>Asks a web service which country the player's network address belongs to.</summary>
public static class IPLocation
{
    /// <summary>Empty until an answer has come; null after one that names no country.</summary>
    public static string? CountryCode { get; set; } = "";

    /// <summary>The service that the settings name; empty when there is none.</summary>
    public static string ServiceUrl => ServiceSettings.CountryService;

    public static void Ip_Location(string ipstr) => Game.Instance!.Run(IPSeeker(ipstr));

    public static IEnumerator IPSeeker(string IplocaltionUrl)
    {
        Repo.Log(ELogType.Init, $"IPSeeker url: {IplocaltionUrl}");
        using var request = OwnFolders.Request(IplocaltionUrl);
        yield return request;

        if (request.Error is { } error)
        {
            Repo.LogError($"WebError IplocaltionUrl: {error}");
            yield break;
        }

        if (request.Text.Length == 0)
        {
            Repo.LogError("WebError json null");
            yield break;
        }

        Repo.Warn("IpCountryCode:" + request.Text);
        try
        {
            CountryCode = JsonSerializer.Deserialize<IpCountryCode>(request.Text, IpCountryCode.Json)!.country_code;
        }
        catch (Exception e)
        {
            Repo.LogError("Ip FromJson err:" + e.Message);
        }
    }
}

/// <summary>The answer. What the service leaves out is null or 0.</summary>
public sealed class IpCountryCode
{
    internal static readonly JsonSerializerOptions Json = new() { IncludeFields = true };

    public string? ip, country_code, country_name, region_code, region_name, city, zip_code, time_zone;
    public float latitude, longitude;
    public int metro_code;
}
