/*
 * Tests the resource update, from the version check to the files in place, against a file server
 * that can be told to misbehave. The constructor installs version 1.0.0 in the resource folder and
 * publishes 1.0.1. A test then spoils the server, the disk or a setting, drives the update with
 * Run or Begin, and compares the folder with one of the two sets. The update manager is a single
 * static instance, so Begin calls Start on it before the check. StartAgain plays the next start of
 * the game, while Continue goes on with the update under way.
 */
using System.Text.Json;
using static Meridel.UpdateFailedReason;
using static Meridel.UpdateStatus;

namespace Game.Tests;

public sealed class ResourceUpdateTests : BundleTest
{
    private readonly FileServer _server = new();
    private readonly ResourceSet _old = new("1.0.0"), _new = new("1.0.1");
    private readonly string _folder;

    public ResourceUpdateTests()
    {
        // The running game keeps its own resources.
        PathTool.isOpenFunction = false;
        // Read once, while isOpenFunction is false, so that Dispose deletes this very folder
        // although it sets the flag back first.
        _folder = PathTool.PersistencePath_RES;
        _old.Install(_folder);
        _new.Publish(_server);
        XNRMessageControl.ServerList.SrcVerPath = _server.Address;
        ReadSettings();
    }

    private static ResourceUpdateManager Update => ResourceUpdateManager.Instance;

    private static string Cache => Path.Combine(App.LiveFolder, "ResourcesUpdate");

    public override void Dispose()
    {
        // The manager outlives the test, so it is started afresh before the server and the folders
        // it works with go away.
        Update.Start();
        _server.Dispose();
        XNRMessageControl.ServerList.SrcVerPath = "";
        ReadSettings("SigningKey", "");
        Settings.Delete("Network");
        PathTool.isOpenFunction = true;
        Directory.Delete(_folder, recursive: true);
        // Directory.Delete throws when the folder is missing, so every test must have let the
        // cache folder come into being.
        Directory.Delete(Cache, recursive: true);
        base.Dispose();
    }

    [Fact]
    public void Fetches_what_has_changed_and_puts_it_into_place()
    {
        Run();

        Assert.Equal(US_UPDATE_OK, Update.CurUpdateStatus);
        Assert.True(_new.IsInstalled(_folder));
        string[] files = [ResourceSet.Manifest, ResourceSet.Packed, ResourceSet.Plain, ResourceSet.Record];
        // The order counts, too: the list and its signature are asked for before the first
        // resource file.
        Assert.Equal(["version.assets", "update.assets", "update.assets.sig", .. files], _server.Requests);
        Assert.Empty(Directory.GetFileSystemEntries(Cache));

        // The installed version now equals the published one, so this run has to stop after the
        // version file.
        Run();
        Assert.Equal("version.assets", _server.Requests.Last()); // and nothing after it
    }

    [Theory]
    [InlineData("version.assets")]
    [InlineData("update.assets")]
    [InlineData("update.assets.sig")]
    [InlineData(ResourceSet.Manifest)]
    [InlineData(ResourceSet.Packed)]
    [InlineData(ResourceSet.Plain)]
    [InlineData(ResourceSet.Record)]
    public void Ended_while_it_waits_for_a_file_it_goes_on_at_the_next_start(string path)
    {
        _server.Faults[path] = Fault.Silence;

        // A request is noted even if it gets no answer, so this stops while the update waits for
        // exactly this file.
        Begin(until: () => _server.Requests.Contains(path));
        StartAgain();

        Assert.True(_old.IsInstalled(_folder));
        _server.Faults.Clear();
        Run();
        Assert.True(_new.IsInstalled(_folder));
        // A silent request for the manifest is counted as well: 2 requests less 1 unanswered leave
        // 1. With Packed silent, the first run has already stored the manifest, so there is 1
        // request and nothing to take off.
        var unanswered = path == ResourceSet.Manifest ? 1 : 0;
        Assert.Equal(1, _server.Requests.Count(r => r == ResourceSet.Manifest) - unanswered); // kept from the first run
    }

