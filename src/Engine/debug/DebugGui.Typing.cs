namespace Engine;

public static partial class DebugGui
{
    private static int _fieldCount;

    /// <summary>The text field that has the keys. A press anywhere else takes them away.</summary>
    public static TextEdit? Focused { get; private set; }

    /// <summary>Fields are counted from 1 through the frame; 0 while nothing can be drawn.</summary>
    public static int NextFieldId => _isDrawing ? _fieldCount + 1 : 0;

    /// <summary>One line to type into. Returns the text that it has now.</summary>
    public static string TextField(string text, float width = 0)
    {
        var piece = NextPiece();
        var id = ++_fieldCount;
        var area = Take(WidthFor(text, width), LineHeight);
        if (DebugPointer.WentDown && DebugPointer.Holds(ToPixels(area)))
            Focused = new TextEdit(id, text);
        else if (DebugPointer.WentDown && Focused?.Id == id)
            Focused = null;

        var edit = Focused?.Id == id ? Focused : null;
        text = edit?.ReadKeys(text) ?? text;
        piece.Write(text, Style(TextAlign.Left), Color, edit);
        Show(piece, area, BoxFace, takesPointer: true);
        return text;
    }
}
