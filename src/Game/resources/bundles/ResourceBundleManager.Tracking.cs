namespace Meridel;

// Asset tracking, for machines with little memory. Without it, what nobody uses any more stays on the graphics card until
// the collector finds it. With it, the manager knows which templates need which pictures and meshes, and frees these with
// the last of them. Nothing goes dark: whatever is still shown comes back in the next frame.
public sealed partial class ResourceBundleManager
{
    private readonly Dictionary<int, LoadedAssetObject> _loadedAssets = []; // by the asset's id
    private readonly Dictionary<int, List<LoadedAssetObject>> _loadedAssetDependencies = []; // by the id of the one that needs them
    private readonly List<LoadedAssetObject> _delayedUnloadLoadedAssets = [];
    private readonly List<EngineObject> _postUnloadedAssetObjects = [];

    /// <summary>The setting "DynamicUnloadResource" of this machine, as it was at the start.</summary>
    public bool DynamicUnloadResource { get; private set; }

    /// <summary>A template is dropped, and with it all that no other needs.</summary>
    public void UnloadAssetObjects(int assetInstanceId)
    {
        if (!DynamicUnloadResource)
            return;

        if (!_loadedAssetDependencies.Remove(assetInstanceId, out var assets))
        {
            Repo.LogError("Can not find this main asset to unload: " + assetInstanceId);
            return;
        }

        foreach (var asset in assets)
        {
            if (--asset.Count == 0)
                _delayedUnloadLoadedAssets.Add(asset);
        }

        UnloadUnneededAssets();
    }

    /// <summary>After a change of scene. What still sounded meanwhile, or sounds in both scenes, was kept until now.</summary>
    public void PostClearAssetsBundle() => _postUnloadedAssetObjects.Clear();

    /// <param name="lease">The main asset's bundle and all that it needs.</param>
    private void LoadDependencyAssets(string bundle, BundleLease lease, EngineObject main)
    {
        var needed = new List<LoadedAssetObject>();
        if (!DynamicUnloadResource || !_loadedAssetDependencies.TryAdd(main.Id, needed))
            return;

        // These stay with their bundles.
        if (IsPersistentAssetBundle(bundle) || bundle.Contains(STR_RESOURCE_SPRITE))
            return;

        var found = new List<EngineObject>();
        foreach (var part in lease.Bundles)
        {
            if (part.CurrentLifeMode == LifeMode.PersistentLife)
                continue;

            found.Clear();
            part.AssetBundle?.GetLoaded(found);
            foreach (var asset in found)
            {
                if (!_loadedAssets.TryGetValue(asset.Id, out var tracked))
                    _loadedAssets.Add(asset.Id, tracked = new LoadedAssetObject(asset, part));

                tracked.Count++;
                needed.Add(tracked);
            }
        }
    }

    private void UnloadUnneededAssets()
    {
        for (var i = _delayedUnloadLoadedAssets.Count - 1; i >= 0; i--)
        {
            // While its bundle is open, somebody may be loading what needs it.
            var asset = _delayedUnloadLoadedAssets[i];
            if (asset.Count == 0 && asset.Bundle.IsOpen)
                continue;

            _delayedUnloadLoadedAssets.RemoveAt(i);
            if (asset.Count > 0 || !_loadedAssets.Remove(asset.Id))
                continue;

            if (asset.Find() is { } unneeded)
                Assets.Unload(unneeded);
        }
    }

    /// <summary>The scene that used them is gone, and the next one has not begun to load.</summary>
    private void ClearTrackedAssets()
    {
        _postUnloadedAssetObjects.Clear();
        foreach (var tracked in _loadedAssets.Values)
        {
            if (IsOfLoadingScene(tracked.Bundle.Name) || tracked.Find() is not { } asset)
                continue;

            if (asset is Sound)
                _postUnloadedAssetObjects.Add(asset);
            else
                Assets.Unload(asset);
        }

        _loadedAssets.Clear();
        _loadedAssetDependencies.Clear();
        _delayedUnloadLoadedAssets.Clear();
    }

    /// <summary>It does not keep the asset alive.</summary>
    private sealed class LoadedAssetObject(EngineObject asset, LoadedAssetBundle bundle)
    {
        private readonly WeakReference<EngineObject> _asset = new(asset);

        public int Id { get; } = asset.Id;
        public LoadedAssetBundle Bundle => bundle;

        /// <summary>Loaded assets that need it.</summary>
        public int Count;

        public EngineObject? Find() => _asset.TryGetTarget(out var asset) ? asset.OrNull() : null;
    }
}