    [Theory]
    [InlineData(US_COPY_FILES)]
    [InlineData(US_DECOMPRESS_FILES)]
    [InlineData(US_COPY_DECOMPRESS_FILES_OK)]
    [InlineData(US_VALIDATE_FILES)]
    [InlineData(US_SAVE_UPDATE_INFO)]
    [InlineData(US_DELETE_CACHE_DIR)]
    public void Ended_at_any_step_it_leaves_one_whole_version_and_the_next_start_completes_it(UpdateStatus status)
    {
        Begin(until: () => Update.CurUpdateStatus == status);
        StartAgain();

        // Cleaning the cache comes after the new files are in place, so only a run ended there
        // leaves the new version. At the steps before it, recovery has to bring back the old one
        // whole.
        Assert.True((status == US_DELETE_CACHE_DIR ? _new : _old).IsInstalled(_folder));
        Run();
        Assert.Equal(US_UPDATE_OK, Update.CurUpdateStatus);
        Assert.True(_new.IsInstalled(_folder));
    }

    /// <summary>
    /// A single file that fails to arrive is only logged at first. The run ends later, at the step
    /// that needs the file: unpacking for Packed, validation for Plain. A file that arrives with
    /// wrong content gives no download error, so those rows expect the later message alone.
    /// </summary>
    [Theory]
    [InlineData("version.assets", Fault.Missing, UFR_DOWNLOAD_REVERSION_FAILED, "Download version file failed")]
    [InlineData("version.assets", Fault.WebPage, UFR_DOWNLOAD_REVERSION_FAILED, "Download version file failed")]
    [InlineData("update.assets", Fault.CutOff, UFR_DOWNLOAD_UPDATE_INFO_FAILED, "Download file failed")]
    [InlineData("update.assets", Fault.WebPage, UFR_DOWNLOAD_UPDATE_INFO_FAILED, "signature")]
    [InlineData("update.assets", Fault.WrongByte, UFR_DOWNLOAD_UPDATE_INFO_FAILED, "signature")]
    [InlineData("update.assets.sig", Fault.Missing, UFR_DOWNLOAD_UPDATE_INFO_FAILED, "Download file failed")]
    [InlineData("update.assets.sig", Fault.WrongByte, UFR_DOWNLOAD_UPDATE_INFO_FAILED, "signature")]
    [InlineData(ResourceSet.Packed, Fault.CutOff, UFR_DECOMPRESS_FILE_LIST_FAILED, "Download file failed", "Copy and decompress")]
    [InlineData(ResourceSet.Packed, Fault.WebPage, UFR_DECOMPRESS_FILE_LIST_FAILED, "Copy and decompress")]
    [InlineData(ResourceSet.Plain, Fault.Missing, UFR_VALIDATE_FILE_LIST_FAILED, "Download file failed", "Some files are failed")]
    [InlineData(ResourceSet.Plain, Fault.WrongByte, UFR_VALIDATE_FILE_LIST_FAILED, "Some files are failed")]
    [InlineData(ResourceSet.Record, Fault.WrongByte, UFR_VALIDATE_FILE_LIST_FAILED, "Some files are failed")]
    public void What_comes_wrong_is_told_and_changes_nothing(string path, Fault fault, UpdateFailedReason reason, params string[] errors)
    {
        _server.Faults[path] = fault;

        Run();

        Assert.Equal((US_UPDATE_FAILED, reason), (Update.CurUpdateStatus, Update.CurFailedReason));
        Assert.True(_old.IsInstalled(_folder));
        foreach (var error in errors)
            ExpectError(error);

        // No StartAgain here: the same manager must recover by itself, and must not take what the
        // failed run left in the cache for a good file.
        _server.Faults.Clear();
        Run();
        Assert.True(_new.IsInstalled(_folder));
    }

