/*
 * Fills the windows that DrawWindows opens: one method for each page that has content, and
 * DrawLogDetails for the entries below the log page. The controls are drawn anew each time and act
 * where they stand, on DebugOption, Settings, ApplicationStatus or repo. OnCreated has to set repo
 * first, and GUITool.BeginUIResizing the button width that other widths are taken from. The log
 * page has two faces, and _isShowSwitch chooses between them.
 */
namespace Meridel;

// What the windows of the console show.
public sealed partial class DebugManager
{
    private const int DetailEntries = 20;
    private const float TitleHeight = 26; // with the margins of a window

    private static readonly (string Name, int Status)[] NetworkStates = [("Auto", -1), ("Wifi", 2), ("4G", 1), ("Disconn", 0)];

    // Where each list is scrolled to: the home page, the types that are on, the types to switch, the entries.
    private Vector2 ___DebugHomeWindowPos, ___LogWindowPos, ___LogWindowPos1, ___LogWindowPos2;
    /// <summary>
    /// LogWindowRect and DrawLogDetailsWindow read it too: while it is on, the page takes the full
    /// height and the entries are not drawn.
    /// </summary>
    private bool _isShowSwitch; // the log page lists the log's types

    private void DrawHomePage()
    {
        // About 305 by 256 on the virtual screen. The f keeps 7 / 11 from being an integer
        // division, which gives 0.
        DebugGui.BeginScroll(ref ___DebugHomeWindowPos, DebugHomeWindowRect * new Vector2(7 / 11f, 0.8f));
        GUITool.Text("Account = {0}", repo!.m_AccountName);
        if (GUITool.Button("Reset"))
        {
            repo.m_AccountName = "";
            Settings.Set(GameSetting.LOGIN_USER_NAME, "");
            Settings.Set("LoginToken", "");
            Settings.Save();
        }

        GUITool.Toogle("Show FPS", ref DebugOption.IsShowFps, GUITool.buttonWidth);
        DebugGui.BeginRow();
        if (GUITool.Button("FLAG1{0}"))
            JudgeInputOpenCMDPass(1);

        if (GUITool.Button("FLAG2{0}"))
            JudgeInputOpenCMDPass(2);

        DebugGui.EndRow();
        DebugGui.EndScroll();
    }

    private void DrawLogPage()
    {
        DebugGui.BeginRow();
        SavedSwitch("Use Log", ref DebugOption.isUseLog, "UseLog");
        SavedSwitch("ALL", ref DebugOption.showAllLog, "ShowAllLog");
        // The caption names what a press will do: close or open the list of switches. The flag
        // flips before the test below, so the other face shows at once, but the window's size was
        // taken earlier and follows at the next draw.
        _isShowSwitch ^= GUITool.Button(_isShowSwitch ? "关闭开关界面" : "打开开关界面");
        DebugGui.EndRow();

        if (_isShowSwitch)
        {
            DrawLogSwitches();
            return;
        }

        DrawLogButtons();
        DebugGui.BeginScroll(ref ___LogWindowPos, new Vector2(0, LogWindowRect.Y * 0.4f));
        GUITool.Text(DebugOption.showAllLog ? "showAllLog" : TypesSwitchedOn());
        DebugGui.EndScroll();
    }

    private static void SavedSwitch(string text, ref bool flag, string setting)
    {
        // Toogle is true only in the pass that changes the flag, so the settings are not written
        // at each draw. OnCreated reads the numbers at the next start, ShowAllLog only when UseLog
        // is 1.
        if (!GUITool.Toogle(text, ref flag, GUITool.buttonWidth * 0.7f))
            return;

        Settings.Set(setting, flag ? 1 : 0);
        Settings.Save();
    }

