/*
 * Measures the time from starting a process until its picture appears on a virtual screen.
 * StartScreen runs Xvfb, which keeps its pixels in a file, and writes a package with one empty
 * scene. Each benchmark goes through Show, which starts a program and polls that file until a
 * pixel is no longer black. StopProgram then ends the program and waits for black again, without
 * which the next run would see the old picture and stop at once.
 */
using System.Diagnostics;
using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Engines;
using BenchmarkDotNet.Jobs;
using BenchmarkDotNet.Toolchains.InProcess.Emit;

namespace Benchmarks;

/// <summary>
/// From the command to the first picture, with what "./play" has built. Goal: a program that only shows an empty scene
/// takes at most 1.2 times as long as a bare window.
/// </summary>
[Config(typeof(OnceEach))]
public class FirstPictureBenchmark
{
    private const int ScreenBytes = 1280 * 720 * 4;

    private static readonly string Built = Path.Combine(BenchmarkProgram.Artifacts, "play");

    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;
    private readonly byte[] _color = new byte[4];
    private Process _screen = null!;
    private Process? _program;
    private string _display = "";
    private FileStream _pixels = null!;

    [GlobalSetup]
    public void StartScreen()
    {
        // Only a missing build is made here; one that exists is measured as it is.
        if (!File.Exists(Path.Combine(Built, "bin", "Meridel.dll")))
            Process.Start("dotnet", [Path.Combine(BenchWorld.Root, "play"), "--build-only"]).WaitForExit();

        string[] options = ["-displayfd", "1", "-screen", "0", "1280x720x24", "-fbdir", _folder, "-noreset"];
        _screen = Process.Start(new ProcessStartInfo("Xvfb", options)
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!;
        // Xvfb writes its display number to the output given by -displayfd once it can take
        // clients, so this line also waits for it. "1" becomes ":1".
        _display = ":" + _screen.StandardOutput.ReadLine();
        // Without a buffer each read goes to the file, so polling sees new pixels and not kept
        // ones.
        _pixels = new(Path.Combine(_folder, "Xvfb_screen0"), FileMode.Open, FileAccess.Read, FileShare.ReadWrite, bufferSize: 0);

        // The scene's camera needs a background that is not black, or IsLit would never see its
        // picture.
        var package = new BundleWriter();
        package.Add("project.json", """{ "Scenes": ["Empty"] }"""u8.ToArray());
        package.Add("scenes/empty.json", """
            { "nodes": [ { "components": [ { "type": "Camera", "IsMain": true, "Background": "#a9dcf2ff" } ] } ] }
            """u8.ToArray());
        package.Write(Path.Combine(Directory.CreateDirectory(Path.Combine(_folder, "empty")).FullName, "start.bundle"));
    }

    [GlobalCleanup]
    public void StopScreen()
    {
        // The folder goes last, when neither this reader nor the server uses the pixel file in it
        // any more.
        _pixels.Dispose();
        _screen.Kill();
        _screen.WaitForExit();
        Directory.Delete(_folder, recursive: true);
    }

    [IterationCleanup]
    public void StopProgram()
    {
        _program?.Kill(entireProcessTree: true);
        _program?.WaitForExit();
        _program = null;
        // The screen turns black only some time after the process has ended.
        while (IsLit())
            Thread.Sleep(1);
    }

    [Benchmark(Baseline = true)]
    public void Window() => Show(typeof(BareWindow).Assembly.Location, BareWindow.Command);

    [Benchmark]
    public void EmptyScene() => ShowPackage(Path.Combine(_folder, "empty"));

    [Benchmark]
    public void Game() => ShowPackage(Path.Combine(Built, "package"));

    private void ShowPackage(string package) =>
        Show(Path.Combine(Built, "bin", "Meridel.dll"), "--package", package, "--data", Path.Combine(_folder, "data"));

    private void Show(string program, params string[] arguments)
    {
        // Also covers a call with no cleanup before it; with no program left it only checks that
        // the screen is black.
        StopProgram();
        _program = Process.Start(new ProcessStartInfo("dotnet", [program, .. arguments])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            Environment = { ["DISPLAY"] = _display, ["LIBGL_ALWAYS_SOFTWARE"] = "1", ["XDG_DATA_HOME"] = _folder },
        })!;
        while (!IsLit())
        {
            // A program that fails at its start would otherwise keep this loop waiting for ever.
            if (_program.HasExited)
                throw new InvalidOperationException($"{program} ended without a picture: {_program.StandardError.ReadToEnd()}");

            Thread.Sleep(1);
        }
    }

    /// <summary>The middle of the screen is black as long as there is no picture.</summary>
    private bool IsLit()
    {
        // Counted from the end, which skips the header whatever its length. Half of 3,686,400
        // bytes is 360 rows of 5,120, so this is the first pixel of row 360.
        _pixels.Position = _pixels.Length - ScreenBytes / 2;
        _pixels.ReadExactly(_color);
        return _color.AsSpan().ContainsAnyExcept((byte)0);
    }

    /// <summary>What is measured are processes, so this one needs no other around it.</summary>
    private sealed class OnceEach : ManualConfig
    {
        /// <summary>
        /// Monitoring takes each start as a whole and does not look for a number of calls to put
        /// into one iteration.
        /// </summary>
        public OnceEach() => AddJob(Job.Default
            .WithToolchain(InProcessEmitToolchain.Instance)
            .WithStrategy(RunStrategy.Monitoring)
            .WithIterationCount(10));
    }
}
