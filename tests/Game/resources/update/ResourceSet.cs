/*
 * Builds the resources of one version in memory and can publish them on a FileServer or install
 * them into a folder. The constructor adds the bundles first, then the manifest made from their
 * hashes, then the plain file; each addition fills Files and the list of UpdateInfo together.
 * Publish serves one bundle in packed form and signs the list, while Install and IsInstalled deal
 * with the unpacked files.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using static Meridel.ResourceUpdateManager;

namespace Game.Tests;

/// <summary>All resources of one version: three bundles and their manifest, and a plain file.</summary>
internal sealed class ResourceSet
{
    public const string Manifest = "AssetBundle/AssetBundle", Packed = "AssetBundle/packed.bundle", Plain = "AssetBundle/plain.bundle",
        Same = "AssetBundle/same.bundle", Record = "PatchList.asset";

    /// <summary>
    /// Shared by all sets of the process, so that one PublicKey fits the signatures of each
    /// version.
    /// </summary>
    private static readonly ECDsa Key = ECDsa.Create(ECCurve.NamedCurves.nistP256);

    /// <summary>
    /// Holds the bundle being written during construction and is deleted at its end.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("resources").FullName;
    private readonly List<UpdateInfo> _list = [];

    /// <param name="record">Content of the plain file; none: another one in each version.</param>
    public ResourceSet(string version, string? record = null)
    {
        Version = $"App:{version}\n";
        AddBundle(Packed, version, isPacked: true);
        AddBundle(Plain, version);
        // Its content does not depend on the version, so this bundle has the same hash in two sets
        // and an update between them need not fetch it.
        AddBundle(Same, "always the same");
        // Must run while the list holds the bundles alone, before the manifest and the plain file
        // join it. Paths lose their folder here: "AssetBundle/same.bundle" is entered as
        // "same.bundle".
        var bundles = string.Join(',', _list.ConvertAll(e => $"[\"{e.m_strPath["AssetBundle/".Length..]}\",\"{e.m_strHashString}\"]"));
        AddPlain(Manifest, BundleOf("assetbundlemanifest.json", $"{{\"type\":\"BundleManifest\",\"bundles\":[{bundles}]}}"));
        AddPlain(Record, Encoding.UTF8.GetBytes(record ?? version));
        Directory.Delete(_folder, recursive: true);
    }

    public static string PublicKey => Convert.ToBase64String(Key.ExportSubjectPublicKeyInfo());

    public string Version { get; init; }

    /// <summary>
    /// One line per file: path, hash, size, 1 if the hash is an MD5 or 0 if it is the bundle's own,
    /// and 1 if the file is served packed. The invariant culture keeps the numbers the same on any
    /// machine.
    /// </summary>
    public string List => string.Concat(_list.ConvertAll(e => string.Create(
        CultureInfo.InvariantCulture, $"{e.m_strPath},{e.m_strHashString},{e.m_nSize},{e.m_nUsedMd5Hash},{e.m_nCompressed}\n")));

    /// <summary>As they are installed.</summary>
    public Dictionary<string, byte[]> Files { get; } = [];

    /// <summary>
    /// What the server sends in place of the entry in Files under the same path.
    /// </summary>
    private Dictionary<string, byte[]> PackedFiles { get; } = [];

    /// <summary>
    /// Counts bytes as they are downloaded, so a packed bundle counts with its packed size. Paths
    /// that are not in the list add nothing.
    /// </summary>
    public int SizeOf(params string[] paths) => _list.Where(e => paths.Contains(e.m_strPath)).Sum(e => e.m_nSize);

    /// <param name="extraLine">Of the list; it is signed with the others.</param>
    public void Publish(FileServer server, string extraLine = "")
    {
        var list = Encoding.UTF8.GetBytes(List + extraLine);
        // Removes whatever was served before, including files that a test added itself.
        server.Files.Clear();
        server.Files["version.assets"] = Encoding.UTF8.GetBytes(Version);
        server.Files["update.assets"] = list;
        // The signature covers the version directly followed by the list, so neither can be
        // exchanged alone.
        server.Files["update.assets.sig"] = Key.SignData(
            [.. Encoding.UTF8.GetBytes(Version), .. list], HashAlgorithmName.SHA256, DSASignatureFormat.Rfc3279DerSequence);
        foreach (var (path, content) in Files)
            server.Files[path] = PackedFiles.GetValueOrDefault(path, content);
    }

    public void Install(string folder)
    {
        foreach (var (path, content) in Files)
            Write(path, content);

        // Both are written apart from the loop because Files does not contain them.
        Write("version.assets", Encoding.UTF8.GetBytes(Version));
        Write("update.assets", Encoding.UTF8.GetBytes(List));

        void Write(string path, byte[] content)
        {
            var file = Path.Combine(folder, path);
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllBytes(file, content);
        }
    }

    /// <summary>Every file, the version and the list are there, and not one of another version.</summary>
    public bool IsInstalled(string folder) =>
        Files.All(f => f.Value.AsSpan().SequenceEqual(File.ReadAllBytes(Path.Combine(folder, f.Key))))
        && File.ReadAllText(Path.Combine(folder, "version.assets")) == Version
        && File.ReadAllText(Path.Combine(folder, "update.assets")) == List;

    private void AddBundle(string path, string text, bool isPacked = false)
    {
        // Has to come before TryReadHash, which reads the file that BundleOf has just written.
        var content = BundleOf("text.txt", text);
        Assert.True(Bundle.TryReadHash(Path.Combine(_folder, "bundle"), out var hash, out _));
        Files[path] = content;
        if (isPacked)
        {
            var packed = new MemoryStream();
            LzmaCompression.Pack(new MemoryStream(content), packed);
            PackedFiles[path] = packed.ToArray();
        }

        // The hash belongs to the unpacked bundle, but the size to what is served: the packed
        // length if there is one.
        _list.Add(new UpdateInfo(path, hash.ToString("x32"), PackedFiles.GetValueOrDefault(path, content).Length, 0, isPacked ? 1 : 0));
    }

    private void AddPlain(string path, byte[] content)
    {
        Files[path] = content;
        // Plain files are listed with the MD5 of their bytes. The manifest goes this way too,
        // although it is a bundle.
        _list.Add(new UpdateInfo(path, Convert.ToHexStringLower(MD5.HashData(content)), content.Length, 1, 0));
    }

    /// <summary>
    /// Each call overwrites the same temporary file, which stays there for AddBundle to read the
    /// hash from.
    /// </summary>
    private byte[] BundleOf(string name, string text)
    {
        var bundle = new BundleWriter();
        bundle.Add(name, Encoding.UTF8.GetBytes(text));
        bundle.Write(Path.Combine(_folder, "bundle"));
        return File.ReadAllBytes(Path.Combine(_folder, "bundle"));
    }
}
