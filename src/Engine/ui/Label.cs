namespace Engine;

public enum TextAlign { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }

public struct TextStyle
{
    /// <summary>Null: the first default font.</summary>
    public Font? Font;

    /// <summary>From the font's ascent to its descent.</summary>
    public int Size;

    /// <summary>Between these <see cref="BestFit"/> chooses.</summary>
    public int MinSize, MaxSize;

    /// <summary>From line to line, as a share of the size; 0 is 1.</summary>
    public float LineSpacing;
    public TextAlign Align;

    /// <summary>Lines end at the rectangle's width.</summary>
    public bool Wrap;

    /// <summary>Lines that do not fit into the height are left out, but for the first.</summary>
    public bool CutBelow;

    /// <summary>The largest size at which the text fits into the rectangle.</summary>
    public bool BestFit;

    /// <summary>Understands the tags b, i, size and color.</summary>
    public bool Rich;
}

/// <summary>Shows a text.</summary>
public partial class Label : UiShape
{
    private readonly TextLayout _layout = new();
    private string _text = "";
    private TextStyle _style = new() { Size = 24, LineSpacing = 1, Wrap = true };
    private bool _isTextNew = true, _isAreaNew = true;
    private float _pixelsPerUnit = 1;
    private int _seenGeneration;
    private (float, Color) _seenOutline;

    /// <summary>The width of a rim around the letters, for texts on a restless ground.</summary>
    public float Outline;
    public Color OutlineColor = Color.Black;

    /// <summary>Its glyphs are those of its size at scale 1, stretched: for short texts that pop up and go.</summary>
    public bool KeepsGlyphs;

    [Stored]
    public virtual string Text
    {
        get => _text;
        set
        {
            value ??= "";
            if (value == _text || IsDestroyed)
                return;

            _text = value;
            MarkTextNew();
        }
    }

    [Stored]
    public TextStyle Style
    {
        get => _style;
        set
        {
            if (IsDestroyed)
                return;

            // A language without a font of its own keeps the last one.
            value.Font = value.Font.OrNull() ?? _style.Font;
            _style = value;
            MarkTextNew();
        }
    }

    /// <summary>The width of the text without wrapping, and its height in the rectangle as wide as it is.</summary>
    public Vector2 PreferredSize => new(PreferredAlong(0), PreferredAlong(1));

    internal override Texture Texture => GlyphAtlas.Texture;

    internal override bool KeepsToPixels => true;

    internal override bool IgnoresScale => KeepsGlyphs;

    internal float PreferredAlong(int axis)
    {
        ReadText();
        _isAreaNew = true; // the lines are cut for another purpose here
        _layout.Fit(_style with { Wrap = _style.Wrap && axis == 1, BestFit = false, CutBelow = false }, new Vector2(Area.Width, 0));
        return _layout.Size[axis];
    }

    internal override void Resized()
    {
        _isAreaNew = true;
        MarkDirty();
        if (_style.Wrap)
            Layouts.Mark(Node.Get<UiRect>()); // a narrower text is taller
    }

    internal override bool Check(float pixelsPerUnit, bool isMoving)
    {
        // Glyphs are drawn for the size on the screen; while that changes, those at hand are stretched.
        // On its way it takes powers of two only, or a swelling text would fill the atlas.
        var change = pixelsPerUnit / _pixelsPerUnit;
        if (pixelsPerUnit > 0 && (isMoving && !KeepsGlyphs ? change is < 0.6f or > 1.5f : change is < 0.998f or > 1.002f))
        {
            _pixelsPerUnit = isMoving && !KeepsGlyphs ? MathF.Pow(2, MathF.Round(MathF.Log2(pixelsPerUnit))) : pixelsPerUnit;
            MarkDirty();
        }

        if (_seenGeneration != GlyphAtlas.Generation || _seenOutline != (Outline, OutlineColor))
            MarkDirty();

        return _text.Length > 0 || IsEdited;
    }

