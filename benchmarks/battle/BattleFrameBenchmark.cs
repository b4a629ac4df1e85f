using System.Diagnostics;
using BenchmarkDotNet.Configs;
using Engine.Desktop;
using Whole.Tests;

namespace Benchmarks;

/// <summary>
/// The first battle after the start, in a real window under software drawing. What counts are the lines that it prints.
/// Goals: a frame with 75 units in 16 ms and with 200 in 25 ms; none of the first clash above twice the median; one draw
/// call for each unit and at most 100 others; at most 400 MiB. The first clash is only as the player sees it in a
/// precompiled build: publish with PublishReadyToRun, and run it "once".
/// </summary>
[Config(typeof(OneRun))]
public class BattleFrameBenchmark : WholeGameBenchmark
{
    private const int FirstClash = 360, Later = 540; // frames

    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName; // for the window's settings
    private readonly byte[] _pixel = new byte[4];
    private VirtualScreen _screen = null!;
    private DesktopFront _front = null!;
    private HeadlessGame _game = null!;
    private Melee _melee = null!;

    [Params(75, 200)]
    public int Units { get; set; }

    [GlobalSetup]
    public void Load()
    {
        _screen = new VirtualScreen();
        _front = new DesktopFront("Battle", 1280, 720, _folder);
        _game = new HeadlessGame(new ShownFront(_front));
        _melee = new Melee(Units);
        Show();
    }

    [GlobalCleanup]
    public void Close()
    {
        using (_screen)
        using (_front)
            End(_game);

        Directory.Delete(_folder, recursive: true);
    }

    [Benchmark(OperationsPerInvoke = FirstClash + Later)]
    public void Frame()
    {
        Samples first = new(), later = new(), figures = new(), others = new();
        for (var i = 0; i < FirstClash; i++)
            first.Add(TimeFrame());

        for (var i = 0; i < Later; i++)
        {
            later.Add(TimeFrame());
            var list = DrawLoop.Drawn;
            var draws = list.Passes.Take(list.PassCount).Sum(pass => pass.ItemCount);
            var withBones = list.Items.Take(draws).Count(item => item.MatrixCount > 1);
            figures.Add(withBones);
            others.Add(draws - withBones);
        }

        Console.WriteLine($"// {Units} units, frame, ms: {later}");
        Console.WriteLine($"// longest of the first clash: {first.Most:F1} ms, {first.Most / later.Median:F1} times that median");
        Console.WriteLine($"// draw calls: {figures.Median} for models with bones, {others.Median} others (at most {others.Most})");
        Console.WriteLine($"// memory, with the server: {Process.GetCurrentProcess().PeakWorkingSet64 >> 20} MiB at most");
    }

    private double TimeFrame()
    {
        _melee.Serve();
        var start = Stopwatch.GetTimestamp();
        _melee.Frame();
        Show();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    private void Show()
    {
        _front.Gpu.ReadPixels(0, new(0, 0, 1, 1), _pixel); // waits until all is drawn
        _front.Show();
    }

    /// <summary>The window draws; the mouse that signs in is that of the tests.</summary>
    private sealed class ShownFront(DesktopFront window) : IFront
    {
        public Vector2 ScreenSize => window.ScreenSize;

        public string Clipboard { get; set; } = "";

        public IGpu Gpu => window.Gpu;

        public ISoundOutput? Sound => window.Sound;

        public void ReadInput(InputState into) => HeadlessGame.Current.Front.ReadInput(into);

        public bool OpenLink(Uri link) => false;

        public void Dispose() { }
    }
}
