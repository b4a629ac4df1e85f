/*
 * Compares LGObjectManager.Update with a plain loop over the same 500 objects. Their FrameMove
 * only counts, so the difference between the two is the cost of the registry.
 */
namespace Benchmarks;

/// <summary>The round through 500 units and projectiles in a fixed step. Goal: 2 µs, 0 bytes.</summary>
[MemoryDiagnoser]
public class LogicStepBenchmark
{
    private readonly Idler[] _all = new Idler[500];

    [GlobalSetup]
    public void Start()
    {
        // The array and the registry hold the same objects, so both benchmarks do equal work.
        for (var i = 0; i < _all.Length; i++)
            LGObjectManager.AddObject(_all[i] = new Idler());
    }

    [GlobalCleanup]
    public void End() => LGObjectManager.Clear();

    [Benchmark(Baseline = true)]
    public void BareLoop()
    {
        foreach (var one in _all)
            one.FrameMove(FPS_INTERVAL.FPS_INTERVAL_30);
    }

    [Benchmark]
    public void Registry() => LGObjectManager.Update(FPS_INTERVAL.FPS_INTERVAL_30);

    private sealed class Idler : LGObject
    {
        private int _steps;

        public override void FrameMove(FPS_INTERVAL fpsInterval) => _steps++;
    }
}