    private void DrawLogButtons()
    {
        // Six buttons of about 51 make 306, against a page width of 336.
        var width = GUITool.buttonWidth * 0.39f;
        DebugGui.BeginRow();
        if (GUITool.Button("前20条", width))
            ShowOlder(DetailEntries);

        if (GUITool.Button("后20条", width))
            ShowNewer(DetailEntries);

        DebugOption.pauseLog ^= Button("暂停", PauseColor, width);
        GUITool.Button("测试报错", width);
        if (GUITool.Button("内存异常", width))
            OutOfMemory();

        if (GUITool.Button("空指针", width))
            NullArgument(null);

        DebugGui.EndRow();
    }

    private string TypesSwitchedOn()
    {
        szLine.Clear();
        // ALL ends the range and is not listed itself. A switch holds output bits, so anything but
        // 0 counts as on.
        for (var type = ELogType.Init; type < ELogType.ALL; type++)
        {
            if (repo!.GetLogSwitch(type) != 0)
                szLine.Append(Repo.ELogTypeToString(type)).Append(' ');
        }

        return szLine.ToString();
    }

    private void DrawLogSwitches()
    {
        DebugGui.BeginScroll(ref ___LogWindowPos1, new Vector2(0, LogWindowRect.Y * 0.8f));
        var count = 0;
        for (var type = ELogType.Init; type < ELogType.ALL; type++)
        {
            var name = Repo.ELogTypeToString(type);
            if (name.Length == 0)
                continue;

            DebugGui.BeginRow();
            var color = repo!.GetLogSwitch(type) != 0 ? Green : Gray;
            if (Button($"{name} {repo.GetSwitchString(type)}", color, GUITool.buttonWidth))
                repo.SwitchLog(type);

            if (++count % 2 == 0)
                DebugGui.EndRow();
        }

        DebugGui.EndScroll();
    }

    // Newest first.
    private void DrawLogDetails(float height)
    {
        DebugGui.BeginScroll(ref ___LogWindowPos2, new Vector2(0, height - TitleHeight));
        // Starts at the newest entry not skipped and goes back, the reverse of the overlay. Only
        // the colour from LookOf is used, so entries that displayLog and its like hide there still
        // appear here.
        for (var i = 0; i < DetailEntries; i++)
        {
            if (Repo.GetRecentLog(showLogLine + i) is { Length: > 0 } entry)
                Text(entry.TrimEnd(), LookOf(entry).Color);
        }

        DebugGui.EndScroll();
    }

    private static void DrawNetPage()
    {
        DebugGui.BeginRow();
        if (GUITool.Button("ReconnLobby"))
            ApplicationStatus.ReconnentLobbyServer();

        if (GUITool.Button("ReconnRoom"))
            ApplicationStatus.ReconnentRoomServer();

        DebugGui.EndRow();

        DebugGui.BeginRow();
        foreach (var (name, status) in NetworkStates)
        {
            if (Choice(name, DebugOption.DebugNetworkStatus == status, HalfButton))
                DebugOption.DebugNetworkStatus = status;
        }

        DebugGui.EndRow();

        Text("To Resume, Click AppOpen and || On Editor Top ", Cyan);
        DebugGui.BeginRow();
        // The lit choice is read from ApplicationStatus, not kept here, and the lit button can be
        // pressed as well.
        if (Choice("AppClose", ApplicationStatus.IsAppPause, GUITool.buttonWidth))
            ApplicationStatus.OnApplicationPause(true);

        if (Choice("AppOpen", !ApplicationStatus.IsAppPause, GUITool.buttonWidth))
            ApplicationStatus.OnApplicationPause(false);

        DebugGui.EndRow();
    }

    private static bool Choice(string text, bool isChosen, float width) => Button(text, isChosen ? Green : Color.White, width);

    private static void DrawSystemPage()
    {
        GUITool.Text("Device: " + repo!.DeviceName);
        GUITool.Text("Mem: " + repo.DeviceMemery);
        GUITool.Toogle("IsIphoneX", ref Repo.IsPhone10, GUITool.buttonWidth);
    }
}
