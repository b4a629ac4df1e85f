using System.Collections.Concurrent;
using System.Runtime.CompilerServices;

namespace Engine.Desktop.Tests;

/// <summary>A world in a real window, with a camera and nothing else. An error line that the test does not expect fails it.</summary>
internal sealed class TestWindow : IDisposable
{
    private const int Block = 8;

    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;
    private readonly ConcurrentQueue<string> _errors = new();

    public TestWindow(int width = 640, int height = 360)
    {
        var start = new BundleWriter();
        start.Add("project.json", "{}"u8.ToArray());
        start.Write(Path.Combine(_folder, "start.bundle"));
        App.UseDataFolder(_folder);
        Settings.Set("Engine.AntiAliasing", 0);

        EngineLog.Written += Note;
        Front = new DesktopFront("Test", width, height, _folder);
        World = new World(new WorldOptions(Front, [typeof(TestWindow).Assembly], _folder, _folder, Seed: 1));
        Camera = new Node("Camera") { Position = new(0, 2, -8) }.Add<Camera>();
        Camera.IsMain = true;
        Camera.FieldOfView = 40;
        Camera.Background = new(0.6f, 0.75f, 0.9f);
        Camera.Node.LookAt(new(0, 0.8f, 0));
    }

    public DesktopFront Front { get; }
    public World World { get; }
    public Camera Camera { get; }

    public void Frame(int count = 1)
    {
        for (var i = 0; i < count; i++)
        {
            World.Frame(Clock.StepLength);
            if (i < count - 1)
                Front.Show();
        }
    }

    /// <summary>A file as the game ships it.</summary>
    public static string Content(string path) => Path.Combine(Folder(), "../../../content", path);

    public static Shader Shader(string name) =>
        Engine.Shader.FromSource(name, File.ReadAllText(Content($"shaders/{name}.glsl")));

    public static Font Font(string name) => Engine.Font.FromFile(name, File.ReadAllBytes(Content($"font/game/{name}.ttf")));

    /// <summary>What the last frame drew.</summary>
    public Texture Picture()
    {
        var picture = new Texture((int)Front.ScreenSize.X, (int)Front.ScreenSize.Y);
        picture.Capture(new(0, 0, picture.Width, picture.Height));
        return picture;
    }

    /// <summary>
    /// Compares the last frame with the picture of that name, block by block, since edges differ between
    /// graphics drivers. On a difference the new picture lies beside the test program: look at it,
    /// and copy it over the old one if it is right.
    /// </summary>
    public void ExpectPicture(string name)
    {
        var now = Picture();
        var file = Path.Combine(Folder(), "pictures", name + ".png");
        var known = File.Exists(file) ? Texture.Decode(File.ReadAllBytes(file)) : null;
        var difference = known == null ? 1 : Difference(known, now);
        if (difference < 0.08f)
            return;

        var copy = Path.Combine(AppContext.BaseDirectory, name + ".png");
        File.WriteAllBytes(copy, now.EncodePng());
        Assert.Fail($"{name} looks different by {difference:P0} in one place: {copy}");
    }

    public void Dispose()
    {
        World.Dispose();
        Front.Dispose();
        EngineLog.Written -= Note;
        Directory.Delete(_folder, recursive: true);
        Assert.Empty(_errors);
    }

    public void ExpectError(string part)
    {
        Assert.True(_errors.TryDequeue(out var error), $"No error line with \"{part}\"");
        Assert.Contains(part, error);
    }

    /// <summary>Of the two blocks that differ most.</summary>
    private static float Difference(Texture a, Texture b)
    {
        if (a.Width != b.Width || a.Height != b.Height)
            return 1;

        var most = 0f;
        for (var y = 0; y < a.Height; y += Block)
            for (var x = 0; x < a.Width; x += Block)
                most = Math.Max(most, Vector4.Abs(Average(a, x, y) - Average(b, x, y)).AsVector3().Length());
        return most;
    }

    private static Vector4 Average(Texture picture, int left, int low)
    {
        var sum = Vector4.Zero;
        for (var y = 0; y < Block; y++)
            for (var x = 0; x < Block; x++)
                sum += picture.Get(left + x, low + y).ToVector();
        return sum / (Block * Block);
    }

    private static string Folder([CallerFilePath] string here = "") => Path.GetDirectoryName(here)!;

    private void Note(LogKind kind, string text, string stack)
    {
        if (kind >= LogKind.Error)
            _errors.Enqueue($"{text}\n{stack}");
    }
}
