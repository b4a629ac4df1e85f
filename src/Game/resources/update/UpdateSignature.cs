using System.Security.Cryptography;
using System.Text;

namespace Meridel;

/// <summary>
/// Proves that a list of files comes from us, and with it every file, since the list has their hashes. ECDSA on the
/// curve P-256 with SHA-256, over the version line, a line feed and the bytes of the list.
/// </summary>
internal static class UpdateSignature
{
    public const string FileName = ResourceUpdateManager.NAME_UPDATE_FILE_NAME + ".sig";

    private const DSASignatureFormat Format = DSASignatureFormat.Rfc3279DerSequence;

    /// <summary>Its bytes in Base64, from the settings of the game's package.</summary>
    public static string PublicKey { get; set; } = "";

    /// <summary>Only for servers that know no signatures: whoever answers in their place can run code here.</summary>
    public static bool AllowsUnsigned { get; set; }

    public static byte[] Make(ECDsa key, string versionLine, byte[] list) =>
        key.SignData(Signed(versionLine, list), HashAlgorithmName.SHA256, Format);

    public static bool IsRight(string versionLine, byte[] list, byte[] signature)
    {
        try
        {
            using var key = ECDsa.Create();
            key.ImportSubjectPublicKeyInfo(Convert.FromBase64String(PublicKey), out _);
            return key.VerifyData(Signed(versionLine, list), signature, HashAlgorithmName.SHA256, Format);
        }
        catch (Exception e) when (e is FormatException or CryptographicException)
        {
            Repo.LogError($"Public key for updates: {e.Message}");
            return false;
        }
    }

    private static byte[] Signed(string versionLine, byte[] list) => [.. Encoding.UTF8.GetBytes(versionLine + '\n'), .. list];
}
