namespace Meridel.Content;

/// <summary>The folder that the game is started from. Files that are right already are left alone.</summary>
internal sealed class Package(string folder)
{
    public const string BundleFolder = "AssetBundle";

    private readonly Dictionary<string, UInt128> _files = [];

    /// <summary>Paths below the folder, in the order they were added.</summary>
    public IEnumerable<string> Files => _files.Keys;

    public string Folder => folder;

    public UInt128 HashOf(string file) => _files[file];

    /// <summary>A bundle of sources. With a cipher, packs are stored as the game expects them.</summary>
    public void Add(string file, IEnumerable<SourceFile> sources, PackCipher? cipher)
    {
        var bundle = new BundleWriter();
        foreach (var source in sources)
        {
            if (cipher is null || Pack.Of(source) is not { } pack)
                bundle.Add(source.Asset, source.Kind, source.Bytes);
            else
                pack.AddTo(bundle, source, cipher);
        }

        Write(file, bundle);
    }

    public void Add(string file, string asset, byte[] content)
    {
        var bundle = new BundleWriter();
        bundle.Add(asset, content);
        Write(file, bundle);
    }

    /// <summary>A file that is no bundle.</summary>
    public void Add(string file, byte[] content)
    {
        _files.Add(file, default);
        var path = Path.Combine(folder, file);
        if (!File.Exists(path) || !content.AsSpan().SequenceEqual(File.ReadAllBytes(path)))
            Replace(path, content);
    }

    /// <summary>Takes note of files that somebody else wrote into the folder.</summary>
    public void Include(params ReadOnlySpan<string> files)
    {
        foreach (var file in files)
            _files.Add(file, default);
    }

    /// <summary>The files in the folder of the bundles. What a link leads to belongs to somebody else.</summary>
    public static string[] BundlesIn(string package)
    {
        var options = new EnumerationOptions { RecurseSubdirectories = true, AttributesToSkip = FileAttributes.ReparsePoint };
        return Directory.GetFiles(Path.Combine(package, BundleFolder), "*", options);
    }

    /// <summary>Bundles of sources that are gone. Nothing else in the folder is ours to delete.</summary>
    public void RemoveOthers()
    {
        foreach (var path in BundlesIn(folder))
        {
            if (!_files.ContainsKey(Path.GetRelativePath(folder, path).Replace('\\', '/')))
                File.Delete(path);
        }
    }

    private void Write(string file, BundleWriter bundle)
    {
        var path = Path.Combine(folder, file);
        var bytes = bundle.ToArray();
        var hash = BundleFormat.HashIn(bytes);
        _files.Add(file, hash);
        if (Bundle.TryReadHash(path, out var present, out _) && present == hash)
            return;

        Replace(path, bytes);
    }

    // A running game may have the old file open.
    private static void Replace(string path, byte[] bytes)
    {
        using var file = new AtomicFile(path);
        file.Stream.Write(bytes);
        file.Commit(flush: false);
    }
}
