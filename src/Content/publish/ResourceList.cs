using static Meridel.ResourceUpdateManager;

namespace Meridel.Content;

/// <summary>What of a package an update can replace: the bundles, their manifest, and the patch list.</summary>
internal static class ResourceList
{
    private const string PatchList = "PatchList.asset", ExtractFile = "extract.assets";

    /// <summary>What WriteInto writes.</summary>
    public static readonly string[] OwnFiles = [NAME_VERSION_FILE_NAME, NAME_UPDATE_FILE_NAME, ExtractFile];

    /// <summary>In order of their names.</summary>
    public static List<UpdateInfo> Of(string package)
    {
        var files = Package.BundlesIn(package).ToList();
        if (File.Exists(Path.Combine(package, PatchList)))
            files.Add(Path.Combine(package, PatchList));

        return [.. files.Select(Describe).OrderBy(f => f.m_strPath, StringComparer.Ordinal)];

        UpdateInfo Describe(string file)
        {
            var path = Path.GetRelativePath(package, file).Replace('\\', '/');
            var size = checked((int)new FileInfo(file).Length);

            // The manifest tells the hashes of the others, so it cannot have its own.
            return path is PatchList or NAME_ASSET_BUNDLE_MANIFEST_UPDATE || !Bundle.TryReadHash(file, out var hash, out _)
                ? new UpdateInfo(path, new Md5Calculator().ComputeHash(File.ReadAllBytes(file)), size, 1, 0)
                : new UpdateInfo(path, UpdateCheck.TextOf(hash), size, 0, 0);
        }
    }

    /// <summary>The files that tell the game what its package holds, and what of it to extract at the first start.</summary>
    public static void WriteInto(string package, ClientVersion version)
    {
        var files = Of(package);
        var extracted = files.ConvertAll(f => f.m_strPath).FindAll(path => path is PatchList or NAME_ASSET_BUNDLE_MANIFEST_UPDATE);
        WriteLines(NAME_VERSION_FILE_NAME, VersionFile.LineOf(version), "Package");
        WriteLines(ExtractFile, [NAME_VERSION_FILE_NAME, NAME_UPDATE_FILE_NAME, .. extracted]);
        File.WriteAllBytes(Path.Combine(package, NAME_UPDATE_FILE_NAME), UpdateList.Write(files));

        void WriteLines(string name, params string[] lines) =>
            File.WriteAllText(Path.Combine(package, name), string.Concat(lines.Select(line => line + "\r\n")));
    }
}
