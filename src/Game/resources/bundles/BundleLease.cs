using System.Diagnostics;

namespace Meridel;

/// <summary>
/// What a load under way holds: a bundle with all that it needs. It remembers them themselves, not their names,
/// so it never gives back what another load opened anew.
/// </summary>
internal sealed class BundleLease : IDisposable
{
    private readonly List<LoadedAssetBundle> _bundles = [];

    /// <summary>The bundle itself comes last.</summary>
    public IReadOnlyList<LoadedAssetBundle> Bundles => _bundles;

    /// <summary>None when it, or one that it needs, could not be opened.</summary>
    public Bundle? Main => _bundles is [.., var main] && _bundles.TrueForAll(static b => b.IsOpen) ? main.AssetBundle : null;

    public void Add(LoadedAssetBundle bundle)
    {
        bundle.Count++;
        bundle.Loads++;
        bundle.IdleSince = null;
        _bundles.Add(bundle);
    }

    /// <summary>The load is over. Its references stay until somebody releases them.</summary>
    public void Dispose()
    {
        foreach (var bundle in _bundles)
        {
            Debug.Assert(bundle.Loads > 0, "A load has ended twice");
            bundle.Loads--;
        }
    }
}
