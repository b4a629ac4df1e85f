/*
 * Lays out the console once GUITool.BeginUIResizing has set up the virtual screen of 480 by 320.
 * DrawDebugGui calls DrawWindows or DrawMiniWindow, as isBigWindow says. The column of
 * __ModelWindow writes a page number to DebugOption.infoMode, and the switch in DrawWindows opens
 * the page with that number. Button and Text tint a single control, for the pages' content too.
 */
namespace Meridel;

// The console as windows on the virtual screen of GUITool: a column of page buttons, and the page beside it.
public sealed partial class DebugManager
{
    /// <summary>
    /// Window ids. The pages use their own number, 0 to 4, and the log's entries 800 + 1, so none
    /// meet. The column and the small window share 999, as only one of them is drawn in a pass.
    /// </summary>
    private const int ColumnWindow = 999, DetailsWindow = 800;
    private const int _maxShowModels = 7;          // page buttons at a time
    private const float ColumnShare = 0.3f, PageShare = 0.7f; // of a window's stored width

    private static readonly Vector2 ModelWindowRect = new(480, 320), EasyLogWindowRect = new(480, 120);
    private static readonly Vector2 NetWindowRect = new(480, 220), SystemWindowRect = new(480, 220), FightWindowRect = new(480, 220);

    private int _forceModelPage = _maxShowModels; // the page buttons end before this number

    private static string PageName => DebugOption.DebugInfoModeToString((DebugInfoMode)DebugOption.infoMode);

    private static float HalfButton => GUITool.buttonWidth / 2;

    private static Vector2 DebugHomeWindowRect => GUITool.NativeResoultion;
    private Vector2 LogWindowRect => _isShowSwitch ? GUITool.NativeResoultion : EasyLogWindowRect;

    public void __MiniWindow(int id) => DebugOption.isBigWindow |= Button("还原", Yellow, HalfButton);

    public void __ModelWindow(int id)
    {
        // A multiple of 7 past the last page: 7 for the 5 pages, 14 if there were 9. Both buttons
        // wrap round at the ends, so with 5 pages they change nothing.
        var last = _maxShowModels * (DebugOption.DebugInfoMax / _maxShowModels + 1);
        if (GUITool.Button("上翻"))
            _forceModelPage = _forceModelPage > _maxShowModels ? _forceModelPage - _maxShowModels : last;

        for (var page = _forceModelPage - _maxShowModels; page < _forceModelPage; page++)
        {
            var name = DebugOption.DebugInfoModeToString((DebugInfoMode)page);
            // Numbers past the last page have an empty name and get no button.
            if (name.Length > 0 && GUITool.Button(name))
                DebugOption.infoMode = page;
        }

        if (GUITool.Button("下翻"))
            _forceModelPage = _forceModelPage < last ? _forceModelPage + _maxShowModels : _maxShowModels;

        DebugGui.BeginRow();
        if (Button("最小化", Yellow, HalfButton))
        {
            DebugOption.isBigWindow = false;
            cmdPassPos = 0;
        }

        if (Button("关闭", Red, GUITool.buttonWidth * 0.45f))
        {
            // isBigWindow stays on, so a console opened again by the gesture starts with its
            // windows, on the home page.
            DebugOption.useHotKey = false;
            DebugOption.infoMode = (int)DebugInfoMode.DebugHome;
            cmdPassPos = 0;
        }

        DebugGui.EndRow();
    }

    private static bool Button(string text, Color color, float width)
    {
        DebugGui.Color = color;
        var isPressed = GUITool.Button(text, width);
        // Back to white, not to the colour before: the tint is for this control alone.
        DebugGui.Color = Color.White;
        return isPressed;
    }

    private static void Text(string text, Color color)
    {
        DebugGui.Color = color;
        GUITool.Text(text);
        DebugGui.Color = Color.White;
    }

    private void DrawMiniWindow()
    {
        var area = new Rect(0, ModelWindowRect.Y - 140, ModelWindowRect.X * ColumnShare - 50, 46);
        DebugGui.Window(ColumnWindow, area, PageName, () => __MiniWindow(ColumnWindow));
    }

    private void DrawWindows()
    {
        var column = new Rect(0, 0, ModelWindowRect.X * ColumnShare, ModelWindowRect.Y);
        DebugGui.Window(ColumnWindow, column, PageName, () => __ModelWindow(ColumnWindow));

        switch ((DebugInfoMode)DebugOption.infoMode)
        {
            case DebugInfoMode.DebugHome:
                DrawPage("常规项", DebugHomeWindowRect, DrawHomePage);
                break;
            case DebugInfoMode.Log:
                DrawPage("Log", LogWindowRect, DrawLogPage);
                DrawLogDetailsWindow();
                break;
            case DebugInfoMode.Net:
                DrawPage("Net", NetWindowRect, DrawNetPage);
                break;
            case DebugInfoMode.System:
                DrawPage("System", SystemWindowRect, DrawSystemPage);
                break;
            case DebugInfoMode.Fight:
                // DrawOverlay lists the units only while the windows are minimised, so this one
                // stays empty.
                DrawPage("Fight", FightWindowRect, static () => { }); // the overlay shows the battle
                break;
        }
    }

    private static void DrawPage(string title, Vector2 size, Action content) =>
        DebugGui.Window(DebugOption.infoMode, PageArea(size), title, content);

    /// <summary>
    /// Pages begin at 480 * 0.3 + 10 = 154, right of the column. Only the width is reduced, from
    /// 480 to 336; the height is used as it is.
    /// </summary>
    private static Rect PageArea(Vector2 size) => new(GUITool.NativeResoultion.X * ColumnShare + 10, 0, size.X * PageShare, size.Y);

    private void DrawLogDetailsWindow()
    {
        // The entries fill what the log page leaves below it: top 120, height 200. With the
        // switches shown that page is 320 high and would leave 0.
        if (_isShowSwitch)
            return;

        var top = LogWindowRect.Y;
        var area = PageArea(LogWindowRect) with { Y = top, Height = GUITool.NativeResoultion.Y - top };
        DebugGui.Window(DetailsWindow + (int)DebugInfoMode.Log, area, "Log详情", () => DrawLogDetails(area.Height));
    }
}
