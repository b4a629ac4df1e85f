/*
 * Enciphers a text as one block of 32-bit words, each mixed with its neighbours and the key. The
 * public Encrypt pads the text with zero bytes to whole words and adds its length. The public
 * Decrypt undoes this and judges the outcome by that length alone. The key must have at least 16
 * bytes, as Mix reads four words of it.
 */
using System.Buffers;
using System.Runtime.InteropServices;

namespace Meridel;

/// <summary>
/// The XXTEA block cipher over a whole text. The last of its little-endian words holds the text's length.
/// </summary>
internal static class Xxtea
{
    private const uint Delta = 0x9E3779B9;

    /// <summary>The cipher text after as many free bytes as asked for.</summary>
    public static byte[] Encrypt(ReadOnlySpan<byte> text, ReadOnlySpan<byte> key, int free = 0)
    {
        // Rounds up to whole words and adds one for the length: 5 bytes take 2 + 1 words, or 12
        // bytes.
        var count = (text.Length + 3) / 4 + 1;
        var result = new byte[free + 4 * count];
        text.CopyTo(result.AsSpan(free));
        var words = MemoryMarshal.Cast<byte, uint>(result.AsSpan(free));
        words[^1] = (uint)text.Length;
        Encrypt(words, MemoryMarshal.Cast<byte, uint>(key));
        return result;
    }

    /// <summary>Null when this is no text enciphered with this key.</summary>
    public static byte[]? Decrypt(ReadOnlySpan<byte> cipher, ReadOnlySpan<byte> key)
    {
        if (cipher.Length < 8 || cipher.Length % 4 != 0)
            return null;

        var buffer = ArrayPool<byte>.Shared.Rent(cipher.Length);
        try
        {
            // The rented array may be longer than asked for, so the work stays within this slice.
            var text = buffer.AsSpan(0, cipher.Length);
            cipher.CopyTo(text);
            var words = MemoryMarshal.Cast<byte, uint>(text);
            Decrypt(words, MemoryMarshal.Cast<byte, uint>(key));

            var length = words[^1];
            var most = (uint)text.Length - 4;
            // The length must fit the padding: with 12 bytes most is 8, and only 5 to 8 pass.
            // ToArray copies the text before the buffer goes back.
            return length <= most && length + 3 >= most ? text[..(int)length].ToArray() : null;
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(buffer);
        }
    }

    private static void Encrypt(Span<uint> words, ReadOnlySpan<uint> key)
    {
        var last = words.Length - 1;
        var previous = words[last];
        var sum = 0u;
        for (var round = 6 + 52 / words.Length; round > 0; round--)
        {
            sum += Delta;
            for (var i = 0; i < last; i++)
                previous = words[i] += Mix(previous, words[i + 1], sum, key, i);
            previous = words[last] += Mix(previous, words[0], sum, key, last);
        }
    }

    private static void Decrypt(Span<uint> words, ReadOnlySpan<uint> key)
    {
        var last = words.Length - 1;
        var next = words[0];
        // Starts at the sum of Encrypt's last round, wrapped to 32 bits, and reaches zero after
        // equally many rounds: 23 for 3 words.
        for (var sum = (uint)(6 + 52 / words.Length) * Delta; sum != 0; sum -= Delta)
        {
            // Runs from the end, so that each word meets the same neighbours as when it was
            // enciphered.
            for (var i = last; i > 0; i--)
                next = words[i] -= Mix(words[i - 1], next, sum, key, i);
            next = words[0] -= Mix(words[last], next, sum, key, 0);
        }
    }

    private static uint Mix(uint previous, uint next, uint sum, ReadOnlySpan<uint> key, int place) =>
        ((previous >> 5 ^ next << 2) + (next >> 3 ^ previous << 4)) ^ ((sum ^ next) + (key[(int)(place & 3 ^ sum >> 2 & 3)] ^ previous));
}
