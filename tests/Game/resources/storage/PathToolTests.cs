/*
 * Runs PathTool.ClearAfterUpgrade over a persistent folder filled with sample files and compares
 * the names that remain at its top level. Each case writes its own version file into the package
 * folder; the files in the persistent folder say 1.0.0. The coroutine has to be driven by RunUntil
 * before the result is read.
 */
namespace Game.Tests;

public sealed class PathToolTests : BundleTest
{
    private static readonly string[] Files =
    [
        "version.assets", "AssetBundle/a.bundle", "Rec/share/b.rec", "Shop/c.png",
        "rtLog.txt", "rtLog_12-24-18-00.txt", "1007/User.data",
    ];

    private static string Package => Path.Combine(App.PackageFolder, "version.assets");

    public override void Dispose()
    {
        // The package folder lies outside the persistent one, so its version file needs a deletion
        // of its own.
        File.Delete(Package);
        Directory.Delete(App.PersistentFolder, recursive: true);
        base.Dispose();
    }

    [Theory]
    [InlineData("App:1.1.0\r\nPackage\r\n", true)]
    [InlineData("App:1.0.0\r\nPackage\r\n", false)]
    [InlineData("App:1.1.0\r\n", false)] // damaged: it has two lines
    public void After_an_upgrade_the_persistent_folder_is_cleaned_and_the_players_data_stay(string package, bool isCleaned)
    {
        File.WriteAllText(Package, package);
        foreach (var file in Files)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(PathOf(file))!);
            // The text counts in version.assets, as the installed version: package 1.1.0 is above
            // it, 1.0.0 is equal.
            File.WriteAllText(PathOf(file), "App:1.0.0\n");
        }

        var check = Meridel.Game.Instance!.Run(PathTool.ClearAfterUpgrade());
        RunUntil(() => check.IsDone);

        // Ordinal order puts digits before capitals before small letters, and "rtLog.txt" before
        // "rtLog_", as '.' is below '_'.
        Assert.Equal(
            isCleaned
                ? ["1007", "rtLog_12-24-18-00.txt"]
                : ["1007", "AssetBundle", "Rec", "Shop", "rtLog.txt", "rtLog_12-24-18-00.txt", "version.assets"],
            Directory.GetFileSystemEntries(App.PersistentFolder).Select(Path.GetFileName).Order(StringComparer.Ordinal));
    }

    private static string PathOf(string file) => Path.Combine(App.PersistentFolder, file);
}
