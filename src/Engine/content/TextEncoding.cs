using System.Text.Json;
using System.Text.Unicode;

namespace Engine;

/// <summary>All texts of the content are UTF-8. Other ones would be read with wrong letters, or end somewhere inside.</summary>
public static class TextEncoding
{
    /// <summary>The first line with anything else, as an editor counts; null when there is none.</summary>
    public static int? FaultyLine(ReadOnlySpan<byte> text)
    {
        if (Utf8.IsValid(text))
            return null;

        for (var line = 1; ; line++)
        {
            var end = text.IndexOf((byte)'\n');
            if (end < 0 || !Utf8.IsValid(text[..end]))
                return line;

            text = text[(end + 1)..];
        }
    }

    /// <summary>The parser itself notices only when a text is taken from it, and then names no place.</summary>
    internal static void CheckJson(ReadOnlySpan<byte> json)
    {
        if (json.StartsWith((ReadOnlySpan<byte>)[0xEF, 0xBB, 0xBF]))
            throw new JsonException("begins with a byte-order mark", null, 0, null);

        if (FaultyLine(json) is { } line)
            throw new JsonException("is not UTF-8", null, line - 1, null);
    }
}
