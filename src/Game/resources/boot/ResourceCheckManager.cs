/*
 * Runs the start of the game as one coroutine. Check starts CheckInternal, which has the packaged
 * files extracted, loads the scripts, waits for the servers, updates if they ask for it, loads the
 * data and goes to the login scene. Each stage belongs to a manager with flags of its own, which
 * are polled here once a frame. An error in the extraction or the load ends the coroutine, so
 * nothing after it runs.
 */
using System.Collections;

namespace Meridel;

/// <summary>The way from the first frame to the login scene.</summary>
public sealed class ResourceCheckManager
{
    public static ResourceCheckManager Instance { get; } = new();

    public void Check()
    {
        PathTool.CheckVersion();
        Game.Instance!.Run(CheckInternal());
    }

    public IEnumerator CheckInternal()
    {
        Show(extract: true);
        ResourceExtractManager.Instance.Extract();
        while (!ResourceExtractManager.Instance.IsFinished)
            yield return Wait.FrameEnd;

        // The screen tells the player, who can only start again.
        if (ResourceExtractManager.Instance.HasError)
            yield break;

        // Scripts come ahead of the other data. The load stage below calls LoadLua again, which
        // returns at once as long as LuaLoaded is still true.
        yield return ResourceLoadManager.Instance.LoadLua();
        GlobalManager.OnResourceExtractComplete();

        if (!XNRMessageControl.GetServerList)
            ResourceExtractManager.Instance.SetProgressTip(LanguageInternal.String(BuiltInText.Connecting), showProgress: false);

        while (!XNRMessageControl.GetServerList)
            yield return Wait.FrameEnd;

        XNRMessageControl.CheckInternal();
        while (!XNRMessageControl.FinishCheckInternal)
            yield return Wait.FrameEnd;

        if (XNRMessageControl.NeedUpdata)
            yield return UpdateResources();

        Show(load: true);
        ResourceLoadManager.Instance.Load();
        while (!ResourceLoadManager.Instance.IsFinished)
            yield return Wait.FrameEnd;

        yield return Wait.FrameEnd;
        // A failed load raises IsFinished too, so the loop above ends either way and only HasError
        // tells the two apart.
        if (ResourceLoadManager.Instance.HasError || !GlobalManager.OnResourceLoadComplete())
            yield break;

        GlobalObjectCreator.Instance?.CreateObject();
        SceneManager.Instance.GotoScene(SceneType.Login);
    }

    public void ShowExtractUiProgress(bool bShow) => StartScreens.Extract?.Show(bShow);
    public void ShowUpdateUiProgress(bool bShow) => StartScreens.Update?.Show(bShow);
    public void ShowLoadUiProgress(bool bShow) => StartScreens.Load?.Show(bShow);
    public bool UpdateUiProgressFinished() => StartScreens.Update?.ProgressReached() ?? true;

    private IEnumerator UpdateResources()
    {
        var update = ResourceUpdateManager.Instance;
        Show(update: true);
        update.StartPrepareResource();
        while (!update.IsResourcesPrepared)
            yield return Wait.FrameEnd;

        // After a failure the update screen may start it anew.
        update.Start();
        update.StartCheckAssetsVersion();
        // Waits for the work and for the bar. Without an update screen the bar counts as full, so
        // it cannot hold up the start.
        while (!update.IsFinished || !UpdateUiProgressFinished())
            yield return Wait.FrameEnd;

        update.Release();
    }

    /// <summary>
    /// Sets all three screens at once: one that the caller leaves out is hidden, so Show(load:
    /// true) also takes down the other two.
    /// </summary>
    private void Show(bool extract = false, bool update = false, bool load = false)
    {
        ShowExtractUiProgress(extract);
        ShowUpdateUiProgress(update);
        ShowLoadUiProgress(load);
    }
}
