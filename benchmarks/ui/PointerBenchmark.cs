/*
 * Times the search for the elements under a point, over 1000 points spread across a screen of 1280
 * x 720. Start lays pictures of 60 x 60 in 25 columns, 50 apart, so neighbours in a row overlap by
 * 10 and some points hit two.
 */
namespace Benchmarks;

/// <summary>What lies under a point of a screen with 250 elements. Goal: 10 µs and 0 bytes.</summary>
[MemoryDiagnoser]
public class PointerBenchmark
{
    private const int Points = 1000;

    private readonly List<Node> _hits = [];
    private BenchWorld _world = null!;
    private PointerRouter _router = null!;

    [GlobalSetup]
    public void Start()
    {
        _world = new BenchWorld();
        var canvas = BenchUi.AddCanvas();
        _router = canvas.Add<PointerRouter>();
        for (var i = 0; i < 250; i++)
            BenchUi.Add<Picture>(canvas, i % 25 * 50, i / 25 * 70, 60, 60);

        _world.Frame(3);
    }

    [GlobalCleanup]
    public void End() => _world.Dispose();

    [Benchmark(OperationsPerInvoke = Points)]
    public int Hits()
    {
        var sum = 0;
        for (var i = 0; i < Points; i++)
        {
            // Clearing keeps the list's storage, so it is reused for the next point.
            _hits.Clear();
            _router.HitAll(new(i * 7 % 1280, i * 3 % 720), _hits);
            sum += _hits.Count;
        }

        return sum;
    }
}
