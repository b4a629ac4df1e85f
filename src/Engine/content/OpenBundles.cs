/*
 * Keeps the list of open bundles and finds assets in them by path, the newest bundle first. The
 * state is static; Source only lends it to readers as an IAssetSource. Stored holds the asset
 * records of each file beyond its closing, so that reopening the same file meets the objects still
 * alive, until ForgetDead or Reset drops them.
 */
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Engine;

/// <summary>All open bundles: references inside assets are looked up here.</summary>
internal sealed class OpenBundles : IAssetSource
{
    public static readonly OpenBundles Source = new();

    // By file and hash: an update may put another file at the same place.
    private static readonly Dictionary<string, StoredAsset[]> Stored = [];

    // Replaced as a whole, so that worker threads can walk it.
    private static volatile Bundle[] _newestFirst = [];

    public static StoredAsset[] AssetsOf(BundleFile file)
    {
        // The bytes of the hash are taken as characters, two to each, so the key is for comparing
        // and not for printing.
        var key = string.Concat(Path.GetFullPath(file.FilePath), MemoryMarshal.Cast<byte, char>(file.Hash));
        if (!Stored.TryGetValue(key, out var assets))
        {
            assets = new StoredAsset[file.Entries.Length];
            for (var i = 0; i < assets.Length; i++)
                assets[i] = new StoredAsset(file.Entries[i].Name, file.Entries[i].Kind);

            Stored.Add(key, assets);
        }

        return assets;
    }

    /// <summary>
    /// Put in front, so its assets hide those of the same path in older bundles. Threads in the
    /// middle of a walk finish on the old array.
    /// </summary>
    public static void Add(Bundle bundle) => _newestFirst = [bundle, .. _newestFirst];

    public static void Remove(Bundle bundle)
    {
        var rest = new List<Bundle>(_newestFirst);
        rest.Remove(bundle);
        _newestFirst = [.. rest];
    }

    /// <summary>Any thread.</summary>
    public static (Bundle Bundle, int Index)? Locate(string path)
    {
        foreach (var bundle in _newestFirst)
        {
            var index = bundle.Find(path);
            if (index >= 0)
                return (bundle, index);
        }

        return null;
    }

    /// <summary>The scene of that name.</summary>
    public static (Bundle Bundle, int Index)? LocateScene(string name)
    {
        foreach (var bundle in _newestFirst)
        {
            var index = bundle.Find(name);
            // Something else of that name in a newer bundle does not end the search, unlike in
            // Locate.
            if (index >= 0 && bundle.Assets[index].Kind == AssetKind.Scene)
                return (bundle, index);
        }

        return null;
    }

    /// <summary>Files that are closed and of which nothing lives.</summary>
    public static void ForgetDead()
    {
        // Dictionary allows Remove during its own enumeration.
        foreach (var (key, assets) in Stored)
        {
            // Compares the arrays by identity, which works because AssetsOf hands out the same
            // array for the same key.
            var isOpen = Array.Exists(_newestFirst, bundle => bundle.Assets == assets);
            if (!isOpen && !Array.Exists(assets, asset => asset.FindAlive(typeof(EngineObject), "") is not null))
                Stored.Remove(key);
        }
    }

    public static void Reset()
    {
        // The loop holds on to the array it began with, so a Remove during Close would not disturb
        // it.
        foreach (var bundle in _newestFirst)
            bundle.Close();

        Stored.Clear();
    }

    public EngineObject? Find(string path, Type type)
    {
        var (file, part) = AssetPath.Split(path);
        return Locate(file) is var (bundle, index) ? bundle.Load(index, type, part) : null;
    }

    /// <summary>
    /// Only the newest match counts: if it is of another kind, the result is null.
    /// </summary>
    public JsonElement? FindObject(string path) =>
        Locate(AssetPath.Split(path).Path) is var (bundle, index) && bundle.Assets[index].Kind == AssetKind.Object
            ? ObjectReader.Parse(bundle.Read(index)).RootElement
            : null;

    public Model? FindModel(string path) => Find(path, typeof(Model)) as Model;

    public void Complain(string file, Place place, string fault) => EngineLog.Write(LogKind.Error, $"{file}: {place}: {fault}");
}