    protected override void Build(UiMesh mesh)
    {
        _seenGeneration = GlyphAtlas.Generation;
        _seenOutline = (Outline, OutlineColor);
        var area = Area;
        FitInto(area);

        if (IsEdited)
            ScrollToCaret(area);

        mesh.Reserve((Outline > 0 ? 2 : 1) * _layout.Glyphs.Length);
        var top = TopOf(area);
        foreach (ref readonly var line in _layout.Lines)
        {
            var start = StartOf(line, area);
            if (IsEdited)
                AddSelection(mesh, line, area, new Vector2(start, top));

            // All rims first, or each would cut into the letter before it.
            var pen = new Vector2(start, top - line.Size * _layout.Ascent);
            if (Outline > 0)
                AddLine(mesh, line, pen, Outline);

            AddLine(mesh, line, pen, rim: 0);
            top -= line.Size * _layout.Spacing;
        }

        if (IsEdited)
            AddCaret(mesh, area);
    }

    private float TopOf(Rect area)
    {
        var room = area.Height - _layout.Size.Y;
        return area.Y + area.Height + _scroll.Y - (IsEdited ? Math.Max(0, room) : room) * ((int)_style.Align / 3) / 2;
    }

    private float StartOf(in TextLine line, Rect area)
    {
        var room = area.Width - line.Width;
        return area.X - _scroll.X + (IsEdited ? Math.Max(0, room) : room) * ((int)_style.Align % 3) / 2;
    }

    private void AddLine(UiMesh mesh, in TextLine line, Vector2 pen, float rim)
    {
        const float FinePlacesUpTo = 32; // pixels; a quarter of one shows between small letters only

        var looks = _layout.Looks;
        var look = 0;
        var color = Vertex.Pack(rim > 0 ? OutlineColor with { A = OutlineColor.A * Color.A } : Color);
        foreach (ref readonly var glyph in _layout.Glyphs.Slice(line.First, line.Count))
        {
            while (look + 1 < looks.Length && looks[look + 1].Start <= glyph.Character)
                look++;

            var em = _layout.EmOf(looks[look]);
            if (glyph.Number != 0)
            {
                var pixel = (pen + glyph.Offset * em) * _pixelsPerUnit;
                var steps = em * _pixelsPerUnit <= FinePlacesUpTo && !KeepsGlyphs ? 4 : 1;
                var place = (int)MathF.Round(pixel.X * steps);
                var column = MathF.Floor((float)place / steps);
                var quarters = place - (int)column * steps;

                var drawn = GlyphAtlas.Get(glyph, looks[look], em * _pixelsPerUnit, quarters, rim * _pixelsPerUnit, out var stretch);
                var origin = new Vector2(column, MathF.Round(pixel.Y));
                if (!drawn.IsEmpty)
                {
                    var (low, high) = (origin + drawn.Low * stretch, origin + drawn.High * stretch);
                    var ownColor = rim == 0 && looks[look].Color is { } own ? Vertex.Pack(own with { A = own.A * Color.A }) : color;
                    AddQuad(mesh, low / _pixelsPerUnit, high / _pixelsPerUnit, drawn.UvLow, drawn.UvHigh, ownColor);
                }
            }

            pen.X += _layout.AdvanceOf(glyph, looks[look]);
        }
    }

    private void MarkTextNew()
    {
        _isTextNew = true;
        MarkDirty();
        Layouts.Mark(Node.Get<UiRect>());
    }

    private void FitInto(Rect area)
    {
        ReadText();
        if (!_isAreaNew)
            return;

        _isAreaNew = false;
        _layout.Fit(_style, new Vector2(area.Width, area.Height));
    }

    private void ReadText()
    {
        if (!_isTextNew)
            return;

        _isTextNew = false;
        _isAreaNew = true;
        _layout.SetText(_text, _style);
    }
}
