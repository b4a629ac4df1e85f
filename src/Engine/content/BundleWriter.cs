namespace Engine;

/// <summary>Writes a bundle file; the same contents give the same bytes.</summary>
public sealed class BundleWriter
{
    private readonly List<(string Name, AssetKind Kind, byte[] Content)> _assets = [];

    /// <summary>Adds a file under its path. The extension tells what it is.</summary>
    public void Add(string name, byte[] content) => Add(name, AssetKinds.Of(name), content);

    internal void Add(string name, AssetKind kind, byte[] content)
    {
        ArgumentException.ThrowIfNullOrEmpty(name);
        foreach (var asset in _assets)
        {
            if (string.Equals(asset.Name, name, StringComparison.OrdinalIgnoreCase))
                throw new ArgumentException($"Asset \"{name}\" added twice");
        }

        _assets.Add((name, kind, content));
    }

    public void Write(string file) => File.WriteAllBytes(file, ToArray());

    internal byte[] ToArray() => BundleFormat.Write(_assets);
}
