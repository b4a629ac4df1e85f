/*
 * Times row look-ups by id in two small tables, which Load builds as tab-separated text and hands
 * to DataTableManager. TwoTables changes table at each look-up, while SameRow asks for one row
 * again and again.
 */
using System.Text;

namespace Benchmarks;

/// <summary>Rows of two tables in turn, as battle code asks for them. Goal: nothing allocated.</summary>
[MemoryDiagnoser]
public class LookUpBenchmark
{
    [GlobalSetup]
    public void Load()
    {
        foreach (var table in (string[])["skin", "buffmutex"])
        {
            var columns = table == "skin"
                ? "!SkinId\tIcon\tPrefabName\tSkinType\tNameId\r\nint\tstring\tstring\tint\tint"
                : "!BuffId\tMutexId\tLevel\r\nint\tint\tint";
            var cells = table == "skin" ? "\ticon\tbase\t0\t-1" : "\t1\t1";
            // Ids 1 to 200; row 7 of buffmutex reads 7, 1, 1.
            var rows = string.Concat(Enumerable.Range(1, 200).Select(id => $"{id}{cells}\r\n"));
            DataTableManager.Instance.LoadTable(table, Encoding.UTF8.GetBytes($"{columns}\r\nnotes\r\n{rows}"));
        }
    }

    [Benchmark(OperationsPerInvoke = 200)]
    public int TwoTables()
    {
        // 100 ids in two tables make the 200 operations. Returning the sum keeps the look-ups from
        // being optimised away.
        var sum = 0;
        for (var id = 1; id <= 100; id++)
            sum += TableTool.GetSkinData(id)!.SkinType + TableTool.GetMutexData(id)!.Level;
        return sum;
    }

    [Benchmark]
    public object? SameRow() => TableTool.GetSkinData(7);
}
