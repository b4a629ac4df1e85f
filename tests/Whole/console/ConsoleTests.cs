/*
 * Drives the debug console through its static options, simulated keys and clicks, both alone and
 * during battles. Open picks a page and runs frames so that it gets drawn, Pieces reads back what
 * the canvas shows, and Press finds a caption there and clicks on it. Checks compare the drawn
 * texts, the log, the stored settings or the debug shapes of the scene. The options and the UseLog
 * setting outlive a test, so Dispose puts them back before the base class cleans up.
 */
namespace Whole.Tests;

public sealed class ConsoleTests : OnlineGame
{
    private static DebugManager Console => DebugManager.I!;

    /// <summary>
    /// Takes a new snapshot at each access, so it has to be read again after a press or a frame; a
    /// kept array would still hold the former page.
    /// </summary>
    private static DebugPiece[] Pieces => DebugCanvas.Shown.ToArray();

    public override void Dispose()
    {
        DebugOption.useHotKey = DebugOption.IsShowFps = DebugOption.pauseLog = false;
        DebugOption.isBigWindow = DebugOption.isUseLog = DebugOption.displayWarning = DebugOption.displayError = true;
        DebugOption.infoMode = 0;
        DebugOption.DebugNetworkStatus = -1;
        // Pressing "Use Log" stores 0 under this key, and without the deletion a later test would
        // start with that value.
        Settings.Delete("UseLog");
        base.Dispose();
    }

    [Fact]
    public void Every_page_can_be_reached_and_the_fonts_have_all_its_captions()
    {
        var texts = new HashSet<string>();
        Open(DebugInfoMode.DebugHome, asWindows: true);
        // The order is a path through the console: each caption has to be on the page that the
        // press before it has left. The last press closes the console, which is why no pieces may
        // remain afterwards.
        foreach (var button in new[] { "Net", "System", "Fight", "Log", "打开开关界面", "最小化", "还原", "关闭" })
        {
            // Texts are gathered before the press, while the page with this button is still shown.
            // Those with "D> " are left out, so they count neither as captions nor in the font
            // check.
            texts.UnionWith(Pieces.Select(piece => piece.Text).Where(text => !text.Contains("D> ")));
            Press(button);
        }

        // The first set is only the required minimum; more captions may turn up without failing
        // the test.
        Assert.Superset(new HashSet<string> { "常规项", "Disconn", "IsIphoneX", "Log详情", "Fight off", "关闭开关界面" }, texts);
        Assert.DoesNotContain(string.Concat(texts) + "不相交", character => Font.DefaultWith(character) is null);
        Assert.Empty(Pieces);
        Assert.Equal(0, DebugOption.infoMode);
    }

    [Fact]
    public void Keys_turn_the_pages_round()
    {
        Open(DebugInfoMode.DebugHome, asWindows: true);

        Pointer.Tap(Key.F1);
        Assert.True(DebugOption.isInfoMode(DebugInfoMode.Fight));

        Pointer.Tap(Key.F3);
        Assert.True(DebugOption.isInfoMode(DebugInfoMode.DebugHome));
    }

    [Fact]
    public void The_overlay_shows_the_end_of_the_log_as_plain_text_and_can_be_paged_and_filtered()
    {
        // Braces and a tag are in each text, so an overlay that formatted the line or read it as
        // markup would not show it unchanged.
        for (var i = 1; i <= 40; i++)
            Repo.Log(ELogType.Init, $"{{0}} <b>#{i}");

        // The newest entry is the only warning, so switching warnings off has to take exactly this
        // one out of the view.
        Repo.LogWarning(ELogType.Init, "#41");
        DebugOption.pauseLog = true;
        Open(DebugInfoMode.Log, asWindows: false);
        // A page holds 16 entries and starts at the end of the log: 41 - 16 + 1 = 26, so #26 to
        // #41 are shown.
        Assert.Equal(Enumerable.Range(26, 16), Numbers());
        Assert.Contains(Pieces, piece => piece.Text.EndsWith("{0} <b>#40"));

        Press("W");
        // The filter works within the page: #41 disappears and #25 does not move up, which leaves
        // 15 entries.
        Assert.Equal(Enumerable.Range(26, 15), Numbers());

        Press("   <<");
        // Paging back moves by 15, not by 16, so #26 is on both pages: 26 - 15 = 11, up to #26.
        // All 16 are shown again because the hidden warning is not on this page.
        Assert.Equal(Enumerable.Range(11, 16), Numbers());

        // Reads the digits behind the first '#', so a shown text with '#' and anything but a
        // number after it would make the parse throw.
        static IEnumerable<int> Numbers() =>
            Pieces.Where(piece => piece.Text.Contains('#')).Select(piece => int.Parse(piece.Text.Split('#')[1]));
    }

