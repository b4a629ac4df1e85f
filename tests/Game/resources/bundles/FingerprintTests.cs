/*
 * Checks that BattleFingerprint depends on the names and hashes of the bundles that decide a
 * battle, and on no others. Each call restarts the manager on a small manifest.
 */
namespace Game.Tests;

public sealed class FingerprintTests : BundleTest
{
    private const string Tables = "bf57c906fa7d2bb66d07372e41585d96"; // the MD5 of "excel"

    [Theory]
    [InlineData(Tables, true)]
    [InlineData("allprefabs/army/pikeman.bundle", true)]
    [InlineData("models/pikeman.bundle", true)]
    [InlineData("models/textures/palette.bundle", false)]
    [InlineData("language/game/text_en.bundle", false)]
    public void Two_games_have_another_version_when_what_decides_a_battle_differs(string bundle, bool decides)
    {
        // The meadow scene keeps its hash throughout. First only the order of the two bundles
        // changes, which must not matter, then only the hash of the tested one, from "1" to "3".
        var before = FingerprintOf([bundle, "1"], ["scenes/meadow.bundle", "2"]);

        Assert.Equal(before, FingerprintOf(["scenes/meadow.bundle", "2"], [bundle, "1"]));
        Assert.Equal(decides, before != FingerprintOf([bundle, "3"], ["scenes/meadow.bundle", "2"]));
    }

    private string FingerprintOf(params object[][] bundles)
    {
        StartWith(bundles);
        return Manager.BattleFingerprint;
    }
}
