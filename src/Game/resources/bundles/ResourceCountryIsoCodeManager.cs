/*
 * Works out the player's country and answers whether a country has a flag picture. The two halves
 * share nothing: the code is decided when first read, while the flag names are gathered by a
 * routine that StartUp launches. Until that routine has filled the set, ContainsCountryCode
 * answers false.
 */
using System.Collections;

namespace Meridel;

/// <summary>Which country the player is in, and which countries have a flag picture.</summary>
public sealed class ResourceCountryIsoCodeManager
{
    internal const string FlagBundle = "spritepackage/commonnew/country/country" + ResourceBundleManager.STR_RESOURCE_POSTNAME;

    private readonly HashSet<string> m_AllCountryCodes = [];
    private string _currentCountryCode = "";

    public static ResourceCountryIsoCodeManager Instance { get; } = new();

    /// <summary>Once known it stays for the whole run.</summary>
    public string CurrentCountryCode
    {
        get
        {
            if (_currentCountryCode.Length > 0)
                return _currentCountryCode;

            // The first source that is not empty wins, so a network location that arrives later no
            // longer changes a kept code. If the device too gives an empty one, the next read asks
            // again.
            var (code, source) =
                NativeSDKManager.GetIMSICountryCode() is { Length: > 0 } sim ? (sim, "IMSI")
                : IPLocation.CountryCode is { Length: > 0 } network ? (network, "IPLocation")
                : (Device.Region, "Device");

            if (Repo.IsInit)
                Repo.Log($"CurrentCountryCode is {code} by {source}");

            return _currentCountryCode = code;
        }
    }

    public void StartUp() => Game.Instance!.Run(LoadCountryCodeFromAssetBundle());

    public void ShutDown() => m_AllCountryCodes.Clear();

    /// <summary>In the letters of the picture's name.</summary>
    public bool ContainsCountryCode(string? countryCode) => countryCode is not null && m_AllCountryCodes.Contains(countryCode);

    public IEnumerator LoadCountryCodeFromAssetBundle()
    {
        yield return ResourceBundleManager.Instance.LoadAssetBundle(FlagBundle);
        if (ResourceBundleManager.Instance.GetAssetBundle(FlagBundle) is not { } flags)
            yield break;

        // A name ending in "cn.png" enters as "cn"; the set compares exactly, so "CN" would not
        // match.
        foreach (var name in flags.AssetNames)
            m_AllCountryCodes.Add(Path.GetFileNameWithoutExtension(name));
    }
}
