namespace Engine;

/// <summary>
/// One asset of a file, for all bundles that opened this file. It remembers what it handed out without keeping it
/// alive, so that no asset exists twice. Any thread may use it.
/// </summary>
internal sealed class StoredAsset(string name, AssetKind kind)
{
    private readonly Lock _decoding = new();
    private readonly List<WeakReference<EngineObject>> _handedOut = [];
    private object? _decoded;

    public string Name => name;
    public string Stem { get; } = Path.GetFileNameWithoutExtension(name);
    public AssetKind Kind => kind;

    /// <summary>The living object of that type; a part of a model also goes by name.</summary>
    public EngineObject? FindAlive(Type type, string part)
    {
        lock (_handedOut)
        {
            for (var i = _handedOut.Count - 1; i >= 0; i--)
            {
                if (!_handedOut[i].TryGetTarget(out var asset) || !asset.Exists())
                    _handedOut.RemoveAt(i);
                else if (type.IsInstanceOfType(asset) && (part.Length == 0 || part == asset.Name))
                    return asset;
            }
        }

        return null;
    }

    public void GetAlive(List<EngineObject> into)
    {
        lock (_handedOut)
        {
            foreach (var reference in _handedOut)
            {
                if (reference.TryGetTarget(out var asset) && asset.Exists())
                    into.Add(asset);
            }
        }
    }

    public T Remember<T>(T asset) where T : EngineObject
    {
        lock (_handedOut)
            _handedOut.Add(new WeakReference<EngineObject>(asset));

        return asset;
    }

    /// <summary>Decodes ahead, once, also when several threads ask. The result waits for <see cref="Take"/>.</summary>
    public object Decode(BundleFile file, int index)
    {
        // Whoever comes second needs the result anyway, and waiting for it is shorter than decoding again.
        lock (_decoding)
            return _decoded ??= AssetDecoder.Decode(kind, name, file.Read(index));
    }

    public object Take(BundleFile file, int index)
    {
        lock (_decoding)
        {
            var decoded = Decode(file, index);
            _decoded = null;
            return decoded;
        }
    }

    /// <summary>Forgets what was decoded ahead and not taken.</summary>
    public void Drop() => _decoded = null;
}
