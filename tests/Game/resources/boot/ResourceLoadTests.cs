/*
 * Tests the step of a start in which ResourceLoadManager reads shaders, scripts, animations,
 * bullets, stages, tables and texts from bundles. The constructor writes one small bundle for each
 * kind; a test may damage, delete or replace some, then calls Load and looks things up by name.
 * InstallDamaged plays an update whose file went bad, and the presence of its version file then
 * tells whether the installed resources were given up. Scripts, texts and shaders live in shared
 * managers, so Dispose puts them back or releases them.
 */
using System.Text;

namespace Game.Tests;

public sealed class ResourceLoadTests : BundleTest
{
    private readonly ShownScreen _screen = new();
    /// <summary>
    /// A copy of the game's script modules, taken before a load replaces them. Dispose fills the
    /// shared collection from it again.
    /// </summary>
    private readonly KeyValuePair<string, byte[]>[] _modules = [.. LuaModules.All];

    public ResourceLoadTests()
    {
        Start();
        StartScreens.Load = _screen;
        // Cleared so that the load reads the scripts although the running game has loaded its own.
        ResourceLoadManager.LuaLoaded = false;
        WritePack("BuiltinShader", ("builtinshaderlist.json", """{ "components": [ { "type": "ShaderList", "m_shaderNames": [] } ] }"""));
        WritePack("CustomShader", ("shaders/toon.glsl", "// shader: Toon/Basic"));
        // Holds an empty script for each module the game knows, with the dots of its name turned
        // into folders, and one real script. That one tests two rules: a file init.lua answers to
        // the name of its folder, here "Game.UI", and the byte order mark before its text is
        // dropped.
        WritePack("lua",
        [
            .. _modules.Select(m => ($"assets/restemp/lua/{m.Key.Replace('.', '/')}.lua.bytes", "")),
            ("assets/restemp/lua/Game/UI/init.lua.bytes", "\uFEFFx = 1"),
        ]);
        WritePack("animation", ("assets/others/animation/soldier.asset", """
            { "type": "AnimExtension",
              "ExtensionDataList": [ { "AnimName": "Run" }, { "AnimName": "Attack", "EventList": [ { "FireTime": 11 } ] } ] }
            """));
        WritePack("bullet", ("assets/others/bullet/arrow.asset", """{ "type": "BulletLib" }"""));
        WritePack("stage", ("assets/others/stage/valley.asset", """{ "type": "StageConfigData" }"""));
        WritePack("stagearea", ("assets/others/stagearea/valley.asset", """
            { "type": "StageAreaConfigData", "stageAreaConfig": { "AreaGrid": [ true ] } }
            """));
        // A table begins with a row of column names, a row of types and a row with "-". Only then
        // come the data, here one row with the id 7.
        WritePack("excel", ("assets/restemp/exceldata/loadtest.bytes", "!Id\tName\r\nint\tstring\r\n-\r\n7\tseven\r\n"));
        Write($"language/game/{Language.CurrentLanguageFileName}.bundle",
            ($"{Language.CurrentLanguageFileName}.txt", Encoding.UTF8.GetBytes("!IDTxt\tTxt\r\nint\tstring\r\n-\r\n1\tHello\r\n")));
    }

    private static ResourceLoadManager Loader => ResourceLoadManager.Instance;

    public override void Dispose()
    {
        LuaModules.All.Clear();
        foreach (var (name, text) in _modules)
            LuaModules.All.Add(name, text);

        StartScreens.Load = null;
        LanguageInternal.ReleaseData();
        ResourceShaderManager.Instance.Release();
        base.Dispose();
    }

    [Fact]
    public void Everything_is_there_by_name_when_the_bar_is_full()
    {
        Load();

        Assert.False(Loader.HasError);
        Assert.Equal("x = 1", Encoding.UTF8.GetString(Loader.GetLuaModule("Game.UI")!));
        // Asks for "Soldier" although the file is soldier.asset, so case does not count. The event
        // carries no name in the file; its AnimName "Attack" comes from the entry that holds it.
        Assert.Equal("Attack", Loader.GetAnimation("Soldier")!.ExtensionDataList[1].EventList![0].RuntimeObject!.AnimName);
        Assert.NotNull(Loader.GetBullet("ARROW"));
        Assert.NotNull(Loader.GetStage("valley"));
        Assert.NotNull(Loader.GetStageArea("valley")!.stageAreaConfig.BitAreaGrid);
        Assert.Equal("seven", DataTableManager.Instance.GetDataString("loadtest", "7", "Name"));
        Assert.Equal("Hello", Language.String(1));

        // Only the two ends are compared, since the steps between them depend on how much there is
        // to load.
        Assert.Equal([0, 1, 2, 3, 4, 6.5f, 7], _screen.Targets[..7]);
        Assert.Equal([47.5f, 48, 49, 50, 51, 52, 53, 54, 55, 56, 99, 100], _screen.Targets[^12..]);
    }

