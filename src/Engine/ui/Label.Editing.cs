/*
 * Turns points into character positions and back for an edited text, scrolls it, and draws
 * selection and caret. ShowCaret stores the caret and marks the label dirty; on the next Build,
 * ScrollToCaret runs before the lines are placed, since TopOf and StartOf read the scroll it sets.
 * CharacterAt and PlaceOf walk the same lines from the top down, with Y growing upwards.
 */
namespace Engine;

// A text in an input field: it shows caret and selection, follows the caret, and ends at its rectangle.
public partial class Label
{
    private const float CaretWidth = 2;

    private Vector2 _scroll; // right and down
    private (int From, int To, bool Shows) _caret;

    internal bool IsEdited { get; private set; }

    /// <summary>The caret stands before the character <paramref name="to"/>; what lies between the two is selected.</summary>
    internal void ShowCaret(int from, int to, bool shows)
    {
        // The first call goes through even with a caret equal to the default, because IsEdited
        // itself changes scrolling and clipping.
        if (IsEdited && _caret == (from, to, shows))
            return;

        IsEdited = true;
        _caret = (from, to, shows);
        MarkDirty();
    }

    /// <summary>The text ends here, and shows itself from its beginning.</summary>
    internal void HideCaret() => ShowCaret(0, 0, false);

    /// <summary>From one line to the next.</summary>
    internal float LineStep => _layout.FontSize * _layout.Spacing;

    /// <summary>The place between two characters that is nearest to a point of the node's own space.</summary>
    internal int CharacterAt(Vector2 point)
    {
        var area = Area;
        // Measuring a preferred size cuts the lines for another purpose, so they are fitted again
        // before anything reads them.
        FitInto(area);
        var top = TopOf(area);
        var lines = _layout.Lines;
        for (var i = 0; i < lines.Length; i++)
        {
            top -= lines[i].Size * _layout.Spacing;
            // A point above the text falls to the first line, one below it to the last.
            if (point.Y >= top || i == lines.Length - 1)
                return CharacterIn(lines[i], point.X - StartOf(lines[i], area));
        }

        return 0;
    }

    /// <summary>The middle of the caret before a character, in the node's own space.</summary>
    internal Vector2 PlaceOf(int character)
    {
        var area = Area;
        FitInto(area);
        var top = TopOf(area);
        var lines = _layout.Lines;
        for (var i = 0; ; i++)
        {
            // The last line takes whatever no earlier line took, including the place behind the
            // final character.
            if (i == lines.Length - 1 || character < FirstCharacterOf(lines[i + 1]))
                return new Vector2(StartOf(lines[i], area) + WidthUpTo(lines[i], character), top - lines[i].Size / 2);

            top -= lines[i].Size * _layout.Spacing;
        }
    }

    /// <summary>
    /// Glyph and character indices differ. A line without glyphs at the very end gives the text's
    /// length.
    /// </summary>
    private int FirstCharacterOf(in TextLine line) =>
        line.First < _layout.Glyphs.Length ? _layout.Glyphs[line.First].Character : _layout.Characters.Length;

    /// <summary>
    /// A character before the line gives 0, one behind it the full width; AddSelection relies on
    /// both.
    /// </summary>
    private float WidthUpTo(in TextLine line, int character)
    {
        var width = 0f;
        foreach (ref readonly var glyph in _layout.Glyphs.Slice(line.First, line.Count))
        {
            if (glyph.Character >= character)
                break;

            width += _layout.AdvanceOf(glyph, default);
        }

        return width;
    }

    private int CharacterIn(in TextLine line, float place)
    {
        var glyphs = _layout.Glyphs.Slice(line.First, line.Count);
        foreach (ref readonly var glyph in glyphs)
        {
            var advance = _layout.AdvanceOf(glyph, default);
            // The middle of a glyph divides its two sides: with advances of 10, place 12 leaves 2
            // after the first glyph and picks the second. A line break stops the search, so the
            // caret stays on this line.
            if (place < advance / 2 || _layout.Characters[glyph.Character] == '\n')
                return glyph.Character;

            place -= advance;
        }

        var end = line.First + line.Count;
        return end < _layout.Glyphs.Length ? _layout.Glyphs[end].Character : _layout.Characters.Length;
    }

    private void ScrollToCaret(Rect area)
    {
        // How far the text, with a caret at its end, reaches beyond the area; zero where it fits.
        var room = Vector2.Max(Vector2.Zero, _layout.Size + new Vector2(CaretWidth, 0) - new Vector2(area.Width, area.Height));
        // Shortened text pulls the scroll back first, as PlaceOf below already includes it.
        _scroll = Vector2.Min(_scroll, room);

        var caret = PlaceOf(_caret.To);
        var half = _layout.FontSize / 2;
        // Moves just far enough to show the caret: at 120 in an area from 0 to 100 it adds 120 + 2
        // - 100 = 22.
        _scroll.X += Math.Min(0, caret.X - area.X) + Math.Max(0, caret.X + CaretWidth - area.X - area.Width);
        _scroll.Y += Math.Max(0, area.Y - caret.Y + half) - Math.Max(0, caret.Y + half - area.Y - area.Height);
        _scroll = Vector2.Clamp(_scroll, Vector2.Zero, room);
    }

    private void AddSelection(UiMesh mesh, in TextLine line, Rect area, Vector2 start)
    {
        var (from, to) = (Math.Min(_caret.From, _caret.To), Math.Max(_caret.From, _caret.To));
        var low = start.X + WidthUpTo(line, from);
        var high = start.X + WidthUpTo(line, to);
        // Lines outside the selection, and an empty selection, give equal ends and draw nothing.
        if (high > low)
            AddPlain(mesh, new Vector2(low, start.Y - line.Size), new Vector2(high, start.Y), Color with { A = Color.A * 0.3f });
    }

    private void AddCaret(UiMesh mesh, Rect area)
    {
        if (!_caret.Shows)
            return;

        var place = PlaceOf(_caret.To);
        var half = _layout.FontSize / 2;
        AddPlain(mesh, place - new Vector2(0, half), place + new Vector2(CaretWidth, half), Color);
    }

    /// <summary>
    /// Both corners use one texture point, so clipping leaves it unchanged.
    /// </summary>
    private void AddPlain(UiMesh mesh, Vector2 low, Vector2 high, Color color) =>
        AddQuad(mesh, low, high, GlyphAtlas.White, GlyphAtlas.White, Vertex.Pack(color));

    private void AddQuad(UiMesh mesh, Vector2 low, Vector2 high, Vector2 uvLow, Vector2 uvHigh, uint color)
    {
        if (IsEdited)
        {
            var area = Area;
            var size = high - low;
            // The visible part as shares of the quad: from 90 to 110 with the edge at 100, the
            // upper share is 0.5, and the texture is cut by the same half.
            var from = Vector2.Max(Vector2.Zero, (new Vector2(area.X, area.Y) - low) / size);
            var to = Vector2.Min(Vector2.One, (new Vector2(area.X + area.Width, area.Y + area.Height) - low) / size);
            if (from.X >= to.X || from.Y >= to.Y)
                return;

            (low, high) = (low + size * from, low + size * to);
            (uvLow, uvHigh) = (uvLow + (uvHigh - uvLow) * from, uvLow + (uvHigh - uvLow) * to);
        }

        mesh.AddQuad(low, high, uvLow, uvHigh, color);
    }
}
