using System.Text;
using Engine.Tests;
using Lua;
using Meridel;

namespace Game.Tests;

/// <summary>A world, and modules from texts. An error line that the test does not expect fails it.</summary>
internal sealed class TestScripts : IDisposable
{
    static TestScripts() => ScriptTypes.Homes.Add((typeof(TestScripts).Assembly, typeof(TestScripts).Namespace!));

    private LuaScript? _last;

    public TestScripts() => LuaManager.SharedEnv["hear"] = ScriptValue.From<Action<string>>(Heard.Add);

    public TestWorld World { get; } = new();

    /// <summary>What scripts have told by "G.hear(text)".</summary>
    public List<string> Heard { get; } = [];

    public void Add(string name, string text) => LuaModules.All[name] = Encoding.UTF8.GetBytes(text);

    /// <summary>Runs the text as a module of its own and gives its value "result".</summary>
    public object? Run(string text)
    {
        Add("test", text);
        LuaScript.Destroy(_last);
        _last = LuaScript.Create("test");
        return _last!.getObject("result");
    }

    public void Dispose()
    {
        LuaManager.SharedEnv["hear"] = LuaValue.Nil;
        LuaScript.RemoveAll();
        LuaModules.All.Clear();
        World.Dispose();
    }
}
