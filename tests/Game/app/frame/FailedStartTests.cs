/*
 * Plants a damaged bundle manifest and a version file in the live folder and lets the loading step
 * fail on them. The step must return false and ask the player by dialog, and after OK the version
 * file must be gone.
 */
namespace Game.Tests;

public sealed class FailedStartTests : ScreenTest
{
    private readonly string _installed = Path.Combine(App.LiveFolder, "AssetBundle", "AssetBundle");
    private readonly string _version = Path.Combine(App.LiveFolder, "version.assets");

    [Fact]
    public void After_damaged_files_the_next_start_begins_with_the_packaged_ones()
    {
        Directory.CreateDirectory(Path.GetDirectoryName(_installed)!);
        File.WriteAllText(_installed, "damaged");
        File.WriteAllText(_version, "App:1.0.1\n");
        // Cleared for this one call and set again at the end, because the bundles loaded earlier
        // stay in use.
        ResourceBundleManager.Startuped = false;
        var box = MakeDialog();

        Assert.False(GlobalManager.OnResourceLoadComplete());

        ExpectError("AssetBundle");
        ExpectError("Load bundle manifest failed of empty.");
        ExpectError("Asset Bundle system can not be initialized!");
        Assert.Equal(("PROMPT", "text 10037", "text 10008"),
            (box.m_dialogBoxTittleMessage!.text, box.m_dialogBoxMessage!.text, box.m_dialogBoxGroup2OkBtnTxt!.text));

        box.m_dialogBoxGroup2OkBtn!.Clicked.Raise(box.m_dialogBoxGroup2OkBtn);
        Assert.False(File.Exists(_version));
        // Delete does not complain if the file is already gone.
        File.Delete(_installed);
        ResourceBundleManager.Startuped = true; // it still has the bundles that it had
    }
}
