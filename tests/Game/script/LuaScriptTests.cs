/*
 * Checks the life of script modules as game code sees it through LuaScript: loading, calls,
 * reading values, start and reload. Tests put module texts into TestScripts under lower-case
 * names, then get them with Acquire, which shares one script per name, or Create, which makes a
 * separate one. Script functions report through G.hear, and errors go to the log, where each must
 * be expected. The start and the reload are routines, so those tests run them on a Host component
 * and move the world on by frames.
 */
using Engine.Tests;
using Meridel;

namespace Game.Tests;

public class LuaScriptTests : IDisposable
{
    private readonly TestScripts _scripts = new();
    /// <summary>
    /// The load screen's source is static, so it is kept here and put back in Dispose; otherwise a
    /// test that replaces it would change later ones.
    /// </summary>
    private readonly Func<LuaLoadScreen?> _screen = LuaLoadScreen.Current;

    public void Dispose()
    {
        LuaLoadScreen.Current = _screen;
        LanguageInternal.ReleaseData();
        _scripts.Dispose();
    }

    private string Heard => string.Join(" ", _scripts.Heard);

    [Fact]
    public void A_module_keeps_its_names_and_meets_others_through_include_attach_and_G()
    {
        // The two modules refer to each other. This one attaches the second before it has set its
        // own name, so both must hold live tables and not copies of what was there at load time.
        _scripts.Add("game.first", """
            second = attach('Game.Second')
            name = 'first'
            function greet() return name .. '+' .. second.greet() end
            """);
        _scripts.Add("game.second", """
            first = include('Game.First')
            name = 'second'
            function greet() return name .. G.mark .. first.name end
            """);
        LuaManager.SharedEnv["mark"] = "!";

        var first = LuaScript.Acquire("Game.First")!;
        // Names are compared without regard to case, so both spellings give the same object.
        Assert.Same(first, LuaScript.Acquire("game.first"));
        LuaScript.Acquire("Game.Second");

        // The first greet gives "first+", then calls the second, which gives "second", the shared
        // mark "!" and the name read back from the first.
        Assert.Equal("first+second!first", first.Get("greet", 0));
    }

    [Fact]
    public void Scripts_print_every_value_to_the_terminal()
    {
        var printed = new List<string>();
        void Note(LogKind kind, string text, string stack) => printed.Add(text);
        EngineLog.Written += Note;
        new Repo().Init();
        // Both the Repo and the log handler outlive a failed script unless they are released here,
        // and the handler would then go on filling this list.
        try
        {
            _scripts.Add("game.talk", "print(nil, true, 1.5) print(Vector3(1, 2, 3)) print({}) print()");
            LuaScript.Acquire("Game.Talk");
        }
        finally
        {
            Repo.Release();
            EngineLog.Written -= Note;
        }

        Assert.Equal(["[Lua] nil\ttrue\t1.5", $"[Lua] {new Vector3(1, 2, 3)}"], printed[..2]);
        Assert.StartsWith("[Lua] table: ", printed[2]);
        // A print without values still writes its line, with nothing after the prefix.
        Assert.Equal("[Lua] ", printed[3]);
    }

    [Fact]
    public void A_created_script_is_its_owners_alone()
    {
        _scripts.Add("game.unit", "count = 0 function hit(by) count = count + by end function total() return count end");
        var one = LuaScript.Create("Game.Unit")!;
        var other = LuaScript.Create("Game.Unit")!;

        one.Action("hit", 2);
        one.Action("hit", 3);
        other.Action("hit", 1);
        LuaScript.Destroy(one);
        // A call on a destroyed script does nothing and throws nothing, and the other script's
        // count stays at 1.
        one.Action("hit", 1);

        Assert.Null(one.Get("total", 0));
        Assert.Equal("1", other.Get("total", 0));
    }

    [Fact]
    public void A_missing_module_is_logged_once_and_then_empty()
    {
        Assert.Null(LuaScript.Acquire("Game.Nothing"));
        _scripts.World.ExpectError("Reload Lua module:Game.Nothing not found");
        // The second Acquire gives a script without content instead of null, so the call on it
        // passes quietly and no second error is logged.
        LuaScript.Acquire("Game.Nothing")!.Action("OnOpen");

        Assert.Null(LuaScript.Create("Game.Nothing"));
        _scripts.World.ExpectError("Lua module:Game.Nothing not found");
    }

    [Fact]
    public void An_error_names_its_line_and_loses_no_other_message()
    {
        _scripts.Add("game.network", """
            function OnReceiveMessage(id)
                if id % 3 == 0 then
                    error('message ' .. id)
                end
                G.hear(tostring(id))
            end
            """);
        var network = LuaScript.Acquire("Game.Network")!;

        for (var id = 1; id <= 5; id++)
            network.Action("OnReceiveMessage", id);

        // Only 3 is divisible by 3 among the five, so that call fails alone and the calls for 4
        // and 5 still arrive.
        Assert.Equal("1 2 4 5", Heard);
        _scripts.World.ExpectError("game.network:3: message 3");
    }

    [Fact]
    public void An_answer_of_another_kind_is_logged_and_counts_as_none()
    {
        _scripts.Add("game.network", "\nfunction ID_Login(id) return { id } end");
        var network = LuaScript.Acquire("Game.Network")!;
        var sum = (Func<int, int>)ScriptDelegate.Get(network.getFunction("ID_Login")!, typeof(Func<int, int>));

        Assert.Null(network.Get("ID_Login", 5));
        // The delegate cannot give null for an int, so a wrong answer becomes 0, while Get gives
        // null for the same table.
        Assert.Equal(0, sum(5));
        _scripts.World.ExpectError("game.network:2: this function answered table in place of String");
        _scripts.World.ExpectError("game.network:2: this function answered table in place of Int32");
    }

