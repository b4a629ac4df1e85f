/*
 * Checks how ClientVersion reads, prints, compares and hashes version texts, and how
 * VersionFile.ReadPackaged picks the version out of a packaged file. Texts that do not parse give
 * an object with Valid false instead of an exception.
 */
namespace Game.Tests;

public class ClientVersionTests
{
    /// <summary>
    /// After the shift 20 bits remain: 4 for the first number and 8 for each of the others. In the
    /// second case 17, 258 and 259 lose their higher bits and become 1, 2 and 3, so different
    /// versions can share these bits.
    /// </summary>
    [Theory]
    [InlineData("1.2.3", 0x10203)]
    [InlineData("17.258.259-beta+7", 0x10203)]
    public void The_numbers_fill_the_upper_bits_of_the_hash(string version, int expected) =>
        Assert.Equal(expected, new ClientVersion(version).GetHashCode() >>> 12);

    /// <summary>
    /// A text after '-' that follows the build is dropped, as in "1.2.3+b-c"; blanks and empty
    /// number parts are skipped.
    /// </summary>
    [Theory]
    [InlineData("App:1.2.3", "1.2.3", "", "")]
    [InlineData("1.2.3-beta+7", "1.2.3-beta+7", "beta", "7")]
    [InlineData("1.2.3+7", "1.2.3+7", "", "7")]
    [InlineData("1.2.3+b-c", "1.2.3+b", "", "b")]
    [InlineData(" App: 1.2.3 - beta ", "1.2.3-beta", "beta", "")]
    [InlineData("1..2.3", "1.2.3", "", "")]
    public void A_version_is_read_with_its_texts(string text, string expected, string preRelease, string build)
    {
        var version = new ClientVersion(text);

        Assert.True(version.Valid);
        Assert.Equal((expected, "V1.2.3", preRelease, build), (version.ToString(), version.AppVersion, version.PreRelease, version.Build));
    }

    [Theory]
    [InlineData("")]
    [InlineData("1.2")]
    [InlineData("1.2.3.4")]
    [InlineData("1.2.x")]
    [InlineData("1.2.+3")]
    [InlineData("1.2.99999999999")]
    [InlineData("1.2.3-a-b")]
    [InlineData("1.2.3-a+b+c")]
    [InlineData("<html><body>")]
    public void Any_other_text_is_no_valid_version(string text)
    {
        var version = new ClientVersion(text);

        Assert.False(version.Valid);
        // No number read before the failure is kept; all three are -1.
        Assert.Equal("V-1.-1.-1", version.AppVersion);
    }

    [Fact]
    public void Only_the_numbers_order_versions()
    {
        ClientVersion release = new("1.10.0"), beta = new("1.10.0-beta"), older = new("1.9.9");
        ClientVersion? none = null;

        Assert.True(release > older && older < release && release >= beta && beta >= release);
        // The operator == looks at the numbers alone, while Equals also tells the texts apart, so
        // the two must not be exchanged.
        Assert.True(release == beta && !release.Equals(beta));
        Assert.True(none == null && release != none);
        // Equality accepts null, but an order with null has no answer and throws.
        Assert.Throws<ArgumentNullException>(() => release > none!);
    }

    [Fact]
    public void A_packaged_file_has_exactly_two_lines()
    {
        // Blank lines are not counted, so this text has two lines; the ones below have one and
        // three.
        Assert.Equal("1.2.3", VersionFile.ReadPackaged("App:1.2.3\r\n\r\nPackage\r\n")!.ToString());
        Assert.Null(VersionFile.ReadPackaged("App:1.2.3\r\n"));
        Assert.Null(VersionFile.ReadPackaged("App:1.2.3\r\na\r\nb"));
    }
}
