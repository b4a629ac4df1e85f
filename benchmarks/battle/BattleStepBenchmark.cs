using System.Diagnostics;
using BenchmarkDotNet.Configs;
using Whole.Tests;

namespace Benchmarks;

/// <summary>
/// A minute of a battle with deaths and births, without a window. What counts are the lines that it prints. Goals with
/// 200 units: a step in 0.85 ms, 99 % within 2.5 ms, the whole frame in 1.5 ms; with 500 at most 2.5 times that.
/// </summary>
[Config(typeof(OneRun))]
public class BattleStepBenchmark : WholeGameBenchmark
{
    private const int Steps = 1800;

    private HeadlessGame _game = null!;
    private Melee _melee = null!;

    [Params(50, 200, 500)]
    public int Units { get; set; }

    [GlobalSetup]
    public void FillAndWarmUp()
    {
        _game = new HeadlessGame();
        _melee = new Melee(Units);
        _melee.Run(seconds: 120);
        _game.Front.PlaysSound = false;
    }

    [GlobalCleanup]
    public void End() => End(_game);

    [Benchmark(OperationsPerInvoke = Steps)]
    public void Step()
    {
        Samples steps = new(), frames = new(), bytes = new(), living = new();
        var fallen = _melee.Fallen;
        for (var i = 0; i < Steps; i++)
        {
            _melee.Serve();
            _game.Front.Sound!.Play(Clock.StepLength);
            var allocated = GC.GetAllocatedBytesForCurrentThread();
            var start = Stopwatch.GetTimestamp();
            _melee.Frame();
            var time = Stopwatch.GetElapsedTime(start);
            bytes.Add(GC.GetAllocatedBytesForCurrentThread() - allocated);
            frames.Add(time.TotalMilliseconds);
            steps.Add(World.Running.StepsTime.TotalMilliseconds);
            living.Add(_melee.Living);
        }

        Console.WriteLine($"// {Units} units: {living.Mean:F0} alive on average, {_melee.Fallen - fallen} deaths");
        Console.WriteLine($"// step, ms: {steps}");
        Console.WriteLine($"// frame without drawing, ms: {frames}");
        Console.WriteLine($"// bytes in a frame, with the scripts' own: {bytes}");
    }
}
