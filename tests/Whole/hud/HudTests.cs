/*
 * Checks the bars, numbers and status icons above units, from their place on the screen to their
 * return to the pools. Tests drive a unit or its HUD directly, step frames, and then read the
 * nodes below RootUIHUD. BarOf, Numbers and Icons find the pieces, and Forget empties a pool so
 * that a template arrives late. Many assertions depend on whether a frame has passed, because some
 * changes must show at once and others only in the next frame.
 */
namespace Whole.Tests;

public sealed class HudTests : UnitsOnMeadow
{
    private const int Honey = 19, Dizzy = 21;

    [Fact]
    public void A_bar_stays_above_its_unit_while_the_camera_pans_and_zooms()
    {
        var unit = Standing(1, Pikeman, 2, -3);
        foreach (var (pan, distance) in new[] { (0, 50), (6, 20), (-4, 30) })
        {
            ZoomCam.Instance!.Node.Position = new Vector3(0, 0, pan);
            Camera.Main!.Node.LocalPosition = new Vector3(0, 0, -distance);
            Frame();

            // The unit is projected by the main camera and its bar by the UI camera, so the two
            // positions can only be compared in screen pixels.
            var above = Camera.Main.ToScreen(unit.DefaultHudLocator!.Position).AsVector2();
            var shown = RootUIHUD.Instance!.UICamera!.ToScreen(BarOf(unit).Position).AsVector2();
            Assert.True(Vector2.Distance(above, shown) < 0.1f, $"{shown} is not {above}");
        }
    }

    [Fact]
    public void The_bars_of_what_stands_still_stay_above_it_in_a_window_of_another_size()
    {
        // The screen size is shared by all tests, so it is put back even when an assertion fails,
        // and a frame lets the layout follow.
        var usual = Front.ScreenSize;
        Agent[] units = [.. from x in Enumerable.Range(-3, 7) select Standing(0, Watchtower, x * 3, x * 4)];
        Frame();
        try
        {
            foreach (var size in new Vector2[] { new(640, 480), new(700, 1000), new(2560, 1080), new(1600, 900) })
            {
                Front.ScreenSize = size;
                Frame(3);
                foreach (var unit in units)
                {
                    var above = Camera.Main!.ToScreen(unit.DefaultHudLocator!.Position).AsVector2();
                    var shown = RootUIHUD.Instance!.UICamera!.ToScreen(BarOf(unit).Position).AsVector2();
                    Assert.True(Vector2.Distance(above, shown) < 0.5f, $"{size}: {shown} is not {above}");
                }
            }
        }
        finally
        {
            Front.ScreenSize = usual;
            Frame();
        }
    }

    [Theory]
    [InlineData(0, Pikeman, "unitbar_own")]
    [InlineData(1, Tank, "unitbar_enemy")]
    [InlineData(1, Watchtower, "buildingbar_enemy")]
    [InlineData(0, Base, "basebar_own")]
    public void A_bar_tells_side_and_health_and_goes_in_the_frame_of_death(int player, int kind, string template)
    {
        var unit = Standing(player, kind, 0, 0);
        Frame();
        var bar = BarOf(unit);
        Hit(unit, unit.MaxHP * 0.25f);
        Assert.Equal((template, true), (bar.Name, bar.Active));
        Assert.Equal(0.75f, bar.GetBelow<Slider>()!.Bar!.Node.Get<Picture>()!.Fill, 0.001f);

        // No frame is stepped between the death and the check, so the bar has to be hidden within
        // the call itself.
        unit.OnDeath(DeathType.Default, -1, -1);
        Assert.False(bar.Active);
    }

    [Fact]
    public void The_full_bar_shows_from_the_first_hit_on_and_the_next_unit_begins_without_it()
    {
        var unit = Standing(0, Pikeman, 0, 0);
        Frame();
        var (hud, bar) = (unit.HUD!, BarOf(unit));
        Assert.False(bar.Child(1).Active);
        // Health goes down and back to full without a frame between. The second child must stay
        // visible, since it depends on having been hit and not on the present health.
        hud.SetHp(0.9f);
        hud.SetHp(1);
        Assert.True(bar.Child(1).Active);

        // The switch is left off on purpose of the check below: the reused HUD must come back with
        // it on and with its second child hidden again.
        hud.IsShowHud = false;
        Bury(unit);
        var next = Standing(0, Archer, 0, 0);
        Frame();

        Assert.Equal((hud, bar, true, false, true), (next.HUD, BarOf(next), bar.Active, bar.Child(1).Active, hud.IsShowHud));
    }

