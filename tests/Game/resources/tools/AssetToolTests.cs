/*
 * Checks from a Lua script that AssetTool.syncPath can be set and read back, and that usedNameFile
 * points into a Name folder next to the package folder.
 */
namespace Game.Tests;

public sealed class AssetToolTests
{
    [Fact]
    public void A_script_keeps_its_survey_settings_and_finds_the_name_files_beside_the_package()
    {
        using var scripts = new TestScripts();
        // Without the trim, GetDirectoryName would merely remove a trailing separator and give the
        // package folder, not its parent.
        var beside = Path.GetDirectoryName(Path.TrimEndingDirectorySeparator(App.PackageFolder))!.Replace('\\', '/');

        var told = scripts.Run("""
            AssetTool.syncPath = 'survey'
            result = AssetTool.syncPath .. ' ' .. AssetTool.usedNameFile
            AssetTool.syncPath = ''
            """);

        Assert.Equal($"survey {beside}/Name/用到的资源路径.txt", told);
    }
}
