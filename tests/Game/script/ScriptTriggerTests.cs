/*
 * Checks how ScriptTrigger connects a volume in the scene with a script module. The module is put
 * into LuaModules as text, and each trigger made by the helper runs it by itself. Its functions
 * add numbered notes to the shared text "calls", which the tests compare after some frames. The
 * shared text is emptied in the constructor, because it outlives a single test.
 */
using System.Text;

namespace Game.Tests;

public sealed class ScriptTriggerTests : TestGame
{
    /// <summary>
    /// Triggers ask for it as "Noted", so the folder and the lower case here are part of what is
    /// tested.
    /// </summary>
    private const string Module = "game.trigger.noted";

    private const string Script = """
        local count = 0
        local function note(what)
          count = count + 1
          G.calls = G.calls .. count .. ' ' .. what .. ', '
        end

        function Awake(trigger) trigger.TimerManager:AddTimer(trigger.TriggerId, 0.3, 1) end
        function OnTimer(trigger, id) note('timer ' .. id) end
        function OnTriggerEnter(trigger, volume) note('enter ' .. volume.Name) end
        function OnTriggerStay(trigger, volume) note('stay ' .. volume.Name) end
        function OnTriggerExit(trigger, volume) note('exit ' .. volume.Name) end
        """;

    private readonly Node _scene = new("Scene");

    public ScriptTriggerTests()
    {
        LuaModules.All[Module] = Encoding.UTF8.GetBytes(Script);
        LuaManager.SharedEnv["calls"] = "";
    }

    private static string Calls => LuaManager.SharedEnv["calls"].ToString();

    public override void Dispose()
    {
        // The triggers go first, while their module and the game still exist.
        _scene.DestroyNow();
        LuaModules.All.Remove(Module);
        base.Dispose();
    }

    [Theory]
    [InlineData(false, "1 enter Walker, 2 exit Walker, ")]
    [InlineData(true, "1 enter Walker, 2 stay Walker, 3 exit Walker, ")]
    public void The_module_hears_the_contacts_that_are_switched_on(bool stays, string expected)
    {
        Trigger(1)._triggerStay = stays;
        var walker = new Node("Walker", _scene);
        walker.Add<SphereVolume>().Radius = 0.5f;

        // The first frame brings the enter and the second a stay, if stays are switched on. The
        // move by 10 then takes the walker out of the volume, which gives the exit.
        Frame(2);
        walker.Position = new Vector3(10, 0, 0);
        Frame();

        Assert.Equal(expected, Calls);
    }

    [Fact]
    public void Each_trigger_has_its_own_module_and_timers_which_end_with_it()
    {
        Trigger(7);
        Trigger(8).Node.Position = new Vector3(10, 0, 0);
        // It ends before a frame has passed, so its timer must not be heard.
        Trigger(9).Node.DestroyNow();

        Frame(20);

        Assert.Equal("1 timer 7, 1 timer 8, ", Calls);
    }

    [Fact]
    public void The_stopwatch_of_scripts_tells_its_time_in_an_error_line()
    {
        ScriptExecuteTime.Instance.Start();
        ScriptExecuteTime.Instance.Stop();

        // The measured time differs from run to run, so only the fixed beginning is expected.
        ExpectError("Execute Time : ");
    }

    private ScriptTrigger Trigger(int id)
    {
        // The node stays inactive until number and script file are set, since the module's Awake
        // already uses the trigger's number for its timer.
        var node = new Node("Trigger", _scene) { Active = false };
        var volume = node.Add<BoxVolume>();
        volume.Size = new Vector3(2);
        volume.IsTrigger = true;
        node.Add<Body>();
        var trigger = node.Add<ScriptTrigger>();
        trigger._triggerId = id;
        trigger._scriptFile = "Noted";
        node.Active = true;
        return trigger;
    }
}
