/*
 * Tests the first step of a start, in which ResourceExtractManager copies the packaged resources
 * into the installed folder unless newer ones are there. The constructor packs version 1.2.3 with
 * a list of four files; a test then installs what an earlier run may have left, calls Extract and
 * compares the folder, the version and the targets of the progress bar. Package folder, screen and
 * path flag are shared with the rest of the game, so Dispose restores them.
 */
namespace Game.Tests;

public sealed class ResourceExtractTests : BundleTest
{
    /// <summary>
    /// The version file must stay first: the constructor gives it its own text and packs the others
    /// through Packaged[1..].
    /// </summary>
    private static readonly string[] Packaged = ["version.assets", "update.assets", "AssetBundle/AssetBundle", "AssetBundle/a.bundle"];

    private readonly ShownScreen _screen = new();
    private readonly string _folder;

    public ResourceExtractTests()
    {
        // The running game keeps its own resources.
        PathTool.isOpenFunction = false;
        // Read only after the flag is cleared. Dispose deletes this folder with all that is in it,
        // so it must not be the one the running game uses.
        _folder = PathTool.PersistencePath_RES;
        StartScreens.Extract = _screen;
        Pack("version.assets", "App:1.2.3\r\nPackage\r\n");
        Pack("extract.assets", string.Join("\r\n", Packaged) + "\r\n");
        foreach (var file in Packaged[1..])
            Pack(file, "packaged " + file);
    }

    private static ResourceExtractManager Extraction => ResourceExtractManager.Instance;

    public override void Dispose()
    {
        // File.Delete accepts a file that is already gone, which matters because one test removes
        // packaged files itself.
        foreach (var file in Packaged.Append("extract.assets"))
            File.Delete(Path.Combine(App.PackageFolder, file));

        StartScreens.Extract = null;
        LanguageInternal.ReleaseData();
        PathTool.isOpenFunction = true;
        Directory.Delete(_folder, recursive: true);
        base.Dispose();
    }

    /// <summary>
    /// Null means that nothing is installed. The other two record a version equal to 1.2.3 and one
    /// below it.
    /// </summary>
    [Theory]
    [InlineData(null)]
    [InlineData("App:1.2.3\n")] // equal ones too
    [InlineData("App:1.1.9\n")]
    public void What_the_package_lists_replaces_resources_that_are_not_newer(string? recorded)
    {
        if (recorded is not null)
        {
            Install("version.assets", recorded);
            // Not in the package's list, so it must be gone afterwards: the installed folder is
            // replaced and not merged.
            Install("AssetBundle/old.bundle", "old");
        }

        Extract();

        Assert.False(Extraction.HasError);
        Assert.Equal(["AssetBundle/AssetBundle", "AssetBundle/a.bundle", "update.assets", "version.assets"], InstalledFiles());
        Assert.Equal("packaged AssetBundle/a.bundle", File.ReadAllText(Path.Combine(_folder, "AssetBundle/a.bundle")));
        Assert.False(ResourceBundleManager.Startuped);
        Assert.Equal("V1.2.3", _screen.Version);
        // The four files share the way from 20 to 30, so each adds 10 / 4 = 2.5: 22.5, 25, 27.5
        // and 30. The last 30 ends the step.
        Assert.Equal([2, 4, 6, 20, 22.5f, 25, 27.5f, 30, 30], _screen.Targets);
    }

    [Fact]
    public void The_next_start_writes_nothing()
    {
        Extract();
        // An old write time serves as a mark: a file that the second start writes again would lose
        // it.
        foreach (var file in InstalledFiles())
            File.SetLastWriteTimeUtc(Path.Combine(_folder, file), DateTime.UnixEpoch);

        Extract();

        Assert.Equal(Packaged.Order(StringComparer.Ordinal), InstalledFiles());
        Assert.All(InstalledFiles(), file => Assert.Equal(DateTime.UnixEpoch, File.GetLastWriteTimeUtc(Path.Combine(_folder, file))));
    }

    [Fact]
    public void Newer_resources_stay()
    {
        Install("version.assets", "App:1.2.4\n");

        Extract();

        Assert.False(Extraction.HasError);
        Assert.Equal(["version.assets"], InstalledFiles());
        Assert.Equal(("V1.2.4", "1.2.4"), (_screen.Version, Repo.I!.GameVersion));
        // Without files to copy, the bar goes on from 6 to 8 and 10 and never enters the stretch
        // from 20 to 30.
        Assert.Equal([2, 4, 6, 8, 10], _screen.Targets);
    }

    /// <summary>
    /// Each file is needed at another step, in this order: the packaged version, the list, then the
    /// copying. Each step has its own tip on the screen and its own error in the log.
    /// </summary>
    [Theory]
    [InlineData("version.assets", "text 10003", "Load streaming game version failed")]
    [InlineData("extract.assets", "text 10004", "Load extract file list failed")]
    [InlineData("AssetBundle/AssetBundle", "text 10005", "Extract file failed")]
    public void A_missing_file_of_the_package_ends_it_with_a_message(string file, string tip, string error)
    {
        File.Delete(Path.Combine(App.PackageFolder, file));

        Extract();

        Assert.True(Extraction.HasError);
        Assert.Equal(tip, _screen.Tip);
        ExpectError(error);
    }

    [Fact]
    public void An_update_that_was_cut_off_is_completed_before_versions_are_compared()
    {
        Install("version.assets", "App:1.2.3\n");
        Install("version.assets.new", "App:1.2.4\n");
        // Lists the files that wait under a name with ".new". They are moved into place first, so
        // 1.2.4 is compared with the package's 1.2.3 and stays. If the comparison came first, the
        // equal 1.2.3 would be replaced by the package.
        Install("files.new", "version.assets");

        Extract();

        Assert.Equal("V1.2.4", _screen.Version);
        Assert.Equal(["version.assets"], InstalledFiles());
    }

    // A folder stands in the way of a file, at the switch and at the next start.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_update_whose_waiting_files_are_deleted_is_not_taken_for_done(bool byRepair)
    {
        Install("version.assets", byRepair ? "App:1.2.4\n" : "App:1.2.3\n");
        // Writing a file below a.bundle makes a folder of that name, so a.bundle.new cannot be
        // moved there.
        Install("AssetBundle/a.bundle/in the way", "");
        Install("AssetBundle/a.bundle.new", "new");
        Install("version.assets.new", "App:1.2.5\n");
        Install("files.new", "AssetBundle/a.bundle\nversion.assets");
        Extract();
        ExpectError("a.bundle");
        if (byRepair)
            PathTool.GiveUpInstalledResources();

        Extract();

        // The package's version. 1.2.5 would mean that the half-done update counts as complete,
        // and in the repair case 1.2.4 would mean that resources which were given up are still in
        // use.
        Assert.Equal("V1.2.3", _screen.Version);
    }

    private void Extract()
    {
        Extraction.Extract();
        RunUntil(() => Extraction.IsFinished);
        Frame();
    }

    private string[] InstalledFiles()
    {
        var files = Directory.GetFiles(_folder, "*", SearchOption.AllDirectories);
        // Ordinal order puts capitals first, so "AssetBundle/AssetBundle" comes before
        // "AssetBundle/a.bundle". The expected lists are written in that order.
        return [.. files.Select(file => Path.GetRelativePath(_folder, file)).Order(StringComparer.Ordinal)];
    }

    private void Install(string file, string text) => Write(_folder, file, text);

    private static void Pack(string file, string text) => Write(App.PackageFolder, file, text);

    private static void Write(string folder, string file, string text)
    {
        var path = Path.Combine(folder, file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }
}