    // A folder stands where the file should go: as with a full disk, it cannot be written.
    [Theory]
    [InlineData("ResourcesUpdate/update.assets", UFR_DOWNLOAD_UPDATE_INFO_FAILED, "update.assets", "Save file failed!")]
    [InlineData("ResourcesUpdate/" + ResourceSet.Plain, UFR_VALIDATE_FILE_LIST_FAILED, "plain.bundle", "Save file failed!", "Some files")]
    [InlineData(ResourceSet.Plain + ".new", UFR_SAVE_UPDATE_INFO_FAILED, "Exception")]
    [InlineData(ResourceSet.Packed + ".new", UFR_DECOMPRESS_FILE_LIST_FAILED, "Copy and decompress")]
    [InlineData("update.assets.new", UFR_SAVE_UPDATE_INFO_FAILED, "Exception")]
    [InlineData("version.assets.new", UFR_SAVE_UPDATE_INFO_FAILED, "Write assets reversion failed!")]
    public void A_file_that_cannot_be_written_ends_the_run_and_changes_nothing(
        string path, UpdateFailedReason reason, params string[] errors)
    {
        // Rows that begin with ResourcesUpdate block the download into the cache, the others block
        // the staged .new file beside the installed one.
        var obstacle = Path.Combine(path.StartsWith("ResourcesUpdate") ? App.LiveFolder : _folder, path);
        Directory.CreateDirectory(obstacle);

        Run();

        Assert.Equal((US_UPDATE_FAILED, reason), (Update.CurUpdateStatus, Update.CurFailedReason));
        Assert.True(_old.IsInstalled(_folder));
        foreach (var error in errors)
            ExpectError(error);

        // Without the recursive flag this throws if the folder is not empty, so it also shows that
        // nothing was put inside the obstacle.
        Directory.Delete(obstacle);
        // The failure may have come when some .new files were already written, so recovery runs
        // before the next update as it would at a real start.
        StartAgain();
        Run();
        Assert.True(_new.IsInstalled(_folder));
    }

    [Fact]
    public void When_the_disk_has_no_room_nothing_is_fetched_until_the_player_has_made_some()
    {
        // 2,000 lines of 2,147,483,647 each add up to about 4.3 trillion, which a 32-bit sum could
        // not hold.
        var large = Enumerable.Range(0, 2_000).Select(i => $"AssetBundle/{i},5d41402abc4b2a76b9719d911017c592,{int.MaxValue},1,0\n");
        _new.Publish(_server, extraLine: string.Concat(large));

        Run();

        Assert.True(Update.HasError && Update.IsDiskFull);
        Assert.Equal(["version.assets", "update.assets", "update.assets.sig"], _server.Requests);
        ExpectError("are free");

        // Publishing without the extra lines makes the update small again, which has the same
        // effect as the player making room.
        _new.Publish(_server);
        Run();
        Assert.False(Update.IsDiskFull);
        Assert.True(_new.IsInstalled(_folder));
    }

    /// <summary>
    /// The rows cover paths that climb out, absolute paths, backslashes, a way through a link, the
    /// player's own data in several spellings, and the .new ending that is kept for staged files.
    /// </summary>
    [Theory]
    [InlineData("../outside.txt")]
    [InlineData("/outside.txt")]
    [InlineData("AssetBundle/../../outside.txt")]
    [InlineData("AssetBundle\\outside.txt")]
    [InlineData("link/outside.txt")]
    [InlineData("User.data")]
    [InlineData("user.data.")]
    [InlineData("1007/User.data")]
    [InlineData("Rec/filelist_1/a.rec")]
    [InlineData("files.new")]
    public void A_list_that_names_what_is_no_resource_is_refused_whole(string path)
    {
        // The link makes link/outside.txt look like a path inside the folder although it leads out
        // of it. Deleting the folder in Dispose removes the link and not its target.
        Directory.CreateSymbolicLink(Path.Combine(_folder, "link"), Path.GetTempPath());
        _new.Publish(_server, extraLine: $"{path},5d41402abc4b2a76b9719d911017c592,5,1,0\n");

        Run();

        Assert.Equal((US_UPDATE_FAILED, UFR_DOWNLOAD_UPDATE_INFO_FAILED), (Update.CurUpdateStatus, Update.CurFailedReason));
        // The other lines of this list are good, yet none of their files is asked for: one bad
        // line refuses the list.
        Assert.Equal(["version.assets", "update.assets", "update.assets.sig"], _server.Requests);
        ExpectError("is no resource");
    }

