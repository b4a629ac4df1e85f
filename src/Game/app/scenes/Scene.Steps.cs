using System.Collections;

namespace Meridel;

// Steps that the loads share.
public abstract partial class Scene
{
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
        if (_preLoadScript is null)
            UIPrefabLoad.loadComplete = true;
        else
            _preLoadScript.Action(function);

        while (!UIPrefabLoad.loadComplete)
            yield return null;
    }

    /// <summary>Frees what only the loading screen and the scene before have used.</summary>
    protected static IEnumerator TidyUp()
    {
        ResourceBundleManager.Instance.ForceUnloadLoadingSceneResource();
        yield return Assets.ReleaseUnused();
    }
}
