/*
 * Checks how LuaEventManager passes an event from game code to functions in script modules. A
 * listener is a module's table plus a function name, registered under an event name, and firing
 * calls that function with the event's arguments. What the functions hear collects in TestScripts,
 * where an error line that no test expects is a failure. Tests that share the event "gold"
 * therefore take their listeners off again at the end.
 */
using Engine.Tests;
using Meridel;

namespace Game.Tests;

public class LuaEventTests : IDisposable
{
    private readonly TestScripts _scripts = new();

    public void Dispose() => _scripts.Dispose();

    private LuaScript Listener(string name, string body)
    {
        // The module keeps its own table in env, because a body that unregisters itself must pass
        // the same table that was registered.
        _scripts.Add(name, $"name = '{name}' env = attach('{name}') function OnEvent(a, b) {body} end");
        var script = LuaScript.Acquire(name)!;
        LuaEventManager.RegisterLuaEvent("gold", script.module!, "OnEvent");
        return script;
    }

    [Fact]
    public void Listeners_hear_in_order_even_if_one_leaves_or_fails()
    {
        // It leaves while the event is being passed on, which must not make the round skip the
        // listener after it.
        Listener("leaving", "G.hear(name .. a .. b) LuaEventManager.UnRegisterLuaEvent('gold', env, 'OnEvent')");
        Listener("failing", "error('no gold')");
        var last = Listener("last", "G.hear(name .. a .. b)");

        LuaEventManager.FireLuaEvent("gold", 1, "x");
        LuaEventManager.FireLuaEvent("gold", 2, "y");

        Assert.Equal(["leaving1x", "last1x", "last2y"], _scripts.Heard);
        // One error for each of the two rounds: a listener that fails stays registered.
        _scripts.World.ExpectError("failing:1: no gold");
        _scripts.World.ExpectError("failing:1: no gold");
        LuaEventManager.UnRegisterLuaEvent("gold", last.module!, "OnEvent");
    }

    [Fact]
    public void A_script_that_is_gone_hears_nothing_more()
    {
        _scripts.Add("unit", "function OnEvent() G.hear('unit') end");
        var unit = LuaScript.Create("unit")!;
        LuaEventManager.RegisterLuaEvent("hit", unit.module!, "OnEvent");
        LuaEventManager.FireLuaEvent("hit");
        LuaScript.Destroy(unit);
        LuaEventManager.FireLuaEvent("hit");

        Assert.Equal(["unit"], _scripts.Heard);
        // Only one error is expected for the two calls after Destroy: the first quietly drops the
        // dead listener, and the second finds no event.
        LuaEventManager.FireLuaEvent("hit");
        _scripts.World.ExpectError("未找到想要触发的事件 eventName:hit");
    }

    [Fact]
    public void A_second_registration_is_refused()
    {
        var script = Listener("one", "G.hear(a)");
        LuaEventManager.RegisterLuaEvent("gold", script.module!, "OnEvent");
        _scripts.World.ExpectError("重复注册了 eventName:gold,functionName:OnEvent的lua回调事件");

        LuaEventManager.FireLuaEvent("gold", "once");
        Assert.Equal(["once"], _scripts.Heard);
        LuaEventManager.UnRegisterLuaEvent("gold", script.module!, "OnEvent");
        // The refused registration left a single entry, so the second removal finds nothing and
        // logs it.
        LuaEventManager.UnRegisterLuaEvent("gold", script.module!, "OnEvent");
        _scripts.World.ExpectError("未找到反注册事件 eventName:gold,functionName:OnEvent");
    }
}
