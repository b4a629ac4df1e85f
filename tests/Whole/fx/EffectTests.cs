/*
 * Follows particle effects from the request to their return to the pool, over pauses, deaths, caps
 * and callbacks. A test describes the effect in an SParticleInfo, mostly through Build, and uses
 * the key it gets to ask ParticleManager whether the effect still plays and where it is. Frames
 * have to run before life times, owners or clips can end anything. LiveEffects.Count and HandedOut
 * are compared at the end to show that what was taken has been given back.
 */
using static Meridel.ENUM_ASS_OBJ_TYPE;
using static Meridel.ENUM_SING_PLACE;

namespace Whole.Tests;

public sealed class EffectTests : EffectsOnMeadow
{
    [Fact]
    public void Every_effect_that_does_not_last_shows_ends_within_two_seconds_and_goes_back()
    {
        // Compared with sorted names, so a new entry has to go to its place in the alphabet.
        string[] lasting =
        [
            "arrow_trail", "dust", "embers", "frost_body", "honey_strip", "light_beam", "note", "plating_glint", "stars", "tin_frost",
            "top_whirl",
        ];
        var files = Directory.GetFiles(Path.Combine(RealPackage.Sources, "allprefabs/effect")).Select(Path.GetFileNameWithoutExtension);
        var names = files.Where(name => !name!.EndsWith("_prefab") && name != "scene_modifiers").ToList();
        // Everything is loaded before the count is taken, so the comparison at the end covers only
        // what building the effects has handed out.
        names.ForEach(name => Load(name!));
        var before = HandedOut;

        var keys = names.ToDictionary(name => name!, name => Build(name!));
        Frame(3);
        // The light beam is left out, since it need not have particles after three frames.
        Assert.All(keys.Where(key => key.Key != "light_beam"), key => Assert.True(Particles(key.Value) > 0, key.Key));
        Run(2);

        Assert.Equal(lasting, keys.Where(key => ParticleManager.IsElemPlaying(key.Value)).Select(key => key.Key).Order());
        // The lasting effects still play at this point. The assignment itself ends them, even with
        // the value false, and the next check relies on that.
        ParticleManager.DisableAll = false;
        Assert.Equal((0, before), (LiveEffects.Count, HandedOut));
    }

    [Theory]
    [InlineData(1, 31)]
    [InlineData(3, 11)]
    public void A_life_time_runs_on_the_battle_clock(int stepsInFrame, int frames)
    {
        Battle.Step();
        var key = Build(Looping, change: info => info.FlifeTime = 1);
        // The effect outlasts 30 steps and ends in the frame after them: 30 frames of one step and
        // then the 31st, or 10 frames of three steps and then the 11th.
        Frame(frames - 1, stepsInFrame * Clock.StepLength);
        Assert.True(ParticleManager.IsElemPlaying(key));

        Frame(1, stepsInFrame * Clock.StepLength);
        Assert.False(ParticleManager.IsElemPlaying(key));
    }

    [Fact]
    public void A_timed_effect_ends_in_the_city_too()
    {
        var ended = 0;
        // Battle is not touched in this test, so the life time has to pass without one.
        var info = SParticleInfo.Create();
        (info.ParticleObjName, info.FlifeTime, info.OnOverFun) = (Looping, 0.5f, () => ended++);
        ParticleManager.BuildParticle(info);

        Run(1);

        Assert.Equal((1, 0), (ended, LiveEffects.Count));
    }

    [Fact]
    public void A_pause_holds_particles_and_life_times()
    {
        var key = Build(Looping, change: info => info.FlifeTime = 0.5f);
        var emitter = ParticleManager.ThisTransform(key)!.GetBelow<Emitter>()!;
        Frame(5);

        Battle.Room.ChangeTimeScale(0);
        // One frame runs after the change of the time scale before the state is noted, so only
        // what moves later counts as a fault in the pause.
        Frame();
        var held = (emitter.Time, emitter.Count, emitter.Bounds);
        Run(3);
        Assert.Equal(held, (emitter.Time, emitter.Count, emitter.Bounds));

        Battle.Room.ChangeTimeScale(1);
        Frame(2);
        // Two frames after the pause bring the emitter forward by one step only, as the first of
        // them does not move it yet.
        Assert.Equal(held.Time + Clock.StepLength, emitter.Time, 0.001f);
        Run(0.4f);
        Assert.False(ParticleManager.IsElemPlaying(key));
    }

