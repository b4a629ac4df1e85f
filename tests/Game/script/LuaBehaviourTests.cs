/*
 * Tests that a Lua module attached to a node is told of the node's life, and that script tables
 * and the objects injected into them can be found by name. Both tests set up the component on an
 * inactive node and activate it afterwards.
 */
using Engine.Tests;
using Meridel;

namespace Game.Tests;

public class LuaBehaviourTests : IDisposable
{
    private readonly TestScripts _scripts = new();

    public void Dispose() => _scripts.Dispose();

    [Fact]
    public void A_module_hears_of_the_life_of_its_object()
    {
        _scripts.Add("game.door", """
            function awake() G.hear('awake ' .. handle.Name .. ' ' .. self.ScriptName) end
            function start() G.hear('start') end
            function onenable() G.hear('enable') end
            function ondisable() G.hear('disable') end
            function ondestroy() G.hear('destroy') end
            """);
        // Inactive at first, so that awake runs only after the script and its injections are set.
        var door = new Node("door") { Active = false };
        var behaviour = door.Add<LuaBehaviour>();
        // The module was added as game.door, so the case of the name must not matter.
        behaviour.luaFile = "Game.Door";
        behaviour.scriptName = "door";
        behaviour.injections = [new Injection { name = "handle", value = new Node("handle", door) }];

        door.Active = true;
        // start is heard after enable and needs a frame to pass.
        _scripts.World.Frame();
        Assert.Same(behaviour.ScriptEnv, LuaBehaviour.GetTableByLuaBehaviour(door, "door"));
        Assert.Null(LuaBehaviour.GetTableByLuaBehaviour(door, "window"));
        door.Active = false;
        door.DestroyNow();

        Assert.Equal(["awake handle door", "enable", "start", "disable", "destroy"], _scripts.Heard);
        Assert.Null(behaviour.ScriptEnv);
    }

    [Fact]
    public void Objects_of_a_template_are_found_by_name()
    {
        var panel = new Node("panel") { Active = false };
        var bind = panel.Add<LuaParamsBind>();
        bind.scriptName = "buttons";
        bind.injections = [new Injection { name = "ok", value = panel }];
        panel.Active = true;

        var named = LuaParamsBind.GetScriptTable(panel, "buttons")!["ok"];

        // The table holds a script value, which has to be turned back into the very same node.
        Assert.Same(panel, ScriptValue.ToObject(named, typeof(Node)));
        Assert.Null(LuaParamsBind.GetScriptTable(panel, "labels"));
    }
}