    [Fact]
    public void Without_scripts_it_fails_and_the_next_start_begins_with_the_packaged_ones()
    {
        var installed = Path.Combine(App.LiveFolder, "version.assets");
        File.WriteAllText(installed, "App:1.0.1\n");
        // Bundles of this kind are stored under the MD5 of their word, so this removes the scripts
        // from the package.
        File.Delete(Path.Combine(App.PackageFolder, "AssetBundle", Utility.GetMd5Hash("lua")));
        var dialog = new Node("Dialog").Add<ResourceUpdateDialogBox>();
        dialog.m_dialogBoxGroup2 = new Node("Quit", dialog.Node) { Active = false };

        Load();

        Assert.True(Loader.HasError && dialog.m_dialogBoxGroup2.Active);
        dialog.Node.Destroy();
        Assert.Equal("text 10037", _screen.Tip);
        Assert.Equal(_modules.Length, Loader.LuaModuleList.Count); // the old ones stay in use
        // Without an installed version file, the next start takes the package for the newer one
        // and extracts it.
        Assert.False(File.Exists(installed));
        ExpectError("not opened");
        ExpectError("Load lua bundle failed");
    }

    [Fact]
    public void Damaged_tables_of_an_update_fail_one_start_and_not_the_next()
    {
        var version = InstallDamaged(Utility.GetMd5Hash("excel"));

        Load();

        Assert.Equal((true, "text 10037"), (Loader.HasError, _screen.Tip));
        Assert.False(File.Exists(version));
        ExpectError("not opened");
        ExpectError("Load excel bundle failed");

        // Clears what the first load left, the shaders in memory and the damaged copies on disk,
        // so the second load reads the package.
        ResourceShaderManager.Instance.Release();
        ResourceExtractManager.Instance.DeltePersistentDirFile(); // as a start without a version does
        Load();
        Assert.False(Loader.HasError);
    }

    [Theory]
    [InlineData(true, false, false)]
    [InlineData(true, true, true)]   // another program reads it just now: nothing is known about its content
    [InlineData(false, false, true)] // a new fetch would not mend the package
    public void Only_a_damaged_bundle_of_an_update_gives_up_what_is_installed(bool isInstalled, bool isHeld, bool staysInstalled)
    {
        // Add gives the name of the new bundle. In the last case the update holds only
        // other.bundle, while click.bundle, which the test loads, is damaged in the package
        // itself.
        var version = InstallDamaged(isInstalled ? Add("audio/click.json", "{}") : Add("audio/other.json", "{}"));
        var installed = Path.Combine(App.LiveFolder, "AssetBundle", "audio");
        if (!isInstalled)
            File.WriteAllText(Path.Combine(App.PackageFolder, "AssetBundle/audio/click.bundle"), "damaged");

        // FileShare.None keeps the manager from opening the file while the load runs. A using
        // statement accepts null, so the other cases hold nothing.
        using (isHeld ? File.Open(Path.Combine(installed, "click.bundle"), FileMode.Open, FileAccess.ReadWrite, FileShare.None) : null)
        {
            var load = Meridel.Game.Instance!.Run(Manager.LoadAssetBundle("audio/click.bundle"));
            RunUntil(() => load.IsDone);
        }

        Assert.Equal(staysInstalled, File.Exists(version));
        // The damaged copy stays in each case, even when the version file is deleted. It is
        // removed only by the call below, as at the next start.
        Assert.Single(Directory.GetFiles(installed)); // the game goes on with what it has begun with
        ExpectError("not opened");
        ExpectError("Failed loading bundle");
        ResourceExtractManager.Instance.DeltePersistentDirFile();
        File.Delete(version);
    }

    [Fact]
    public void What_cannot_be_read_is_left_out()
    {
        // Replaces the bundle from the constructor. Its entries are text that is no JSON, an
        // object of another type, a name without the expected folders and one good asset. The
        // first three are each reported and skipped, and the load goes on to the fourth.
        WritePack("bullet",
            ("assets/others/bullet/a.asset", "{ damaged"),
            ("assets/others/bullet/b.asset", """{ "type": "StageConfigData" }"""),
            ("short", ""),
            ("assets/others/bullet/good.asset", """{ "type": "BulletLib" }"""));

        Load();

        Assert.NotNull(Loader.GetBullet("good"));
        Assert.Null(Loader.GetBullet("b"));
        Assert.False(Loader.HasError);
        ExpectError("a.asset");
        ExpectError("Load bullet asset failed, assets/others/bullet/a.asset");
        ExpectError("b.asset");
        ExpectError("Load bullet asset failed, assets/others/bullet/b.asset");
        ExpectError("Invalid bullet asset name, short");
    }

    // An update's copy of it with one bit flipped. Gives the update's version file.
    private static string InstallDamaged(string bundle)
    {
        var bytes = File.ReadAllBytes(Path.Combine(App.PackageFolder, "AssetBundle", bundle));
        // Flips the lowest bit of the last byte. The length stays the same, so only a check of the
        // content can notice it.
        bytes[^1] ^= 1;
        AtomicFile.Write(Path.Combine(App.LiveFolder, "AssetBundle", bundle), bytes);
        var version = Path.Combine(App.LiveFolder, "version.assets");
        File.WriteAllText(version, "App:1.0.1\n");
        return version;
    }

    private static void Load()
    {
        Loader.Load();
        RunUntil(() => Loader.IsFinished);
    }

    private static void WritePack(string word, params (string Name, string Text)[] assets) =>
        Write(Utility.GetMd5Hash(word), [.. assets.Select(a => (a.Name, Encoding.UTF8.GetBytes(a.Text)))]);
}
