/*
 * Reads lists of panel templates and has the UI pool preload them, reporting progress along the
 * way. PreLoadUIPrefab either loads them one by one and waits for each, or starts them all and
 * returns; in the second case the shared list stays filled until PreLoadCompleteUIPrefab has
 * waited for them and emptied it.
 */
using System.Collections;

namespace Meridel;

// Scripts preload whole folders of panels while a scene loads.
public abstract partial class Scene
{
    /// <summary>
    /// Calling off a load puts a new list here instead of clearing this one, since clearing would
    /// break a loop that is paused inside it.
    /// </summary>
    private List<string> uiPrefabList = []; // asked for, not all there yet

    /// <summary>Each folder has a list of its templates. Without loadAsync, PreLoadCompleteUIPrefab waits for them.</summary>
    public IEnumerator PreLoadUIPrefab(string[] preLoadDir, float currentProgress, float loadStride, bool loadAsync)
    {
        foreach (var folder in preLoadDir)
            yield return ReadPanelList(folder);

        // With no panels the loop below never reports, so the whole stride is reported at once.
        if (uiPrefabList.Count == 0)
            OnLoadProgress(currentProgress + loadStride);

        if (!loadAsync)
        {
            foreach (var panel in uiPrefabList)
                NewPool.UI!.BuildPreLoadObj(panel, loadAsync, unloadWhenFinish: true, null);

            yield break;
        }

        // Four panels and a stride of 0.2 give 0.05 each. An empty list makes this a division by
        // zero, harmless in floats because the loop does not use it.
        var step = loadStride / uiPrefabList.Count;
        foreach (var panel in uiPrefabList)
        {
            NewPool.UI!.BuildPreLoadObj(panel, loadAsync, unloadWhenFinish: true, null);
            yield return WaitForPanel(panel);
            OnLoadProgress(currentProgress += step);
            yield return null;
        }

        uiPrefabList.Clear();
    }

    public IEnumerator PreLoadCompleteUIPrefab(float currentProgress, float loadStride)
    {
        if (uiPrefabList.Count == 0)
            OnLoadProgress(currentProgress + loadStride);

        // A share of the stride per panel, whether it loaded or failed.
        var step = loadStride / uiPrefabList.Count;
        foreach (var panel in uiPrefabList)
        {
            yield return WaitForPanel(panel);
            OnLoadProgress(currentProgress += step);
            yield return null;
        }

        uiPrefabList.Clear();
    }

    private IEnumerator ReadPanelList(string folder)
    {
        var isRead = false;
        // Lowercased without regard to the user's language, so the path is the same everywhere.
        var file = $"{NewPool.UI!.AssetPath}{folder}/filelist.assets".ToLowerInvariant();
        ResourceBundleManager.Instance.LoadFileStream(file, (text, _, _) =>
        {
            // A null text counts as an empty list, so the wait below still ends.
            uiPrefabList.AddRange((text ?? "").Split("\r\n", StringSplitOptions.RemoveEmptyEntries));
            isRead = true;
        });
        while (!isRead)
            yield return Wait.FrameEnd;
    }

    // One that cannot be loaded holds nobody up.
    private static IEnumerator WaitForPanel(string panel)
    {
        while (!NewPool.UI!.IsPreLoadComplete(panel) && !NewPool.UI.HasPreLoadFailed(panel))
            yield return null;
    }
}
