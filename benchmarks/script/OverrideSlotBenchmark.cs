namespace Benchmarks;

/// <summary>The empty slot of a method that scripts can replace. Goal: at most 3 ns more than without one.</summary>
public class OverrideSlotBenchmark
{
    private const int Calls = 100_000;

    [Benchmark(Baseline = true, OperationsPerInvoke = Calls)]
    public int Plain()
    {
        var number = 123_456_789;
        for (var i = 0; i < Calls; i++)
            number = HighBits(number) + i * 77_777;

        return number;
    }

    [Benchmark(OperationsPerInvoke = Calls)]
    public int WithSlot()
    {
        var number = 123_456_789;
        for (var i = 0; i < Calls; i++)
            number = FunctionToLua.GetHighBitData(number) + i * 77_777;

        return number;
    }

    private static int HighBits(int number) => number >>> 16;
}
