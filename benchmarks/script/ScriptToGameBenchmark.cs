/*
 * Compares calls from a script into compiled code with a call of a plain function. Open builds one
 * Lua loop for each expression, all with the same number of rounds, and each benchmark runs its
 * loop once through ScriptCall. The loop's own cost is therefore part of every result, the
 * baseline included, and the harness divides by Calls to give the time of one round.
 */
using Lua;

namespace Benchmarks;

/// <summary>
/// What a script pays for compiled code. Goal: at most twice the interpreter's own call of a function
/// with two numbers, and 0 bytes.
/// </summary>
[MemoryDiagnoser]
public class ScriptToGameBenchmark
{
    private const int Calls = 10_000;

    private World _world = null!;
    private LuaFunction _bare = null!, _static = null!, _method = null!, _overload = null!, _read = null!, _write = null!;

    [GlobalSetup]
    public void Open()
    {
        _world = BenchPet.Open();
        LuaManager.SharedEnv["add"] = new LuaFunction("add", static (context, _) =>
            new(context.Return(context.GetArgument<double>(0) + context.GetArgument<double>(1))));
        LuaManager.SharedEnv["pet"] = ScriptValue.From(new BenchPet());
        _bare = Loop("add(i, 2)");
        _static = Loop("BenchPet.Add(i, 2)");
        _method = Loop("pet:Sum(i, 2)");
        _overload = Loop("BenchPet.Pick(i, 2)");
        _read = Loop("pet.Height");
        // Follows "x = " in the loop, so Lua reads two statements: x = 1 and then pet.Height = i.
        _write = Loop("1 pet.Height = i");
    }

    [GlobalCleanup]
    public void Close() => _world.Dispose();

    /// <summary>
    /// Each call replaces the module "bench" before loading it. "add" and "pet" must be in
    /// SharedEnv by then, since the script copies them into locals outside of run.
    /// </summary>
    private static LuaFunction Loop(string expression)
    {
        LuaModules.All["bench"] = System.Text.Encoding.UTF8.GetBytes($"""
            local add, pet, BenchPet = G.add, G.pet, BenchPet
            function run()
                local x
                for i = 1, {Calls} do x = {expression} end
            end
            """);
        return LuaScript.Create("bench")!.getFunction("run")!;
    }

    [Benchmark(Baseline = true, OperationsPerInvoke = Calls)]
    public void Bare() => new ScriptCall(_bare).Finish();

    [Benchmark(OperationsPerInvoke = Calls)]
    public void StaticMethod() => new ScriptCall(_static).Finish();

    [Benchmark(OperationsPerInvoke = Calls)]
    public void Method() => new ScriptCall(_method).Finish();

    [Benchmark(OperationsPerInvoke = Calls)]
    public void Overload() => new ScriptCall(_overload).Finish();

    [Benchmark(OperationsPerInvoke = Calls)]
    public void ReadProperty() => new ScriptCall(_read).Finish();

    [Benchmark(OperationsPerInvoke = Calls)]
    public void WriteProperty() => new ScriptCall(_write).Finish();
}
