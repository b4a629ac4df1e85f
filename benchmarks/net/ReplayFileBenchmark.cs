/*
 * Times the replay store with files in a temporary folder. Record fills the store's six blocks
 * from one buffer of the largest size and saves once; Save and Load then work under the same key.
 */
namespace Benchmarks;

/// <summary>A replay with six full blocks, saved and loaded. Goal: each within a frame of 33 ms, the flush to the disk included.</summary>
[MemoryDiagnoser]
public class ReplayFileBenchmark
{
    private const string Key = "full";

    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;
    private World _world = null!;

    private static REC_RecordData Store => REC_RecordData.Instance;

    [GlobalSetup]
    public void Record()
    {
        _world = new World(new WorldOptions(new HeadlessFront(), [], _folder, _folder));
        var block = new ByteBuffer(new byte[ReplayFile.LargestBlock]);
        ReplayFile.Mark.CopyTo(block.Span);
        Store.InitRecord();
        Store.RecordReplayHeaderData(block);
        Store.RecordCreateRoomData(block);
        Store.RecordCombatEndData(block);
        Store.RecordOpponentData(block);
        Store.RecordKeyFrameData(block);
        Store.RecordUpdateUnitData(block);
        // Load needs a file under Key even when it runs without the Save benchmark.
        Save();
    }

    [GlobalCleanup]
    public void End()
    {
        _world.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Benchmark]
    public void Save() => Expect(Store.SaveRecordItem(Key));

    [Benchmark]
    public void Load() => Expect(Store.ReadRecordItem(Key, isGlobal: false));

    /// <summary>
    /// Turns a false result into an exception, as a failed call would otherwise count as a fast
    /// one.
    /// </summary>
    private static void Expect(bool isDone)
    {
        if (!isDone)
            throw new IOException("The replay store has failed");
    }
}
