namespace Benchmarks;

/// <summary>
/// What it costs to have a unit. Goals: 5 ms when its five bundles must be read, 10 µs for each of 1,000 loads while
/// they are open, 1 µs and 0 bytes when the pool has one.
/// </summary>
[MemoryDiagnoser]
public class UnitLoadBenchmark
{
    private const int Loads = 1000;

    private readonly NewSpawnPool _pool = new(NewSpawnPool.NPC_NAME)
    {
        AssetPath = "AllPrefabs/Army/",
        IsUsePool = true,
        DisableGameObjectWhenRelease = false,
    };
    private readonly ResCallBackHandle _take;
    private BenchBundles _bundles = null!;
    private Node? _pooled;
    private int _answers;

    public UnitLoadBenchmark() => _take = (unit, _, _) => _pooled = (Node?)unit;

    [GlobalSetup]
    public void Start()
    {
        _bundles = new BenchBundles();
        _pool.BuildObj("Pikeman", _take, null);
        while (_pooled is null)
            _bundles.Frame();

        _pool.Release(_pooled);
        Load(1);
    }

    [GlobalCleanup]
    public void End() => _bundles.Dispose();

    [Benchmark]
    public void FromFiles()
    {
        BenchBundles.CloseAll();
        OpenBundles.Reset(); // else what is still alive would not be decoded again
        Load(1);
    }

    [Benchmark(OperationsPerInvoke = Loads)]
    public void FromOpenBundles() => Load(Loads);

    [Benchmark]
    public void FromPool()
    {
        _pool.BuildObj("Pikeman", _take, null, new(3, 0, 4), Quaternion.Identity);
        _pool.Release(_pooled);
    }

    private void Load(int count)
    {
        _answers = 0;
        for (var i = 0; i < count; i++)
        {
            ResourceBundleManager.Instance.LoadResource(
                "AllPrefabs/Army/Pikeman.prefab", null, typeof(Node), Note, unloadWhenFinish: false);
        }

        while (_answers < count)
            _bundles.Frame();
    }

    private void Note(EngineObject? template, HandleParam? param) => _answers++;
}
