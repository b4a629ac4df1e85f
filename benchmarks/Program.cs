using BenchmarkDotNet.Running;

/// <summary>dotnet run -c Release --project benchmarks -- --filter '*Name*'</summary>
public static class BenchmarkProgram
{
    public static void Main(string[] args) => BenchmarkSwitcher.FromAssembly(typeof(BenchmarkProgram).Assembly).Run(args);
}
