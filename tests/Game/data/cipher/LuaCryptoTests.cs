/*
 * Checks LuaCrypto against fixed cipher texts, data that are not enciphered, damaged data and
 * null. The key is static, so the constructor sets a known one before each test and Dispose
 * replaces it.
 */
using System.Text;

namespace Game.Tests;

public sealed class LuaCryptoTests : IDisposable
{
    private const string Marker = "CAB0A2D9A2DAA2DB";

    public LuaCryptoTests() => LuaCrypto.Key = Convert.FromHexString("000102030405060708090A0B0C0D0E0F");

    public void Dispose() => LuaCrypto.Key = new byte[16];

    // Worked out with the published form of the cipher.
    [Theory]
    [InlineData("a", "F05BB4DE06688C07")]
    [InlineData("abcd", "3C8BAF53D0816806")]
    [InlineData("abcde", "24A949E95E33ACF3B9F92EB2")]
    [InlineData("\uFEFFreturn { hp = 300 }", "64EF60822657C1678BA59D56035D279BE4ED88C1D8FBDD58")]
    public void A_text_has_one_cipher_form_without_its_byte_order_mark(string text, string cipher)
    {
        // The cipher text is as long as the text rounded up to four bytes, plus four: 1 or 4 bytes
        // give 8, 5 give 12, and the 19 that the last text has without its mark give 24.
        var container = LuaCrypto.Encrypt(Encoding.UTF8.GetBytes(text));

        Assert.Equal(Marker + cipher, Convert.ToHexString(container!));
        Assert.Equal(text.TrimStart('\uFEFF'), Encoding.UTF8.GetString(LuaCrypto.Decrypt(container)!));
    }

    [Theory]
    [InlineData("")]
    [InlineData("72657475726E2031")] // plain text
    [InlineData(Marker)] // nothing after the marker
    public void What_is_not_enciphered_passes_as_it_is(string data)
    {
        var bytes = Convert.FromHexString(data);

        // The caller gets the very same array and no copy, so writing to the result would change
        // the input.
        Assert.Same(bytes, LuaCrypto.Decrypt(bytes));
    }

    /// <summary>
    /// The marker is right in all three, so none passes as plain text, and null tells the failure
    /// apart from data handed back unchanged.
    /// </summary>
    [Theory]
    [InlineData(Marker + "F05BB4DE06688C06")] // one bit changed
    [InlineData(Marker + "F05BB4DE")]
    [InlineData(Marker + "F05BB4DE06688C0700")]
    public void Damaged_data_give_nothing(string data) => Assert.Null(LuaCrypto.Decrypt(Convert.FromHexString(data)));

    [Fact]
    public void Nothing_stays_nothing()
    {
        Assert.Null(LuaCrypto.Encrypt(null));
        Assert.Null(LuaCrypto.Decrypt(null));
        Assert.Empty(LuaCrypto.Encrypt([])!);
        // Without its byte order mark this text is empty, so it gets no marker either.
        Assert.Empty(LuaCrypto.Encrypt([0xEF, 0xBB, 0xBF])!);
    }
}