    [Fact]
    public void An_old_key_does_not_reach_the_effect_that_its_player_serves_now()
    {
        // Many effects are built and ended first, so that the fresh one is served by a player that
        // an old key once meant.
        var old = Enumerable.Range(0, 250).Select(_ => Build(Looping)).ToList();
        old.ForEach(ParticleManager.RemoveElem);
        var fresh = Build(Looping);

        // The old keys are used a second time, now that their players may serve somebody else;
        // this must not touch the fresh effect.
        old.ForEach(ParticleManager.RemoveElem);
        old.ForEach(key => ParticleManager.StopParticle(key, 1));
        Frame();

        // Keys go on counting by one and do not come back with the player, which is how an old key
        // can be told from a new one.
        Assert.Equal((old[^1] + 1, true, 1), (fresh, ParticleManager.IsElemPlaying(fresh), LiveEffects.Count));
        Assert.All(old, key => Assert.Null(ParticleManager.ThisTransform(key)));
    }

    [Fact]
    public void Callbacks_may_refuse_end_and_build_effects()
    {
        uint next = 0, other = 0;
        // A callback that returns false refuses the effect. The next one ends the effect by its
        // own key and still returns true; neither may leave anything alive.
        Build(Looping, change: info => info.HCreateAfterFun = (_, _) => false);
        Build(Looping, change: info => info.HCreateAfterFun = (_, key) => { ParticleManager.RemoveElem(key); return true; });
        Assert.Equal(0, LiveEffects.Count);

        // A life of 0.01 s is shorter than a frame, so Follow runs within the next pass. It sees
        // the key assigned to other below, because it captures the variable and not its value.
        Build(Looping, change: info => (info.FlifeTime, info.OnOverFun) = (0.01f, Follow));
        other = Build(Looping);
        Frame();
        // Follow removes one effect and builds another while the pass is under way; the new one
        // must live through this frame and end only in the next.
        Assert.Equal((true, 1), (ParticleManager.IsElemPlaying(next), LiveEffects.Count));

        Frame();
        Assert.Equal(0, LiveEffects.Count);

        void Follow()
        {
            ParticleManager.RemoveElem(other);
            next = Build(Looping, change: info => info.FlifeTime = 0.01f);
        }
    }

    [Fact]
    public void A_trail_outlives_its_owner_until_its_last_particle_and_emits_again_in_its_next_life()
    {
        _ = Battle;
        var owner = new Node("Owner");
        var key = Build(Looping, change: info => (info.Ower, info.IsDisWithParent, info.IsRecycleZeroParticle) = (owner, true, true));
        var trail = ParticleManager.ThisTransform(key);
        Run(0.3f);

        // With its owner inactive the effect emits no more, but it is over only when the last
        // particle has died.
        owner.Active = false;
        Frame(3);
        Assert.True(ParticleManager.IsElemPlaying(key));
        Run(0.7f);
        Assert.False(ParticleManager.IsElemPlaying(key));

        key = Build(Looping);
        Frame(3);
        // The pool hands out the same player again, and the stop of its former life must not keep
        // it from emitting.
        Assert.True(ParticleManager.ThisTransform(key) == trail && Particles(key) > 0);
    }

    [Fact]
    public void An_effect_that_somebody_destroys_is_over()
    {
        var key = Build(Looping);
        // The node is destroyed behind the manager's back, and the next frame has to drop the
        // effect from the live ones.
        ParticleManager.ThisTransform(key)!.DestroyNow();
        Frame();
        Assert.Equal(0, LiveEffects.Count);
    }

