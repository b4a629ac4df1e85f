using System.Text.Json;

namespace Engine;

/// <summary>Decodes an asset and all that it refers to on a worker thread; the main thread then finds them ready.</summary>
internal sealed class DecodeAhead(Bundle bundle, int index)
{
    private readonly List<(Bundle Bundle, int Index)> _assets = [];
    private readonly HashSet<StoredAsset> _known = [];

    public DecodeAhead Run(Action<float> progress)
    {
        if (index >= 0)
            Add(bundle, index);

        for (var i = 0; i < _assets.Count; i++)
        {
            progress((float)i / _assets.Count);
            var asset = _assets[i];
            try
            {
                AddReferences(asset.Bundle.Decode(asset.Index), asset.Bundle.At(asset.Index));
            }
            catch (Exception e) when (BundleFile.IsFault(e))
            {
                // The main thread meets the same fault and tells it.
            }
        }

        return this;
    }

    public void Drop()
    {
        foreach (var (from, at) in _assets)
            from.At(at).Drop();
    }

    private void Add(Bundle from, int at)
    {
        var stored = from.At(at);
        if (_known.Add(stored) && stored.FindAlive(typeof(EngineObject), "") is null)
            _assets.Add((from, at));
    }

    private void AddPath(string path)
    {
        if (OpenBundles.Locate(AssetPath.Split(path).Path) is var (from, at))
            Add(from, at);
    }

    private void AddReferences(object decoded, StoredAsset stored)
    {
        if (decoded is JsonDocument json)
            AddReferences(json.RootElement);
        else if (decoded is Model model)
            model.EachMaterial(stored.Name, AddPath);
    }

    // Any text that begins with "/" may be a path.
    private void AddReferences(JsonElement value)
    {
        if (value.ValueKind == JsonValueKind.Object)
        {
            foreach (var part in value.EnumerateObject())
                AddReferences(part.Value);
        }
        else if (value.ValueKind == JsonValueKind.Array)
        {
            foreach (var item in value.EnumerateArray())
                AddReferences(item);
        }
        else if (value.ValueKind == JsonValueKind.String && value.GetString() is ['/', ..] path)
        {
            AddPath(path);
        }
    }
}
