using System.Diagnostics;
using System.Globalization;
using System.Net;
using System.Net.Sockets;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Play.Tests;

/// <summary>
/// What players have at home: the game as "./play" has built it, the folders that it writes to, and a screen for each of
/// them. Logs and pictures are kept with the test results.
/// </summary>
internal sealed class Computer : IDisposable
{
    private static readonly string Root = Told("Root");
    private static readonly string Built = Path.Combine(Told("Artifacts"), "play");

    private readonly string _home = Directory.CreateTempSubdirectory("meridel-").FullName;
    private readonly string _kept;
    private readonly Dictionary<string, Screen> _screens = []; // by player
    private readonly LoggedProgram? _server; // null when the game has to start it
    private int _serverPort; // where the game asks for its servers

    /// <param name="test">Names the folder of logs and pictures.</param>
    /// <param name="withServer">Else the game starts one itself.</param>
    /// <param name="battleSeconds">Of this computer's server.</param>
    public Computer(string test, bool withServer = true, int battleSeconds = 180)
    {
        Assert.True(File.Exists(Program("Meridel")), "Run \"./play --build-only\" first");
        _kept = Path.Combine(Told("Artifacts"), "results", "play", test);
        if (Directory.Exists(_kept))
            Directory.Delete(_kept, recursive: true);

        Directory.CreateDirectory(_kept);
        if (withServer)
        {
            _server = Start("server", "Server", screen: null, "--package", Path.Combine(Built, "package"), "--data", Folder("server"),
                "--ports", "0,0,0,0", "--seed", "1", "--seconds", $"{battleSeconds}", "--ends-with", "input");
        }
    }

    /// <summary>The same player finds his settings and his account again.</summary>
    public PlayedGame StartGame(string player = "player")
    {
        if (_serverPort == 0)
        {
            _serverPort = _server != null ? int.Parse(_server.Expect("ready ").Split(' ')[1], CultureInfo.InvariantCulture) : FreePort();
            MakePackage();
        }

        if (!_screens.TryGetValue(player, out var screen))
            _screens[player] = screen = new Screen();

        var program = Start(player, "Meridel", screen, "--package", Folder("package"), "--data", Folder(player));
        var game = new PlayedGame(this, screen, program, Folder(player));
        game.SkipIntro();
        return game;
    }

    /// <summary>Starts the game once more for a player who has it open, and waits until it has ended with this line.</summary>
    public void ExpectRefusal(string line, string player = "player")
    {
        using var second = Start(player + " again", "Meridel", screen: null, "--package", Folder("package"), "--data", Folder(player));
        second.ExpectEnd(code: 1);
        second.Expect(line);
    }

    public void CheckServer() => _server?.Check();

    /// <summary>The server that the game has started.</summary>
    public Process? FindServer() => Array.Find(Process.GetProcessesByName("Server"), IsServer);

    /// <summary>Keeps a picture of a screen; they are numbered.</summary>
    public void Photograph(Screen screen, string name) =>
        screen.Save(Path.Combine(_kept, $"{Directory.GetFiles(_kept, "*.png").Length + 1:00} {name}.png"));

    public void Dispose()
    {
        _server?.Dispose();
        foreach (var screen in _screens.Values)
            screen.Dispose();

        Directory.Delete(_home, recursive: true);
    }

    private static string Told(string key) =>
        typeof(Computer).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().First(told => told.Key == key).Value!;

    private static string Program(string name) => Path.Combine(Built, "bin", name + ".dll");

    private string Folder(string name) => Path.Combine(_home, name);

    private static int FreePort()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }

    private bool IsServer(Process process)
    {
        try
        {
            return File.ReadAllText($"/proc/{process.Id}/cmdline").Contains($"--ports\0{_serverPort},");
        }
        catch (IOException)
        {
            return false; // it has just ended
        }
    }

    // The real content, but with the port of this computer's server, and with the script that answers the tests.
    private void MakePackage()
    {
        var (real, sources) = (Path.Combine(Root, "content"), Folder("content"));
        foreach (var file in Directory.GetFiles(real, "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(sources, Path.GetRelativePath(real, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }

        var hotfixes = Directory.CreateDirectory(Path.Combine(sources, "lua", "hotfix")).FullName;
        File.Copy(Path.Combine(Root, "tests", "play", "watcher.lua"), Path.Combine(hotfixes, "watcher.lua"));
        var settings = Path.Combine(sources, "settings.json");
        File.WriteAllText(settings, Regex.Replace(File.ReadAllText(settings), @"(?<=http://127\.0\.0\.1:)\d+", $"{_serverPort}"));

        using var builder = Start("package", "Content", screen: null, "build", "--source", sources, "--package", Folder("package"));
        builder.ExpectEnd();
    }

    private LoggedProgram Start(string log, string program, Screen? screen, params string[] arguments) => new(
        Path.Combine(_kept, log + ".log"),
        new ProcessStartInfo("dotnet", [Program(program), .. arguments])
        {
            Environment =
            {
                ["DISPLAY"] = screen?.Name,
                ["LIBGL_ALWAYS_SOFTWARE"] = "1",
                ["XDG_DATA_HOME"] = _home, // for the server that the game starts
            },
        });
}
