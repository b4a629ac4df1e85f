using System.Collections;

namespace Meridel;

// Steps that the loads share.
public abstract partial class Scene
{
    private (int First, int End) _preLoadTimers; // the ids of those that the preload script has set

    /// <summary>A load goes on without the screen when it cannot be shown.</summary>
    protected static IEnumerator ShowLoadingScreen()
    {
        yield return ResourceBundleManager.Instance.LoadLoadingScene("Scenes/Loading_Scene", "Loading_Scene", null);
    }

    /// <summary>Lets the scene's script preload its panels, and waits for it.</summary>
    protected IEnumerator PreLoadPanels(string module, string function)
    {
        UIPrefabLoad.loadComplete = false;
        _preLoadScript ??= LuaScript.Acquire(module);
        var firstTimer = LuaTimer.NextId;
        if (_preLoadScript is null)
            UIPrefabLoad.loadComplete = true;
        else
            _preLoadScript.Action(function);

        _preLoadTimers = (firstTimer, LuaTimer.NextId);
        while (!UIPrefabLoad.loadComplete)
            yield return null;

        _preLoadTimers = default;
    }

    // Left running, the script's timers would report the next scene's panels as loaded.
    private void StopPreLoadingPanels()
    {
        for (var id = _preLoadTimers.First; id < _preLoadTimers.End; id++)
            LuaTimer.Delete(id);

        _preLoadTimers = default;
        uiPrefabList = [];
    }

    /// <summary>Frees what only the loading screen and the scene before have used.</summary>
    protected static IEnumerator TidyUp()
    {
        ResourceBundleManager.Instance.ForceUnloadLoadingSceneResource();
        yield return Assets.ReleaseUnused(isThorough: ResourceBundleManager.Instance.DynamicUnloadResource);
    }
}
