namespace Engine;

// An Arabic paragraph comes in display order: its first word stands last. So its lines are taken off its right end.
internal sealed partial class TextLayout
{
    /// <param name="end">The first glyph of the next paragraph.</param>
    private bool IsArabicParagraph(int first, out int end)
    {
        var characters = _text.Characters.Span;
        var from = _glyphs[first].Character;
        var feed = characters[from..].IndexOf('\n');
        var to = feed < 0 ? characters.Length : from + feed + 1;
        end = first;
        if (!ArabicShaper.IsShaped(characters[from..to]))
            return false;

        while (end < _glyphs.Count && _glyphs[end].Character < to)
            end++;

        return true;
    }

    private int AddLinesFromRight(int first, int end, float width)
    {
        for (var limit = end; limit > first;)
        {
            var start = StartOfLineBefore(limit, first, width);
            var look = 0;
            AddLine(start, limit, ref look, float.PositiveInfinity);
            limit = start;
        }

        return end;
    }

    /// <summary>How far to the left a line reaches that ends before this glyph.</summary>
    private int StartOfLineBefore(int limit, int first, float width)
    {
        var characters = _text.Characters.Span;
        var looks = _text.Looks.Span;
        var glyphs = _glyphs.Span;

        // The last places where it may begin, the best first. Words from the left stay together, or they would change order.
        int? atBreak = null, atSpace = null, atCut = null;
        var look = looks.Length - 1;
        float used = 0;
        for (var i = limit - 1; i >= first; i--)
        {
            var at = glyphs[i].Character;
            while (looks[look].Start > at)
                look--;

            var isBlank = characters[at] == '\n' || LineBreaks.IsSpace(characters[at]);
            if (!isBlank || used > 0)
                used += AdvanceOf(glyphs[i], looks[look]);

            if (isBlank)
                continue;

            if (used > width + Tolerance && (atBreak ?? atSpace ?? atCut) is { } start)
            {
                _cutsWord |= atSpace is null;
                return start;
            }

            if (i == first || glyphs[i - 1].Character == at)
                continue;

            atCut = i;
            if (!LineBreaks.IsSpace(characters[at - 1]))
                continue;

            atSpace = i;
            if (at < 2 || !ArabicShaper.RunsFromLeft(characters[at - 2]) || !ArabicShaper.RunsFromLeft(characters[at]))
                atBreak = i;
        }

        return first;
    }
}
