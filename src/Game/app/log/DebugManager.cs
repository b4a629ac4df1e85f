/*
 * Creates the log object when the component is created, then applies the stored debug settings to
 * DebugOption. The log comes first, because the switches per type and the closing line need it.
 */
namespace Meridel;

/// <summary>The console for the people who look into a running game. Its creation brings up the log.</summary>
public sealed class DebugManager : Component
{
    private static readonly ELogType[] TypesToKeep = [ELogType.Init, ELogType.SDK, ELogType.NetEvent, ELogType.Exception];

    public static Repo? repo;

    public static DebugManager? I { get; private set; }

    protected override void OnCreated()
    {
        I = this;
        repo = new Repo();
        repo.Init();
        repo.GameVersion = PatchList.Instance.Version ?? "";
        foreach (var type in TypesToKeep)
            repo.AddLogSwitch(type, (uint)(EOutputType.ToNet | EOutputType.ToScreen));

        // Stored values can only turn these switches on; a stored 0 leaves one that is already on
        // as it is.
        DebugOption.isWriteLog |= Settings.Get("WriteLog", 0) == 1;
        DebugOption.isLocalNet |= Settings.Get("LocalNet", 0) == 1;
        // The present value serves as the default, so a missing setting changes nothing.
        DebugOption.szLoginIP = Settings.Get("CustomLoginIP", DebugOption.szLoginIP);
        DebugOption.szCatalogIP = Settings.Get("CustomCatelogIP", DebugOption.szCatalogIP);
        if (Settings.Get("UseLog", 0) == 1)
        {
            DebugOption.isUseLog = true;
            DebugOption.showAllLog |= Settings.Get("ShowAllLog", 0) == 1;
        }

        Repo.Log(ELogType.Init, "DM Init OK");
    }
}
