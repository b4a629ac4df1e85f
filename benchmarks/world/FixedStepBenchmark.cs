namespace Benchmarks;

/// <summary>The engine's share of a fixed step with 200 units and 150 bullets on their way. Goal: 0.4 ms and 0 bytes.</summary>
[MemoryDiagnoser]
public class FixedStepBenchmark
{
    private readonly List<Node> _moving = [];
    private BenchWorld _world = null!;
    private int _steps;

    [GlobalSetup]
    public void Start()
    {
        _world = new BenchWorld(BenchWorld.Pikeman);
        var pikeman = Assets.BuiltIn<Node>("models/pikeman")!;
        for (var i = 0; i < 200; i++)
        {
            var unit = pikeman.Clone();
            unit.Get<ClipPlayer>()!.Play("Run");
            Place<CapsuleVolume>(unit, i);
        }

        for (var i = 0; i < 150; i++)
            Place<SphereVolume>(new Node("Bullet"), i);

        _world.Frame(30);
    }

    [GlobalCleanup]
    public void End() => _world.Dispose();

    /// <summary>Without a camera a frame is little more than its step.</summary>
    [Benchmark]
    public void Step()
    {
        var way = new Vector3(++_steps % 60 < 30 ? 0.1f : -0.1f, 0, 0);
        foreach (var node in _moving)
            node.Position += way;

        _world.Frame();
    }

    private void Place<T>(Node node, int index) where T : Volume, new()
    {
        node.Position = new(index % 20, 0, index / 20);
        node.Add<T>().IsTrigger = true;
        node.Add<Body>();
        _moving.Add(node);
    }
}
