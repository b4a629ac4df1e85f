/*
 * Runs a benchmark class by reflection, without BenchmarkDotNet's own runner. Of finds the class
 * by name, fills its parameters, then has Call run the setup, benchmark and cleanup methods in
 * that order on one instance.
 */
using System.Reflection;

namespace Benchmarks;

/// <summary>Runs a benchmark once, in this process and as it is built: for tests, for a profiler, and for a precompiled build.</summary>
public static class SingleRun
{
    public const string Command = "once";

    public static IEnumerable<Type> All => typeof(SingleRun).Assembly.GetTypes()
        .Where(type => type.GetMethods().Any(method => method.IsDefined(typeof(BenchmarkAttribute))));

    /// <param name="parameter">None: the first that it lists.</param>
    public static void Of(string name, string? parameter = null)
    {
        // Single throws unless exactly one class has this name.
        var bench = Activator.CreateInstance(All.Single(type => type.Name == name))!;
        foreach (var member in bench.GetType().GetMembers())
        {
            // Skips members without listed values, and those whose first value is null, as its
            // type is needed below.
            if (member.GetCustomAttribute<ParamsAttribute>()?.Values is not [{ } first, ..])
                continue;

            // The text takes the type of the first listed value: "200" becomes the int 200.
            var value = parameter is null ? first : Convert.ChangeType(parameter, first.GetType());
            (member as PropertyInfo)?.SetValue(bench, value);
            (member as FieldInfo)?.SetValue(bench, value);
        }

        Call<GlobalSetupAttribute>(bench);
        Call<IterationSetupAttribute>(bench);
        Call<BenchmarkAttribute>(bench);
        Call<IterationCleanupAttribute>(bench);
        Call<GlobalCleanupAttribute>(bench);
    }

    private static void Call<T>(object bench) where T : Attribute
    {
        foreach (var method in bench.GetType().GetMethods())
        {
            // A void method gives null here. A task is waited for, so that the next phase finds
            // its work done.
            if (method.IsDefined(typeof(T)) && method.Invoke(bench, null) is Task task)
                task.GetAwaiter().GetResult();
        }
    }
}
