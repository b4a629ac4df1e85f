/*
 * Checks which Lua functions UIScript calls as its panel is opened, closed and destroyed. The
 * constructor writes a module whose functions add their own name and the panel's to G.calls, and
 * Calls reads that log back. The tests only switch nodes on and off, run frames and compare the
 * log.
 */
using System.Text;

namespace Game.Tests;

public sealed class UIScriptTests : TestGame
{
    private const string Module = "game.ui.noted";

    private readonly Node _panel = new("Panel") { Active = false };

    // Notes every call with the name of the panel.
    public UIScriptTests()
    {
        // Loading the module empties the log, so it has to be loaded before the first call to be
        // noted.
        var script = new StringBuilder("G.calls = ''\n");
        foreach (var function in (string[])["Awake", "OnEnable", "Start", "OnDisable", "OnDestroy"])
            script.Append($"function {function}(panel) G.calls = G.calls .. '{function} ' .. panel.Name .. ', ' end\n");

        LuaModules.All[Module] = Encoding.UTF8.GetBytes(script.ToString());
        // The panel is still inactive, so the file name is set before the script wakes. "Noted"
        // leads to the module game.ui.noted.
        _panel.Add<UIScript>()._scriptFile = "Noted";
    }

    private static string Calls => LuaManager.SharedEnv["calls"].ToString();

    public override void Dispose()
    {
        _panel.Destroy();
        Frame();
        LuaModules.All.Remove(Module);
        base.Dispose();
    }

    [Fact]
    public void A_module_lives_the_life_of_its_panel()
    {
        _panel.Active = true;
        Frame();
        // Closing and reopening repeats OnDisable and OnEnable, but not Awake or Start.
        _panel.Active = false;
        _panel.Active = true;
        _panel.DestroyNow();

        Assert.Equal(
            "Awake Panel, OnEnable Panel, Start Panel, OnDisable Panel, OnEnable Panel, OnDisable Panel, OnDestroy Panel, ",
            Calls);
    }

    [Fact]
    public void A_panel_older_than_the_scripts_catches_up_unless_it_was_closed()
    {
        var closed = _panel.Clone();
        closed.Name = "Closed";
        SetScriptsReady(false);
        // Both panels open while no scripts are ready, so neither gets one; the closed one is shut
        // again before they arrive.
        _panel.Active = closed.Active = true;
        Frame();
        closed.Active = false;
        Assert.Null(_panel.Get<UIScript>()!.GetScript());

        var start = Meridel.Game.Instance!.Run(LuaScript.Init());
        FramesUntil(() => start.IsDone);

        SetScriptsReady(true);
        // Even reopened and destroyed with scripts ready, this panel adds nothing to the log.
        closed.Active = true;
        closed.DestroyNow();

        Assert.Equal("Awake Panel, OnEnable Panel, Start Panel, ", Calls);
    }

    private static void SetScriptsReady(bool ready) => typeof(LuaScript).GetProperty(nameof(LuaScript.inited))!.SetValue(null, ready);
}
