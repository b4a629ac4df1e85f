/*
 * Tests how the player's country is found and which flags are known. The country comes from the
 * SIM card, then from the network, then from the system's region. The first two are static values,
 * so Dispose empties them for later tests.
 */
namespace Game.Tests;

public sealed class CountryCodeTests : BundleTest
{
    public override void Dispose()
    {
        Set(sim: "", network: "");
        base.Dispose();
    }

    [Theory]
    [InlineData("nl", "DE", "nl")]
    [InlineData("", "DE", "DE")]
    [InlineData("", "", null)] // the system's region
    public void The_first_who_knows_the_country_tells_it(string sim, string network, string? expected)
    {
        Start();
        Set(sim, network);
        var countries = new ResourceCountryIsoCodeManager();

        // The code is returned as it was given: "nl" stays in lower case.
        Assert.Equal(expected ?? Device.Region, countries.CurrentCountryCode);
    }

    private static void Set(string sim, string network)
    {
        NativeSDKManager.SetSystemInfo("CountryIso", sim);
        IPLocation.CountryCode = network;
    }

    [Fact]
    public void Flags_are_known_by_the_names_of_their_pictures()
    {
        var countries = new ResourceCountryIsoCodeManager();
        Start();
        // The files are empty because only their names count: flags/NL.txt makes the code "NL".
        // The lookup heeds case, so "de" is unknown.
        Write("spritepackage/commonnew/country/country.bundle", ("flags/NL.txt", []), ("flags/DE.txt", []));
        countries.StartUp();
        RunUntil(() => countries.ContainsCountryCode("NL"));

        Assert.True(countries.ContainsCountryCode("DE"));
        Assert.False(countries.ContainsCountryCode("de"));
        Assert.False(countries.ContainsCountryCode(""));
    }
}
