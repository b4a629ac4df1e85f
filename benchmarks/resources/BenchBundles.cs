/*
 * Writes small asset bundles and their manifest into the world's folder and starts the
 * ResourceBundleManager on them. The constructor depends on its order: the Game node comes first,
 * as loads run on it, and the bundles and manifest are written before Startup. Callers then run
 * Frame until their loads have answered, and CloseAll unloads the bundles by the names that Write
 * has noted.
 */
using System.Text.Json;

namespace Benchmarks;

/// <summary>The game's bundle manager with a unit whose model, material, picture and shader have bundles of their own.</summary>
internal sealed class BenchBundles : IDisposable
{
    private static readonly HashSet<string> Written = [];

    private readonly BenchWorld _world = new();

    public BenchBundles()
    {
        // Loads run on it. Switched off, it does not start the rest of the game. A process can have one only.
        new Node("Game").Add<Game>().Enabled = false;

        Write("allprefabs/army/pikeman.json", """{ "name": "Pikeman", "model": "/models/pikeman" }"""u8.ToArray());
        foreach (var file in BenchWorld.Pikeman)
            Write(file, BenchWorld.ContentFile(file));

        Write("font/game/font_latin_text.ttf", BenchWorld.ContentFile("font/game/font_latin_text.ttf"));
        Write("font/game/fontsetting.json", """
            { "type": "FontSetting", "m_English":
                { "m_Font_NO1": "font_latin_text", "m_Font_NO2": "font_latin_text",
                  "m_Font_NO3": "font_latin_text", "m_Font_NO4": "font_latin_text" } }
            """u8.ToArray());

        // The numbers in the pikeman's row are the positions of the rows below it, which begin at
        // 1, so this row must stay first.
        object[][] manifest =
        [
            ["allprefabs/army/pikeman.bundle", "0", 1, 2, 3, 4],
            .. from file in BenchWorld.Pikeman select (object[])[Path.ChangeExtension(file, ".bundle"), "0"],
        ];
        var json = JsonSerializer.SerializeToUtf8Bytes(new { type = "BundleManifest", bundles = manifest });
        Write("AssetBundle", "assetbundlemanifest.json", json);
        ResourceBundleManager.Startuped = false;
        Manager.Startup();
    }

    private static ResourceBundleManager Manager => ResourceBundleManager.Instance;

    public void Frame() => _world.Frame();

    public void Dispose()
    {
        CloseAll();
        _world.Dispose();
    }

    public static void CloseAll()
    {
        foreach (var name in Written)
            Manager.UnloadAssetBundle(name, delayedUnload: false, forceUnload: true);
    }

    /// <summary>
    /// Names the bundle after its asset: font/game/fontsetting.json goes into
    /// font/game/fontsetting.bundle.
    /// </summary>
    private void Write(string asset, byte[] content) => Write(Path.ChangeExtension(asset, ".bundle"), asset, content);

    private void Write(string bundle, string asset, byte[] content)
    {
        var writer = new BundleWriter();
        writer.Add(asset, content);
        var file = Path.Combine(_world.Folder, "AssetBundle", bundle);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        writer.Write(file);
        Written.Add(bundle);
    }
}
