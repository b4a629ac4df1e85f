using System.Text;

namespace Meridel.Server;

/// <summary>What every message must keep to: the game may be broken or forged.</summary>
internal static class Check
{
    public const int LongestText = 64, LongestSecret = 128; // bytes

    /// <summary>The message had all that was read, and nothing else.</summary>
    public static void End(ByteBuffer body)
    {
        if (body.IsShort || body.IsHaveData)
            throw new InvalidDataException($"wrong length, {body.Length} bytes");
    }

    public static void Text(string text, int longest)
    {
        if (Encoding.UTF8.GetByteCount(text) > longest)
            throw new InvalidDataException($"a text of more than {longest} bytes");
    }
}
