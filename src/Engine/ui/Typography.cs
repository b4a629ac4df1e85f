namespace Engine;

/// <summary>Measures texts and prepares Arabic ones.</summary>
public static class Typography
{
    private static readonly TextLayout Layout = new();

    /// <summary>Of the widest line, without wrapping.</summary>
    public static float Width(string text, in TextStyle style)
    {
        Layout.SetText(text, style);
        Layout.Fit(style with { Wrap = false, BestFit = false, CutBelow = false }, Vector2.Zero);
        return Layout.Size.X;
    }

    /// <summary>Logical text to joined text in display order.</summary>
    public static string ShapeArabic(string text, bool marks, bool hinduDigits) => ArabicShaper.Shape(text, marks, hinduDigits);

    /// <summary>The text has joined Arabic letters, and so is in display order.</summary>
    public static bool IsShapedArabic(string text) => ArabicShaper.IsShaped(text);
}
