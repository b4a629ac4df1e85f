/*
 * Checks ResourceDownloadManager against the local FileServer: lists of files, targets outside the
 * game's folder and targets that cannot be written. Callbacks add lines to _calls, which the tests
 * compare in order. Downloads make progress while RunUntil drives the game, so a test has to wait
 * there for its last callback.
 */
namespace Game.Tests;

public sealed class ResourceDownloadTests : BundleTest
{
    private readonly FileServer _server = new();
    private readonly string _folder = Path.Combine(App.LiveFolder, "pictures");
    private readonly List<string> _calls = [];

    public ResourceDownloadTests()
    {
        // There is no "b", so a request for it gets a 404.
        _server.Files["a"] = "first"u8.ToArray();
        _server.Files["c"] = "third"u8.ToArray();
    }

    public override void Dispose()
    {
        _server.Dispose();
        // Tests that save nothing may not have created the folder.
        if (Directory.Exists(_folder))
            Directory.Delete(_folder, recursive: true);

        base.Dispose();
    }

    [Fact]
    public void A_list_goes_on_after_a_file_that_fails()
    {
        // A set, since progress may be reported several times for one file; what counts is that
        // each number from 1 to 3 turns up with the count 3.
        var numbers = new HashSet<(int, int)>();

        ResourceDownloadManager.Instance.StartDownloadFile(
            [Url("a"), Url("b"), Url("c")], [Save("a"), Save("b"), Save("c")],
            (_, _, number, count, _) => numbers.Add((number, count)),
            Finished,
            isDone => _calls.Add($"list {isDone}"));
        RunUntil(() => _calls.Contains("list True"));

        // The list ends with True although "b" failed: it tells that the list is through, not that
        // each file came.
        Assert.Equal(["a True", "b False", "c True", "list True"], _calls);
        Assert.Equal([(1, 3), (2, 3), (3, 3)], numbers);
        Assert.Equal("third", File.ReadAllText(Save("c")));
        Assert.False(File.Exists(Save("b")));
    }

    [Fact]
    public void Nothing_is_saved_outside_the_games_folder()
    {
        var outside = Path.Combine(App.PackageFolder, "outside");

        ResourceDownloadManager.Instance.StartDownloadFile(Url("a"), outside, null, Finished);
        // Starts inside the folder but climbs two levels, out of "pictures" and out of the live
        // folder.
        ResourceDownloadManager.Instance.StartDownloadFile(Url("a"), Save("../../outside"), null, Finished);

        // Compared without RunUntil: the refusal is reported before StartDownloadFile returns, and
        // no request goes out.
        Assert.Equal(["outside False", "outside False"], _calls);
        Assert.Empty(_server.Requests);
    }

    [Fact]
    public void A_file_that_cannot_be_written_is_told_from_one_that_does_not_come()
    {
        // A folder under the target's name makes the writing fail although the download itself
        // succeeds.
        Directory.CreateDirectory(Save("a"));
        string? told = null;

        // Has its own callback because Finished expects the save error for names ending in
        // "outside" alone.
        ResourceDownloadManager.Instance.StartDownloadFile(Url("a"), Save("a"), null, (_, _, error, _) => told = error);
        RunUntil(() => told is not null);

        Assert.Equal("Save file failed!", told);
        ExpectError(Url("a"));
    }

    /// <summary>
    /// Checks two rules on each call: the error is empty exactly when the file is there, and the
    /// save error comes exactly for targets named "outside". A missing file must therefore give
    /// some other text.
    /// </summary>
    private void Finished(string url, string save, string error, bool isThere)
    {
        Assert.Equal(isThere, error.Length == 0);
        Assert.Equal(save.EndsWith("outside"), error == "Save file failed!");
        _calls.Add($"{Path.GetFileName(save)} {isThere}");
    }

    private string Url(string path) => $"{_server.Address}/Any/{path}";

    private string Save(string path) => Path.Combine(_folder, path);
}
