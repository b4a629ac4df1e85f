using System.Globalization;
using System.Text;

namespace Meridel.Server;

/// <summary>A request as the game sends it. However long it is, it costs one small buffer.</summary>
/// <param name="Path">Unescaped, without the query.</param>
/// <param name="Length">Bytes of the body.</param>
/// <param name="Beginning">Of the body; the rest is read over.</param>
internal sealed record HttpRequest(string Method, string Path, int Length, string Beginning)
{
    private const int LargestHead = 8 << 10, LargestBody = 1 << 20, MostKept = 1000; // bytes

    /// <returns>Null when the other side has hung up.</returns>
    /// <exception cref="InvalidDataException">It is too large or no request at all.</exception>
    public static async Task<HttpRequest?> Read(Stream stream, CancellationToken giveUp)
    {
        var bytes = new byte[LargestHead + MostKept];
        var held = 0;
        int end;
        while ((end = bytes.AsSpan(0, held).IndexOf("\r\n\r\n"u8)) < 0)
        {
            Check.That(held < LargestHead, "its head is too long");
            var count = await stream.ReadAsync(bytes.AsMemory(held..LargestHead), giveUp);
            if (count == 0)
                return null;

            held += count;
        }

        var lines = Encoding.ASCII.GetString(bytes, 0, end).Split("\r\n");
        if (lines[0].Split(' ') is not [var method, var target, _])
            throw new InvalidDataException("it does not begin as one");

        var start = end + 4;
        var length = LengthIn(lines);
        var kept = Math.Min(length, MostKept);
        if (held < start + kept)
            await stream.ReadExactlyAsync(bytes.AsMemory(held..(start + kept)), giveUp);

        var beginning = Encoding.UTF8.GetString(bytes, start, kept);
        for (var left = length - Math.Max(held - start, kept); left > 0; left -= bytes.Length)
            await stream.ReadExactlyAsync(bytes.AsMemory(0, Math.Min(left, bytes.Length)), giveUp);

        return new HttpRequest(method, Uri.UnescapeDataString(target.Split('?')[0]), length, beginning);
    }

    private static int LengthIn(string[] lines)
    {
        const string Name = "Content-Length:";
        var line = Array.Find(lines, line => line.StartsWith(Name, StringComparison.OrdinalIgnoreCase));
        if (line is null)
            return 0;

        var isNumber = int.TryParse(line.AsSpan(Name.Length).Trim(), NumberStyles.None, CultureInfo.InvariantCulture, out var length);
        return isNumber && length <= LargestBody ? length : throw new InvalidDataException("its body is too long");
    }
}
