using System.Globalization;

namespace Meridel;

/// <summary>The controls of the console's windows, and the virtual screen that these are laid out on.</summary>
public static class GUITool
{
    private static readonly Color OnColor = new(0, 1, 1);

    private static float _guiScaleFactor = -1;
    private static float _buttonWidth;

    public static readonly Vector2 NativeResoultion = new(480, 320);

    public static float buttonWidth => _buttonWidth;

    private static bool IsCommandHeld =>
        Input.Held(Key.LeftControl) || Input.Held(Key.RightControl) || Input.Held(Key.LeftSuper) || Input.Held(Key.RightSuper);

    /// <summary>What follows is drawn on the virtual screen, as large as that fits into the middle of the real one.</summary>
    public static void BeginUIResizing()
    {
        var scales = App.ScreenSize / NativeResoultion;
        _guiScaleFactor = Math.Min(scales.X, scales.Y);
        _buttonWidth = NativeResoultion.X * 3 / 11;

        var offset = (App.ScreenSize - NativeResoultion * _guiScaleFactor) / 2;
        DebugGui.Matrix = Matrix3x2.CreateScale(_guiScaleFactor) * Matrix3x2.CreateTranslation(offset) * DebugGui.Matrix;
    }

    public static void Text(string text) => DebugGui.Label(text);

    public static void Text(string text, params object?[] args) => Text(string.Format(CultureInfo.InvariantCulture, text, args));

    public static bool Button(string text) => Button(text, _buttonWidth);

    public static bool Button(string text, float width) => DebugGui.Button(text, width);

    /// <summary>True when the flag has changed.</summary>
    public static bool Toogle(string text, ref bool flag, float width)
    {
        var before = flag;
        DebugGui.Color = flag ? OnColor : Color.White;
        flag = DebugGui.Toggle(text, flag, width);
        DebugGui.Color = Color.White;
        return flag != before;
    }

    /// <summary>A line to type, copy and paste in. Returns its text.</summary>
    public static string TextField(string value, float width = 0)
    {
        var id = DebugGui.NextFieldId;
        return id == 0 ? value : DebugGui.TextField(HandleCopyPaste(id) ?? value, width);
    }

    /// <summary>The field's new text when something was pasted, else none.</summary>
    public static string? HandleCopyPaste(int controlID)
    {
        if (DebugGui.Focused is not { } edit || edit.Id != controlID || !IsCommandHeld)
            return null;

        if (Input.Released(Key.V))
        {
            edit.Paste();
            return edit.Text;
        }

        if (Input.Released(Key.C))
            edit.Copy();
        else if (Input.Released(Key.A))
            edit.SelectAll();

        return null;
    }
}
