/*
 * Checks when bundles close: after a release, at once on demand, or at a change of scene. The
 * tests write small JSON bundles with Add, which returns the bundle's name and takes the names it
 * depends on, then call Start and compare OpenBundles with what should remain. Loads go through
 * Load, whose callback counts answers in _answers, and LoadAndWait runs frames until that count
 * rises. The font bundle stays open throughout, so a clean end is a list holding it alone.
 */
namespace Game.Tests;

public class ReferenceTests : BundleTest
{
    private int _answers;

    private void Load(string path, bool release = true) =>
        Manager.LoadResource(path, null, typeof(Node), (_, _) => _answers++, unloadWhenFinish: release);

    private void LoadAndWait(string path, bool release = true)
    {
        // The count is taken before the request, so an answer given inside the call itself would
        // also end the wait.
        var before = _answers;
        Load(path, release);
        RunUntil(() => _answers > before);
    }

    [Fact]
    public void A_released_bundle_is_closed_a_second_later_unless_it_is_asked_for_again()
    {
        var unit = Add("unit.json", "{}", Add("texture.json", "{}"));
        Add("other.json", "{}");
        Start();
        LoadAndWait("unit");
        Frame();
        var first = Manager.GetAssetBundle(unit);

        Frame(20); // 0.66 s
        LoadAndWait("unit", release: false);
        // 300 frames are about 10 s, far past the delay, so only the second load's unreleased
        // reference can be keeping the bundle open.
        Frame(300);
        Assert.Contains(unit, OpenBundles);
        Assert.Same(first, Manager.GetAssetBundle(unit));

        Manager.UnloadResource("unit");
        Frame(20);
        LoadAndWait("other"); // each load looks for idle bundles at its end
        Assert.Contains(unit, OpenBundles);
        Frame(200);
        Assert.Equal(["font/game/font_latin_text.bundle"], OpenBundles);
    }

    [Fact]
    public void A_release_at_once_closes_the_whole_chain()
    {
        // The manifest names "texture" before "material", which needs it.
        var texture = Add("texture.json", "{}");
        // The unit needs the texture twice, directly and through the material, so closing the
        // chain must give back both references.
        var material = Add("material.json", "{}", texture);
        var unit = Add("unit.json", "{}", texture, material);
        Start();
        LoadAndWait("unit", release: false);

        Manager.UnloadAssetBundle(unit, delayedUnload: false);

        Assert.Equal(["font/game/font_latin_text.bundle"], OpenBundles);
    }

    [Theory]
    [InlineData("allprefabs/ui/pvploadingpanel", true, true)]
    [InlineData("spritepackage/icons", true, false)]
    [InlineData("allprefabs/army/archer", false, false)]
    public void Some_bundles_outlive_their_releases_and_some_the_scene(string path, bool outlivesReleases, bool outlivesScene)
    {
        var bundle = Add(path + ".json", "{}");
        Start();
        LoadAndWait(path);
        Frame(200);
        Assert.Equal(outlivesReleases, OpenBundles.Contains(bundle));
        // The upper-case name shows that this lookup ignores case.
        Assert.Equal(outlivesScene, Manager.IsPersistentAssetBundle(bundle.ToUpperInvariant()));

        LoadAndWait(path, release: false);
        Manager.ClearAssetsBundle();
        Assert.Equal(outlivesScene, OpenBundles.Contains(bundle));
    }

    [Fact]
    public void Loads_under_way_at_a_change_of_scene_end_well_and_leave_nothing_open()
    {
        var texture = Add("texture.json", "{}");
        for (var i = 0; i < 50; i++)
            Add($"unit{i}.json", "{}", texture);

        Start();
        for (var i = 0; i < 50; i++)
        {
            // Even numbers release themselves and odd ones, such as unit1, keep a reference.
            Load($"unit{i}", release: i % 2 == 0); // half of them would stay open in the old scene
            if (i % 10 == 0)
                Frame();
        }

        Manager.ClearAssetsBundle();
        LoadAndWait("unit1"); // the new scene needs one of them too
        // 51 is the 50 loads of the old scene plus the second one of unit1: a change of scene must
        // not swallow an answer.
        RunUntil(() => _answers == 51);
        Frame();
        Manager.ClearAssetsBundle();

        Assert.Equal(["font/game/font_latin_text.bundle"], OpenBundles);

        // Nor anything half closed, which the next load would take for a failed one.
        for (var i = 0; i < 50; i++)
            Load($"unit{i}", release: false);

        RunUntil(() => _answers == 101);
        // 52 is 50 units, their shared texture and the font.
        Assert.Equal(52, OpenBundles.Length);
    }
}
