namespace Meridel;

// How long bundles stay open. Each load refers to the bundle and to all that it needs; what nobody refers to
// any more waits a moment before it is closed, since much of it is asked for again at once.
public sealed partial class ResourceBundleManager
{
    public const string STR_RESOURCE_SPRITE = "spritepackage/";
    private const float DIRTY_ASSET_CHECK_POINT_TIME_GAP = 5; // seconds of game time
    private const float DIRTY_LIFE_TIME = 1;

    // Also those whose file is being read.
    private readonly Dictionary<string, LoadedAssetBundle> _loadedAssetBundles = new(StringComparer.OrdinalIgnoreCase);
    private readonly HashSet<string> _persistentAssetBundles = new(StringComparer.OrdinalIgnoreCase);
    private float _currentDirtyAssetCheckPointTime;

    public bool IsPersistentAssetBundle(string? assetBundleName) =>
        assetBundleName is not null && _persistentAssetBundles.Contains(assetBundleName);

    /// <summary>The bundle, once all that it needs is open too.</summary>
    /// <param name="bForceUnload">What it needs does not matter.</param>
    public Bundle? GetAssetBundle(string assetBundleName, bool bForceUnload = false) =>
        GetLoadedAssetBundle(assetBundleName, bForceUnload)?.AssetBundle;

    /// <param name="strResourcePath">Without extension.</param>
    public void UnloadResource(string strResourcePath, string? packagePath = null) =>
        UnloadAssetBundle(string.IsNullOrEmpty(packagePath) ? strResourcePath + STR_RESOURCE_POSTNAME : packagePath);

    /// <summary>Gives back one reference to the bundle and to each that it needs.</summary>
    /// <param name="unloadAllLoadedObjects">Closes it at once, whatever the delay says.</param>
    /// <param name="forceUnload">Closes them whoever else refers to them.</param>
    public void UnloadAssetBundle(
        string assetBundleName, bool unloadAllLoadedObjects = false, bool delayedUnload = true, bool forceUnload = false)
    {
        // All are looked up before the first is closed: a bundle counts only while all that it needs is open.
        var bundles = new List<LoadedAssetBundle>();
        if (GetLoadedAssetBundle(assetBundleName, forceUnload) is { } main)
            bundles.Add(main);

        foreach (var name in GetDependencies(assetBundleName))
        {
            if (GetLoadedAssetBundle(name, forceUnload) is { } needed)
                bundles.Add(needed);
        }

        Release(bundles, delayedUnload && !unloadAllLoadedObjects, forceUnload);
    }

    /// <summary>
    /// Between two scenes: closes all but persistent bundles and those of the loading screen, also what is
    /// still referred to. Loads under way keep theirs until they end.
    /// </summary>
    public void ClearAssetsBundle()
    {
        foreach (var bundle in _loadedAssetBundles.Values)
        {
            if (!bundle.IsOpen || bundle.CurrentLifeMode == LifeMode.PersistentLife || IsOfLoadingScene(bundle.Name))
                continue;

            if (bundle.Loads > 0)
            {
                bundle.Count = bundle.Loads;
                continue;
            }

            Close(bundle, "Clear All: ");
        }

        ClearTrackedAssets();
    }

    /// <summary>These stay open for the whole run, with all that they need.</summary>
    internal static string[] PersistentBundles =>
    [
        Utility.GetMd5Hash("BuiltinShader"), Utility.GetMd5Hash("CustomShader"), Utility.GetMd5Hash("FastShadows"),
        "models/army/textures/toonlit.bundle", "models/army/textures/toonlit1.bundle", "models/army/textures/toonlit2.bundle",
        ResourceCountryIsoCodeManager.FlagBundle,
        "allprefabs/ui/announcement.bundle",
        "allprefabs/ui/city/gamebattlepanel.bundle", "allprefabs/ui/city/citypaneltop.bundle",
        "allprefabs/ui/city/citypanelbottom.bundle", "allprefabs/ui/city/mailpanel.bundle",
        .. _preLoadBundles,

        // What the loading screen shares with the scenes that it leads to.
        "allprefabs/ui/global/bar.bundle", "allprefabs/ui/global/title.bundle", "allprefabs/ui/global/markrow.bundle",
        "textures/effects/soft.bundle",
    ];

    /// <summary>Reads from the manifest which bundles stay open for the whole run.</summary>
    public void ReloadPersistentAssetBundlesSetting()
    {
        _persistentAssetBundles.Clear();
        foreach (var name in PersistentBundles)
        {
            _persistentAssetBundles.Add(name);
            _persistentAssetBundles.UnionWith(GetDependencies(name));
        }
    }

    private LifeMode LifeOf(string bundle)
    {
        if (_persistentAssetBundles.Contains(bundle))
            return LifeMode.PersistentLife;

        return bundle.Contains(STR_RESOURCE_SPRITE) && !IsOfLoadingScene(bundle) ? LifeMode.LongLife : LifeMode.NormalLife;
    }

    private LoadedAssetBundle? GetLoadedAssetBundle(string name, bool bForceUnload)
    {
        if (!_loadedAssetBundles.TryGetValue(name, out var bundle) || !bundle.IsOpen)
            return null;

        return bForceUnload || Array.TrueForAll(GetDependencies(name), IsLoaded) ? bundle : null;
    }

    private bool IsLoaded(string name) => _loadedAssetBundles.TryGetValue(name, out var bundle) && bundle.IsOpen;

    private void Release(IReadOnlyList<LoadedAssetBundle> bundles, bool isDelayed, bool isForced = false)
    {
        foreach (var bundle in bundles)
        {
            bundle.Count--;
            if (!bundle.IsOpen || !isForced && (bundle.Count != 0 || bundle.CurrentLifeMode != LifeMode.NormalLife))
                continue;

            if (isDelayed)
                bundle.IdleSince = Clock.Now;
            else
                Close(bundle, "Directly unload asset bundle: ");
        }
    }

    private void CloseIdleBundles()
    {
        foreach (var bundle in _loadedAssetBundles.Values)
        {
            if (bundle.IdleSince is not { } since || Clock.Now - since < DIRTY_LIFE_TIME)
                continue;

            bundle.IdleSince = null;
            if (bundle.Count <= 0)
                Close(bundle, "Delayed unload asset bundle: ");
        }

        UnloadUnneededAssets();
    }

    private void Close(LoadedAssetBundle bundle, string reason)
    {
        if (Repo.IsLoad)
            Repo.Log(reason + bundle.Name);

        bundle.AssetBundle?.Close();
        bundle.AssetBundle = null;
        _loadedAssetBundles.Remove(bundle.Name);
    }
}