    [Theory]
    [InlineData(" - ", 0.5f)]
    [InlineData(" + ", 3)]
    public void The_overlay_scales_between_its_ends(string button, float end)
    {
        DebugOption.IsShowFps = true;
        Open(DebugInfoMode.Net, asWindows: false);

        // There are more than enough presses to arrive at the end, and the exact comparison fails
        // if the scale runs past it or stops a rounding error short of it.
        for (var i = 0; i < 22; i++)
            Press(button);

        Assert.Equal(end, Console.fScale);
    }

    [Theory]
    [InlineData("内存异常", "OutOfMemoryException")]
    [InlineData("空指针", "ArgumentNullException")]
    public void A_failure_test_reaches_the_log_and_the_console_goes_on(string button, string exception)
    {
        Open(DebugInfoMode.Log, asWindows: true);

        Press(button);

        ExpectError(exception);
        Assert.Contains(Pieces, piece => piece.Text.Contains("[X]") && piece.Text.Contains(exception));
        // The switch has to work after the exception, which shows that the console still takes
        // input.
        Press("Use Log");
        // The default is 1, so a press that stored nothing would fail here.
        Assert.Equal(0, Settings.Get("UseLog", 1));
    }

    [Fact]
    public void Scripts_can_add_to_the_overlay()
    {
        var script = new Node("Script").Add<Drawing>();
        script.Draws = () => Lua("""
            local console = DebugManager.I
            console:InitLine()
            console:PrintLine('{0} of {1}', 1, 2)
            console:PrintInfo(0, 100, 'one {0}', 'argument')
            console:AddButton('{plain}')
            G.isSwitched = console:PrintSwitch('switch', true)
            GUITool.Text('text {0}', 3)
            """);

        // The script draws only while a frame runs. What it drew stays readable after its node is
        // destroyed, until the canvas is drawn anew.
        Frame();
        script.Node.DestroyNow();

        // PrintLine and PrintInfo put a space in front, while the button keeps its braces because
        // it was given no arguments to fill in.
        Assert.Equal([" 1 of 2", " one argument", "{plain}", "switch", "text 3"], Pieces.Select(piece => piece.Text));
        // Reads the global and clears it in one go, so that no later script finds it set.
        Assert.True(Lua("local was = G.isSwitched G.isSwitched = nil return was").ToBoolean());
    }

    [Fact]
    public void The_fight_page_lists_the_units_and_asks_for_the_room_once_in_each_period()
    {
        using var battle = TestBattle.Start(buildings: true);
        Open(DebugInfoMode.Fight, asWindows: false);
        var name = Language.String(TableTool.GetNpcData(801)!.IDName);
        // The same unit line is expected twice, once in the column at x = 20 and once in the one
        // at x = 200.
        Assert.Equal([20, 200], Pieces.Where(piece => piece.Text == $" 01 0801 {name}").Select(piece => piece.Area.X));

        Press("Start");
        // A second start must not add a second series of requests, which would raise the count
        // below.
        Press("Start");
        battle.Run(2);
        Press("Stop");
        battle.Run(5);

        // Both requests belong to the two seconds between start and stop; the five seconds after
        // it must add none.
        Assert.Equal(2, battle.Sent.Count(message => message.Id == 10018));
    }

    [Theory]
    [InlineData("Disconn", "Auto")]
    [InlineData("AppClose", "AppOpen")]
    [InlineData("ReconnRoom", "Auto")]
    public void A_real_battle_is_taken_up_again_after(string first, string second)
    {
        FightPlayer();
        Open(DebugInfoMode.Net, asWindows: true);

        // The first button breaks the battle off and the second lets it go on, with two seconds in
        // between for the break to take effect.
        Press(first);
        Run(2);
        Press(second);
        Run(3);

        // Exactly one entry may match, so a battle that reconnects twice fails as well as one that
        // does not reconnect.
        Assert.Single(Enumerable.Range(0, 200), back => Repo.GetRecentLog(back)!.Contains("ReconnentRoomServer!"));
        Assert.True(Room is { IsFighting: true, IsPaused: false });
    }

