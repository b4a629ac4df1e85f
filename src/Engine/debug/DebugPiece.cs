namespace Engine;

/// <summary>A coloured rectangle with a text on it: all that the debug GUI is made of. Pixels, origin top left.</summary>
internal sealed class DebugPiece
{
    private readonly UiRect _rect, _textRect;
    private readonly Picture _face;
    private Label _label;

    public DebugPiece(Node canvas)
    {
        _rect = NewRect("DebugPiece", canvas);
        _face = _rect.Node.Add<Picture>();
        _rect.Node.Add<AreaMask>();
        _textRect = NewRect("DebugText", _rect.Node);
        _label = NewLabel();
    }

    /// <summary>All of it, which is what a control is known by from one frame to the next.</summary>
    public Rect Area { get; private set; }

    /// <summary>What its window or scroll view leaves of it.</summary>
    public Rect Visible { get; private set; }

    /// <summary>The scroll view that it lies in; 0 = none.</summary>
    public int Scroll { get; set; }

    public string Text => _label.Text;

    public static Rect Overlap(Rect a, Rect b)
    {
        var (left, top) = (Math.Max(a.X, b.X), Math.Max(a.Y, b.Y));
        var right = Math.Min(a.X + a.Width, b.X + b.Width);
        var bottom = Math.Min(a.Y + a.Height, b.Y + b.Height);
        return new Rect(left, top, Math.Max(right - left, 0), Math.Max(bottom - top, 0));
    }

    public bool Takes(Vector2 point) => _face.TakesPointer
        && point.X >= Visible.X && point.X < Visible.X + Visible.Width
        && point.Y >= Visible.Y && point.Y < Visible.Y + Visible.Height;

    public void Write(string text, TextStyle style, Color color, TextEdit? edit = null)
    {
        if (edit is not null)
        {
            _label.ShowCaret(edit.From, edit.To, shows: true);
        }
        else if (_label.IsEdited)
        {
            // A label that has had a caret aligns and scrolls as a field for good.
            _label.DestroyNow();
            _label = NewLabel();
        }

        _label.Text = text;
        _label.Color = color;
        var now = _label.Style;
        if (now.Size != style.Size || now.Align != style.Align || now.Wrap != style.Wrap || now.CutBelow != style.CutBelow)
            _label.Style = style;
    }

    public float TextHeightAt(float width)
    {
        _textRect.SetWidth(width);
        return _label.PreferredAlong(1);
    }

    public void Show(Rect area, Rect text, Rect clip, Color face, bool takesPointer)
    {
        Area = area;
        Visible = Overlap(area, clip);
        _rect.Node.Active = true;
        _rect.Place = new Vector2(Visible.X, -Visible.Y);
        _rect.Extra = new Vector2(Visible.Width, Visible.Height);
        _textRect.Place = new Vector2(text.X - Visible.X, Visible.Y - text.Y);
        _textRect.Extra = new Vector2(text.Width, text.Height);
        _face.Color = face;
        _face.TakesPointer = takesPointer;
    }

    public void Hide() => _rect.Node.Active = false;

    private static UiRect NewRect(string name, Node parent)
    {
        var rect = new Node(name, parent).Add<UiRect>();
        rect.AnchorLow = rect.AnchorHigh = rect.Pivot = new Vector2(0, 1);
        return rect;
    }

    private Label NewLabel()
    {
        var label = _textRect.Node.Add<Label>();
        label.TakesPointer = false;
        return label;
    }
}