    [Fact]
    public void When_the_server_is_gone_not_every_file_is_waited_for()
    {
        // Three failures are enough to give up, so Record, the fourth file, is never requested.
        // One failure alone lets the run go on, as the rows with a single fault show.
        foreach (var path in (string[])[ResourceSet.Manifest, ResourceSet.Packed, ResourceSet.Plain])
            _server.Faults[path] = Fault.Missing;

        Run();

        Assert.Equal((US_UPDATE_FAILED, UFR_DOWNLOAD_FILE_LIST_FAILED), (Update.CurUpdateStatus, Update.CurFailedReason));
        Assert.DoesNotContain(ResourceSet.Record, _server.Requests);
        for (var i = 0; i < 3; i++)
            ExpectError("Download file failed");

        ExpectError("Download update files failed!");
    }

    [Fact]
    public void Files_of_this_machine_are_no_update()
    {
        // A whole new version does lie below the file address, so the refusal cannot come from a
        // mere lack of files.
        _new.Install(Path.Combine(App.LiveFolder, "ResourcesUpdate", "Unsupported"));
        XNRMessageControl.ServerList.SrcVerPath = "file://" + Cache;

        Run();

        Assert.True(_old.IsInstalled(_folder));
        ExpectError("no web address");
    }

    [Fact]
    public void A_list_without_signature_needs_a_setting()
    {
        // Without the setting the same missing signature ends the run, which
        // What_comes_wrong_is_told_and_changes_nothing checks.
        _server.Files.TryRemove("update.assets.sig", out _);
        ReadSettings("AllowsUnsignedUpdates", true);

        Run();

        Assert.True(_new.IsInstalled(_folder));
    }

    [Fact]
    public void A_new_version_without_new_files_is_only_noted()
    {
        // This replaces what the constructor published: the files are those already installed, and
        // only the version text differs.
        new ResourceSet("1.0.0") { Version = "App:1.0.1\n" }.Publish(_server);

        Run();

        Assert.Equal(US_UPDATE_OK, Update.CurUpdateStatus);
        Assert.Equal("App:1.0.1\n", File.ReadAllText(Path.Combine(_folder, "version.assets")));
        Assert.Equal(3, _server.Requests.Count); // version, list, signature
    }

    [Fact]
    public void The_deployment_limits_what_a_server_may_send()
    {
        // The limit has to be read before the run begins; the list is longer than 100, so it is
        // refused and no resource file follows.
        ReadSettings("LargestList", 100);

        Run();

        Assert.Equal((US_UPDATE_FAILED, UFR_DOWNLOAD_UPDATE_INFO_FAILED), (Update.CurUpdateStatus, Update.CurFailedReason));
        ExpectError("are more than 100");
    }

    [Fact]
    public void On_a_carriers_network_nothing_is_fetched_before_the_player_agrees()
    {
        Settings.Set("Network", 1);
        Begin(until: () => Update.CurUpdateStatus == US_PRE_DOWNLOAD_UPDATE_FILES_READY_VIA_CARRIER_NETWORK);
        // Ten more frames show that the update really waits here and does not just pass through
        // this status.
        Frame(10);

        Assert.Equal(3, _server.Requests.Count); // version, list, signature
        var size = _new.SizeOf(ResourceSet.Manifest, ResourceSet.Packed, ResourceSet.Plain, ResourceSet.Record);
        Assert.Equal(size, Update.TotalDownloadFileSize);

        Update.ConfirmToDownloadAllUpdateFiles();
        // Run would start the update anew and end up waiting for consent again, so the test goes
        // on with the one under way.
        Continue(() => Update.IsFinished);
        Assert.True(_new.IsInstalled(_folder));
    }

    [Fact]
    public void Without_a_network_it_fails_at_once_and_can_be_started_anew()
    {
        Settings.Set("Network", 0);
        Run();
        Assert.Equal((US_UPDATE_FAILED, UFR_NO_NETOWRK_CONNECTION), (Update.CurUpdateStatus, Update.CurFailedReason));

        // Deleting the value ends the pretended lack of a network; the failed run must not keep
        // the next one from succeeding.
        Settings.Delete("Network");
        Run();
        Assert.True(_new.IsInstalled(_folder));
    }

