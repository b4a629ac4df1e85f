using System.Collections;

namespace Meridel;

// From a resource path to its asset.
public sealed partial class ResourceBundleManager
{
    /// <summary>Ends the name of every bundle that is named by a path.</summary>
    public const string STR_RESOURCE_POSTNAME = ".bundle";

    // Files that one load reads at once.
    private const int _maxAssetBundleLoadPerTime = 30;

    /// <summary>Loads an asset. The answer comes in a later frame, never inside this call.</summary>
    /// <param name="lodAffix">Asks for the variant of that name, if there is one.</param>
    /// <param name="packagePath">The bundle that holds the asset; none: the one that its path tells.</param>
    /// <param name="loadAsync">Decodes on other threads, which takes a frame longer.</param>
    /// <param name="unloadWhenFinish">False keeps the bundle open until somebody releases it.</param>
    public void LoadResource(string strResourcePath, string? lodAffix, Type iType, LoadResObjHandle? hLoadRes,
        HandleParam? hParam = null, string? packagePath = null, bool loadAsync = false, bool unloadWhenFinish = true)
    {
        var (bundle, asset) = NamesOf(strResourcePath, lodAffix, packagePath);
        Game.Instance!.Run(LoadGameObjectAsync(bundle, asset, iType, hLoadRes, hParam, loadAsync, unloadWhenFinish));
    }

    /// <summary>Opens a bundle with all that it needs. They stay open until they are released by name.</summary>
    public IEnumerator LoadAssetBundle(string assetBundleName)
    {
        if (!IsReady)
        {
            Repo.LogError("Please initialize AssetBundleManifest first!");
            yield break;
        }

        using var lease = new BundleLease();
        yield return Open(assetBundleName, lease);
    }

    private (string Bundle, string Asset) NamesOf(string path, string? affix, string? package)
    {
        path = path.Replace('\\', '/');
        var asset = Path.GetFileNameWithoutExtension(path);
        if (!string.IsNullOrEmpty(affix))
        {
            var variant = BundleOf(path, affix, package);
            if (_bundleManifest?.HashOf(variant) is not null)
                return (variant, asset + affix);
        }

        return (BundleOf(path, "", package), asset);
    }

    private static string BundleOf(string path, string affix, string? package) =>
        (string.IsNullOrEmpty(package) ? $"{Path.ChangeExtension(path, null)}{affix}{STR_RESOURCE_POSTNAME}" : package).ToLowerInvariant();

    private IEnumerator LoadGameObjectAsync(
        string bundle, string asset, Type type, LoadResObjHandle? done, HandleParam? param, bool isAsync, bool release)
    {
        var asked = Clock.FrameCount;
        while (!IsReady)
            yield return null;

        SaveFileTool.LoadAssetPath(bundle);
        if (Repo.IsLoad)
            Repo.Log((isAsync ? "AsyncLoadGO: " : "LoadGO ") + bundle);

        Mark(0);
        using var lease = new BundleLease();
        var isMissing = param is { IsFromPool: true } && !_loadedAssetBundles.ContainsKey(bundle) && !File.Exists(FileOf(bundle));
        if (!isMissing)
            yield return Open(bundle, lease);

        if (Clock.FrameCount == asked)
            yield return null;

        if (isMissing && param!.IsForTemplate)
        {
            Answer(null, done, param);
            yield break;
        }

        var kind = isAsync ? "game object async" : "game object";
        if (isMissing || lease.Main is not { } opened)
        {
            Fail($"Load {kind} asset bundle failed at: {bundle}", done, param);
            yield break;
        }

        EngineObject? loaded;
        if (isAsync)
        {
            Mark(2);
            var request = opened.LoadLater(asset, type);
            yield return request;
            Mark(3);
            loaded = request.Result;
        }
        else
        {
            loaded = opened.Load(asset, type);
        }

        if (loaded is null)
        {
            Fail($"Load empty {kind} asset from asset bundle at: {bundle} - {asset}", done, param);
            yield break;
        }

        Mark(5);
        LoadDependencyAssets(bundle, lease, loaded);
        Mark(7);
        Answer(loaded, done, param);
        if (release)
        {
            yield return null;
            Mark(8);
            Release(lease.Bundles, isDelayed: true);
        }

        Mark(9);
        CloseIdleBundles();
        if (!isAsync)
            yield break;

        if (Repo.IsLoad)
            Repo.Log($"AsyncLoadOK: {bundle} cnt={_loadedAssetBundles.Count}");

        Repo.RemoveInfo(bundle);

        // Error reports list the loads under way, and those that failed, with how far each has come.
        void Mark(int phase)
        {
            if (isAsync)
                Repo.AddInfo(bundle, phase);
        }
    }

    /// <summary>The bundles that a failed load did open stay open until the next change of scene.</summary>
    private static void Fail(string error, LoadResObjHandle? done, HandleParam? param)
    {
        Repo.LogError(error);
        Answer(null, done, param);
    }

    // Whatever the caller does with its asset, the load must still give its bundles back.
    private static void Answer(EngineObject? asset, LoadResObjHandle? done, HandleParam? param)
    {
        try
        {
            done?.Invoke(asset, param);
        }
        catch (Exception e)
        {
            Repo.LogException(e);
        }
    }

    /// <summary>Opens the bundles that it needs, then the bundle itself. Ends also when some of them cannot be opened.</summary>
    private IEnumerator Open(string bundle, BundleLease lease)
    {
        string[] names = [.. GetDependencies(bundle), bundle.ToLowerInvariant()];
        for (var first = 0; first < names.Length; first += _maxAssetBundleLoadPerTime)
        {
            var end = Math.Min(first + _maxAssetBundleLoadPerTime, names.Length);
            for (var i = first; i < end; i++)
                lease.Add(Take(names[i]));

            for (var i = first; i < end; i++)
            {
                if (lease.Bundles[i].Reading is { } reading)
                    yield return reading;
            }
        }
    }

    /// <summary>The bundle as it is in memory; else its file is read now, once for all who ask meanwhile.</summary>
    private LoadedAssetBundle Take(string name)
    {
        if (!_loadedAssetBundles.TryGetValue(name, out var bundle))
        {
            bundle = new LoadedAssetBundle(name);
            _loadedAssetBundles.Add(name, bundle);
            bundle.Reading = Game.Instance!.Run(Read(bundle));
        }

        return bundle;
    }

    private string FileOf(string bundle) => GetFilePath(GetPlatformFolder(bundle), usedForWww: false);

    private IEnumerator Read(LoadedAssetBundle bundle)
    {
        var path = FileOf(bundle.Name);
        if (Repo.IsLoad)
            Repo.Log("SyncAB " + path);

        Bundle? file = null;
        if (File.Exists(path))
        {
            var request = BundleFiles.OpenLater(path);
            for (var frames = UIPrefabLoad.DelayLoad; frames > 0; frames--)
                yield return Wait.FrameEnd;

            yield return request;
            file = request.Finish();
        }

        if (bundle.IsOpen)
        {
            file?.Close(); // a font, which could not wait for this
        }
        else if (file is not null)
        {
            bundle.AssetBundle = file;
            bundle.CurrentLifeMode = LifeOf(bundle.Name);
        }
        else
        {
            _loadedAssetBundles.Remove(bundle.Name);
            Repo.LogErrorFormat("Failed loading bundle \"{0}\" because it is empty.", bundle.Name);
        }
    }
}
