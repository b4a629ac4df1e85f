namespace Engine;

// Controls flow downwards, in a row to the right. Windows and scroll views have a flow of their own.
public static partial class DebugGui
{
    private const float Padding = 3, Gap = 3, WindowPadding = 6;
    private const float ThumbWidth = 3, WheelStep = 24;

    private static readonly Color
        WindowFace = new(0.08f, 0.09f, 0.11f, 0.9f),
        TitleFace = new(0.17f, 0.24f, 0.36f),
        ScrollFace = new(0, 0, 0, 0.25f),
        ThumbFace = new(1, 1, 1, 0.5f);

    private static readonly Stack<Flow> Around = new();

    // A scroll view learns how far it can go at its end, and uses that in the next frame.
    private static readonly Dictionary<(int Window, int Scroll), float> ContentHeights = [];

    private static Flow _flow;
    private static Rect? _placed;
    private static int _scrollCount;

    private struct Flow
    {
        public Rect Area;
        public Rect Clip;       // pixels
        public Vector2 Next;    // the upper left corner of the next control
        public float? RowHeight; // none outside a row
        public int Window;
        public int Scroll;      // counted through the frame; 0 = in none
        public float Scrolled;
    }

    private static float Scale => Matrix.M11;

    private static float LineHeight => FontSize + 2 * Padding;

    /// <summary>Of the next control, which then takes no room in the flow.</summary>
    public static void Place(Rect area) => _placed = area;

    public static void BeginRow() => _flow.RowHeight ??= 0;

    public static void EndRow()
    {
        if (_flow.RowHeight is not { } height)
            return;

        _flow.RowHeight = null;
        _flow.Next = new Vector2(_flow.Area.X, _flow.Next.Y + height + Gap);
    }

    /// <summary>A view that the wheel and a drag move up and down. Without a width it is as wide as the flow.</summary>
    public static void BeginScroll(ref Vector2 position, Vector2 size)
    {
        var view = Take(size.X > 0 ? size.X : _flow.Area.Width, size.Y);
        Enter(view, new Rect(view.X, view.Y, view.Width - ThumbWidth - Gap, view.Height));
        _flow.Scroll = ++_scrollCount;
        Fill(view, ScrollFace, takesPointer: true);

        var moved = DebugPointer.DragOn(_flow.Scroll) / Scale + DebugPointer.WheelOn(_flow.Scroll) * WheelStep;
        var range = ContentHeights.GetValueOrDefault((_flow.Window, _flow.Scroll), float.PositiveInfinity) - view.Height;
        position.Y = Math.Clamp(position.Y - moved, 0, Math.Max(range, 0));
        _flow.Scrolled = position.Y;
        _flow.Next.Y -= position.Y;
    }

    public static void EndScroll()
    {
        if (_flow.Scroll == 0)
            throw new InvalidOperationException("No scroll view has begun");

        EndRow();
        var view = _flow.Area;
        var height = _flow.Next.Y - Gap + _flow.Scrolled - view.Y;
        ContentHeights[(_flow.Window, _flow.Scroll)] = height;
        if (height > view.Height)
        {
            var share = view.Height / height;
            Fill(new Rect(view.X + view.Width + Gap, view.Y + _flow.Scrolled * share, ThumbWidth, view.Height * share), ThumbFace);
        }

        _flow = Around.Pop();
    }

    /// <summary>What the content draws flows below the title, and ends at the window's edges.</summary>
    public static void Window(int id, Rect area, string title, Action content)
    {
        var depth = Around.Count;
        var top = LineHeight + Gap;
        Enter(area, new Rect(area.X + WindowPadding, area.Y + top, area.Width - 2 * WindowPadding, area.Height - top));
        _flow.Window = id;
        _flow.Scroll = 0;
        Fill(area, WindowFace, takesPointer: true);

        var bar = NextPiece();
        bar.Write(title, Style(TextAlign.Center), Color.White);
        Show(bar, area with { Height = LineHeight }, TitleFace, takesPointer: false);

        content();
        while (Around.Count > depth)
            _flow = Around.Pop();
    }

    private static void BeginLayout()
    {
        var screen = new Rect(0, 0, App.ScreenSize.X, App.ScreenSize.Y);
        Around.Clear();
        _flow = new Flow { Area = screen, Clip = screen };
        _placed = null;
    }

    private static void Enter(Rect edges, Rect inside)
    {
        Around.Push(_flow);
        _flow.Clip = DebugPiece.Overlap(_flow.Clip, ToPixels(edges));
        _flow.Area = inside;
        _flow.Next = new Vector2(inside.X, inside.Y);
        _flow.RowHeight = null;
    }

    /// <summary>Without a width of its own a control fills the flow, and in a row is as wide as its text.</summary>
    private static float WidthFor(string text, float width, float extra = 0)
    {
        if (_placed is { } placed)
            return placed.Width;

        if (width > 0)
            return width;

        if (_flow.RowHeight is null)
            return _flow.Area.Width;

        return Typography.Width(text, Style(Align)) / Scale + 4 * Padding + extra;
    }

    private static Rect Take(float width, float height)
    {
        if (_placed is { } placed)
        {
            _placed = null;
            return placed;
        }

        var area = new Rect(_flow.Next.X, _flow.Next.Y, width, height);
        if (_flow.RowHeight is { } rowHeight)
        {
            _flow.RowHeight = Math.Max(rowHeight, height);
            _flow.Next.X += width + Gap;
        }
        else
        {
            _flow.Next.Y += height + Gap;
        }

        return area;
    }

    private static Rect ToPixels(Rect area)
    {
        var corner = Vector2.Transform(new Vector2(area.X, area.Y), Matrix);
        return new Rect(corner.X, corner.Y, area.Width * Scale, area.Height * Scale);
    }
}
