namespace Engine;

/// <summary>One line of glyphs, spaces and line feed at its end included.</summary>
internal struct TextLine
{
    public int First, Count;

    /// <summary>Without spaces at its end.</summary>
    public float Width;

    /// <summary>The largest font size on it, which is its height.</summary>
    public float Size;
}

/// <summary>A text as glyphs, cut into lines and measured.</summary>
internal sealed partial class TextLayout
{
    private const int DefaultSize = 24;
    private const float Tolerance = 0.01f; // a label just as wide as its text was measured must not wrap
    private const float BoldAdvance = 1 / 32f; // ems; bold outlines grow by as much

    private readonly MarkedText _text = new();
    private readonly GrowingArray<ShapedGlyph> _glyphs = new();
    private readonly GrowingArray<TextLine> _lines = new();
    private Font? _font;
    private bool _hasArabic;
    private bool _cutsWord; // a word is longer than a line

    public ReadOnlySpan<char> Characters => _text.Characters.Span;

    /// <summary>The first begins at character 0.</summary>
    public ReadOnlySpan<TextLook> Looks => _text.Looks.Span;

    public ReadOnlySpan<ShapedGlyph> Glyphs => _glyphs.Span;

    /// <summary>One at least.</summary>
    public ReadOnlySpan<TextLine> Lines => _lines.Span;

    /// <summary>The widest line, and all lines from the top of the first to the bottom of the last.</summary>
    public Vector2 Size { get; private set; }

    /// <summary>The size in use, which fitting may have chosen.</summary>
    public float FontSize { get; private set; }

    /// <summary>From the top of a line to the top of the next, as a share of the line's size.</summary>
    public float Spacing { get; private set; }

    /// <summary>Height above the baseline as a share of a line's size.</summary>
    public float Ascent => _font?.Ascent ?? 0.8f;

    /// <summary>Takes in another text or font; the lines have to be fitted anew.</summary>
    public void SetText(string text, in TextStyle style)
    {
        _font = style.Font.OrNull() ?? Font.DefaultWith(' ');
        _text.Read(text, style.Rich);
        TextShaper.Shape(_text.Characters.Span, _font, _glyphs);
        _hasArabic = ArabicShaper.IsShaped(_text.Characters.Span);
    }

    /// <summary>Cuts the text into lines for this area, as far as the style cares for it.</summary>
    public void Fit(in TextStyle style, Vector2 area)
    {
        Spacing = style.LineSpacing > 0 ? style.LineSpacing : 1;
        var width = style.Wrap ? area.X : float.PositiveInfinity;
        var size = style.Size > 0 ? style.Size : DefaultSize;
        if (style.BestFit)
        {
            // The largest size at which everything lies inside and no word is cut, the smallest allowed when there is none.
            var most = style.MaxSize > 0 ? style.MaxSize : size;
            size = Math.Clamp(style.MinSize, 1, most);
            while (size < most)
            {
                var middle = (size + most + 1) / 2;
                CutLines(middle, width);
                if (!_cutsWord && Size.X <= area.X + Tolerance && Size.Y <= area.Y + Tolerance)
                    size = middle;
                else
                    most = middle - 1;
            }
        }

        CutLines(size, width);
        if (style.CutBelow)
            DropLinesBelow(area.Y);
    }

    /// <summary>From the glyph's place to the next one's.</summary>
    public float AdvanceOf(in ShapedGlyph glyph, in TextLook look) =>
        glyph.Advance == 0 ? 0 : (glyph.Advance + (look.Bold ? BoldAdvance : 0)) * EmOf(look);

    public float EmOf(in TextLook look) => SizeOf(look) * (_font?.Em ?? 0.75f);

    private float SizeOf(in TextLook look) => look.Size > 0 ? look.Size : FontSize;

    private void CutLines(int fontSize, float width)
    {
        FontSize = fontSize;
        _lines.Count = 0;
        _cutsWord = false;
        var next = 0;
        var look = 0;
        do
        {
            next = _hasArabic && IsArabicParagraph(next, out var end)
                ? AddLinesFromRight(next, end, width)
                : AddLine(next, _glyphs.Count, ref look, width);
        }
        while (next < _glyphs.Count);

        if (_text.Characters.Count > 0 && _text.Characters.Span[^1] == '\n')
            AddLine(next, next, ref look, width);

        var size = Vector2.Zero;
        foreach (ref var line in _lines.Span)
            size = new Vector2(Math.Max(size.X, line.Width), size.Y + line.Size * Spacing);

        var last = _lines[_lines.Count - 1].Size;
        Size = size with { Y = size.Y + last - last * Spacing };
    }

    /// <summary>Adds the line that begins with the first glyph, stops before the limit, and returns the first glyph of the next.</summary>
    private int AddLine(int first, int limit, ref int look, float width)
    {
        var characters = _text.Characters.Span;
        var looks = _text.Looks.Span;
        var glyphs = _glyphs.Span;

        var line = new TextLine { First = first };
        TextLine atBreak = line, atCut = line; // the line if it ended at the last place allowed
        int lookAtBreak = look, lookAtCut = look;
        float end = 0;
        for (var i = first; i < limit; i++)
        {
            ref var glyph = ref glyphs[i];
            var c = characters[glyph.Character];
            if (i > first && glyph.Character != glyphs[i - 1].Character)
            {
                var last = characters[glyph.Character - 1];
                if (LineBreaks.Allows(last, c))
                    (atBreak, lookAtBreak) = (line, look);
                else if (LineBreaks.AllowsCut(last, c))
                    (atCut, lookAtCut) = (line, look);
            }

            while (look + 1 < looks.Length && looks[look + 1].Start <= glyph.Character)
                look++;

            line.Count++;
            if (c == '\n')
                return Add(line, looks[look]);

            end += AdvanceOf(glyph, looks[look]);
            if (LineBreaks.IsSpace(c))
                continue; // hangs over the end

            var visible = end - glyph.Kerning * EmOf(looks[look]);
            if (visible > width + Tolerance)
            {
                if (atBreak.Count == 0)
                {
                    (atBreak, lookAtBreak) = (atCut, lookAtCut);
                    _cutsWord = true;
                }

                if (atBreak.Count > 0)
                {
                    look = lookAtBreak;
                    return Add(atBreak, looks[look]);
                }
            }

            line.Width = visible;
            line.Size = Math.Max(line.Size, SizeOf(looks[look]));
        }

        return Add(line, looks[look]);
    }

    private int Add(TextLine line, in TextLook look)
    {
        if (line.Size == 0)
            line.Size = SizeOf(look);

        _lines.Add() = line;
        return line.First + line.Count;
    }

    private void DropLinesBelow(float height)
    {
        var bottom = 0f;
        for (var i = 0; i < _lines.Count; i++)
        {
            if (i > 0 && bottom + _lines[i].Size > height + Tolerance)
            {
                _lines.Count = i;
                Size = Size with { Y = bottom - _lines[i - 1].Size * (Spacing - 1) };
                return;
            }

            bottom += _lines[i].Size * Spacing;
        }
    }
}
