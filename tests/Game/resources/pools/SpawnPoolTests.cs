/*
 * Checks the life of instances in a spawn pool: built from a template, handed out, released as
 * spares, reused, expired or destroyed. Three pools with different settings stand for units,
 * effects and panels, and Note records what they hand out in _built. Build asks for one instance
 * and runs frames until it is there. The tests then compare ActiveCount, the instances in use,
 * with PoolCount, the spares.
 */
namespace Game.Tests;

public sealed class SpawnPoolTests : BundleTest
{
    private static readonly Vector3 There = new(3, 0, 4);

    private readonly List<Node?> _built = [];
    /// <summary>
    /// Released units stay switched on, and at most two spares are kept; the tests on parking and
    /// on surplus spares rest on these values.
    /// </summary>
    private readonly NewSpawnPool _units = new("Npc")
    {
        AssetPath = "AllPrefabs/Army/",
        IsUsePool = true,
        Capacity = 2,
        DisableGameObjectWhenRelease = false,
    };
    private readonly NewSpawnPool _effects = new("Particle") { AssetPath = "AllPrefabs/Effect/", IsUsePool = true, LoadAsync = true };
    /// <summary>
    /// Without IsUsePool the pool does not own its panels, so they survive its Destroy and Dispose
    /// has to destroy them through _built.
    /// </summary>
    private readonly NewSpawnPool _panels = new("UI") { AssetPath = "AllPrefabs/UI/" };

    public SpawnPoolTests()
    {
        Add("allprefabs/army/archer.json", """{ "name": "Archer", "scale": [2, 2, 2] }""");
        Add("allprefabs/effect/puff.json", """{ "name": "Puff" }""");
        Add("allprefabs/ui/map.json", """{ "name": "Map" }""");
        Add("others/stagemap/hills.json", """{ "type": "MapLib", "mapStageList": [ { "index": 4, "position": [2, 3] } ] }""");
        Start();
    }

    public override void Dispose()
    {
        _units.Destroy();
        _effects.Destroy();
        foreach (var panel in _built)
            panel?.Destroy();

        base.Dispose();
    }

    private void Note(EngineObject? instance, object? param, LGObject? logic) => _built.Add((Node?)instance);

    private Node Build(NewSpawnPool pool, string name)
    {
        // The count is read before the call because a loaded template answers inside BuildObj.
        var before = _built.Count;
        pool.BuildObj(name, Note, null);
        RunUntil(() => _built.Count > before);
        return _built[^1]!;
    }

    [Fact]
    public void An_instance_that_is_taken_out_stays_where_it_is()
    {
        var carrier = new Node("Carrier") { Position = There };
        var archer = Build(_units, "Archer");
        // With keepWorld false the archer moves along with its new parent, so its world position
        // becomes (3, 0, 4), and ClearObj must keep that while it cuts the tie.
        archer.SetParent(carrier, keepWorld: false);

        _units.ClearObj(archer);

        Assert.Equal((null, There), (archer.Parent, archer.Position));
        carrier.Destroy();
    }

    [Fact]
    public void A_template_is_loaded_once_and_then_answers_inside_the_call()
    {
        _units.BuildObj("Archer", Note, null);
        // The second request comes while the first is still loading and in other letters, yet both
        // wait for the same template.
        _units.BuildObj("ARCHER", Note, null);
        Assert.Empty(_built);
        RunUntil(() => _built.Count == 2);

        // No frame runs before _built[2] is read, so this one must be answered within the call.
        _units.BuildObj("archer", Note, null, There, Quaternion.Identity);

        Assert.Equal(3, _built.Distinct().Count());
        Assert.Equal(There, _built[2]!.Position);
        Assert.Equal(3, _units.ActiveCount);
    }

