using System.Reflection;
using BenchmarkDotNet.Attributes;

namespace House.Tests;

/// <summary>Starts every benchmark once, so that none rots.</summary>
public class BenchmarkTests
{
    public static TheoryData<string> Benchmarks =>
        [.. from type in typeof(BenchmarkProgram).Assembly.GetTypes()
            where type.GetMethods().Any(m => m.IsDefined(typeof(BenchmarkAttribute)))
            select type.FullName];

    [Theory]
    [MemberData(nameof(Benchmarks))]
    public void Runs_once(string name)
    {
        var type = typeof(BenchmarkProgram).Assembly.GetType(name)!;
        var bench = Activator.CreateInstance(type)!;
        foreach (var property in type.GetMembers())
        {
            if (property.GetCustomAttribute<ParamsAttribute>()?.Values is [var first, ..])
            {
                (property as PropertyInfo)?.SetValue(bench, first);
                (property as FieldInfo)?.SetValue(bench, first);
            }
        }

        Call<GlobalSetupAttribute>(type, bench);
        Call<IterationSetupAttribute>(type, bench);
        Call<BenchmarkAttribute>(type, bench);
        Call<IterationCleanupAttribute>(type, bench);
        Call<GlobalCleanupAttribute>(type, bench);
    }

    private static void Call<T>(Type type, object bench) where T : Attribute
    {
        foreach (var method in type.GetMethods())
        {
            if (method.IsDefined(typeof(T)) && method.Invoke(bench, null) is Task task)
                task.GetAwaiter().GetResult();
        }
    }
}
