using System.Security.Cryptography;

namespace Benchmarks;

/// <summary>The check of a downloaded file of 16 MB. Goal: at least 0.9 times the speed of the bare hash.</summary>
[MemoryDiagnoser]
public class FileCheckBenchmark
{
    private readonly byte[] _bytes = new byte[16 << 20];
    private readonly Md5Calculator _calculator = new();
    private BenchWorld _world = null!;
    private string _file = "";

    [GlobalSetup]
    public void Write()
    {
        _world = new BenchWorld();
        _file = Path.Combine(App.LiveFolder, "download");
        new Random(1).NextBytes(_bytes);
        File.WriteAllBytes(_file, _bytes);
    }

    [GlobalCleanup]
    public void Delete() => _world.Dispose();

    [Benchmark(Baseline = true)]
    public byte[] BareHash() => MD5.HashData(_bytes);

    [Benchmark]
    public string CheckFile() => _calculator.ComputeHash(_file);
}
