using static Meridel.ResourceUpdateManager;

namespace Meridel;

/// <summary>Tells whether a file is the one that the server's list means. Any thread, one at a time.</summary>
internal sealed class UpdateCheck(BundleManifest manifest)
{
    private readonly Md5Calculator _md5 = new();

    public static string TextOf(UInt128 hash) => hash.ToString("x32");

    public bool IsRight(UpdateInfo entry, string file) => entry.m_nUsedMd5Hash > 0
        ? entry.m_strHashString.Length > 0 && _md5.ComputeHash(file) == entry.m_strHashString
        : IsBundle(entry, file);

    // Manifest, head and contents must agree with the list.
    private bool IsBundle(UpdateInfo entry, string file) =>
        entry.m_strPath.StartsWith(NAME_ASSET_BUNDLE_MANIFEST + "/", StringComparison.Ordinal)
        && manifest.HashOf(entry.m_strPath[(NAME_ASSET_BUNDLE_MANIFEST.Length + 1)..]) is { } expected
        && TextOf(expected) == entry.m_strHashString
        && OwnFolders.CanRead(file)
        && Bundle.TryReadHash(file, out var hash, out _) && hash == expected
        && Bundle.Verify(file);
}