    [Fact]
    public void After_a_damaged_manifest_the_next_start_begins_with_the_packaged_resources()
    {
        File.WriteAllText(Path.Combine(_folder, ResourceSet.Manifest), "cut off");

        Run();

        Assert.Equal((US_UPDATE_FAILED, UFR_LOAD_AB_MANIFEST_OLD_FAILED), (Update.CurUpdateStatus, Update.CurFailedReason));
        // With no version file left in the folder, the next start cannot take the damaged
        // resources for an installed version.
        Assert.False(File.Exists(Path.Combine(_folder, "version.assets")));
        ExpectError("not a bundle");
        ExpectError("Can not load local asset bundle manifest!");
    }

    [Fact]
    public void A_damaged_bundle_of_an_earlier_run_is_fetched_again()
    {
        // Its head is right, and it is as long as it should be.
        var damaged = _new.Files[ResourceSet.Plain].ToArray();
        // Flipping one bit of the last byte leaves head and length as they were, so only a check
        // of the whole content finds it. ToArray made a copy, so the set used for the comparison
        // stays intact.
        damaged[^1] ^= 1;
        // At this status the downloads are done, so the file overwritten next is one the following
        // run would like to reuse.
        Begin(until: () => Update.CurUpdateStatus == US_COPY_FILES);
        File.WriteAllBytes(Path.Combine(Cache, ResourceSet.Plain), damaged);

        Run();

        Assert.True(_new.IsInstalled(_folder));
    }

    [Theory]
    [InlineData(ResourceSet.Plain)]
    [InlineData(ResourceSet.Packed)]
    [InlineData("update.assets")]
    [InlineData("version.assets")]
    public void Nothing_is_written_through_a_link_in_the_place_of_a_new_file(string path)
    {
        var outside = Path.GetTempFileName();
        // The link has the name under which the new file is staged. Opening it for writing would
        // follow it and fill the outside file, which GetTempFileName created empty.
        File.CreateSymbolicLink(Path.Combine(_folder, path + ".new"), outside);

        Run();

        Assert.Empty(File.ReadAllBytes(outside));
        Assert.True(_new.IsInstalled(_folder));
        File.Delete(outside);
    }

    [Fact]
    public void Without_its_list_it_does_not_ask_for_what_is_still_as_packaged()
    {
        // An empty list tells nothing about the installed files, so the update has to find out
        // from the package that Same is unchanged.
        File.WriteAllText(Path.Combine(_folder, "update.assets"), "");
        File.Move(Path.Combine(_folder, ResourceSet.Same), Path.Combine(App.PackageFolder, ResourceSet.Same));
        _server.Files.TryRemove(ResourceSet.Same, out _); // it has only what has changed

        Run();

        Assert.Equal(US_UPDATE_OK, Update.CurUpdateStatus);
        Assert.DoesNotContain(ResourceSet.Same, _server.Requests);
    }

    /// <summary>
    /// Entries are set in order, so the name "SigningKey" replaces the test key, and any other name
    /// is added beside it. The default call adds only an empty name with null.
    /// </summary>
    private static void ReadSettings(string name = "", object? value = null)
    {
        var settings = new Dictionary<string, object?> { ["SigningKey"] = ResourceSet.PublicKey, [name] = value };
        UpdateSettings.Read(JsonSerializer.SerializeToElement(settings));
    }

    private static void Run() => Begin(until: () => Update.IsFinished);

    private static void Begin(Func<bool> until)
    {
        Update.Start();
        Update.StartCheckAssetsVersion();
        Continue(until);
    }

    /// <summary>
    /// An error ends the wait as well. A run that fails early therefore returns to the test's
    /// assertions instead of waiting for a status that never comes.
    /// </summary>
    private static void Continue(Func<bool> until) => RunUntil(() => until() || Update.HasError);

    // What happens to the resource folder before anybody reads it.
    private void StartAgain()
    {
        // No frame runs between Start and Recover or after them, so a test sees the folder just as
        // recovery left it.
        Update.Start();
        StagedFiles.Recover(_folder);
    }
}
