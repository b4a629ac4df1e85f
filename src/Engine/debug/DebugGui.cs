namespace Engine;

/// <summary>
/// Controls for tools, asked for anew in every frame inside <see cref="IDebugGui.DrawDebugGui"/>: a button is a call
/// that tells whether it was clicked. They lie over all else. Places count from the upper left corner, y downwards.
/// Each call dresses the next of some ordinary interface elements (<see cref="DebugCanvas"/>), so what looks as it did
/// in the frame before is not built again. Windows, scroll views and controls take the pointer; a label or box that
/// stands alone lets it through. Texts show as they are, tags too.
/// </summary>
public static partial class DebugGui
{
    private const int DefaultFontSize = 13;

    private static readonly Color
        BoxFace = new(0, 0, 0, 0.65f),
        ButtonFace = new(0.27f, 0.29f, 0.33f, 0.95f),
        ButtonOver = new(0.36f, 0.38f, 0.43f, 0.95f),
        ButtonHeld = new(0.16f, 0.17f, 0.2f, 0.95f);

    private static bool _isDrawing;

    /// <summary>From the places given here to pixels. It may move and scale, not turn.</summary>
    public static Matrix3x2 Matrix = Matrix3x2.Identity;

    /// <summary>Of the texts that follow.</summary>
    public static Color Color = Color.White;
    public static int FontSize = DefaultFontSize;

    /// <summary>Of the text in labels and boxes.</summary>
    public static TextAlign Align = TextAlign.Left;

    /// <summary>Takes as many lines as it needs.</summary>
    public static void Label(string text, float width = 0)
    {
        var piece = NextPiece();
        width = WidthFor(text, width);
        piece.Write(text, Style(Align) with { Wrap = true }, Color);
        var height = piece.TextHeightAt((width - 2 * Padding) * Scale) / Scale;
        Show(piece, Take(width, height + 2 * Padding), Color.Clear, takesPointer: false);
    }

    /// <summary>A text on a dark ground, cut off at its edges.</summary>
    public static void Box(string text, float width = 0)
    {
        var piece = NextPiece();
        piece.Write(text, Style(Align), Color);
        Show(piece, Take(WidthFor(text, width), LineHeight), BoxFace, takesPointer: false);
    }

    /// <summary>True in the frame in which the pointer is lifted where it went down.</summary>
    public static bool Button(string text, float width = 0)
    {
        var piece = NextPiece();
        piece.Write(text, Style(TextAlign.Center), Color);
        return ShowButton(piece, Take(WidthFor(text, width), LineHeight));
    }

    /// <summary>Returns the state that it has now.</summary>
    public static bool Toggle(string text, bool on, float width = 0)
    {
        var piece = NextPiece();
        var area = Take(WidthFor(text, width, extra: LineHeight), LineHeight);
        piece.Write(text, Style(TextAlign.Left), Color);
        on ^= ShowButton(piece, area, indent: area.Height - Padding);

        var side = area.Height - 3 * Padding;
        Fill(new Rect(area.X + 1.5f * Padding, area.Y + 1.5f * Padding, side, side), on ? Color : BoxFace);
        return on;
    }

    /// <summary>Whatever the one before has left behind, also by failing halfway, each component begins clean.</summary>
    internal static void Draw(IDebugGui component)
    {
        Matrix = Matrix3x2.Identity;
        Color = Color.White;
        FontSize = DefaultFontSize;
        Align = TextAlign.Left;
        BeginLayout();

        _isDrawing = true;
        try
        {
            component.DrawDebugGui();
        }
        finally
        {
            _isDrawing = false;
        }
    }

    /// <summary>Once a frame, before the interface is laid out.</summary>
    internal static void Frame(Phase<IDebugGui> components)
    {
        DebugPointer.Read();
        _scrollCount = _fieldCount = 0;
        components.Run();
        DebugCanvas.PutAwayUnused();
        if (Focused?.Id > _fieldCount)
            Focused = null;
    }

    internal static void Reset()
    {
        DebugCanvas.Reset();
        DebugPointer.Reset();
        ContentHeights.Clear();
        Focused = null;
    }

    private static DebugPiece NextPiece() =>
        _isDrawing ? DebugCanvas.Next() : throw new InvalidOperationException("The debug GUI draws inside DrawDebugGui only");

    private static TextStyle Style(TextAlign align) =>
        new() { Size = Math.Max(1, (int)MathF.Round(FontSize * Scale)), Align = align, CutBelow = true };

    private static bool ShowButton(DebugPiece piece, Rect area, float indent = 0)
    {
        var pixels = ToPixels(area);
        var face = DebugPointer.Holds(pixels) ? ButtonHeld : DebugPointer.IsOver(pixels) ? ButtonOver : ButtonFace;
        Show(piece, area, face, takesPointer: true, indent);
        return DebugPointer.HasClicked(pixels);
    }

    private static void Fill(Rect area, Color face, bool takesPointer = false)
    {
        var piece = NextPiece();
        piece.Write("", Style(Align), Color);
        Show(piece, area, face, takesPointer);
    }

    private static void Show(DebugPiece piece, Rect area, Color face, bool takesPointer, float indent = 0)
    {
        var text = new Rect(area.X + Padding + indent, area.Y + Padding, area.Width - 2 * Padding - indent, area.Height - 2 * Padding);
        piece.Show(ToPixels(area), ToPixels(text), _flow.Clip, face, takesPointer);
        piece.Scroll = _flow.Scroll;
    }
}
