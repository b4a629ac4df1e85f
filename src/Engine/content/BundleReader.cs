namespace Engine;

/// <summary>Reads a bundle on any thread, without a world.</summary>
public sealed class BundleReader : IDisposable
{
    public BundleReader(string file) => throw null!;
    public IReadOnlyList<string> AssetNames => throw null!;
    public byte[] Read(string name) => throw null!;
    public T ReadData<T>(string name) where T : DataAsset, new() => throw null!;
    public void Dispose() => throw null!;
}
