using System.Diagnostics;
using System.Globalization;
using System.Net;
using System.Net.Sockets;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Play.Tests;

/// <summary>
/// What a player has at home: a screen, the game as "./play" has built it, and the folders that it writes to.
/// Logs and pictures are kept with the test results.
/// </summary>
internal sealed class Computer : IDisposable
{
    private static readonly string Root = Told("Root");
    private static readonly string Built = Path.Combine(Told("Artifacts"), "play");

    private readonly string _home = Directory.CreateTempSubdirectory("meridel-").FullName;
    private readonly string _kept;
    private readonly LoggedProgram? _server; // null when the game has to start it
    private int _serverPort; // where the game asks for its servers

    /// <param name="test">Names the folder of logs and pictures.</param>
    /// <param name="withServer">Else the game starts one itself.</param>
    public Computer(string test, bool withServer)
    {
        Assert.True(File.Exists(Program("Meridel")), "Run \"./play --build-only\" first");
        _kept = Path.Combine(Told("Artifacts"), "results", "play", test);
        if (Directory.Exists(_kept))
            Directory.Delete(_kept, recursive: true);

        Directory.CreateDirectory(_kept);
        Screen = new Screen();
        if (withServer)
            _server = Start("server", "Server", "--package", Path.Combine(Built, "package"), "--data", Folder("server"), "--ports", "0,0,0");
    }

    public Screen Screen { get; }

    public PlayedGame StartGame()
    {
        if (_serverPort == 0)
        {
            _serverPort = _server != null ? int.Parse(_server.Expect("ready ").Split(' ')[1], CultureInfo.InvariantCulture) : FreePort();
            MakePackage();
        }

        return new(this, Start("game", "Meridel", "--package", Folder("package"), "--data", Folder("data")));
    }

    public void CheckServer() => _server?.Check();

    /// <summary>The server that the game has started.</summary>
    public Process? FindServer() => Array.Find(Process.GetProcessesByName("dotnet"), IsServer);

    /// <summary>Keeps a picture of the screen; they are numbered.</summary>
    public void Photograph(string name) =>
        Screen.Save(Path.Combine(_kept, $"{Directory.GetFiles(_kept, "*.png").Length + 1:00} {name}.png"));

    public void Dispose()
    {
        _server?.Dispose();
        Screen.Dispose();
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

    // The built package, but with the port of this computer's server: only one of the sources differs.
    private void MakePackage()
    {
        var sources = Directory.CreateDirectory(Folder("content")).FullName;
        foreach (var source in Directory.GetFileSystemEntries(Path.Combine(Root, "content")))
            File.CreateSymbolicLink(Path.Combine(sources, Path.GetFileName(source)), source);

        var settings = Path.Combine(sources, "settings.json");
        var text = File.ReadAllText(settings);
        File.Delete(settings);
        File.WriteAllText(settings, Regex.Replace(text, @"(?<=http://127\.0\.0\.1:)\d+", $"{_serverPort}"));

        using var builder = Start("package", "Content", "build", "--source", sources, "--package", Folder("package"));
        builder.ExpectEnd();
    }

    private LoggedProgram Start(string log, string program, params string[] arguments) => new(
        Path.Combine(_kept, log + ".log"),
        new ProcessStartInfo("dotnet", [Program(program), .. arguments])
        {
            Environment =
            {
                ["DISPLAY"] = Screen.Name,
                ["LIBGL_ALWAYS_SOFTWARE"] = "1",
                ["XDG_DATA_HOME"] = _home, // for the server that the game starts
            },
        });
}
