using System.Security.Cryptography;
using System.Text;

namespace Meridel.Server;

/// <summary>Tickets, tokens and the secrets of accounts.</summary>
internal static class Secrets
{
    /// <summary>Nobody can guess it.</summary>
    public static string New() => RandomNumberGenerator.GetHexString(32, lowercase: true);

    public static string HashOf(string secret) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(secret)));

    /// <summary>How long it takes tells nothing of where they differ.</summary>
    public static bool AreSame(string one, string other) =>
        CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(one), Encoding.UTF8.GetBytes(other));
}
