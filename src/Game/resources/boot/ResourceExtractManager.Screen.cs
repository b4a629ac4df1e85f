namespace Meridel;

// The extraction screen. Without one nothing is shown, and nothing waits for its bar.
public sealed partial class ResourceExtractManager
{
    /// <summary>Tells screen, servers and log which resources the game runs on.</summary>
    public void SetVersionInfo(ClientVersion cAppVersion)
    {
        StartScreens.Extract?.SetVersionInfo(cAppVersion);
        PatchList.Instance.Version = cAppVersion.Numbers;
        if (Repo.I is { } log)
            log.GameVersion = cAppVersion.Numbers;
    }

    public void SetVersionNum(string text) => StartScreens.Extract?.SetVersionNum(text);
    public void SetProgressTip(string tip, bool showProgress) => StartScreens.Extract?.SetProgressTip(tip, showProgress);
    public void SetProgress(float progress) => StartScreens.Extract?.SetProgress(progress);
    public float GetProgress() => StartScreens.Extract?.GetProgress() ?? 0;
    public void ShowProgress(bool show) => StartScreens.Extract?.Show(show);
    public bool ProgressFinished() => StartScreens.Extract?.ProgressReached() ?? true;
}