    [Fact]
    public void An_endless_effect_stays_on_the_body_and_does_not_reach_the_next_life()
    {
        var unit = Quiet(0, Pikeman, 0, 4);
        // No life time is given here, so only the release of the body ends this effect. The other
        // one has 60 s and outlasts the body.
        var endless = Build(Looping, unit, info => (info.ESingPlace, info.BIsAssType) = (SING_PLACE_HEAD, ASS_OBJ_TYPE_ALLWAY));
        var timed = Build(Looping, unit, info => (info.FlifeTime, info.BIsAssType) = (60, ASS_OBJ_TYPE_NO_ALLWAY));
        Hit(unit, 1000);
        Run(1);
        Assert.True(ParticleManager.IsElemPlaying(endless));

        Until(() => unit.Unit is null, "the release of the body", 10);
        Frame(2);

        Assert.False(ParticleManager.IsElemPlaying(endless));
        // The timed effect has lost the body it followed and stays where the pikeman stood.
        AssertAt(0, 4, ParticleManager.ThisTransform(timed)!.Position);
    }

    [Fact]
    public void The_effect_of_a_clip_ends_with_it()
    {
        var unit = Quiet(0, Pikeman, 0, 4);
        // CreateFunParam names the clip the effect belongs to. The unit stands idle, so the effect
        // for "Attack" is over after one frame.
        var idle = Build(Looping, unit, info => (info.IsAnimEffect, info.CreateFunParam) = (true, "Idle"));
        var attack = Build(Looping, unit, info => (info.IsAnimEffect, info.CreateFunParam) = (true, "Attack"));
        Frame();
        Assert.Equal((true, false), (ParticleManager.IsElemPlaying(idle), ParticleManager.IsElemPlaying(attack)));
    }

    [Fact]
    public void A_cap_holds_under_fire_and_lets_new_effects_through_afterwards()
    {
        Load("Muzzle_Puff");
        var unit = Quiet(0, Pikeman, 0, 4);
        ParticleManager.InitAddLimit("Muzzle_Puff", 9);
        // Upper and lower case do not matter in the name, and the later cap replaces the earlier
        // one: 2 holds, not 9.
        ParticleManager.InitAddLimit("MUZZLE_puff", 2);
        var most = 0;
        for (var hit = 0; hit < 20; hit++)
        {
            // This call both asks and counts, so an effect has to be built after each true, or the
            // count would stay taken.
            if (ParticleManager.AddHitEffect("Muzzle_Puff", unit.UnitId))
                Build("muzzle_puff", unit, info => info.IsHitEffect = true);

            most = Math.Max(most, Showing("Muzzle_Puff"));
            Frame();
        }

        Run(1);

        Assert.Equal(2, most);
        // Two requests pass and the third is refused, which shows that the effects ended above
        // have given back their counts.
        Assert.Equal([true, true, false], Enumerable.Range(0, 3).Select(_ => ParticleManager.AddHitEffect("Muzzle_Puff", unit.UnitId)));
    }

    [Fact]
    public void A_missing_effect_costs_one_line_gives_its_count_back_and_takes_no_key()
    {
        var first = Build(Short);
        // With a cap of 1, the second round of the loop would be refused if the failed build kept
        // its count.
        ParticleManager.InitAddLimit("Nothing", 1);
        for (var hit = 0; hit < 3; hit++)
        {
            Assert.True(ParticleManager.AddHitEffect("Nothing", 7));
            var info = SParticleInfo.Create();
            (info.ParticleObjName, info.IsHitEffect, info.OwerUnitId) = ("Nothing", true, 7);
            ParticleManager.BuildParticle(info);
            Frame(5);
        }

        ExpectError("Load prefab failed, asset name: nothing");
        // Three failed builds may leave one error in all, the one expected above.
        Assert.Empty(Headless.Errors);
        Assert.True(ParticleManager.AddHitEffect("Nothing", 7));
        // The failed builds used up no keys, so the next effect comes directly after the first.
        Assert.Equal(first + 1, Build(Short));
    }

