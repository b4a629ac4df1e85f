using System.Globalization;
using System.Text;

namespace Meridel.Server;

/// <summary>A request as the game sends it.</summary>
/// <param name="Path">Unescaped, without the query.</param>
internal sealed record HttpRequest(string Method, string Path, byte[] Body)
{
    private const int LargestHead = 16 << 10, LargestBody = 1 << 20;

    /// <returns>Null when the other side has hung up.</returns>
    /// <exception cref="InvalidDataException">It is too large or no request at all.</exception>
    public static async Task<HttpRequest?> Read(Stream stream, CancellationToken giveUp)
    {
        var bytes = new byte[LargestHead];
        var held = 0;
        int end;
        while ((end = bytes.AsSpan(0, held).IndexOf("\r\n\r\n"u8)) < 0)
        {
            if (held == bytes.Length)
                throw new InvalidDataException("its head is too long");

            var count = await stream.ReadAsync(bytes.AsMemory(held), giveUp);
            if (count == 0)
                return null;

            held += count;
        }

        var lines = Encoding.ASCII.GetString(bytes, 0, end).Split("\r\n");
        if (lines[0].Split(' ') is not [var method, var target, _])
            throw new InvalidDataException("it does not begin as one");

        var body = new byte[LengthIn(lines)];
        var here = bytes.AsMemory(end + 4, Math.Min(body.Length, held - end - 4));
        here.CopyTo(body);
        await stream.ReadExactlyAsync(body.AsMemory(here.Length), giveUp);
        return new HttpRequest(method, Uri.UnescapeDataString(target.Split('?')[0]), body);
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
