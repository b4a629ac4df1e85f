/*
 * Tests how ResourceBundleManager turns a path into an asset: names, needed bundles, the moment of
 * the answer, failures, and files of an update that hide packaged ones. A test adds bundles, calls
 * Start so that the manifest lists them, and then Load, whose callback collects the answers.
 * Answers come in later frames, so each test runs frames until they are there. With release set to
 * false a load keeps its bundles open, and the test must unload them.
 */
namespace Game.Tests;

public class LoadingTests : BundleTest
{
    private readonly List<(EngineObject? Asset, HandleParam? Param)> _answers = [];

    private void Load(string path, string? affix = null, bool loadAsync = false, bool release = true) =>
        Manager.LoadResource(path, affix, typeof(Node), (asset, param) => _answers.Add((asset, param)), null, null, loadAsync, release);

    /// <summary>
    /// Case, the direction of slashes and the ending do not matter. An affix picks a variant such
    /// as pikeman_low, and without such a bundle the plain asset is given.
    /// </summary>
    [Theory]
    [InlineData("AllPrefabs/Army/Pikeman.prefab", null, "Pikeman")]
    [InlineData("allprefabs\\army\\pikeman.prefab", null, "Pikeman")]
    [InlineData("AllPrefabs/Army/Pikeman.prefab", "_low", "Pikeman, far away")]
    [InlineData("AllPrefabs/Army/Pikeman.prefab", "_high", "Pikeman")] // there is no such variant
    public void A_path_leads_to_its_asset(string path, string? affix, string expected)
    {
        Add("allprefabs/army/pikeman.json", """{ "name": "Pikeman" }""");
        Add("allprefabs/army/pikeman_low.json", """{ "name": "Pikeman, far away" }""");
        Start();

        Load(path, affix);
        Load(path, affix, loadAsync: true);
        // Even the load that is not asynchronous must not answer inside the call.
        Assert.Empty(_answers);
        RunUntil(() => _answers.Count == 2);

        Assert.Equal(expected, _answers[0].Asset!.Name);
        Assert.Same(_answers[0].Asset, _answers[1].Asset);
    }

    [Fact]
    public void An_open_bundle_is_not_answered_inside_the_call_either()
    {
        Add("a.json", "{}");
        Start();
        // Keeps the bundle open, so the second load finds it already in memory and could answer at
        // once, which it must not do.
        Load("a", release: false);
        RunUntil(() => _answers.Count == 1);

        Load("a");
        Assert.Single(_answers);
        Frame();
        Assert.Equal(2, _answers.Count);
    }

    [Fact]
    public void Sixty_five_needs_are_read_thirty_at_a_time_and_once_for_all()
    {
        var needs = new string[65];
        for (var i = 0; i < needs.Length; i++)
            needs[i] = Add($"part{i}.json", "{}");

        Add("whole.json", "{}", needs);
        Start();

        var most = 0;
        Load("whole", release: false);
        Load("whole", release: false);
        RunUntil(() =>
        {
            // Looked at after each frame. With 65 needs waiting, the highest count shows the limit
            // of 30.
            most = Math.Max(most, Bundle.UnderWay);
            return _answers.Count == 2;
        });

        Assert.Equal(30, most);
        Assert.Equal(66, OpenBundles.Length - 1); // and the font

        // Each load refers to each of them once.
        Manager.UnloadAssetBundle("whole.bundle", delayedUnload: false);
        // Both loads hold the 66 bundles, the 65 parts and the whole. The first unload takes away
        // one reference each and closes none; the second closes them all and leaves only the font.
        Assert.Equal(66, OpenBundles.Length - 1);
        Manager.UnloadAssetBundle("whole.bundle", delayedUnload: false);
        Assert.Single(OpenBundles);
    }

    [Fact]
    public void Without_one_of_its_needs_an_asset_is_not_loaded()
    {
        Add("unit.json", "{}", Add("texture.json", "{}"));
        Start();
        // Deleted after Start, so the manifest still names it as a need and the load goes looking
        // for it.
        File.Delete(Path.Combine(App.PackageFolder, "AssetBundle/texture.bundle"));

        Load("unit");
        RunUntil(() => _answers.Count == 1);

        Assert.Null(_answers[0].Asset);
        ExpectError("Failed loading bundle \"texture.bundle\" because it is empty.");
        ExpectError("Load game object asset bundle failed at: unit.bundle");
    }

    [Fact]
    public void An_answer_that_fails_holds_no_bundle_open()
    {
        Add("a.json", "{}");
        Start();

        Manager.LoadResource("a", null, typeof(Node), (_, _) => throw new InvalidOperationException("script"));
        // Waits for the bundle to open first. Otherwise the second wait would hold at once, before
        // anything was loaded.
        RunUntil(() => OpenBundles.Contains("a.bundle"));
        RunUntil(() => !OpenBundles.Contains("a.bundle"));

        ExpectError("script");
    }

    [Fact]
    public void An_updated_file_hides_the_packaged_one()
    {
        Start();
        var updated = Path.Combine(App.LiveFolder, "AssetBundle/note.txt");
        Directory.CreateDirectory(Path.GetDirectoryName(updated)!);
        File.WriteAllText(Path.Combine(App.PackageFolder, "AssetBundle/note.txt"), "packaged");

        Assert.Equal("packaged", Manager.LoadFileAllText("AssetBundle/note.txt"));
        // The same name now exists in both folders, and the manager prefers the live one without a
        // restart.
        File.WriteAllText(updated, "updated");
        try
        {
            Assert.Equal("updated", Manager.LoadFileAllText("AssetBundle/note.txt"));
            string? text = null;
            Manager.LoadFileStream("note.txt", (read, _, param) => text = read + param, "!");
            RunUntil(() => text is not null);
            Assert.Equal("updated!", text);
        }
        finally
        {
            // The live folder is shared, so this file would hide packaged ones in later tests.
            File.Delete(updated);
        }
    }

    [Fact]
    public void A_name_that_leads_out_of_its_folder_has_no_file()
    {
        Start();
        // Goes up and back into the same folder: for a package folder named "Pack" it reads
        // "../Pack/AssetBundle/AssetBundle". The second assertion shows that a file is really
        // there, so the third can fail only through the check of the name.
        var around = $"../{Path.GetFileName(App.PackageFolder)}/AssetBundle/AssetBundle";

        Assert.True(File.Exists(ResourceBundleManager.GetLocalFilePath("AssetBundle/AssetBundle")));
        Assert.True(File.Exists($"{App.PackageFolder}/{around}"));
        Assert.False(File.Exists(ResourceBundleManager.GetLocalFilePath(around)));
    }
}