    [Theory]
    [InlineData("Stage.SearchTargetInter", true, 2.5f)]
    [InlineData("Stage.Count", true, 7f)]
    [InlineData("Stage.Name", false, -1f)]
    [InlineData("Stage.Missing", false, -1f)]
    [InlineData("Missing.Count", false, -1f)]
    public void A_number_is_read_by_its_path_or_is_the_default(string path, bool isRead, float value)
    {
        _scripts.Add("game.config", "Stage = { SearchTargetInter = 2.5, Count = 7, Name = 'Meadow' }");

        Assert.Equal(isRead, LuaScript.Acquire("Game.Config")!.Get(path, out float found, -1));
        Assert.Equal(value, found);
    }

    [Theory]
    [InlineData("HUD._3021", true, "bar")]
    [InlineData("HUD._1", true, "none")]   // no value, but the table is there
    [InlineData("Other._1", false, "none")]
    [InlineData("HUD.Size", true, "12")]
    public void A_text_is_read_by_its_path_or_is_the_default(string path, bool isRead, string value)
    {
        _scripts.Add("game.config", "HUD = { _3021 = 'bar', Size = 12 }");

        Assert.Equal(isRead, LuaScript.Acquire("Game.Config")!.Get(path, out string? found, "none"));
        Assert.Equal(value, found);
    }

    [Fact]
    public void A_list_is_read_up_to_the_first_value_of_another_kind()
    {
        _scripts.Add("game.config", "good = { 1, 2.5 } bad = { 3, 'x', 4 }");
        var config = LuaScript.Acquire("Game.Config")!;
        var values = new List<float>();

        Assert.True(config.Get("good", values));
        Assert.False(config.Get("bad", values));
        Assert.False(config.Get("none", values));
        // The list is added to and not cleared: 1 and 2.5 come from the good table, then 3 from
        // the bad one. Reading stops at 'x', so 4 is left out although the call answers false.
        Assert.Equal([1, 2.5f, 3], values);
    }

    [Fact]
    public void The_start_runs_main_and_then_one_hotfix_a_frame_in_spite_of_broken_modules()
    {
        // Added before hotfix.a on purpose: the hotfixes are expected in the order b, broken, a,
        // which is the order of adding and not of the alphabet.
        _scripts.Add("hotfix.b", "G.hear('b')");
        _scripts.Add("repo", "");
        _scripts.Add("game.broken", "x = 1\ny = = 2");
        _scripts.Add("main", "local broken = include('Game.Broken') function Startup() G.hear('main') end");
        _scripts.Add("hotfix.broken", "x = = 1");
        _scripts.Add("hotfix.a", "G.hear('a')");

        var start = new Node("host").Add<Host>().Run(LuaScript.Init());
        Assert.Equal("main", Heard);
        // Startup has run within the first step of the routine, but the hotfixes still wait for
        // frames.
        Assert.False(start.IsDone);

        _scripts.World.Frame();
        Assert.Equal("main b", Heard);
        // The broken hotfix uses up a turn of its own and logs its error, after which hotfix.a
        // still runs.
        _scripts.World.Frame(3);
        Assert.Equal("main b a", Heard);
        Assert.True(LuaScript.inited);
        Assert.True(start.IsDone);
        _scripts.World.ExpectError("game.broken:2:");
        _scripts.World.ExpectError("hotfix.broken:1:");
    }

    [Theory]
    [InlineData("main", "function Startup() error('no data') end", "main:1: no data")]
    [InlineData("main", "function Startup() end x = = 1", "main:1:")]
    [InlineData("other", "", "Reload Lua module:Main not found")]
    public void Without_main_the_game_says_so_and_does_not_start(string module, string text, string error)
    {
        ShownScreen.LoadTexts();
        var dialog = new Node("Dialog").Add<ResourceUpdateDialogBox>();
        // Hidden first, so that finding it active later shows that the failed start has opened it.
        dialog.Node.Active = false;
        _scripts.Add("repo", "");
        _scripts.Add(module, text);
        var ready = 0;
        void Note() => ready++;
        LuaScript.onLuaInit += Note;

        new Node("host").Add<Host>().Run(LuaScript.Init());
        _scripts.World.Frame(2);

        // The event is static, so the handler is taken off before the checks; a failing check
        // would otherwise leave it attached.
        LuaScript.onLuaInit -= Note;
        Assert.Equal((true, 0), (dialog.Node.Active, ready));
        _scripts.World.ExpectError(error);

        dialog.OkCallback();
        Assert.False(_scripts.World.World.Frame(0)); // it quits
    }

    [Fact]
    public void A_reload_runs_modules_again_and_a_call_does_not_wait_for_its_turn()
    {
        // Thirty modules are enough for the reload to stop for a frame long before it reaches
        // number 25.
        for (var i = 0; i < 30; i++)
            _scripts.Add($"m{i}", $"function ask() G.hear('{i}') end");

        var scripts = new LuaScript[30];
        for (var i = 0; i < 30; i++)
            scripts[i] = LuaScript.Acquire($"M{i}")!;

        var before = scripts[25].module;
        var shown = new List<float>();
        LuaLoadScreen.Current = () => LuaLoadScreen.Extraction(shown.Add);
        new Node("host").Add<Host>().Run(LuaScript.LuaReloadAll());

        // The reload has run the first module and waits for a frame.
        Assert.NotSame(before, scripts[0].module);
        Assert.Null(scripts[25].module);
        // The reload has emptied this module and not yet run it again, so the call must load it at
        // once instead of finding no function.
        scripts[25].Action("ask");

        Assert.Equal("25", Heard);
        Assert.NotNull(scripts[25].module);
        Assert.Equal([0.7f], shown);
    }

    private sealed class Host : Component;
}
