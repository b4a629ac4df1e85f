using System.Text;

namespace Game.Tests;

public sealed class DeploymentTests : IDisposable
{
    private readonly string _package = Directory.CreateTempSubdirectory("package").FullName;

    public void Dispose()
    {
        (LuaCrypto.Key, PatchList.EncryptKey) = (new byte[16], "");
        Directory.Delete(_package, recursive: true);
    }

    [Fact]
    public void The_package_brings_the_keys_for_its_files()
    {
        var start = new BundleWriter();
        start.Add("project.json", "{ }"u8.ToArray());
        start.Add("settings.json", Encoding.UTF8.GetBytes("""
            {
              // of this build
              "DataKey": "000102030405060708090a0b0c0d0e0f", "PatchListKey": "meadow", "HelpDesk": "https://help.example"
            }
            """));
        start.Write(Path.Combine(_package, "start.bundle"));
        using var world = new TestWorld(_package);

        Deployment.Read();

        Assert.Equal("000102030405060708090A0B0C0D0E0F", Convert.ToHexString(LuaCrypto.Key));
        Assert.Equal(("meadow", "", "https://help.example"), (PatchList.EncryptKey, UpdateSignature.PublicKey, Deployment.HelpDesk));
    }
}
