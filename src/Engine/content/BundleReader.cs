using System.Text.Json;

namespace Engine;

/// <summary>Reads a bundle on any thread, without a world.</summary>
public sealed class BundleReader : IDisposable, IAssetSource
{
    private readonly BundleFile _file;

    /// <exception cref="InvalidDataException">The file is damaged.</exception>
    public BundleReader(string file) => _file = new BundleFile(file);

    /// <summary>Full paths, in stored order.</summary>
    public IReadOnlyList<string> AssetNames => _file.Names;

    /// <summary>The bytes of the asset of that full path, file name or stem, ignoring case.</summary>
    public byte[] Read(string name) => _file.Read(Find(name));

    /// <summary>A record of numbers and texts. Without a world there is nothing that it could refer to.</summary>
    public T ReadData<T>(string name) where T : DataAsset, new()
    {
        var index = Find(name);
        var json = (JsonDocument)AssetDecoder.Decode(AssetKind.Object, name, _file.Read(index));
        return (T)new ObjectReader(_file.Names[index], this).ReadData(new T(), json.RootElement);
    }

    public void Dispose() => _file.Dispose();

    EngineObject? IAssetSource.Find(string path, Type type) => null;

    JsonElement? IAssetSource.FindObject(string path) => null;

    Model? IAssetSource.FindModel(string path) => null;

    void IAssetSource.Complain(string file, Place place, string fault) => OpenBundles.Source.Complain(file, place, fault);

    private int Find(string name)
    {
        var index = _file.Find(name);
        return index >= 0 ? index : throw new FileNotFoundException($"{_file.FilePath} has no asset \"{name}\"");
    }
}
