/*
 * Draws the console's text straight over the game, before GUITool.BeginUIResizing changes the
 * matrix for the windows. DrawOverlay runs at each draw of an open console that is not hidden;
 * while the windows are open it leaves only the frame rate. Otherwise DebugOption.infoMode decides
 * between the log and the units. The place in the log, showLogLine, is shared with the log page,
 * so scrolling in one view moves the other.
 */
namespace Meridel;

// The console as a few lines over the running game: the frame rate, and the end of the log or the units of the battle.
public sealed partial class DebugManager
{
    /// <summary>
    /// A page is one entry shorter than the view, so one entry stays in sight: skipping 0 shows
    /// entries 15 to 0, skipping 15 shows 30 to 15.
    /// </summary>
    private const int OverlayLines = 16, OverlayPage = 15; // log entries
    private const float ScaleStep = 0.1f;

    private static readonly Color Red = new(1, 0.3f, 0.3f), Yellow = new(1, 0.92f, 0.02f), Green = new(0, 1, 0);
    private static readonly Color Cyan = new(0, 1, 1), Gray = new(0.6f, 0.6f, 0.6f);

    /// <summary>How many of the newest entries the views of the log skip.</summary>
    public int showLogLine;

    private static Color PauseColor => DebugOption.pauseLog ? Red : Gray;

    /// <summary>
    /// Errors are tested first, so an entry with both [E] and [W] is red and obeys displayError.
    /// The marks count anywhere in the text.
    /// </summary>
    private static (Color Color, bool IsShown) LookOf(string entry)
    {
        if (entry.Contains("[E]") || entry.Contains("[X]"))
            return (Red, DebugOption.displayError);

        if (entry.Contains("[W]") || entry.Contains("[U]"))
            return (Yellow, DebugOption.displayWarning);

        return (Color.White, DebugOption.displayLog);
    }

    private void ShowOlder(int entries)
    {
        var oldest = Repo.GetRecentLogCount() - entries;
        // With 100 entries the overlay may skip 85, the log page only 80. The test keeps the
        // page's button from pulling 85 back to 80, and a log shorter than the step from giving a
        // negative number.
        if (showLogLine < oldest)
            showLogLine = Math.Min(showLogLine + entries, oldest);
    }

    private void ShowNewer(int entries) => showLogLine = Math.Max(showLogLine - entries, 0);

    private void DrawOverlay()
    {
        // The windows drawn next use the same font size and alignment, so both are put back at the
        // end.
        var (size, align) = (DebugGui.FontSize, DebugGui.Align);
        DebugGui.FontSize = (int)(16 * _scale);
        DebugGui.Align = TextAlign.TopLeft;
        InitLine();

        if (DebugOption.IsShowFps)
            DrawFrameRate();

        if (!DebugOption.isBigWindow && DebugOption.isInfoMode(DebugInfoMode.Log))
            DrawLogOverlay();
        else if (!DebugOption.isBigWindow && DebugOption.isInfoMode(DebugInfoMode.Fight) && FightingRoom is { } room)
            DrawFightOverlay(room);

        DebugGui.FontSize = size;
        DebugGui.Align = align;
    }

    private void DrawFrameRate()
    {
        PrintLine("           {0:F2}", FpsManager.Instance.Fps);
        if (DebugOption.isBigWindow)
            return;

        curLineX += 2 * boxW;
        if (AddButton(" - "))
            fScale -= ScaleStep;

        if (AddButton(" + "))
            fScale += ScaleStep;
    }

    private void DrawFightOverlay(Room room)
    {
        PrintLine("PlayerID = {0}", room.LocalPlayerId);
        curLineX = boxX;
        if (AddButton("ReconnRoom"))
            ApplicationStatus.ReconnentRoomServer();

        if (AddButton("Start"))
            StartResync();

        if (AddButton("Stop"))
            _resync?.Stop();

        for (var p = 0; p < room.PlayerCount; p++)
        {
            // The first index without a unit ends a player's column. Unit 2 of player 1 stands at
            // x 200, y 112.
            for (var u = 0; room.GetPlayer(p)?.GetUnitByIndex(u) is { } unit; u++)
                PrintInfo(p * 180 + 20, u * 28 + 56, "{0:d2} {1:d4} {2:g10}", unit.UnitId, unit.ExcelId, NameOf(unit));
        }
    }

    private static string NameOf(RoomUnit unit) => TableTool.GetNpcData(unit.ExcelId) is { } npc ? Language.String(npc.IDName) : "";

    private void DrawLogOverlay()
    {
        if (PrintButton("   <<"))
            ShowOlder(OverlayPage);

        DebugOption.pauseLog ^= AddColoredButton(" || ", PauseColor);
        if (AddButton(">>   "))
            ShowNewer(OverlayPage);

        AddSwitch("L", ref DebugOption.displayLog);
        AddSwitch("W", ref DebugOption.displayWarning);
        AddSwitch("E", ref DebugOption.displayError);
        DrawLogTail();
    }

    // Oldest first. An entry that is filtered out leaves its line to a newer one; a missing one does not.
    private void DrawLogTail()
    {
        var linesLeft = OverlayLines;
        // Filtered entries let the loop run on to newer ones, past showLogLine and even below 0.
        // There GetRecentLog has to return nothing, since only used lines end the loop: with no
        // skip and 3 of 16 entries filtered, -1 to -3 use up the last three.
        for (var back = showLogLine + OverlayPage; linesLeft > 0; back--)
        {
            var entry = Repo.GetRecentLog(back);
            if (string.IsNullOrEmpty(entry))
            {
                linesLeft--;
            }
            else if (LookOf(entry) is (var color, true))
            {
                linesLeft--;
                DebugGui.Color = color;
                PrintLine(entry.TrimEnd());
            }
        }

        DebugGui.Color = Color.White;
    }
}
