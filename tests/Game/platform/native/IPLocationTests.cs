/*
 * Runs the country lookup against a local file server and checks which country code is left.
 * IPSeeker works over several frames, so the test moves the game on until it is done.
 */
using System.Text;

namespace Game.Tests;

public sealed class IPLocationTests : TestGame
{
    private readonly FileServer _server = new();

    public override void Dispose()
    {
        _server.Dispose();
        IPLocation.CountryCode = "";
        base.Dispose();
    }

    [Theory]
    [InlineData("""{ "ip": "1.2.3.4", "country_code": "KR", "latitude": 37.5 }""", "KR", null)]
    [InlineData("""{ "ip": "1.2.3.4" }""", null, null)]
    [InlineData("<html>", "NL", "Ip FromJson err:")]
    [InlineData("", "NL", "WebError json null")]
    [InlineData(null, "NL", "WebError IplocaltionUrl: ")]
    public void The_country_is_that_of_the_last_good_answer(string? answer, string? expected, string? error)
    {
        // Valid JSON without a country replaces "NL" by null, but a broken, empty or missing
        // answer logs an error and leaves "NL" standing.
        IPLocation.CountryCode = "NL";
        if (answer is not null)
            _server.Files["where"] = Encoding.UTF8.GetBytes(answer);

        var seeker = Meridel.Game.Instance!.Run(IPLocation.IPSeeker($"{_server.Address}/any/where"));
        FramesUntil(() => seeker.IsDone);

        if (error is not null)
            ExpectError(error);

        Assert.Equal(expected, IPLocation.CountryCode);
    }
}