    [Fact]
    public void A_request_that_its_projectile_has_outrun_is_refused()
    {
        _ = Battle;
        var bullet = new Node("Bullet") { Active = false }.Add<AirBullet>();
        // The projectile's count is 5 while the request below was made for 4, and this mismatch is
        // the reason for the refusal.
        bullet.m_Count = 5;
        ParticleManager.InitAddLimit(Looping, 1);
        ParticleManager.AddHitEffect(Looping, 7);
        Frame(5);
        var before = HandedOut;

        var key = Build(Looping, change: info =>
            (info.OwnerAirBullet, info.AirBulletCount, info.IsHitEffect, info.OwerUnitId) = (bullet, 4, true, 7));

        ExpectError("\"Dust(Clone)\"不释放。[5/4/");
        // A refusal returns key 0, hands nothing out and frees the only place under the cap, so
        // the next request passes.
        Assert.Equal((0u, before, true), (key, HandedOut, ParticleManager.AddHitEffect(Looping, 7)));
    }

    // The pikeman is 1.4 m high and looks along z; the offset is 1 m to his right.
    [Theory]
    [InlineData(SING_PLACE_SOLE_CENTER, ASS_OBJ_TYPE_NONE, 1, 0, false)]
    [InlineData(SING_PLACE_SOLE_CENTER, ASS_OBJ_TYPE_ALLWAY, 1, 0, true)]
    [InlineData(SING_PLACE_SOLE_CENTER_UP, ASS_OBJ_TYPE_NO_ALLWAY, 1, 0.14f, true)]
    [InlineData(SING_PLACE_OVERHEAD, ASS_OBJ_TYPE_ALLWAY, 1, 2.2f, true)]
    [InlineData(SING_PLACE_BODY_POS_MAX_NUM, ASS_OBJ_TYPE_ALLWAY, 1, 0, false)]
    [InlineData(SING_PLACE_HEAD, ASS_OBJ_TYPE_ALLWAY, 2, 1, true)]
    [InlineData(SING_PLACE_HEAD, ASS_OBJ_TYPE_NO_ALLWAY, 1, 1, true)]
    [InlineData(SING_PLACE_HEAD, ASS_OBJ_TYPE_BIRTH, 1, 1, false)]
    [InlineData(SING_PLACE_HIT_POS_CALC, ASS_OBJ_TYPE_NO_ALLWAY, 1, 1, false)]
    public void An_effect_sits_at_its_place_and_follows_by_its_type(
        ENUM_SING_PLACE place, ENUM_ASS_OBJ_TYPE type, float right, float up, bool follows)
    {
        var unit = Quiet(1, Pikeman, 0, 0);
        // Without a rotation the unit's right is the x axis of the world, so the expected places
        // can be written in world axes.
        unit.Node.Rotation = Quaternion.Identity;
        // All bones become one node 1 m above the ground, which gives the places that hang on
        // bones a known height.
        Array.Fill(unit._bonesList, new Node("Bone", unit.Node) { LocalPosition = Vector3.UnitY });

        var key = Build(Looping, unit, info =>
            (info.ESingPlace, info.BIsAssType, info.PosOffset, info.IsHitEffect) = (place, type, Vector3.UnitX, true));
        var effect = ParticleManager.ThisTransform(key)!;
        AssertNear(new(right, up, 0), effect.Position);

        // The unit moves 3 m along z: an effect that follows is found at z = 3, the others stay at
        // 0.
        unit.Position = new Vector3(0, 0, 3);
        Frame(3);
        AssertNear(new(right, up, follows ? 3 : 0), effect.Position);
    }

