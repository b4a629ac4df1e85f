/*
 * Turns hex colour text into a Color with channels from 0 to 1, and gives false and Color.Clear
 * for any other text.
 */
using System.Globalization;

namespace Engine;

/// <summary>Colours as files write them: "#rrggbb" or "#rrggbbaa".</summary>
internal static class HexColor
{
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        color = Color.Clear;
        if (text.Length is not (7 or 9) || text[0] != '#' ||
            !uint.TryParse(text[1..], NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var bits))
            return false;

        // Six digits get full alpha, so both forms unpack alike: ff8000 becomes ff8000ff.
        if (text.Length == 7)
            bits = bits << 8 | 0xff;

        color = new Color((bits >> 24) / 255f, (bits >> 16 & 255) / 255f, (bits >> 8 & 255) / 255f, (bits & 255) / 255f);
        return true;
    }
}
