/*
 * Checks that Md5Calculator gives the same lower-case digest for a file, a byte array and a
 * stream, and what it does with empty input and after Clear.
 */
namespace Game.Tests;

public sealed class Md5CalculatorTests : TestGame
{
    private const string OfAbc = "900150983cd24fb0d6963f7d28e17f72", OfNothing = "d41d8cd98f00b204e9800998ecf8427e";

    [Fact]
    public void Files_bytes_and_streams_have_the_same_digest()
    {
        var file = Path.Combine(App.LiveFolder, "hashed");
        File.WriteAllText(file, "");
        var md5 = new Md5Calculator();

        // An empty file or array gives an empty text, whereas an empty stream gives the real MD5
        // of no bytes.
        Assert.Equal("", md5.ComputeHash(file));
        File.WriteAllText(file, "abc");
        Assert.Equal(OfAbc, md5.ComputeHash(file));
        Assert.Equal(OfAbc, md5.ComputeHash("abc"u8.ToArray()));
        // Hashing begins at the stream's position, so the "x" is left out.
        Assert.Equal(OfAbc, md5.ComputeHash(new MemoryStream("xabc"u8.ToArray()) { Position = 1 }));

        Assert.Equal("", md5.ComputeHash(Array.Empty<byte>()));
        Assert.Equal(OfNothing, md5.ComputeHash(new MemoryStream()));

        // The file holds "abc" by now, so the empty result comes from the cleared instance, which
        // also logs an error.
        md5.Clear();
        Assert.Equal("", md5.ComputeHash(file));
        ExpectError("Used an invalid md5 instance!");
        File.Delete(file);
    }
}
