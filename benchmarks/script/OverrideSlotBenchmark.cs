using System.Runtime.CompilerServices;
using Meridel;

namespace Benchmarks;

/// <summary>The empty slot of a method that scripts can replace. Goal: at most 3 ns more than without one.</summary>
public class OverrideSlotBenchmark
{
    private int _number = 5;

    [Benchmark(Baseline = true)]
    public int Plain() => HighBits(_number);

    [Benchmark]
    public int WithSlot() => FunctionToLua.GetHighBitData(_number);

    [MethodImpl(MethodImplOptions.NoInlining)]
    private static int HighBits(int number) => number >>> 16;
}