    [Fact]
    public void A_released_instance_is_used_again_as_if_it_were_new()
    {
        var archer = Build(_units, "Archer");
        // Parent, scale and angles are all changed here, so that each has to be put back on reuse.
        archer.SetParent(new Node("Wall"));
        archer.LocalScale = Vector3.One;
        archer.Angles = new Vector3(0, 90, 0);

        _units.Release(archer);
        Assert.True(archer.ActiveInTree);
        // A unit that stays switched on is hidden by parking it far away, 1000 units down the z
        // axis.
        Assert.Equal(new Vector3(0, 0, -1000), archer.Position);

        Assert.Same(archer, Build(_units, "Archer"));
        Assert.Null(archer.Parent);
        // The scale returns to the 2 of the prefab, not to 1.
        Assert.Equal((Vector3.Zero, Quaternion.Identity, new Vector3(2)), (archer.Position, archer.Rotation, archer.LocalScale));
    }

    [Fact]
    public void Effects_are_handed_out_switched_off()
    {
        var puff = Build(_effects, "Puff");
        Assert.False(puff.Active);

        puff.Active = true;
        _effects.Release(puff);
        // This pool leaves DisableGameObjectWhenRelease at its default, and a release switches the
        // effect off.
        Assert.False(puff.Active);
        Assert.False(Build(_effects, "Puff").Active);
    }

    [Fact]
    public void A_pool_keeps_few_spares_and_none_for_ever()
    {
        Node[] archers = [Build(_units, "Archer"), Build(_units, "Archer"), Build(_units, "Archer")];
        _units.Release(archers[0], asPreloadObject: true); // lives 1000 s longer
        _units.Release(archers[1]);
        // Two spares are there already, so the third is destroyed, which shows after the next
        // frame.
        _units.Release(archers[2]);
        Frame();
        Assert.Equal((0, 2, false), (_units.ActiveCount, _units.PoolCount, archers[2].Exists()));

        _units.CheckInvalid();
        Assert.Equal(2, _units.PoolCount);
        // 70 frames of 0.33 s are 23.1 s: longer than an ordinary spare lives, far shorter than
        // the extra 1000 s of the first.
        Frame(70, seconds: 0.33f); // 23 s
        _units.CheckInvalid();
        Assert.Equal(1, _units.PoolCount);
        Assert.Same(archers[0], Build(_units, "Archer"));
    }

    [Fact]
    public void A_spare_that_others_destroyed_is_replaced()
    {
        Node[] archers = [Build(_units, "Archer"), Build(_units, "Archer")];
        _units.Release(archers[0]);
        _units.Release(archers[1]);
        archers[0].DestroyNow();

        // The dead spare is reported and passed over, and the caller gets the living one.
        Assert.Same(archers[1], Build(_units, "Archer"));
        ExpectError("object in stack is null. (archer)");

        archers[1].DestroyNow();
        // The destroyed instance was in use and never released, so CheckInvalid has to take it off
        // the active count.
        _units.CheckInvalid();
        Assert.Equal(0, _units.ActiveCount);
    }

    [Fact]
    public void A_foreign_instance_is_destroyed_and_a_taken_one_left_alone()
    {
        var taken = Build(_units, "Archer");
        // ClearObj hands the archer over to the caller: the pool no longer counts it and will not
        // destroy it.
        _units.ClearObj(taken);
        var foreign = new Node("Tree");
        _units.Release(foreign);
        Frame();

        ExpectError("Pool Release object failed: Tree");
        Assert.Equal((true, false, 0), (taken.Exists(), foreign.Exists(), _units.ActiveCount));
    }

    [Fact]
    public void A_change_of_scene_ends_battle_things_and_their_requests_but_no_panel()
    {
        var archer = Build(_units, "Archer");
        _effects.BuildObj("Puff", Note, null);
        _panels.BuildObj("Map", Note, null);
        foreach (var pool in new[] { _units, _effects, _panels })
            pool.Destroy();

        // The archer was the first answer, so the effect's request is answered too although its
        // pool is gone; it just brings no living instance.
        RunUntil(() => _built.Count == 3);
        Assert.False(archer.Exists());
        Assert.Equal(["Map(Clone)"], from node in _built where node.Exists() select node.Name);

        var late = Build(_units, "Archer"); // served, but not kept
        _units.Release(late);
        Frame();
        Assert.Equal((false, 0, 0), (late.Exists(), _units.ActiveCount, _units.PoolCount));

        // Init makes the destroyed pool keep spares again.
        _units.Init();
        _units.Release(Build(_units, "Archer"));
        Assert.Equal(1, _units.PoolCount);
    }

