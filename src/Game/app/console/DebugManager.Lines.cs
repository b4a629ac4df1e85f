/*
 * Lays out the debug overlay as a column of lines, with a position that the drawing calls share.
 * infoY is the top of the next line and curLineX the left edge of the next button, so InitLine has
 * to come before each drawing of the overlay. PrintLine draws and then moves down, whereas
 * PrintButton and PrintSwitch move down first and draw on the line just opened. AddButton and
 * AddSwitch go on in whatever line is last.
 */
using System.Globalization;
using System.Text;

namespace Meridel;

// What the overlay is drawn with: lines from the top of the screen downwards, and buttons beside them. In pixels.
// A text that comes without arguments is never taken for a format.
public sealed partial class DebugManager
{
    private const float SmallestScale = 0.5f, LargestScale = 3;
    private const float UnscaledHeight = 768; // of the screen

    private readonly StringBuilder szLine = new();
    private int infoY;      // top of the next line
    private float curLineX; // of the next button on the last line
    private float _scale = 1;

    public float fScale
    {
        get => _scale;
        set => _scale = Math.Clamp(value, SmallestScale, LargestScale);
    }

    private int lineH => (int)(28 * _scale);
    private float boxW => 28 * _scale;
    private float boxH => 27 * _scale;
    private float boxX => 150 * _scale;
    private float wordW => 10 * _scale;

    public void InitLine()
    {
        infoY = 0;
        curLineX = boxX;
    }

    public void PrintLine(string format)
    {
        DrawBox(0, infoY, format);
        infoY += lineH;
    }

    public void PrintLine(string format, object? arg) => PrintLine(Format(format, arg));
    public void PrintLine(string format, params object?[] args) => PrintLine(Format(format, args));

    /// <summary>
    /// Takes unscaled units and leaves infoY alone: at scale 2 the point (100, 50) lands on pixel
    /// (200, 100).
    /// </summary>
    public void PrintInfo(float x, float y, string format) => DrawBox(x * _scale, y * _scale, format);
    public void PrintInfo(float x, float y, string format, object? arg) => PrintInfo(x, y, Format(format, arg));
    public void PrintInfo(float x, float y, string format, params object?[] args) => PrintInfo(x, y, Format(format, args));

    /// <summary>Begins a new line.</summary>
    public bool PrintButton(string format)
    {
        BeginButtonLine();
        return AddButton(format);
    }

    public bool PrintButton(string format, object? arg) => PrintButton(Format(format, arg));
    public bool PrintButton(string format, params object?[] args) => PrintButton(Format(format, args));

    /// <summary>Goes on in the last line.</summary>
    public bool AddButton(string format)
    {
        // At scale 1, "Save" is 28 + 4 * 10 = 68 wide; begun at 150, it puts the next button at
        // 228. This needs a line above it: right after InitLine the button would stand at -28.
        var area = PlaceElement(curLineX, infoY - lineH, format);
        curLineX = area.X + area.Width + 10 * _scale;
        return DebugGui.Button(format);
    }

    public bool AddButton(string format, object? arg) => AddButton(Format(format, arg));
    public bool AddButton(string format, params object?[] args) => AddButton(Format(format, args));

    public void PrintSwitch(string format, ref bool bSwitch)
    {
        BeginButtonLine();
        AddSwitch(format, ref bSwitch);
    }

    /// <summary>
    /// The colour shows the state before the press; the changed one appears at the next drawing.
    /// </summary>
    public void AddSwitch(string format, ref bool bSwitch) => bSwitch ^= AddColoredButton(format, bSwitch ? Color.White : Gray);

    /// <summary>
    /// A screen 1080 high gives about 1.41; below 768 it stays 1, and from 2304 on the setter holds
    /// it at 3.
    /// </summary>
    private void InitGuiParam() => fScale = Math.Max(App.ScreenSize.Y / UnscaledHeight, 1);

    private void BeginButtonLine()
    {
        infoY += lineH;
        curLineX = boxX;
    }

    private bool AddColoredButton(string text, Color color)
    {
        DebugGui.Color = color;
        var isPressed = AddButton(text);
        DebugGui.Color = Color.White;
        return isPressed;
    }

    private void DrawBox(float x, float y, string text)
    {
        PlaceElement(x, y, text);
        DebugGui.Box(" " + text);
    }

    private Rect PlaceElement(float x, float y, string text)
    {
        var area = new Rect(x, y, boxW + text.Length * wordW, boxH);
        DebugGui.Place(area);
        return area;
    }

    /// <summary>
    /// One builder serves all texts, so the result is taken out as a string before the next call
    /// clears it.
    /// </summary>
    private string Format(string format, params ReadOnlySpan<object?> args) =>
        szLine.Clear().AppendFormat(CultureInfo.InvariantCulture, format, args).ToString();
}
