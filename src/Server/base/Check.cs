using System.Diagnostics.CodeAnalysis;
using System.Text;

namespace Meridel.Server;

/// <summary>What every message must keep to: the game may be broken or forged. A failed check drops the message.</summary>
internal static class Check
{
    private const int LongestText = 64, LongestSecret = 128; // bytes

    /// <summary>The message, if it has all that is read of it and nothing else.</summary>
    public static T Read<T>(ByteBuffer body, Func<ByteBuffer, T> read)
    {
        var message = read(body);
        End(body);
        return message;
    }

    public static void End(ByteBuffer body) => That(!body.IsShort && !body.IsHaveData, "wrong length");

    public static void Text(string text) => That(Encoding.UTF8.GetByteCount(text) <= LongestText, "a text is too long");

    public static void Secret(string text) => That(Encoding.UTF8.GetByteCount(text) <= LongestSecret, "a secret is too long");

    public static void That([DoesNotReturnIf(false)] bool isSo, string fault)
    {
        if (!isSo)
            throw new InvalidDataException(fault);
    }
}
