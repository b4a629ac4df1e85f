namespace Benchmarks;

/// <summary>A step of 200 running units whose clips move 12 bones each. Goal: 0.2 ms and 0 bytes.</summary>
[MemoryDiagnoser]
public class ClipPlayerBenchmark
{
    private BenchWorld _world = null!;

    /// <summary>Fading units play two clips.</summary>
    [Params(false, true)]
    public bool Fading { get; set; }

    [GlobalSetup]
    public void Start()
    {
        _world = new BenchWorld(BenchWorld.Pikeman);
        var pikeman = Assets.BuiltIn<Node>("models/pikeman")!;
        for (var i = 0; i < 200; i++)
        {
            var player = pikeman.Clone().Get<ClipPlayer>()!;
            player.Play("Run");
            if (Fading)
                player.FadeTo("Idle", float.MaxValue);
        }

        _world.Frame(30);
    }

    [GlobalCleanup]
    public void End() => _world.Dispose();

    [Benchmark]
    public void Step() => MotionLoop.Step(Clock.StepLength);
}
