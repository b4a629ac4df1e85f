using System.Reflection;
using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Running;
using Benchmarks;

/// <summary>
/// dotnet run -c Release --project benchmarks -- --filter '*Name*'
/// dotnet run -c Release --project benchmarks -- once BattleStepBenchmark 200
/// </summary>
public static class BenchmarkProgram
{
    /// <summary>Where everything lies that is built.</summary>
    internal static string Artifacts { get; } = typeof(BenchmarkProgram).Assembly
        .GetCustomAttributes<AssemblyMetadataAttribute>().First(told => told.Key == "Artifacts").Value!;

    public static void Main(string[] args)
    {
        if (args is [BareWindow.Command])
        {
            BareWindow.Show();
            return;
        }

        if (args is [SingleRun.Command, var name, ..])
        {
            SingleRun.Of(name, args.ElementAtOrDefault(2));
            return;
        }

        BenchmarkSwitcher.FromAssembly(typeof(BenchmarkProgram).Assembly)
            .Run(args, DefaultConfig.Instance.WithArtifactsPath(Path.Combine(Artifacts, "benchmarks")));
    }
}
