using System.Runtime.CompilerServices;
using System.Text;
using System.Text.Json;

namespace Game.Tests;

/// <summary>A test with bundles of its own in the running game. It leaves none of them open.</summary>
public abstract class BundleTest : TestGame
{
    private const string OneFont = """
        { "type": "FontSetting", "m_English":
            { "m_Font_NO1": "font_latin_text", "m_Font_NO2": "font_latin_text",
              "m_Font_NO3": "font_latin_text", "m_Font_NO4": "font_latin_text" } }
        """;

    private static readonly HashSet<string> Written = [];

    private readonly List<object[]> _manifest = [];

    // A log shows only its first errors.
    protected BundleTest() => new Repo().Init();

    protected static ResourceBundleManager Manager => ResourceBundleManager.Instance;

    /// <summary>By name.</summary>
    protected static string[] OpenBundles =>
        [.. Written.Where(name => Manager.GetAssetBundle(name, bForceUnload: true) is not null).Order()];

    private static string Folder => Path.Combine(App.PackageFolder, "AssetBundle");

    public override void Dispose()
    {
        EndLoads(); // or they would fail in the next test
        foreach (var name in OpenBundles)
            Manager.UnloadAssetBundle(name, delayedUnload: false, forceUnload: true);

        Directory.Delete(Folder, recursive: true);
        _manifest.Clear();
        Start();
        base.Dispose();
    }

    /// <summary>A bundle with one asset, named by its path.</summary>
    protected string Add(string asset, string content, params string[] needs) => Add(asset, Encoding.UTF8.GetBytes(content), needs);

    protected string Add(string asset, byte[] content, params string[] needs)
    {
        var name = Path.ChangeExtension(asset, ".bundle");
        Write(name, (asset, content));
        _manifest.Add([name, "0", .. from need in needs select (object)_manifest.FindIndex(row => (string)row[0] == need)]);
        return name;
    }

    protected static void Write(string bundle, params (string Name, byte[] Content)[] assets)
    {
        var writer = new BundleWriter();
        foreach (var (name, content) in assets)
            writer.Add(name, content);

        var file = Path.Combine(Folder, bundle);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        writer.Write(file);
        Written.Add(bundle);
    }

    /// <summary>Starts the manager on a manifest that tells the names and hashes of these.</summary>
    protected void StartWith(params object[][] bundles)
    {
        _manifest.Clear();
        _manifest.AddRange(bundles);
        Start();
    }

    /// <summary>Starts the manager on these bundles, as after an update.</summary>
    protected void Start(string fonts = OneFont)
    {
        Write("font/game/fontsetting.bundle", ("fontsetting.json", Encoding.UTF8.GetBytes(fonts)));
        Write("font/game/font_latin_text.bundle", ("font_latin_text.ttf", ContentFile("font/game/font_latin_text.ttf")));
        var manifest = JsonSerializer.SerializeToUtf8Bytes(new { type = "BundleManifest", bundles = _manifest });
        Write("AssetBundle", ("assetbundlemanifest.json", manifest));
        ResourceBundleManager.Startuped = false;
        Manager.Startup();
    }

    /// <summary>Runs frames until it holds; fails when that takes too long.</summary>
    protected static void RunUntil(Func<bool> holds) => Patience.Until(holds, () => Frame(), mostSteps: 1000);

    /// <summary>Runs frames until no load is under way. Each step of one begins a frame or two after the last.</summary>
    protected static void EndLoads()
    {
        var quietFrames = 0;
        RunUntil(() => (quietFrames = Bundle.UnderWay == 0 ? quietFrames + 1 : 0) > 3);
    }

    protected static byte[] ContentFile(string path, [CallerFilePath] string here = "") =>
        File.ReadAllBytes(Path.Combine(Path.GetDirectoryName(here)!, "../../../../content", path));
}
