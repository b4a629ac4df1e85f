using System.Globalization;
using System.Text.Json;

namespace Engine;

/// <summary>What a package holds: the hash of each bundle, and the bundles that must be open before it is used.</summary>
public sealed class BundleManifest : DataAsset
{
    private readonly Dictionary<string, (UInt128 Hash, string[] Needs)> _bundles = new(StringComparer.OrdinalIgnoreCase);

    public IEnumerable<string> Bundles => _bundles.Keys;

    /// <summary>All bundles that it needs, also indirectly; each stands before those it needs itself. Empty for an unknown one.</summary>
    public string[] DependenciesOf(string bundle) => _bundles.TryGetValue(bundle, out var found) ? found.Needs : [];

    public UInt128? HashOf(string bundle) => _bundles.TryGetValue(bundle, out var found) ? found.Hash : null;

    /// <summary>{ "type": "BundleManifest", "bundles": [["name", "hash", 2, 5], ...] }: the numbers are places in this list.</summary>
    internal static BundleManifest Read(JsonElement root)
    {
        try
        {
            var manifest = new BundleManifest();
            var rows = root.GetProperty("bundles");
            var names = new string[rows.GetArrayLength()];
            var place = 0;
            foreach (var row in rows.EnumerateArray())
                names[place++] = row[0].GetString()!;

            foreach (var row in rows.EnumerateArray())
            {
                var needs = new string[row.GetArrayLength() - 2];
                for (var i = 0; i < needs.Length; i++)
                    needs[i] = names[row[i + 2].GetInt32()];

                var hash = UInt128.Parse(row[1].GetString()!, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture);
                manifest._bundles.Add(row[0].GetString()!, (hash, needs));
            }

            return manifest;
        }
        catch (Exception e) when (e is InvalidOperationException or KeyNotFoundException or FormatException
            or ArgumentException or IndexOutOfRangeException)
        {
            throw new InvalidDataException($"damaged manifest: {e.Message}", e);
        }
    }
}
