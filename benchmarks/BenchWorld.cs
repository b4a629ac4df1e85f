using System.Runtime.CompilerServices;

namespace Benchmarks;

/// <summary>An engine without a window. Its start bundle holds some of the game's own files.</summary>
internal sealed class BenchWorld : IDisposable
{
    /// <summary>A unit with bones and clips, and what it needs.</summary>
    public static readonly string[] Pikeman =
        ["models/pikeman.glb", "models/materials/toy.json", "models/textures/palette.png", "shaders/toon_basic.glsl"];

    /// <summary>Of the repository.</summary>
    public static readonly string Root = Path.GetFullPath("..", Here());

    private readonly World _world;

    public BenchWorld(params string[] files)
    {
        var start = new BundleWriter();
        start.Add("project.json", """{ "Fonts": ["/font/game/font_latin_text"] }"""u8.ToArray());
        foreach (var file in (string[])["font/game/font_latin_text.ttf", .. files])
            start.Add(file, ContentFile(file));

        start.Write(Path.Combine(Folder, "start.bundle"));
        _world = new World(new WorldOptions(Front, [typeof(Meridel.Game).Assembly], Folder, Folder, Seed: 1));
    }

    public string Folder { get; } = Directory.CreateTempSubdirectory("meridel-").FullName;

    public HeadlessFront Front { get; } = new();

    /// <summary>Runs frames of one fixed step.</summary>
    public void Frame(int count = 1)
    {
        for (var i = 0; i < count; i++)
            _world.Frame(Clock.StepLength);
    }

    public void Dispose()
    {
        _world.Dispose();
        Directory.Delete(Folder, recursive: true);
    }

    /// <summary>A file as the sources have it.</summary>
    public static byte[] ContentFile(string path) => File.ReadAllBytes(Path.Combine(Root, "content", path));

    private static string Here([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;
}