    [Fact]
    public void A_ball_strikes_its_sparks_where_it_enters_the_foe()
    {
        Load(Short);
        var bear = Quiet(1, Bear, 0, -2);
        var tank = Quiet(0, Tank, 0, 3);
        // The two stand 5 m apart, so a range of 8 lets the tank fire without walking.
        tank.AttributeBasic.SearchRange = 8;

        Until(() => Showing(Short) > 0, "a hit", 10);

        // The bear is 0.7 m thick around his middle.
        var spark = Pointer.Shown(Short)!.Position;
        // The tank stands at the greater z, so the spark has to lie on that side of the bear, near
        // his surface and not at his centre.
        Assert.InRange(spark.Z - bear.Position.Z, 0.4f, 0.75f);
    }

    [Fact]
    public void The_pass_over_300_effects_allocates_nothing_and_they_are_one_draw()
    {
        var unit = Quiet(0, Pikeman, 0, 4);
        // Counted with the unit already standing, so that only the effects can add to it.
        var draws = Front.Gpu.Last!.Passes[0].ItemCount;
        for (var i = 0; i < 300; i++)
            Build(i % 2 == 0 ? Looping : "Embers", unit, info => (info.BIsAssType, info.FlifeTime) = (ASS_OBJ_TYPE_NO_ALLWAY, 60));

        // The first frames may allocate while lists and buffers grow; the measurement starts after
        // them.
        Frame(20);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++)
            ParticleManager.LateUpdate();

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        Assert.Equal((300, draws + 1), (LiveEffects.Count, Front.Gpu.Last!.Passes[0].ItemCount));
    }

    [Fact]
    public void When_all_have_fallen_every_effect_and_hud_is_back()
    {
        Battle.Step(5);
        var before = (HandedOut, NewPool.HUD!.ActiveCount);
        // One unit of each kind stands on either side, at x from -8 to 8 in steps of 2 and at z =
        // 3 or -3.
        int[] kinds = [Archer, Lancer, Tank, Bear, Fox, 104, 107, 112, 134];
        var ids = new List<(int Side, int Id)>();
        for (var i = 0; i < kinds.Length; i++)
        {
            for (var side = 0; side < 2; side++)
                ids.Add((side, Battle.Add(side, kinds[i], 2 * i - 8, 3 - 6 * side)));
        }

        // The agents are looked up before the fight, so they are still at hand for the killing
        // below.
        var units = ids.ConvertAll(unit => Battle.AgentOf(unit.Side, unit.Id));
        Run(3);
        for (var skill = 141; skill <= 145; skill++)
            Battle.Cast(0, skill, 0, 0);

        Run(2);
        // Makes sure that effects were alive at all; without this the final zero would prove
        // nothing.
        Assert.True(LiveEffects.Count > 5);
        // Only living units are killed, and the second round takes those that are alive after the
        // first.
        for (var round = 0; round < 2; round++)
        {
            units.FindAll(unit => unit.IsAlive).ForEach(unit => unit.OnDeath(DeathType.Default, -1, -1));
            Run(6);
        }

        Assert.Equal((0, before), (LiveEffects.Count, (HandedOut, NewPool.HUD.ActiveCount)));
        Assert.Null(RootUIHUD.go!.GetBelow<UIFollowTarget>());
    }

    [Fact]
    public void Scripts_build_and_end_effects()
    {
        Build(Looping);
        // The script learns the key only from the callback, which writes it to the local declared
        // beside info; until then it is nil.
        var isOver = Lua("""
            local info, key = SParticleInfo.Create()
            info.ParticleObjName = 'Dust'
            info.Inipos = Vector3(1, 0, 2)
            info.HCreateAfterFun = function(_, given) key = given return true end
            ParticleManager.BuildParticle(info)
            assert(ParticleManager.ThisTransform(key).Position.Z == 2)
            ParticleManager.RemoveElem(key)
            return not ParticleManager.IsElemPlaying(key)
            """);
        Assert.True(isOver.ToBoolean());
    }

    /// <summary>
    /// Adds up the particles of all emitters below the effect's node; a key without a node gives 0.
    /// </summary>
    private static int Particles(uint key)
    {
        var emitters = new List<Emitter>();
        ParticleManager.ThisTransform(key)?.GetAllBelow(emitters);
        return emitters.Sum(emitter => emitter.Count);
    }
}
