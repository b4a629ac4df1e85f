/*
 * Groups the sources into bundles by the name that BundleOf gives each, and describes the result
 * in a manifest. The constructor does the grouping once, so IsBuiltIn must be settled before it
 * runs. Manifest is called after the bundles are written, because it needs their hashes; it gets
 * each bundle's needs by following the References of its files.
 */
using System.Text;
using System.Text.Json;

namespace Meridel.Content;

/// <summary>Which source goes into which bundle, and which bundles need which.</summary>
internal sealed class BundlePlan
{
    private readonly SortedDictionary<string, List<SourceFile>> _bundles = new(StringComparer.Ordinal);

    public BundlePlan(Sources sources)
    {
        foreach (var file in sources.Files)
        {
            if (BundleOf(file) is not { } bundle)
                continue;

            if (!_bundles.TryGetValue(bundle, out var files))
                _bundles.Add(bundle, files = []);

            files.Add(file);
        }
    }

    /// <summary>In order of their names.</summary>
    public IEnumerable<KeyValuePair<string, List<SourceFile>>> Bundles => _bundles;

    /// <summary>The manifest's text, once the bundles are made.</summary>
    public byte[] Manifest(Func<string, UInt128> hashOf)
    {
        // Numbered from 0 in name order before anything is written, since a bundle may need one
        // that comes later in the list.
        var places = new Dictionary<string, int>();
        foreach (var bundle in _bundles.Keys)
            places.Add(bundle, places.Count);

        using var text = new MemoryStream();
        // The inner block disposes the writer, which flushes it; only then is the stream complete.
        using (var json = new Utf8JsonWriter(text))
        {
            json.WriteStartObject();
            json.WriteString("type", nameof(BundleManifest));
            json.WriteStartArray("bundles");
            foreach (var bundle in _bundles.Keys)
            {
                json.WriteStartArray();
                json.WriteStringValue(bundle);
                // Padded with zeros to 32 digits.
                json.WriteStringValue(hashOf(bundle).ToString("x32"));
                foreach (var needed in NeedsOf(bundle))
                    json.WriteNumberValue(places[needed]);

                json.WriteEndArray();
            }

            json.WriteEndArray();
            json.WriteEndObject();
        }

        return text.ToArray();
    }

    /// <summary>
    /// Built-in is asked first, so a shader marked so stays out of its pack. Without a pack, the
    /// extension is replaced: "ui/a.json" goes into "ui/a.bundle", together with any other "ui/a"
    /// file.
    /// </summary>
    public static string? BundleOf(SourceFile file) =>
        file.IsBuiltIn || file.IsMovie ? null
        : Pack.Of(file) is { } pack ? pack.Bundle
        : $"{Path.ChangeExtension(file.Asset, null)}.bundle";

    /// <summary>All that a bundle needs, also indirectly; each before those that it needs itself.</summary>
    public List<string> NeedsOf(string bundle)
    {
        var found = new List<string>();
        var seen = new HashSet<string> { bundle };
        Visit(bundle);
        found.Reverse();
        return found;

        // Adds a bundle after its own needs, and the caller reverses the list. If A needs B and C,
        // and B needs C, found becomes C, B and the result B, C. The seen set ends circles, in
        // which the order cannot hold for every pair, and keeps the bundle itself out.
        void Visit(string user)
        {
            foreach (var needed in DirectNeedsOf(user))
            {
                if (!seen.Add(needed))
                    continue;

                Visit(needed);
                found.Add(needed);
            }
        }
    }

    private SortedSet<string> DirectNeedsOf(string bundle)
    {
        var needs = new SortedSet<string>(StringComparer.Ordinal);
        foreach (var file in _bundles[bundle])
        {
            foreach (var needed in file.References)
            {
                // Built-in files and the movie have no bundle here, so they add no need. The
                // bundle's own name can turn up; NeedsOf drops it.
                if (BundleOf(needed) is { } other)
                    needs.Add(other);
            }
        }

        return needs;
    }
}