    [Fact]
    public void A_projectile_has_its_part_in_the_battle_until_it_is_released()
    {
        var pool = new NewSpawnPool("Bullet") { AssetPath = "AllPrefabs/Effect/", IsUsePool = true };
        pool.BuildPreLoadObj("Puff", loadAsync: false, unloadWhenFinish: true, hCB: null);
        RunUntil(() => pool.IsPreLoadComplete("Puff"));
        // The part is added to the template, so the instances copied from it carry an Arrow as
        // their logic.
        pool.GetPrefabObjectByName("Puff")!.Add<Arrow>();

        // It hit something at once, while its builder still had it in hand.
        Arrow? arrow = null;
        pool.BuildObj("Puff", (instance, _, logic) =>
        {
            arrow = (Arrow)logic!;
            // The release happens inside the builder's callback, before BuildObj returns, and must
            // still keep the arrow out of the next update, hence zero steps.
            pool.Release((Node?)instance);
        }, null);
        LGObjectManager.Update(FPS_INTERVAL.FPS_INTERVAL_30);
        Assert.Equal(0, arrow!.Steps);

        // The released instance comes back with the same Arrow, which now takes part and makes its
        // first step.
        pool.BuildObj("Puff", (_, _, logic) => Assert.Same(arrow, logic), null);
        LGObjectManager.Update(FPS_INTERVAL.FPS_INTERVAL_30);
        Assert.Equal(1, arrow.Steps);

        pool.Release(arrow.Node);
        LGObjectManager.Update(FPS_INTERVAL.FPS_INTERVAL_30);
        Assert.Equal(1, arrow.Steps);
        pool.Destroy();
    }

    private sealed class Arrow : LGC_Bullet
    {
        public int Steps { get; private set; }

        /// <summary>
        /// Counting the calls shows whether the manager still moves this projectile.
        /// </summary>
        public override void FrameMove(FPS_INTERVAL fpsInterval) => Steps++;
    }

    [Fact]
    public void A_preload_waits_in_the_pool_or_says_that_it_failed()
    {
        _units.BuildPreLoadObj("Archer", loadAsync: true, unloadWhenFinish: true, Note);
        _units.BuildPreLoadObj("Dragon", loadAsync: false, unloadWhenFinish: true, Note);
        Assert.False(_units.IsPreLoadComplete("Archer"));
        RunUntil(() => _units.IsPreLoadComplete("archer") && _units.HasPreLoadFailed("dragon"));

        // Only the preload that worked calls back, and it brings the template; the failed one
        // shows in HasPreLoadFailed and an error.
        Assert.True(Assert.Single(_built)!.IsTemplate);
        Assert.False(_units.IsPreLoadComplete("Dragon"));
        ExpectError("Preload prefab failed, asset name: dragon");
    }

    [Fact]
    public void A_map_of_stages_loads_as_a_plain_asset()
    {
        MapLib? map = null;
        var maps = new NewSpawnPool("StageMap") { AssetPath = "Others/StageMap/", IsUsePool = true, LoadAsync = true };

        maps.LoadObject<MapLib>("Hills", (asset, _, _) => map = (MapLib?)asset, null, null);
        RunUntil(() => map is not null);

        var stage = Assert.Single(map!.MapStageList());
        // The JSON gives no scale, so the stage falls back to one.
        Assert.Equal((4, new Vector2(2, 3), Vector2.One), (stage.index, stage.position, stage.scale));
    }

    [Fact]
    public void A_recycled_instance_costs_no_memory()
    {
        // One spare is made beforehand, so the loop below recycles it and builds nothing new.
        _units.Release(Build(_units, "Archer"));
        Node? archer = null;
        // The delegate is made once outside the loop, because creating one in each round would
        // itself allocate.
        ResCallBackHandle take = (instance, _, _) => archer = (Node?)instance;
        long before = 0;
        for (var i = 0; i < 1100; i++)
        {
            // The first 100 rounds are a warm-up for one-time allocations; the 1000 after them are
            // measured.
            if (i == 100)
                before = GC.GetAllocatedBytesForCurrentThread();

            _units.BuildObj("Archer", take, null, There, Quaternion.Identity);
            _units.Release(archer);
        }

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
