using System.Text.Json;

namespace Engine;

/// <summary>Decodes an asset and all that it refers to, on many threads; the main thread then finds them ready.</summary>
internal sealed class DecodeAhead(Bundle bundle, int index)
{
    private readonly List<(Bundle Bundle, int Index)> _assets = [];
    private readonly HashSet<StoredAsset> _known = [];

    public DecodeAhead Run(Action<float>? progress = null)
    {
        if (index >= 0)
            Add(bundle, index);

        // What one round decodes tells what the next one needs.
        for (var first = 0; first < _assets.Count;)
        {
            progress?.Invoke((float)first / _assets.Count);
            var round = _assets.GetRange(first, _assets.Count - first);
            var decoded = new object?[round.Count];
            if (decoded.Length == 1)
                decoded[0] = TryDecode(round[0].Bundle, round[0].Index); // the first round: no need to wake others
            else
                Parallel.For(0, decoded.Length, i => decoded[i] = TryDecode(round[i].Bundle, round[i].Index));

            first = _assets.Count;
            for (var i = 0; i < decoded.Length; i++)
            {
                if (decoded[i] is JsonDocument json)
                    AddReferences(json.RootElement);
                else if (decoded[i] is Model model)
                    model.EachMaterial(round[i].Bundle.Assets[round[i].Index].Name, AddPath);
            }
        }

        return this;
    }

    /// <summary>Forgets what nobody has taken.</summary>
    public void Drop()
    {
        foreach (var (from, at) in _assets)
            from.Assets[at].Drop();
    }

    private static object? TryDecode(Bundle from, int at)
    {
        try
        {
            return from.Decode(at);
        }
        catch (Exception)
        {
            return null; // the main thread meets the same fault and tells it
        }
    }

    private void Add(Bundle from, int at)
    {
        var stored = from.Assets[at];
        if (_known.Add(stored) && stored.FindAlive(typeof(EngineObject), "") is null)
            _assets.Add((from, at));
    }

    private void AddPath(string path)
    {
        if (OpenBundles.Locate(AssetPath.Split(path).Path) is var (from, at))
            Add(from, at);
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
