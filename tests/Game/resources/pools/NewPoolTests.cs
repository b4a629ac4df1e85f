/*
 * Checks the game's shared pools over time: which spares expire, and whether repeated changes of
 * scene leave bundles, instances or process handles behind. NewPool holds its pools in static
 * members, so the constructor creates them if they are missing and Dispose releases them after
 * each test. ChangeScene plays one full round and Leave ends the last scene, after which the
 * counts are compared.
 */
using System.Diagnostics;

namespace Game.Tests;

public sealed class NewPoolTests : BundleTest
{
    private const string Scene = """{ "nodes": [] }""";

    public NewPoolTests()
    {
        if (NewPool.UI is null)
            NewPool.Startup();
    }

    public override void Dispose()
    {
        NewPool.Release();
        base.Dispose();
    }

    [Fact]
    public void Spares_expire_in_the_pools_of_the_battle_but_not_in_that_of_its_bars()
    {
        Add("allprefabs/army/archer.json", "{}");
        Add("allprefabs/ui/battle/hud/archer.json", "{}");
        Start();
        NewPool.Init();
        NewSpawnPool[] pools = [NewPool.Npc!, NewPool.HUD!];
        var life = NewPool.Npc!.LifeTime;
        foreach (var pool in pools)
        {
            // The callback releases the instance as soon as it is built, so it becomes the pool's
            // one spare.
            pool.BuildObj("archer", (built, _, _) => pool.Release((Node?)built), null);
            RunUntil(() => pool.PoolCount == 1);
        }

        // Both pools get a life of zero, so the bar that remains in HUD is not saved by a longer
        // life.
        Array.ForEach(pools, pool => pool.LifeTime = 0);
        Frame(60);
        NewPool.Update();
        // The pools are shared, so the former life is put back before the assertion can throw.
        Array.ForEach(pools, pool => pool.LifeTime = life);

        Assert.Equal([0, 1], pools.Select(pool => pool.PoolCount));
    }

    [Fact]
    public void Fifty_changes_of_scene_leave_nothing_behind()
    {
        var texture = Add("textures/wood.json", "{}");
        Add("allprefabs/army/archer.json", "{}", texture);
        Add("allprefabs/effect/puff.json", "{}", texture);
        Add("allprefabs/ui/map.json", "{}", texture);
        Add("spritepackage/icons.json", "{}");
        Add("scenes/loading_scene.json", Scene);
        Add("scenes/city_scene.json", Scene);
        Start();

        ChangeScene();
        Leave();
        // The baseline is taken after one full round, so handles opened once on first use do not
        // count as a leak.
        var handles = HandleCount;
        for (var i = 0; i < 50; i++)
            ChangeScene();

        Leave();
        Assert.Equal(["font/game/font_latin_text.bundle"], OpenBundles);
        Assert.InRange(HandleCount, 0, handles + 10); // other threads may have some of their own
        Assert.Equal((0, 0), (NewPool.Npc!.PoolCount, NewPool.Npc.ActiveCount));
    }

    private static void Leave()
    {
        // Loads end first, so that a late instance does not reach a pool that has already been
        // emptied.
        EndLoads();
        NewPool.UnloadSceneRelease();
    }

    private static int HandleCount
    {
        get
        {
            using var process = Process.GetCurrentProcess();
            return process.HandleCount;
        }
    }

    /// <summary>As the game does it: loading screen, end of the old scene, the new one, and some life in it.</summary>
    private static void ChangeScene()
    {
        var loading = Manager.LoadLoadingScene("Scenes/Loading_Scene", "Loading_Scene", null);
        RunUntil(() => loading.IsDone);
        // The old scene's pools are emptied while the loading screen is up, and only then made
        // ready for the new scene.
        NewPool.UnloadSceneRelease();
        NewPool.LoadSceneInit();

        var city = Manager.LoadScene("Scenes/City_Scene", (scene, _) => Scenes.Load(scene), unloadWhenFinish: false);
        RunUntil(() => Scenes.ActiveName == "City_Scene");
        Assert.True(city.IsDone);
        // The scene is active by now, so its bundle and that of the loading screen can be given
        // back.
        Manager.UnloadSceneResource("Scenes/City_Scene");
        Manager.ForceUnloadLoadingSceneResource();

        var answers = 0;
        void Note(EngineObject? instance, object? pool, LGObject? logic)
        {
            // The second argument is what BuildObj was given as its last one: the archers bring
            // their pool and go back to it, while the panel and the effect bring null and stay out
            // until the scene ends.
            answers++;
            (pool as NewSpawnPool)?.Release((Node?)instance);
        }

        // Nothing in this round releases the icons, so the change of scene has to close them.
        Manager.LoadResource("SpritePackage/Icons", null, typeof(Node), null, unloadWhenFinish: false);
        for (var i = 0; i < 20; i++)
            NewPool.Npc!.BuildObj("Archer", Note, NewPool.Npc);

        RunUntil(() => answers == 20);
        NewPool.UI!.BuildObj("Map", Note, null); // the next scene comes too soon for some
        NewPool.Particle!.BuildObj("Puff", Note, null);
    }
}
