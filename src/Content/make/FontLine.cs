using System.Buffers.Binary;
using System.Text;

namespace Meridel.Content;

/// <summary>
/// Sets how far a font's lines reach above and below the baseline. The game fits a line into the size that it is asked
/// for, so a font that keeps room for stacks of marks, which our texts do not have, would look small beside the others.
/// </summary>
internal static class FontLine
{
    /// <summary>Both as shares of the font's size; below is negative.</summary>
    public static void Set(Span<byte> font, float above, float below)
    {
        var unit = BinaryPrimitives.ReadUInt16BigEndian(Table(font, "head")[18..]);
        var (top, bottom) = ((short)(above * unit), (short)(below * unit));
        Write(Table(font, "hhea")[4..], top, bottom);
        Write(Table(font, "OS/2")[68..], top, bottom);
    }

    private static void Write(Span<byte> place, short top, short bottom)
    {
        BinaryPrimitives.WriteInt16BigEndian(place, top);
        BinaryPrimitives.WriteInt16BigEndian(place[2..], bottom);
    }

    private static Span<byte> Table(Span<byte> font, string name)
    {
        var count = BinaryPrimitives.ReadUInt16BigEndian(font[4..]);
        for (var i = 0; i < count; i++)
        {
            var entry = font[(12 + i * 16)..];
            if (Encoding.ASCII.GetString(entry[..4]) == name)
                return font[BinaryPrimitives.ReadInt32BigEndian(entry[8..])..];
        }

        throw new RecipeException($"The font has no table \"{name}\"");
    }
}
