/*
 * Compares TsBinaryFile with a bare file stream, both writing 10,000 records into App.LiveFolder
 * and reading them back. Start makes the World and that folder first; the World stays alive until
 * End, which deletes the temporary folder after it.
 */
namespace Benchmarks;

/// <summary>10,000 records of 100 bytes, written and read back. Goal: 1.5 times the bare stream, and as few bytes.</summary>
[MemoryDiagnoser]
public class RecordFileBenchmark
{
    private const int Records = 10_000, Length = 100;

    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;
    private readonly TsBinaryFile _file = new();
    private readonly ByteBuffer _record = ByteBuffer.CreateByteBuffer(Length);
    private World _world = null!;

    [GlobalSetup]
    public void Start()
    {
        _world = new World(new WorldOptions(new HeadlessFront(), [], _folder, _folder));
        Directory.CreateDirectory(App.LiveFolder);
    }

    [GlobalCleanup]
    public void End()
    {
        _world.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Benchmark(Baseline = true)]
    public void BareStream()
    {
        // 104 bytes for each record, so 1,040,000 in the file.
        var bytes = new byte[4 + Length];
        using (var file = File.Create(Path.Combine(App.LiveFolder, "bare")))
        {
            for (var i = 0; i < Records; i++)
                file.Write(bytes);
        }

        using var read = File.OpenRead(Path.Combine(App.LiveFolder, "bare"));
        // Read returns 0 only at the end of the file.
        while (read.Read(bytes) > 0) { }
    }

    [Benchmark]
    public int RecordFile()
    {
        // The last call's reading used this buffer too, so it is filled anew before it is written.
        _record.clear();
        _record.WriteBytes(new byte[Length]);
        _file.OpenFile("records", FileMode.Create, isGlobal: true);
        for (var i = 0; i < Records; i++)
            _file.WriteToFile(_record);

        // The same object turns from writing to reading without CloseFile between, so this relies
        // on OpenFile to finish the written file.
        _file.OpenFile("records", FileMode.Open, isGlobal: true);
        var count = 0;
        while (_file.ReadFromFile(_record) > 0)
            count++;

        _file.CloseFile();
        // A wrong count fails the run, so that lost records cannot pass for speed.
        return count == Records ? count : throw new InvalidDataException($"{count} records");
    }
}
