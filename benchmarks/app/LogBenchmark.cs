namespace Benchmarks;

/// <summary>What logging costs. Goal: a closed gate takes under 2 ns and nothing is allocated but kept lines.</summary>
[MemoryDiagnoser]
public class LogBenchmark
{
    [GlobalSetup]
    public void Start()
    {
        var log = new Repo();
        log.Init();
        log.AddLogSwitch(ELogType.Load, (uint)EOutputType.ToScreen);
    }

    [GlobalCleanup]
    public void Stop() => Repo.Release();

    [Benchmark]
    public bool ClosedGate() => Repo.IsFight;

    [Benchmark]
    public void DroppedLine() => Repo.LogWarning(ELogType.Fight, "unit 7 waits");

    [Benchmark]
    public void KeptLine() => Repo.Log(ELogType.Load, "unit 7 waits");
}
