using System.Text;

namespace Meridel.Content;

/// <summary>The servers' addresses, as the game reads them at its start: enciphered and in Base64.</summary>
internal static class PatchListFile
{
    public const string Name = "PatchList.asset";

    /// <summary>Of a longer key the first 16 bytes count.</summary>
    public static byte[] Of(string list, string key)
    {
        var bytes = new byte[16];
        Encoding.UTF8.GetEncoder().Convert(key, bytes, flush: true, out _, out _, out _);
        return Encoding.UTF8.GetBytes(Convert.ToBase64String(Xxtea.Encrypt(Encoding.UTF8.GetBytes(list), bytes)));
    }
}
