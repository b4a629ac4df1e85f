namespace Benchmarks;

/// <summary>A copy of a unit with model, bones and clips, and its end. Goal: 20 µs.</summary>
[MemoryDiagnoser]
public class CloneBenchmark
{
    private BenchWorld _world = null!;
    private Node _pikeman = null!;

    [GlobalSetup]
    public void Start()
    {
        _world = new BenchWorld(BenchWorld.Pikeman);
        _pikeman = Assets.BuiltIn<Node>("models/pikeman")!;
    }

    [GlobalCleanup]
    public void End() => _world.Dispose();

    [Benchmark]
    public void Clone() => _pikeman.Clone().DestroyNow();
}
