using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Engines;
using BenchmarkDotNet.Jobs;
using Whole.Tests;

namespace Benchmarks;

/// <summary>It starts the game, which can be done once in a process.</summary>
public abstract class WholeGameBenchmark
{
    /// <summary>One run that prints its own figures, with the settings of the program.</summary>
    protected sealed class OneRun : ManualConfig
    {
        public OneRun() => AddJob(Job.Dry
            .WithStrategy(RunStrategy.ColdStart)
            .WithGcConcurrent(false)
            .WithEnvironmentVariable("DOTNET_TC_CallCountingDelayMs", "A") // hexadecimal
            .WithEnvironmentVariable("DOTNET_TC_CallCountThreshold", "100"));
    }

    /// <summary>Figures of a battle that went wrong are worth nothing.</summary>
    private protected static void End(HeadlessGame game)
    {
        var errors = string.Join('\n', game.Errors);
        game.Dispose();
        if (errors.Length > 0)
            throw new InvalidOperationException(errors);
    }
}