    [Fact]
    public void A_battle_that_is_loaded_with_the_console_open_has_its_tools()
    {
        // The console is opened before the battle exists, so the tools have to come with the
        // loading of the battle.
        Open(DebugInfoMode.Net, asWindows: false);
        using (var battle = TestBattle.Start(buildings: true))
        {
            ExpectError("Execute Time : ");
            battle.Run(2.5f);

            Assert.Same(battle.Room.GetPlayer(1)!.WorkingMap, Scenes.First<DrawAIMapGrid>()!.GetWorkMap());
            Assert.NotNull(Scenes.Find("WorkingMap")!.Get<MeshDrawable>());
            Assert.Contains(Pointer.AllShown("Tools/Dot"), dot => Vector3.Distance(dot.Position, new(5, 0, 16)) < 0.5f); // a tower
            // The counterpart to the check above: dots near the tower mean little unless the free
            // ground around the origin has none.
            Assert.DoesNotContain(Pointer.AllShown("Tools/Dot"), dot => dot.Position.Length() < 3);
            Assert.Contains(Enumerable.Range(0, 50), back => Repo.GetRecentLog(back)!.Contains("IsCollision :"));
            Assert.StartsWith("FPS: ", Shown("Tools/Fps/Rate")!.Get<Label>()!.Text);
            Assert.Contains(Shapes(new Color(1, 0, 0)), corner => Vector3.Distance(corner, new(5, 0, 16)) < 0.5f); // no card there
            Assert.DoesNotContain(Shapes(new Color(1, 0, 0)), corner => corner.Length() < 3);
            Assert.Contains(Shapes(new Color(1, 0, 1)), corner => Vector3.Distance(corner, new(5, 0, 16)) < 2); // the registry's tower
            Assert.Contains(Shapes(new Color(0, 0, 0.8f, 0.7f)), corner => corner == new Vector3(5, 0, -8)); // the end of the path

            Pointer.Tap(Key.F12);
            ExpectError("Capture finish");
            // The capture component has to be gone from the scene once it has reported its end.
            Assert.Null(Scenes.First<CaptureTest>());
        }

        Headless.GoToCity();
        // Without a battle there is no map to work on, and both components have to answer null
        // instead of throwing.
        var node = new Node("Outside a battle");
        Assert.Null(node.Add<DrawAIMapGrid>().GetWorkMap());
        Assert.Null(node.Add<DrawMapOcclusion>().GetStageAreaConfig());
        node.DestroyNow();
    }

    [Fact]
    public void A_player_gets_neither_console_nor_tools()
    {
        using var battle = TestBattle.Start();

        // Open is not called here, so nothing in this test turns useHotKey on and neither key may
        // have an effect.
        Pointer.Tap(Key.F12);
        Pointer.Tap(Key.F3);

        Assert.Null(Scenes.Find("Tools"));
        Assert.Empty(Pieces);
    }

    private static void Open(DebugInfoMode page, bool asWindows)
    {
        DebugOption.useHotKey = true;
        DebugOption.infoMode = (int)page;
        DebugOption.isBigWindow = asWindows;
        Frame(2);
    }

    /// <summary>Where the debug shapes of that colour have their corners.</summary>
    private static IEnumerable<Vector3> Shapes(Color color) =>
        from item in DrawLoop.Drawn.Items
        where item.Mesh == 0
        from corner in DrawLoop.Drawn.Triangles.Skip(item.First).Take(item.Count)
        where corner.Color == Vertex.Pack(color)
        select corner.Position;

    /// <summary>
    /// Throws if no piece has the caption. A piece that does not take the pointer at its own middle
    /// is passed over, so a plain label with the same text is not clicked by mistake.
    /// </summary>
    private static void Press(string caption)
    {
        var area = Pieces.First(piece => piece.Text == caption && piece.Takes(Middle(piece.Area))).Area;
        // Pieces count y from the top and the pointer counts it from the bottom. On a screen 720
        // high, an area from y = 10 with height 20 has its middle at 20 and is clicked at 700.
        Pointer.Click(Middle(area) with { Y = App.ScreenSize.Y - Middle(area).Y });

        static Vector2 Middle(Rect area) => new(area.X + area.Width / 2, area.Y + area.Height / 2);
    }

    private sealed class Drawing : Component, IDebugGui
    {
        public Action? Draws { get; set; }

        public void DrawDebugGui() => Draws?.Invoke();
    }
}
