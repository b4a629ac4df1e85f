/*
 * Pins down the start and end order of the game's systems and the rhythm of its fixed step. The
 * order tests read the step arrays of GlobalManager and compare names without running a step. The
 * others run frames of the real game and count what happened: destroyed duplicates, steps in each
 * tier, steps under a raised time scale, and bytes allocated while idle.
 */
namespace Game.Tests;

public class GlobalManagerTests : TestGame
{
    [Fact]
    public void A_second_game_destroys_itself()
    {
        var first = Meridel.Game.Instance!;

        var second = new Node("Game").Add<Meridel.Game>();
        ExpectError("Duplicate Game(2).");
        // The duplicate is gone after a frame has run, so the check has to wait for one.
        Frame();

        Assert.False(second.Exists());
        Assert.True(first.IsValid);
        Assert.Same(first, Meridel.Game.Instance);
    }

    [Fact]
    public void Everything_starts_in_its_order()
    {
        // The whole array is compared, so adding, dropping or moving a step in GlobalManager fails
        // here until the list is changed to match.
        Assert.Equal(
            [
                "LogManager.Startup",
                "Deployment.Read",
                "GraphicsDetailsUtil.SetupGfxQualityAtStartup",
                "ApplicationStatus.ApplicationStartUp",
                "Language.ReadLanguageSetting",
                "ResourceCheckManager.Check",
                "ResourceFontManager.StartUp",
            ],
            Names(GlobalManager.AtStart));
        Assert.Equal(
            [
                "PatchList.Initialize",
                "NetworkManager.Startup",
                "NewObjectPoolManager.Startup",
                "NewPool.Startup",
            ],
            Names(GlobalManager.AfterExtraction));
        Assert.Equal(
            [
                "LuaScript.ReloadAll",
                "GlobalManager.StartGameScript",
                "ResourceBundleManager.Startup",
                "LanguageInternal.ReleaseData",
                "ResourceCountryIsoCodeManager.StartUp",
                "ApplicationStatus.StartUp",
                "UIHUDManager.Startup",
                "GameCfg.Load",
                "AttributePool.Startup",
                "InputManager.Startup",
                "CameraManager.Startup",
                "EventSystem.Startup",
                "AgentManager.Startup",
                "AndroidEvent.Startup",
                "ParticleManager.Startup",
                "LanguageChangeClass.StartUp",
                "PathfindingPoolHandler.StartUp",
                "FpsManager.LoadCfgData",
            ],
            Names(GlobalManager.AfterLoading));
    }

    [Fact]
    public void Everything_ends_in_its_order()
    {
        // NetworkManager.Shutdown stands in this list and again in EndOfExtracted, so it has to
        // bear a second call when both lists are run.
        Assert.Equal(
            [
                "UIHUDManager.Shutdown",
                "AttributePool.Shutdown",
                "InputManager.Shutdown",
                "CameraManager.Shutdown",
                "EventSystem.Shutdown",
                "NetworkManager.Shutdown",
                "AndroidEvent.Shutdown",
                "ParticleManager.ShutDown",
                "DeathAgentMng.Shutdown",
                "AgentManager.Shutdown",
                "NewPool.Shutdown",
                "ResourceShaderManager.Release",
                "PathfindingPoolHandler.ShutDown",
            ],
            Names(GlobalManager.EndOfLoaded));
        Assert.Equal(
            [
                "NetworkManager.Shutdown",
                "NewObjectPoolManager.Shutdown",
            ],
            Names(GlobalManager.EndOfExtracted));
        Assert.Equal(
            [
                "ResourceFontManager.ShutDown",
                "ResourceBundleManager.Shutdown",
                "ResourceCountryIsoCodeManager.ShutDown",
                "LogManager.Shutdown",
                "LuaScript.RemoveAll",
            ],
            Names(GlobalManager.End));
    }

    [Fact]
    public void Each_tier_of_the_fixed_step_has_its_own_period()
    {
        Assert.Equal(
            [
                "NetworkManager.Update",
                "ApplicationStatus.Update",
            ],
            Names(GlobalManager.Always));
        Assert.Equal(
            ["RecPlay.Update", "DeathAgentMng.Update", "AgentManager.Update", "NewPool.Update"],
            Names(GlobalManager.Tiers[2].Others));
        Assert.Equal(
            ["SceneManager.Update", "LuaScript.StepCollectGarbage"],
            Names(GlobalManager.Tiers[3].Others));

        // The unit is registered for the first 30 frames and removed for the next 30. The second
        // half proves that a removed object gets no more steps, as the counts would otherwise
        // double.
        var unit = new Node("Unit").Add<Stepped>();
        LGObjectManager.AddObject(unit);
        Frame(30);
        LGObjectManager.RemoveObject(unit);
        Frame(30);
        unit.Node.Destroy();

        // One second at 30 frames, indexed by FPS_INTERVAL: a step in each frame, in every 6th,
        // every 15th and every 30th.
        Assert.Equal([30, 5, 2, 1], unit.Steps);
    }

    [Fact]
    public void A_battle_that_catches_up_takes_three_times_the_steps()
    {
        CreateEmptyRoom();
        TsTime.Init();
        // Both ranges below are measured from this one count, so the second includes the steps of
        // the first.
        var before = GlobalManager.CurFrameCount;

        Clock.Scale = 3;
        Frame(100);
        Assert.InRange(GlobalManager.CurFrameCount - before, 299, 300); // a last step may lie in the next frame
        // 300 steps of 0.033 make 9.9, where exact thirtieths would make 10. With one step still
        // to come it is 9.867, which the tolerance of 0.05 also lets pass.
        Assert.Equal(9.9f, TsTime.time, 0.05f);

        GlobalManager.ResumeTimeScale();
        Frame(100);
        Assert.InRange(GlobalManager.CurFrameCount - before, 399, 400);
        Room.DestoryRoom();
    }

    [Fact]
    public void An_idle_game_allocates_nothing()
    {
        // Warms up first: code compiled on first use, caches and pools may allocate here without
        // being counted.
        Frame(1000);

        // Counts this thread alone, so what background threads allocate does not disturb the
        // result.
        var before = GC.GetAllocatedBytesForCurrentThread();
        // At 30 frames a second this is about 667 seconds, enough to pass the 600 of ten minutes
        // once.
        Frame(20_000); // also what happens every ten minutes

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    /// <summary>
    /// Gives names such as "NewPool.Update". It depends on the arrays holding plain methods, since
    /// a lambda would show a generated name in place of the system's.
    /// </summary>
    private static string[] Names(Action[] steps) =>
        Array.ConvertAll(steps, step => $"{step.Method.DeclaringType!.Name}.{step.Method.Name}");

    /// <summary>
    /// Counts its steps by interval; the array has room for the interval values 0 to 3.
    /// </summary>
    private sealed class Stepped : LGObject
    {
        public int[] Steps { get; } = new int[4];

        public override void FrameMove(FPS_INTERVAL fpsInterval) => Steps[(int)fpsInterval]++;
    }
}
