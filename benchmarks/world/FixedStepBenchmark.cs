namespace Benchmarks;

/// <summary>
/// The engine's share of a fixed step with 200 units and 150 bullets on their way, contacts included.
/// Goal: 0.4 ms and 0 bytes.
/// </summary>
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
            var body = Place<CapsuleVolume>(unit, i);
            body.Center = new Vector3(0, 0.7f, 0);
            body.Radius = 0.35f;
            body.Height = 1.4f;
        }

        for (var i = 0; i < 150; i++)
        {
            var bullet = Place<SphereVolume>(new Node("Bullet"), i);
            bullet.Center = new Vector3(0.4f, i % 3, 0); // two of three touch a unit
            bullet.Radius = 0.2f;
        }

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

    private T Place<T>(Node node, int index) where T : Volume, new()
    {
        node.Position = new(index % 20, 0, index / 20);
        node.Add<Body>();
        _moving.Add(node);
        var volume = node.Add<T>();
        volume.IsTrigger = true;
        return volume;
    }
}