    [Fact]
    public void A_base_shows_its_points_once_it_is_hurt()
    {
        var home = Standing(0, Base, 0, 20);
        Frame();
        Assert.Null(Shown("BaseInfo"));

        Hit(home, 1000);
        // The text holds the points left and their share of the maximum: 1000 lost leaves 3000 of
        // 4000, which is 75%.
        Assert.Equal("3000(75%)", Shown("BaseInfo/HP")!.Get<Label>()!.Text);
        home.HUD!.HUDFix!.SetHpText(350, 500);
        Assert.Equal("350(70%)", Shown("BaseInfo/HP")!.Get<Label>()!.Text);
    }

    [Fact]
    public void A_building_counts_its_time_down_once_and_shows_its_level_as_the_setting_says()
    {
        var palisade = Standing(0, Palisade, 0, 0);
        Run(15);
        Hit(palisade, 10);
        Run(0.3f);
        Assert.Equal(0.49f, Shown("Info/Time")!.Get<Slider>()!.Value, 0.03f);
        Assert.Equal("1", Shown("Level/LvNum")!.Get<Label>()!.Text);

        // Five seconds at time scale 0 must not move the slider, so the countdown has to follow
        // the room's time.
        Battle.Room.ChangeTimeScale(0);
        Run(5);
        Battle.Room.ChangeTimeScale(1);
        Assert.Equal(0.49f, Shown("Info/Time")!.Get<Slider>()!.Value, 0.03f);

        GameSetting.Instance.ShowUnitLevel = false;
        Frame();
        // The setting is read once a frame. Switched back on after the frame, it has no effect
        // until the next one, hence the null here and the level after the following frame.
        GameSetting.Instance.ShowUnitLevel = true;
        Assert.Null(Shown("Pieces/Level"));

        Frame();
        Assert.NotNull(Shown("Pieces/Level"));
        Standing(1, Pikeman, 5, -5);
        Frame();
        Assert.Equal("1", Shown("unitbar_enemy/Level/LvNum")!.Get<Label>()!.Text);
        // A level of -1 hides the label even though the setting is on.
        palisade.HUD!.HUDFix!.SetTechLevel(-1);
        Frame();
        Assert.Null(Shown("buildingbar_own/Level"));
    }

    [Theory]
    [InlineData("0, 12.5", "12")]
    [InlineData("1, 13.5", "14")]
    [InlineData("2, 7", "7")]
    [InlineData("3, -20000", "-20000")]
    [InlineData("0, 'Miss'", "Miss")]
    [InlineData("4, 1", null)]
    [InlineData("-1, 1", null)]
    public void A_number_pops_and_is_gone_after_a_second(string arguments, string? text)
    {
        var unit = Standing(1, Pikeman, 0, 0);

        // The call goes through Lua, so the number's kind and its value arrive as script values.
        // Halves round to the even neighbour, which turns 12.5 into 12 and 13.5 into 14. Text is
        // shown as it is, and the kinds -1 and 4 show nothing.
        Lua($"Room.Current:GetUnit(1, {unit.UnitId}).Agent.HUD:AddFloatText({arguments})");
        Frame(30);
        Assert.Equal(text, Numbers().SingleOrDefault()?.Text);

        // The number lives for exactly 30 frames, so this one more ends it. The channel that held
        // it outlasts it and is gone 0.6 s later.
        Frame();
        Assert.Empty(Numbers());
        Run(0.6f);
        Assert.Null(RootUIHUD.go!.GetBelow<UIHUDFloat>());
    }

    [Fact]
    public void Units_that_are_hit_one_after_the_other_share_a_channel()
    {
        var (first, second) = (Standing(1, Pikeman, -3, 0).HUD!, Standing(1, Pikeman, 3, 0).HUD!);
        first.AddFloatText(UIHUDFloatType.BeHit, 1);
        var channel = first.HUDFloat[0];
        // By now the number has ended and its channel has gone back, so the next unit to be hit
        // can take it over.
        Run(1.6f);

        second.AddFloatText(UIHUDFloatType.BeHit, 2);
        first.AddFloatText(UIHUDFloatType.BeHit, 3);

        Assert.Same(channel, second.HUDFloat[0]);
        Assert.NotSame(channel, first.HUDFloat[0]);
        Assert.Equal(["2", "3"], Numbers().Select(number => number.Text).Order());
    }

