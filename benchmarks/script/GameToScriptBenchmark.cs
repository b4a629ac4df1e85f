using Lua;

namespace Benchmarks;

/// <summary>
/// What compiled code pays for a script's function with two numbers. Goal: at most twice the
/// interpreter's own call, and 0 bytes.
/// </summary>
[MemoryDiagnoser]
public class GameToScriptBenchmark
{
    private World _world = null!;
    private LuaScript _script = null!;
    private LuaFunction _add = null!;
    private Func<int, int, int> _delegate = null!;

    [GlobalSetup]
    public void Open()
    {
        _world = BenchPet.Open();
        LuaModules.All["bench"] = "function add(a, b) return a + b end"u8.ToArray();
        _script = LuaScript.Create("bench")!;
        _add = _script.getFunction("add")!;
        _delegate = (Func<int, int, int>)ScriptDelegate.Get(_add, typeof(Func<int, int, int>));
    }

    [GlobalCleanup]
    public void Close() => _world.Dispose();

    [Benchmark(Baseline = true)]
    public void Bare()
    {
        var lua = LuaManager.luaEnv;
        var height = lua.Stack.Count;
        lua.Stack.Push(1);
        lua.Stack.Push(2);
        lua.RunAsync(_add, 2).GetAwaiter().GetResult();
        lua.Stack.PopUntil(height);
    }

    [Benchmark]
    public void Action() => _script.Action("add", 1, 2);

    [Benchmark]
    public int Delegate() => _delegate(1, 2);
}
