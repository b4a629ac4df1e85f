using System.Collections;

namespace Meridel;

/// <summary>
/// The console for the people who look into a running game. Its creation brings up the log. Only the settings of the
/// machine open it: "UseLog" 1 from the start, or the gestures of a <see cref="ConsoleCode"/>.
/// </summary>
public sealed partial class DebugManager : Component, IEveryFrame, IDebugGui
{
    private const float ResyncSeconds = 2.2f;

    private static readonly ELogType[] TypesToKeep = [ELogType.Init, ELogType.SDK, ELogType.NetEvent, ELogType.Exception];

    public static Repo? repo;

    private Routine? _resync;

    public static DebugManager? I { get; private set; }

    private static Room? FightingRoom => Room.Current is { IsFighting: true } room ? room : null;

    /// <summary>Asks the server for the whole state of the battle, again and again until it is stopped.</summary>
    public IEnumerator ReconnRoom()
    {
        while (true)
        {
            if (FightingRoom is not null)
                NetworkManager.Instance.SendMsg(MsgClientToRoom.IdSyncRoomData);

            yield return Wait.Seconds(ResyncSeconds);
        }
    }

    /// <summary>Fails as if memory had run out, to try the error reports.</summary>
    public void OutOfMemory()
    {
        Console.WriteLine("There is OOM exception");
        throw new OutOfMemoryException();
    }

    public void NullArgument(string? arg)
    {
        Console.WriteLine("There is null argument exception");
        ArgumentNullException.ThrowIfNull(arg);
    }

    void IDebugGui.DrawDebugGui()
    {
        if (!DebugOption.useHotKey || DebugOption.hideDebugGUI)
            return;

        TurnPageByKeys();
        DrawOverlay();

        GUITool.BeginUIResizing();
        if (DebugOption.isBigWindow)
            DrawWindows();
        else
            DrawMiniWindow();
    }

    protected override void OnCreated()
    {
        I = this;
        repo = new Repo();
        repo.Init();
        repo.GameVersion = PatchList.Instance.Version ?? "";
        foreach (var type in TypesToKeep)
            repo.AddLogSwitch(type, (uint)(EOutputType.ToNet | EOutputType.ToScreen));

        DebugOption.isWriteLog |= Settings.Get("WriteLog", 0) == 1;
        DebugOption.isLocalNet |= Settings.Get("LocalNet", 0) == 1;
        DebugOption.szLoginIP = Settings.Get("CustomLoginIP", DebugOption.szLoginIP);
        DebugOption.szCatalogIP = Settings.Get("CustomCatelogIP", DebugOption.szCatalogIP);
        if (Settings.Get("UseLog", 0) == 1)
        {
            DebugOption.isUseLog = true;
            DebugOption.showAllLog |= Settings.Get("ShowAllLog", 0) == 1;
            DebugOption.useHotKey = true;
            DebugOption.infoMode = (int)DebugInfoMode.Log;
            DebugOption.isBigWindow = false;
        }

        DebugOption.Code = ConsoleCode.FromSettings();
        InitHack();
        Repo.Log(ELogType.Init, "DM Init OK");
        InitGuiParam();
    }

    private static void TurnPageByKeys()
    {
        var count = DebugOption.DebugInfoMax;
        if (Input.Released(Key.F1))
            DebugOption.infoMode = (DebugOption.infoMode + count - 1) % count;

        if (Input.Released(Key.F3))
            DebugOption.infoMode = (DebugOption.infoMode + 1) % count;
    }

    private void StartResync()
    {
        if (_resync is not { IsDone: false })
            _resync = Run(ReconnRoom());
    }
}
