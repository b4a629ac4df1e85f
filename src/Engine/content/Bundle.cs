using System.Buffers.Binary;
using System.Text.Json;

namespace Engine;

/// <summary>An open file with assets. While it is open, what was loaded from it stays.</summary>
public sealed class Bundle : EngineObject
{
    private readonly BundleFile _file;
    private readonly HashSet<EngineObject> _loaded = [];

    private Bundle(BundleFile file)
    {
        _file = file;
        Assets = OpenBundles.AssetsOf(file);
        Name = Path.GetFileNameWithoutExtension(file.FilePath);
        OpenBundles.Add(this);
    }

    /// <summary>Full paths, in stored order.</summary>
    public IReadOnlyList<string> AssetNames => _file.Names;

    internal StoredAsset[] Assets { get; }

    /// <summary>How many reads of all bundles other threads have not handed over yet.</summary>
    public static int UnderWay => ContentLoop.UnderWay;

    /// <summary>Null, and a line in the log, for a missing or damaged file.</summary>
    public static Bundle? Open(string file)
    {
        try
        {
            return new Bundle(new BundleFile(file));
        }
        catch (Exception e) when (BundleFile.IsFault(e))
        {
            EngineLog.Write(LogKind.Error, $"Bundle {file} not opened: {e.Message}");
            return null;
        }
    }

    public static Request<Bundle> OpenLater(string file)
    {
        var request = new Request<Bundle>();
        ContentLoop.RunAside(
            () => new BundleFile(file),
            (opened, error) =>
            {
                if (error is not null)
                    EngineLog.Write(LogKind.Error, $"Bundle {file} not opened: {error}");

                request.Finish(opened is null ? null : new Bundle(opened), error);
            });
        return request;
    }

    /// <summary>Forgets the assets; those in use live on.</summary>
    public void Close() => DestroyNow();

    /// <summary>The asset of that full path, file name or stem, ignoring case. "soldier.glb#Run" is a part of one.</summary>
    public EngineObject? Load(string name, Type type)
    {
        var (path, part) = AssetPath.Split(name);
        var index = Find(path);
        if (index >= 0 && !IsDestroyed)
            return Load(index, type, part);

        EngineLog.Write(LogKind.Error, $"Bundle {Name} {(index < 0 ? "has no asset" : "is closed and cannot load")} \"{name}\"");
        return null;
    }

    /// <summary>Decodes on other threads. Ends with null when the bundle was closed meanwhile.</summary>
    public Request<EngineObject> LoadLater(string name, Type type)
    {
        var request = new Request<EngineObject>();
        var ahead = new DecodeAhead(this, Find(AssetPath.Split(name).Path));
        ContentLoop.RunAside(
            () => ahead.Run(progress => request.Progress = progress),
            (_, _) =>
            {
                // What could not be decoded says why now.
                request.Finish(IsDestroyed ? null : Load(name, type));
                ahead.Drop();
            });
        return request;
    }

    /// <summary>All assets of that type, in stored order.</summary>
    public void LoadAll(Type type, List<EngineObject> into)
    {
        for (var i = 0; i < Assets.Length && !IsDestroyed; i++)
        {
            if (Assets[i].Kind.CanBe(type) && Load(i, type, "", isSearch: true) is { } asset)
                into.Add(asset);
        }
    }

    /// <summary>Those of its assets that exist already, whoever has loaded them.</summary>
    public void GetLoaded(List<EngineObject> into)
    {
        foreach (var stored in Assets)
            stored.GetAlive(into);
    }

    /// <summary>The hash that the file bears, without a look at its contents.</summary>
    public static bool TryReadHash(string file, out UInt128 hash, out long length)
    {
        try
        {
            using var handle = File.OpenHandle(file);
            hash = BinaryPrimitives.ReadUInt128BigEndian(BundleFormat.ReadHead(handle, out length));
            return true;
        }
        catch (Exception e) when (BundleFile.IsFault(e))
        {
            (hash, length) = (default, 0);
            return false;
        }
    }

    /// <summary>Reads the whole file: true when it is undamaged.</summary>
    public static bool Verify(string file) => FaultIn(file) is null;

    /// <summary>Reads the whole file: true when its content is wrong. One that cannot be read just now may be sound.</summary>
    public static bool IsDamaged(string file) => FaultIn(file) is InvalidDataException;

    internal int Find(string path) => _file.Find(path);

    internal byte[] Read(int index) => _file.Read(index);

    /// <summary>Any thread.</summary>
    internal object Decode(int index) => Assets[index].Decode(_file, index);

    /// <param name="isSearch">Another type is no fault, the caller looks for whatever fits.</param>
    internal EngineObject? Load(int index, Type type, string part, bool isSearch = false)
    {
        var stored = Assets[index];
        try
        {
            if (Get(index, type, part) is { } asset)
                return asset;

            if (!isSearch)
                EngineLog.Write(LogKind.Error, $"{stored.Name} holds no {type.Name}{(part.Length == 0 ? "" : $" \"{part}\"")}");
        }
        // Whatever went wrong, also in a component's constructor, must not stop who waits for the asset.
        catch (Exception e)
        {
            Tell(stored, e);
        }

        return null;
    }

    /// <summary>The text of a scene; a line in the log tells why there is none.</summary>
    internal JsonDocument? ReadScene(int index)
    {
        try
        {
            return (JsonDocument)Assets[index].Take(_file, index);
        }
        catch (Exception e)
        {
            Tell(Assets[index], e);
            return null;
        }
    }

    private static Exception? FaultIn(string file)
    {
        try
        {
            new BundleFile(file).Dispose();
            return null;
        }
        catch (Exception e) when (BundleFile.IsFault(e))
        {
            return e;
        }
    }

    internal override void Released()
    {
        OpenBundles.Remove(this);
        _loaded.Clear();
        _file.Dispose();
    }

    private void Tell(StoredAsset stored, Exception e) =>
        EngineLog.Write(LogKind.Error, $"{stored.Name} in {_file.FilePath}: {e.Message}", BundleFile.IsFault(e) ? "" : e.StackTrace ?? "");

    /// <summary>Null when the asset is of another type. A damaged one throws.</summary>
    private EngineObject? Get(int index, Type type, string part)
    {
        var stored = Assets[index];
        if (type == typeof(EngineObject))
            type = stored.Kind switch { AssetKind.Model => typeof(Node), AssetKind.Picture => typeof(Texture), _ => type };

        var asset = stored.FindAlive(type, part) ?? Make(stored, index, type, part);
        if (!type.IsInstanceOfType(asset))
            return null;

        _loaded.Add(asset);
        return asset;
    }

    private EngineObject? Make(StoredAsset stored, int index, Type type, string part)
    {
        if (type == typeof(RawAsset) && stored.Kind != AssetKind.Raw)
            return new RawAsset(_file.Read(index)) { Name = stored.Stem };

        if (type == typeof(Sprite) && stored.Kind == AssetKind.Picture)
            return stored.Remember(ObjectReader.WholeSprite((Texture)Get(index, typeof(Texture), "")!));

        if (type != typeof(Model) && stored.Kind == AssetKind.Model)
        {
            var model = (Model)Get(index, typeof(Model), "")!;
            return type == typeof(Node) ? stored.Remember(model.NewTemplate(stored.Name, OpenBundles.Source)) : model.Find(type, part);
        }

        var decoded = stored.Take(_file, index);
        return decoded is JsonDocument json
            ? new ObjectReader(stored.Name, OpenBundles.Source).Read(json.RootElement, o => stored.Remember(o))
            : stored.Remember((EngineObject)decoded);
    }
}
