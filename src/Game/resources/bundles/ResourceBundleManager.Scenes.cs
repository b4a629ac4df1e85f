using System.Collections;

namespace Meridel;

// A scene can be loaded by its name while its bundle is open. The loading screen is a scene as well; its bundles
// outlive the change of scene that it covers.
public sealed partial class ResourceBundleManager
{
    private static readonly string[] _preLoadBundles = ["allprefabs/ui/pvploadingpanel" + STR_RESOURCE_POSTNAME];

    private readonly HashSet<string> _loadingSceneAssetBundleNames = new(StringComparer.OrdinalIgnoreCase);
    private readonly HashSet<string> _loadingSceneExtraAssetBundleNames = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, Routine> _preLoads = [];
    private string _loadingSceneMainAssetBundleName = "";

    /// <summary>Opens a scene's bundle. The listener then loads the scene by its name.</summary>
    /// <param name="scenePath">"Scenes/City_Scene".</param>
    /// <param name="unloadWhenFinish">False: until <see cref="UnloadSceneResource"/>.</param>
    public SceneRequest LoadScene(string scenePath, SceneEventHandler? evtListener, object? param = null, bool unloadWhenFinish = true)
    {
        var request = new SceneRequest();
        Game.Instance!.Run(OpenScene(scenePath, evtListener, param, unloadWhenFinish, request));
        return request;
    }

    /// <summary>Once the scene is there, its bundle is needed no more.</summary>
    public void UnloadSceneResource(string scenePath) => UnloadAssetBundle(SceneBundleName(scenePath), delayedUnload: false);

    /// <summary>Shows the loading screen. Its bundle stays open until <see cref="ForceUnloadLoadingSceneResource"/>.</summary>
    public SceneRequest LoadLoadingScene(string sceneAssetBundleName, string sceneName, SceneEventHandler? loadOkEvent)
    {
        var request = new SceneRequest();
        Game.Instance!.Run(ShowLoadingScene(sceneAssetBundleName, sceneName, loadOkEvent, request));
        return request;
    }

    /// <summary>What the loading screen shows besides its own: it stays open through the next change of scene.</summary>
    /// <param name="extraAssetBundleName">Without ".bundle".</param>
    public void AddExtraLoadingSceneAssetBundleNames(string extraAssetBundleName)
    {
        if (!string.IsNullOrEmpty(extraAssetBundleName))
            AddWithNeeds(_loadingSceneExtraAssetBundleNames, extraAssetBundleName + STR_RESOURCE_POSTNAME);
    }

    public void ForceUnloadLoadingSceneResource()
    {
        UnloadAssetBundle(_loadingSceneMainAssetBundleName, unloadAllLoadedObjects: true, delayedUnload: false);
        _loadingSceneExtraAssetBundleNames.Clear();
    }

    /// <summary>Starts to open what the city needs at once.</summary>
    public void PreLoadBundle()
    {
        foreach (var name in _preLoadBundles)
        {
            if (IsLoaded(name))
                continue;

            if (Repo.IsLoad)
                Repo.Log("PreLoad " + name);

            _preLoads[name] = Game.Instance!.Run(LoadAssetBundle(name));
        }
    }

    /// <summary>Waits for them and moves the loading screen's bar on.</summary>
    public IEnumerator PreLoadCompleteBundle(float currentProgress, float loadStride)
    {
        foreach (var name in _preLoadBundles)
        {
            if (_preLoads.Remove(name, out var load))
                yield return load;

            SceneManager.Instance.EnteringScene?.OnLoadProgress(currentProgress);
            currentProgress += loadStride / _preLoadBundles.Length;
            yield return null;
        }
    }

    private static string SceneBundleName(string scenePath) => (scenePath + STR_RESOURCE_POSTNAME).ToLowerInvariant();

    private bool IsOfLoadingScene(string bundle) =>
        _loadingSceneAssetBundleNames.Contains(bundle) || _loadingSceneExtraAssetBundleNames.Contains(bundle);

    private void AddWithNeeds(HashSet<string> names, string bundle)
    {
        names.Add(bundle);
        names.UnionWith(GetDependencies(bundle));
    }

    private IEnumerator OpenScene(string scenePath, SceneEventHandler? done, object? param, bool release, SceneRequest request)
    {
        while (!IsReady)
            yield return null;

        var bundle = SceneBundleName(scenePath);
        SaveFileTool.LoadAssetPath(bundle);
        if (Repo.IsLoad)
            Repo.Log("LoadScene " + bundle);

        using var lease = new BundleLease();
        yield return Open(bundle, lease);

        if (lease.Main is null)
        {
            Repo.LogError("Load scene asset bundle failed at: " + bundle);
            request.Finish(hasFailed: true);
            yield break;
        }

        request.Finish();
        done?.Invoke(Path.GetFileName(scenePath), param);
        if (!release)
            yield break;

        yield return null;
        Release(lease.Bundles, isDelayed: false);
    }

    private IEnumerator ShowLoadingScene(string scenePath, string sceneName, SceneEventHandler? done, SceneRequest request)
    {
        while (!IsReady)
            yield return null;

        _loadingSceneMainAssetBundleName = SceneBundleName(scenePath);
        _loadingSceneAssetBundleNames.Clear();
        _loadingSceneExtraAssetBundleNames.Clear();
        AddWithNeeds(_loadingSceneAssetBundleNames, _loadingSceneMainAssetBundleName);
        var bundle = LoadScene(scenePath, null, unloadWhenFinish: false);
        yield return bundle;

        var scene = bundle.HasFailed ? null : Scenes.LoadLater(sceneName);
        if (scene is not null)
            yield return scene;

        if (scene is not { Error: null })
        {
            request.Finish(hasFailed: true);
            yield break;
        }

        yield return null;
        request.Finish();
        done?.Invoke(Path.GetFileName(scenePath), null);
    }
}
