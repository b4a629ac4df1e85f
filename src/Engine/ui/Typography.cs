namespace Engine;

public static class Typography
{
    public static float Width(string text, in TextStyle style) => throw null!;
    /// <summary>Logical text to joined text in display order.</summary>
    public static string ShapeArabic(string text, bool marks, bool hinduDigits) => throw null!;
}
