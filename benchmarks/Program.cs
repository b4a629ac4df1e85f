using BenchmarkDotNet.Running;
using Benchmarks;

/// <summary>dotnet run -c Release --project benchmarks -- --filter '*Name*'</summary>
public static class BenchmarkProgram
{
    public static void Main(string[] args)
    {
        if (args is [BareWindow.Command])
            BareWindow.Show();
        else
            BenchmarkSwitcher.FromAssembly(typeof(BenchmarkProgram).Assembly).Run(args);
    }
}