    [Fact]
    public void Numbers_of_one_moment_stand_above_each_other()
    {
        var hud = Standing(1, Pikeman, 0, 0).HUD!;
        for (var hit = 0; hit < 5; hit++)
            hud.AddFloatText(UIHUDFloatType.BeHit, hit);

        Frame(5);

        var heights = Numbers().Select(number => number.Node.LocalPosition.Y).ToList();
        // The count is checked first because an empty list would pass the next assertion. Five
        // labels give four neighbouring pairs, each at least 23.9 apart.
        Assert.Equal(5, heights.Count);
        Assert.All(heights.Zip(heights.Skip(1)), pair => Assert.True(pair.First - pair.Second > 23.9f));
    }

    [Fact]
    public void Icons_line_up_and_the_oldest_slide_out()
    {
        var hud = Standing(1, Pikeman, 0, 0).HUD!;
        // Frost comes twice: its first icon slides out to the left and is hidden, and a new one
        // joins behind honey. Blow leaves no icon. The three that remain stand 30 apart around 0,
        // and after frost is taken off the last two move to -15 and 15.
        foreach (var status in new[] { Frost, Blow, Honey, Frost, March })
            hud.SetStateEffect(status, IsAdd: true);

        Run(0.5f);
        Assert.Equal("(Icon_Frozen_2 -60) Icon_Honey_19 -30 Icon_Frozen_2 0 Icon_March_12 30", Icons(hud));

        hud.SetStateEffect(Frost, IsAdd: false);
        Run(0.5f);
        Assert.Equal("Icon_Honey_19 -15 Icon_March_12 15", Icons(hud));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_status_that_ends_at_once_leaves_no_icon(bool loadsLater)
    {
        var hud = Standing(1, Pikeman, 0, 0).HUD!;
        // With the pool emptied, the icon's template arrives only after the status has been taken
        // off again, which is the harder case.
        if (loadsLater)
            Forget(NewPool.UIEffect!);

        hud.SetStateEffect(Dizzy, IsAdd: true);
        hud.SetStateEffect(Honey, IsAdd: true);
        hud.SetStateEffect(Dizzy, IsAdd: false);
        Frame(10);

        Assert.Equal("Icon_Honey_19 0", Icons(hud));
        Assert.Null(Shown("Icon_Dizzy")); // as it comes from the pool
        Assert.Null(Shown("Icon_Dizzy_21")); // as the row names it
    }

    [Fact]
    public void A_hud_that_arrives_after_its_unit_has_died_goes_back()
    {
        _ = Battle;
        // The battle is touched first, so that starting it cannot load the templates again after
        // the pool was emptied. The null below confirms that the HUD is still on its way.
        Forget(NewPool.HUD!);
        var unit = Battle.Spawn(0, Pikeman, 0, 0);
        Assert.Null(unit.HUD);

        unit.OnDeath(DeathType.Default, -1, -1);
        Until(() => NewPool.HUD!.IsPreLoadComplete("unithud_own"), "the template", 2);

        Assert.Equal((null, 0), (unit.HUD, NewPool.HUD!.ActiveCount));
    }

    [Fact]
    public void Without_its_template_a_unit_fights_without_a_bar()
    {
        _ = Battle;
        // The key is put together from the arguments as digits: 3, 0, 2 and a 1 for the stockade.
        Assert.Equal("HUD.PrefabList._3021", UIHUDManager.Instance.GetHUDPrefabKey(3, 0, 2, isStockade: true));
        Lua("ScriptOverrides.Set('UIHUDManager.GetHUDPrefabName', function() return '' end)");

        var unit = Standing(0, Pikeman, 0, 0);
        Hit(unit, 100);

        ExpectError("asset name is null or empty");
        Assert.Equal((null, unit.MaxHP - 100), (unit.HUD, unit.HP));
    }

    [Fact]
    public void Three_pieces_of_a_kind_are_kept_and_the_root_ends_with_its_scene()
    {
        var units = Enumerable.Range(0, 5).Select(i => Standing(0, Pikeman, 2 * i - 4, 0)).ToList();
        Frame();
        var bars = units.ConvertAll(BarOf);
        // Bears the name of a pooled bar but does not come from the pool. Handing it back must
        // neither hide nor destroy it.
        var stranger = new Node(bars[0].Name);
        RootUIHUD.Instance!.MostIdle = 3; // the battle's own canvas keeps more

        units.ForEach(unit => unit.OnDeath(DeathType.Default, -1, -1));
        RootUIHUD.Instance!.ResetHUDPool(stranger, stranger.Name);
        Frame();
        // The bars come back in the order of death. The first three fill the idle limit and the
        // last two are destroyed.
        Assert.Equal([true, true, true, false, false], bars.Select(bar => bar.Exists()));
        Assert.True(stranger is { Active: true } && stranger.Exists());

        var battleCamera = RootGameCamera.RootObject;
        LeaveBattle();
        Assert.True(RootUIHUD.go is null && RootGameCamera.RootObject != battleCamera);
    }

    [Fact]
    public void Two_hundred_bars_with_icons_and_300_numbers_are_one_draw_take_no_tap_and_make_no_garbage()
    {
        // Ten columns and twenty rows, 1.5 m apart. Number 105 is in column 5 and row 10, so it
        // stands at (0.5, 0), near the middle of the field.
        var ids = Enumerable.Range(0, 200).Select(i => Battle.Add(0, Palisade, i % 10 * 1.5f - 7, i / 10 * 1.5f - 15)).ToList();
        var huds = ids.ConvertAll(id => Battle.AgentOf(0, id).HUD!);
        Run(1.5f);
        huds.ForEach(hud => hud.SetStateEffect(Frost, IsAdd: true));
        var pieces = new List<IEveryFrame>();
        var hits = 0;
        // These frames let pools and buffers grow to their full size before anything is measured.
        for (var frame = 0; frame < 120; frame++)
        {
            HitSome();
            Frame();
        }

        RootUIHUD.go!.GetAllBelow(pieces);
        var bytes = 0L;
        for (var frame = 0; frame < 30; frame++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            HitSome();
            // The pieces are stepped by hand so that only the work of the HUD is counted. The full
            // frame at the end of the loop runs the rest of the game outside the measurement.
            foreach (var piece in pieces)
                piece.EveryFrame();

            UiLoop.Layout();
            bytes += GC.GetAllocatedBytesForCurrentThread() - before;
            Frame();
        }

        // Ten new numbers a frame that stay for 30 frames make 300 at a time.
        Assert.Equal((0, 300), (bytes, Numbers().Count()));
        Assert.Equal(1, RootUIHUD.go.Get<Canvas>()!.Layer.BatchCount);
        var under = new List<Node>();
        PointerRouter.Current!.HitAll(RootUIHUD.Instance!.UICamera!.ToScreen(huds[105].HUDFix!.Node.Position).AsVector2(), under);
        Assert.Empty(under);

        // Each unit has a number every 20 frames, which stays for 30.
        void HitSome()
        {
            // The count of hits runs on between calls, so each call serves the next ten units and
            // a round of 200 takes 20 frames.
            for (var i = 0; i < 10; i++, hits++)
            {
                huds[hits % 200].AddFloatText(UIHUDFloatType.BeHit, 10f + hits % 90);
                huds[hits % 200].SetHp(hits % 97 / 100f);
            }
        }
    }

    /// <summary>Its templates have to be loaded again.</summary>
    private static void Forget(NewSpawnPool pool)
    {
        pool.Destroy();
        pool.Init();
    }

    private static Node BarOf(Agent unit) => unit.HUD!.HUDFix!.Node;

    private static IEnumerable<Label> Numbers()
    {
        var labels = new List<Label>();
        RootUIHUD.go!.GetAllBelow(labels);
        // Levels and base points are labels too. Only those directly below a float channel are
        // numbers.
        return labels.Where(label => label.Node.Parent!.Get<UIHUDFloat>() is not null);
    }

    // Hidden ones in brackets.
    private static string Icons(UIHUD hud)
    {
        var row = hud.HUDStateEffect!.Node;
        var icons = Enumerable.Range(0, row.ChildCount).Select(row.Child);
        return string.Join(' ', icons.Select(icon => icon.Active ? Told(icon) : $"({Told(icon)})"));

        static string Told(Node icon) => $"{icon.Name} {MathF.Round(icon.LocalPosition.X)}";
    }
}
