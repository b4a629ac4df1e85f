/*
 * Checks how long the bundles of scenes stay open, for the loading screen and for ordinary scenes.
 * Scenes are asked for by mixed-case paths while the bundles have lower-case names. The tests wait
 * on a callback or on the request's IsDone, then give the bundles back with the matching unload
 * call and look at OpenBundles.
 */
namespace Game.Tests;

public class SceneBundleTests : BundleTest
{
    private const string Scene = """{ "nodes": [ { "name": "Bar" } ] }""";

    [Fact]
    public void The_loading_screen_outlives_the_change_of_scene_that_it_covers()
    {
        var loading = Add("scenes/loading_scene.json", Scene, Add("spritepackage/bar.json", "{}"));
        var extra = Add("allprefabs/ui/tips.json", "{}");
        Start();
        string? shown = null;
        for (var round = 1; round <= 2; round++)
        {
            // Without this reset the second round would pass on the first round's answer and not
            // wait for its own.
            shown = null;
            Manager.LoadLoadingScene("Scenes/Loading_Scene", "Loading_Scene", (scene, _) => shown = scene);
            RunUntil(() => shown is not null);
            Assert.NotNull(Scenes.Find("Bar"));
        }

        Assert.Equal("Loading_Scene", shown);
        Manager.AddExtraLoadingSceneAssetBundleNames("AllPrefabs/UI/Tips");
        Manager.LoadResource("allprefabs/ui/tips", null, typeof(Node), null, unloadWhenFinish: false);
        RunUntil(() => OpenBundles.Contains(extra));
        Frame();

        Manager.ClearAssetsBundle();
        // The three are the loading scene, the bar it depends on and the extra bundle registered
        // by name.
        Assert.Equal(3, OpenBundles.Length - 1); // and the font

        Manager.ForceUnloadLoadingSceneResource();
        Assert.Contains(loading, OpenBundles); // shown twice, released once
        // One showing is still unreleased, yet the extra bundle goes at this clear, since the
        // forced unload has ended its protection.
        Manager.ClearAssetsBundle();
        Assert.DoesNotContain(extra, OpenBundles);
        Manager.ForceUnloadLoadingSceneResource();
        Assert.Single(OpenBundles);
    }

    [Fact]
    public void A_scene_without_its_bundle_is_told_to_whoever_waits()
    {
        Start();
        var request = Manager.LoadScene("Scenes/Nowhere", (_, _) => Assert.Fail("There is no such scene"));
        // The callback must not run for a missing scene, so the request itself is what tells the
        // waiter.
        RunUntil(() => request.IsDone);

        Assert.True(request.HasFailed);
        ExpectError("because it is empty");
        ExpectError("Load scene asset bundle failed at: scenes/nowhere.bundle");
    }

    [Fact]
    public void A_scene_bundle_stays_until_its_scene_is_there()
    {
        var city = Add("scenes/city_scene.json", Scene);
        Start();
        var request = Manager.LoadScene("Scenes/City_Scene", (name, _) => Scenes.Load(name), unloadWhenFinish: false);
        RunUntil(() => request.IsDone);
        Frame(200);
        Assert.Equal("City_Scene", Scenes.ActiveName);
        Assert.Contains(city, OpenBundles);

        Manager.UnloadSceneResource("Scenes/City_Scene");
        // No frame runs in between, so the bundle has to close inside the unload call.
        Assert.DoesNotContain(city, OpenBundles);
    }
}
