/*
 * Runs PublishCommand on small packages in a temporary folder and checks its exit code and the
 * server folder that it leaves. The constructor makes a key and three packages, each with the
 * public key in the settings of its start.bundle. xUnit makes a new instance for each test case,
 * so no case finds the server folder of another. Exit code 0 goes with a published version, 1 with
 * a refused one.
 */
using System.Security.Cryptography;
using System.Text;
using Engine;
using Meridel;
using Meridel.Content;

namespace Content.Tests;

public sealed class PublisherTests : IDisposable
{
    /// <summary>
    /// Manifest, Large and Small contain the version and so differ between packages; Same has one
    /// text in all of them.
    /// </summary>
    private const string Manifest = "AssetBundle/AssetBundle", Large = "AssetBundle/large.bundle", Small = "AssetBundle/small.bundle",
        Same = "AssetBundle/same.bundle";

    private readonly string _folder = Directory.CreateTempSubdirectory("publish-").FullName;
    private readonly ECDsa _key = ECDsa.Create(ECCurve.NamedCurves.nistP256);

    public PublisherTests()
    {
        File.WriteAllText(PathOf("key.pem"), _key.ExportPkcs8PrivateKeyPem());
        MakePackage("1.0.0");
        MakePackage("1.0.1");
        MakePackage("1.0.2");
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Writes_what_has_changed_and_a_signed_list_of_everything()
    {
        Assert.Equal(0, Publish("1.0.1", "--last", PathOf("1.0.0")));

        var written = Directory.GetFiles(PathOf("server"), "*", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(PathOf("server"), file))
            .Order(StringComparer.Ordinal);
        // Same is missing because it equals the file in 1.0.0, which --last names. The order is
        // ordinal, so "A" comes before "l".
        Assert.Equal([Manifest, Large, Small, "update.assets", "update.assets.sig", "version.assets"], written);
        Assert.Equal("App:1.0.1\n", File.ReadAllText(PathOf("server/version.assets")));

        var list = ReadList();
        // The list names Same too, though it was not written: it covers the whole package and not
        // just the changes.
        Assert.Equal([Manifest, Large, Same, Small], list.Keys);
        Assert.Equal((1, 0), (list[Manifest].m_nUsedMd5Hash, list[Manifest].m_nCompressed));
        Assert.Equal((0, 0), (list[Small].m_nUsedMd5Hash, list[Small].m_nCompressed));
        Assert.Equal((0, 1), (list[Large].m_nUsedMd5Hash, list[Large].m_nCompressed));
        // The size is that of the packed file on the server, not of the bundle that comes out of
        // it.
        Assert.Equal(new FileInfo(PathOf("server/" + Large)).Length, list[Large].m_nSize);

        var unpacked = new MemoryStream();
        LzmaCompression.Unpack(new MemoryStream(File.ReadAllBytes(PathOf("server/" + Large))), unpacked, long.MaxValue);
        Assert.Equal(File.ReadAllBytes(PathOf("1.0.1/" + Large)), unpacked.ToArray());

        // The signature covers the version line followed by the list, so a list does not verify
        // together with another version.
        var signed = Encoding.UTF8.GetBytes("App:1.0.1\n" + File.ReadAllText(PathOf("server/update.assets")));
        var signature = File.ReadAllBytes(PathOf("server/update.assets.sig"));
        Assert.True(_key.VerifyData(signed, signature, HashAlgorithmName.SHA256, DSASignatureFormat.Rfc3279DerSequence));
    }

    [Fact]
    public void Files_of_earlier_versions_stay_for_those_who_come_from_there()
    {
        Publish("1.0.1", "--last", PathOf("1.0.0"));
        var before = ReadList();
        // With the Large of 1.0.1 copied over it, 1.0.2 has nothing new there, and the entry from
        // the first publication must survive.
        File.Copy(PathOf("1.0.1/" + Large), PathOf("1.0.2/" + Large), overwrite: true); // has not changed again

        // No --last here: the server folder already holds 1.0.1 and serves as the last version.
        Assert.Equal(0, Publish("1.0.2"));

        // Each ReadList makes new objects, so they are compared by their members.
        Assert.Equivalent(before[Large], ReadList()[Large]);
        Assert.True(File.Exists(PathOf("server/" + Large)));
    }

    [Theory]
    [InlineData("1.0.0")] // no newer one
    [InlineData("1.0")]
    public void Refuses_what_is_no_next_version(string version)
    {
        Assert.Equal(1, Publish(version, "--last", PathOf("1.0.0")));
        // The refusal must come before anything is written, even the folder.
        Assert.False(Directory.Exists(PathOf("server")));
    }

    [Fact]
    public void Refuses_a_key_that_cannot_sign()
    {
        // This PEM holds only the public half of the right key.
        File.WriteAllText(PathOf("key.pem"), _key.ExportSubjectPublicKeyInfoPem());

        Assert.Equal(1, Publish("1.0.1", "--last", PathOf("1.0.0")));
    }

    [Fact]
    public void Refuses_a_key_that_the_players_do_not_know()
    {
        // A valid key that could sign, but its public half is not the one in the packages'
        // settings.
        using var other = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        File.WriteAllText(PathOf("key.pem"), other.ExportPkcs8PrivateKeyPem());

        Assert.Equal(1, Publish("1.0.1", "--last", PathOf("1.0.0")));
        Assert.False(Directory.Exists(PathOf("server")));
    }

    [Theory]
    [InlineData("1.0.1", "1.0.2")]
    [InlineData("1.0.2", "1.0.1")] // would go back
    public void A_server_folder_in_use_is_its_own_last_version(string first, string second)
    {
        Publish(first, "--last", PathOf("1.0.0"));

        // The folder now has a version of its own, so naming another with --last is refused,
        // whether the new version is higher or lower.
        Assert.Equal(1, Publish(second, "--last", PathOf("1.0.0")));
        Assert.Equal($"App:{first}\n", File.ReadAllText(PathOf("server/version.assets")));
    }

    private int Publish(string version, params string[] more)
    {
        // "1.0" has no package of its own and borrows that of 1.0.1, so the test meets a bad
        // version and not a missing folder.
        var package = PathOf(version.Length == 5 ? version : "1.0.1");
        return PublishCommand.Run(
            [version, "--package", package, "--server", PathOf("server"), "--key", PathOf("key.pem"), .. more]);
    }

    private Dictionary<string, ResourceUpdateManager.UpdateInfo> ReadList()
    {
        var list = new Dictionary<string, ResourceUpdateManager.UpdateInfo>();
        UpdateList.Read(File.ReadAllText(PathOf("server/update.assets")), list);
        return list;
    }

    private void MakePackage(string version)
    {
        Directory.CreateDirectory(PathOf($"{version}/AssetBundle"));
        WriteBundle(Manifest, version);
        WriteBundle(Small, version);
        WriteBundle(Same, "always the same");
        // 50,000 times five characters make 250,000, very repetitive, which is the bundle that the
        // first test expects to be compressed.
        WriteBundle(Large, string.Concat(Enumerable.Repeat(version, 50_000)));
        // WriteInto gets only the folder and the version, so the bundles must be there before it.
        ResourceList.WriteInto(PathOf(version), new ClientVersion(version));

        var start = new BundleWriter();
        var publicKey = Convert.ToBase64String(_key.ExportSubjectPublicKeyInfo());
        start.Add("settings.json", Encoding.UTF8.GetBytes($$"""{ "SigningKey": "{{publicKey}}" }"""));
        start.Write(PathOf($"{version}/start.bundle"));

        void WriteBundle(string path, string text)
        {
            var bundle = new BundleWriter();
            bundle.Add("text.txt", Encoding.UTF8.GetBytes(text));
            bundle.Write(PathOf($"{version}/{path}"));
        }
    }

    private string PathOf(string path) => Path.Combine(_folder, path);
}
