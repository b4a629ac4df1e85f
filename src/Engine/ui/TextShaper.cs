/*
 * Turns a text into glyphs, each with its font, number, advance and index in the text. Shape
 * empties the list, then walks the text once: a character that stands alone takes its glyph
 * directly, with kerning against its left neighbour, while a run of characters that affect each
 * other goes to ShapeTogether. That splits the run by font and leaves each stretch to Font.Shape.
 * Both paths look for a font in the same order, the given one and then a default, and end in a box
 * when neither has the character.
 */
namespace Engine;

/// <summary>Finds a font and a glyph for each character.</summary>
internal static class TextShaper
{
    private const float BoxAdvance = 0.6f;

    /// <summary>The glyphs in reading order from left to right, at least one for each character that shows.</summary>
    public static void Shape(ReadOnlySpan<char> text, Font? font, GrowingArray<ShapedGlyph> into)
    {
        into.Count = 0;
        var previous = '\0';
        Font? previousFont = null;
        for (var i = 0; i < text.Length; i++)
        {
            // Asked before IsInvisible, because joiners and variation selectors pass both tests
            // and have to stay in the run with their letters.
            if (DependsOnOthers(text, i))
            {
                var end = i + 1;
                while (end < text.Length && DependsOnOthers(text, end))
                    end++;

                ShapeTogether(text[i..end], i, font, into);
                // The loop's own step then lands on end. In "ab", U+0301, "c" the run is 1 to 3,
                // so i becomes 2 and "c" comes next.
                i = end - 1;
                // Null here keeps the next character from kerning against a glyph from before the
                // run.
                previousFont = null;
                continue;
            }

            var c = text[i];
            ref var glyph = ref into.Add();
            glyph = new ShapedGlyph { Character = i };
            if (IsInvisible(c))
            {
                previousFont = null;
                if (c == '\t' && font is not null)
                    glyph.Advance = 4 * font.GlyphOf(' ').Advance;

                continue;
            }

            var owner = font;
            var found = font?.GlyphOf(c) ?? default;
            // Number 0 counts as missing, which is also what default gives when there is no font.
            if (found.Number == 0)
            {
                owner = OwnerOf(c, font);
                found = owner?.GlyphOf(c) ?? new CharacterGlyph(ShapedGlyph.Box, BoxAdvance, true);
            }

            glyph.Font = owner;
            glyph.Number = found.Number;
            glyph.Advance = found.Advance;
            // A matching previousFont also guarantees that the last step added a single glyph, so
            // Count - 2 is the left neighbour.
            if (owner is not null && owner == previousFont && HasKerning(previous) && HasKerning(c))
            {
                ref var before = ref into[into.Count - 2];
                before.Kerning = owner.Kerning(previous, c);
                before.Advance += before.Kerning;
            }

            previous = c;
            previousFont = owner;
        }
    }

    /// <summary>Characters without a picture of their own, which no font needs to have.</summary>
    public static bool IsInvisible(char c) =>
        c is < ' ' or (>= '\u007F' and <= '\u009F') or '\u00AD' or (>= '\u200B' and <= '\u200F')
            or (>= '\u2028' and <= '\u202E') or (>= '\u2060' and <= '\u206F') or (>= '\uFE00' and <= '\uFE0F') or '\uFEFF';

    /// <summary>Latin, Greek and Cyrillic letters stand closer or farther apart in pairs.</summary>
    private static bool HasKerning(char c) => c is > ' ' and < '\u0530' or (>= '\u1E00' and <= '\u201F');

    /// <summary>Marks, their letters, and scripts whose letters change or stack.</summary>
    private static bool DependsOnOthers(ReadOnlySpan<char> text, int at) =>
        IsCombining(text[at]) || (at + 1 < text.Length && text[at] > ' ' && IsMark(text[at + 1]));

    /// <summary>
    /// Surrogates belong here so that both halves of a pair reach ShapeTogether, which reads them
    /// as one code point.
    /// </summary>
    private static bool IsCombining(char c) =>
        c >= '\u0300' && (c is <= '\u036F' or (>= '\u0590' and <= '\u109F') or (>= '\u1780' and <= '\u17FF')
            or '\u200C' or '\u200D' or (>= '\uD800' and <= '\uDFFF') or (>= '\uFB1D' and <= '\uFDFF')
            or (>= '\uFE70' and <= '\uFEFC') || IsMark(c));

    private static bool IsMark(char c) =>
        c is >= '\u0300' and <= '\u036F' or (>= '\u1DC0' and <= '\u1DFF') or (>= '\u20D0' and <= '\u20FF')
            or '\u3099' or '\u309A' or (>= '\uFE00' and <= '\uFE0F') or (>= '\uFE20' and <= '\uFE2F');

    private static void ShapeTogether(ReadOnlySpan<char> text, int first, Font? font, GrowingArray<ShapedGlyph> into)
    {
        for (var start = 0; start < text.Length;)
        {
            var owner = OwnerOf(CodeAt(text, start), font);
            var end = start + Length(text, start);
            // Marks and invisible characters never start a new stretch, even if another font would
            // own them, so a letter keeps its marks.
            while (end < text.Length && (IsMark(text[end]) || IsInvisible(text[end]) || OwnerOf(CodeAt(text, end), font) == owner))
                end += Length(text, end);

            if (owner is not null)
            {
                owner.Shape(text[start..end], first + start, into);
            }
            else
            {
                for (var i = start; i < end; i += Length(text, i))
                {
                    // One box for each code point, not for each char; first turns the run's index
                    // into one of the whole text.
                    into.Add() = IsMark(text[i]) || IsInvisible(text[i])
                        ? new ShapedGlyph { Character = first + i }
                        : new ShapedGlyph { Character = first + i, Number = ShapedGlyph.Box, Advance = BoxAdvance };
                }
            }

            start = end;
        }
    }

    private static Font? OwnerOf(int character, Font? font) =>
        font is not null && font.Has(character) ? font : Font.DefaultWith(character);

    private static int CodeAt(ReadOnlySpan<char> text, int at) =>
        Length(text, at) == 2 ? char.ConvertToUtf32(text[at], text[at + 1]) : text[at];

    /// <summary>
    /// A lone surrogate counts as 1, so CodeAt never hands half a pair to ConvertToUtf32, which
    /// would throw.
    /// </summary>
    private static int Length(ReadOnlySpan<char> text, int at) =>
        at + 1 < text.Length && char.IsSurrogatePair(text[at], text[at + 1]) ? 2 : 1;
}
