/*
 * Shoots projectiles at standing dummies and checks their flight, hits, lifetime and return to the
 * pool. Bullet turns a type and some JSON fields into a named definition; Load puts it into a slot
 * where it waits for Fire, while Shoot sends it off at once. StepsOf then steps until the bullet
 * has ended and gives the number of steps. Most dummies have 1000 HP and most hits take 100. An
 * attacker's beBulletUsedConut and the pool's ActiveCount must be back at zero when nothing is in
 * flight.
 */
namespace Whole.Tests;

/// <summary>Every type of projectile, shot from (0, 0) along +z. A step is 33 ms.</summary>
public sealed class BulletTests : ShootingRange
{
    private const string Sphere = """ "HitType": "BULLET_HIT_TYPE_SPHERE", "Radius": 0.3 """;
    /// <summary>
    /// Places the projectile at its target, so a shot with this field and no target cannot be
    /// placed.
    /// </summary>
    private const string AtDestination = """ "BlastOffPoint": "BULLET_BLAST_OFF_POINT_DEST" """;

    [Theory]
    [InlineData("melee", 900, 1000)]
    [InlineData("arrow", 900, 1000)]
    [InlineData("note", 1000, 900)]
    [InlineData("ball", 900, 900)]
    public void Only_real_projectiles_hit_whoever_stands_in_the_way(string bullet, float targetHp, float bystanderHp)
    {
        // All four stand on one line. The note is stopped by the bystander, the ball goes through
        // to the target, and melee and arrow reach the target alone; the friend is spared in each
        // case.
        var attacker = Stand(0, 0, 0);
        var friend = Stand(0, 0, 1.5f);
        var bystander = Stand(1, 0, 3);
        var target = Stand(1, 0, 6);

        StepsOf(Shoot(attacker, target, bullet));

        Assert.Equal((targetHp, bystanderHp, 1000), (target.HP, bystander.HP, friend.HP));
        Assert.Equal(0, attacker.beBulletUsedConut);
    }

    [Fact]
    public void A_blast_hurts_whom_an_earlier_stone_has_hit()
    {
        var shooter = Stand(0, 0, -4);
        var (first, second) = (Stand(1, 0, 0), Stand(1, 0.8f, 0));
        Shoot(shooter, first, "stone");
        Run(2);

        // Read after the first stone, so only the second one's blast counts. A list of hit units
        // carried over from the first stone would leave the difference at zero.
        var before = first.HP;
        Shoot(shooter, second, "stone");
        Run(2);
        Assert.Equal(before - 100, first.HP);
    }

    [Fact]
    public void A_ball_pierces_three_and_no_fourth()
    {
        var attacker = Stand(0, 0, 0);
        var row = ((float[])[2, 3.5f, 5, 6.5f]).Select(z => Stand(1, 0, z)).ToArray();

        StepsOf(Shoot(attacker, row[0], "ball"));

        // The ball spends its hits from near to far, so the unit at 6.5 is the one left whole.
        Assert.Equal([900, 900, 900, 1000], row.Select(unit => unit.HP));
    }

    [Fact]
    public void A_real_bullet_flies_level_at_its_angle_until_its_range_is_passed()
    {
        var attacker = Stand(0, 0, 0);
        var bullet = Shoot(attacker, null, Bullet("GENUINE", """ "Speed": 10, "Range": 5, "Angle": [0, 30, 0] """));
        var start = bullet.GetPos();

        Frame(10);

        // Ten steps of 0.33 make 3.3 units: 3.3 × sin 30° = 1.65 along x and 3.3 × cos 30° = 2.858
        // along z.
        AssertNear(start + new Vector3(1.65f, 0, 2.858f), bullet.GetPos());
        Assert.Equal(6, StepsOf(bullet)); // 16 × 0.33 > 5
    }

    [Theory]
    [InlineData("PARABOLA", 4, 4)]
    [InlineData("BEELINE", 0, 4)]
    [InlineData("SLIDE", 0, 0)]
    public void Half_way_it_is_where_its_flight_mode_says(string mode, float height, float way)
    {
        // The speed gives 0.4 units a step, so ten steps are half of the range of 8. The height of
        // the parabola there is 0.5 × 8 = 4.
        var fields = $""" "FlightMode": "BULLET_FLIGHT_MODE_{mode}", "ParabolaParam": 0.5, "Range": 8, "Speed": 12.1212 """;
        var bullet = Shoot(Stand(0, 0, 0), null, Bullet("GENUINE", fields));
        var start = bullet.GetPos();

        Frame(10);

        AssertNear(start + new Vector3(0, height, way), bullet.GetPos());
        // Twenty steps come to just under 8, so the range is passed with the 21st, 11 after the
        // check above. SLIDE stays in place but ends after the same time.
        Assert.Equal(11, StepsOf(bullet));
    }

    [Theory]
    [InlineData(4)]
    [InlineData(7)]
    [InlineData(10)]
    public void A_stone_comes_down_on_its_target_and_its_blast_hits_the_others(float distance)
    {
        var attacker = Stand(0, 0, 0);
        var target = Stand(1, 0, distance);
        var neighbour = Stand(1, 1, distance);
        var stone = Shoot(attacker, target, "stone");

        Until(() => target.HP < 1000, "the hit", 1.2f);
        // At the moment of the hit the stone must be near its target, so it may neither strike
        // from afar nor fly past.
        Assert.True(Vector3.Distance(stone.GetPos(), target.HitPosObj!.Position) < 1.5f);
        Run(0.5f);

        // The target loses 100 once: the blast must not add to the direct hit.
        Assert.Equal((900, 900), (target.HP, neighbour.HP));
    }

    [Fact]
    public void A_note_follows_a_target_that_steps_aside()
    {
        var target = Stand(1, 0, 6);
        var note = Shoot(Stand(0, 0, 0), target, "note");

        Frame(10);
        // Moved while the note is under way, so a course fixed at the start would miss by 3 units.
        target.Position = new Vector3(3, 0, 6);
        StepsOf(note);

        Assert.Equal(900, target.HP);
    }

    [Fact]
    public void An_arrow_whose_target_has_died_ends_where_it_was_aimed()
    {
        var target = Stand(1, 0, 6);
        var arrow = Shoot(Stand(0, 0, 0), target, "arrow");

        Kill(target);

        Assert.InRange(StepsOf(arrow), 10, 13); // its range would take 25
    }

    [Fact]
    public void A_fake_bullet_that_falls_short_hits_all_the_same()
    {
        var target = Stand(1, 0, 9);

        // The range ends 7 units short of the target. The hit of this type belongs to the target
        // it was given and does not depend on contact.
        StepsOf(Shoot(Stand(0, 0, 0), target, Bullet("FAKE", """ "Speed": 10, "Range": 2 """)));

        Assert.Equal(900, target.HP);
    }

    [Theory]
    [InlineData(""" "Duration": 2, "AttackFrameGap": 0.5 """, 61, 4)]
    [InlineData(""" "Duration": 2, "RepetitiousHit": false """, 61, 1)]
    [InlineData(""" "Duration": 0.5, "AttackFrameGap": 0.01 """, 16, 4)] // the gap is 0.1 at least
    [InlineData(""" "Duration": 2, "KillAfterDoAttack": true """, 2, 1)]
    public void A_trap_lasts_its_time_and_hits_at_its_pace(string fields, int steps, int hits)
    {
        var target = Stand(1, 0, 5);

        // HitNum is far above the expected hits, so duration and gap set their number and not this
        // limit.
        var trap = Shoot(Stand(0, 0, 0), target, Bullet("TRAP", $"""{AtDestination}, "HitNum": 99, {fields}"""));

        AssertNear(new Vector3(0, 0.52f, 5), trap.GetPos());
        // The steps are the duration divided by 33 ms and rounded up: 2 / 0.033 = 60.6 gives 61,
        // and 0.5 / 0.033 = 15.2 gives 16.
        Assert.Equal((steps, 1000 - 100 * hits), (StepsOf(trap), (int)target.HP));
    }

    [Fact]
    public void A_lasting_trap_hits_the_new_unit_in_an_object_that_it_has_hit_before()
    {
        var target = Stand(1, 0, 5);
        Shoot(Stand(0, 0, 0), target, Bullet("TRAP", $"""{AtDestination}, "HitNum": 9, "Duration": 30, "RepetitiousHit": false"""));
        Frame(2);

        // The trap may hit each unit once, yet the new one has to lose 100 too. The trap's memory
        // therefore has to tell units apart and not the pooled objects.
        Recycle(target, 1, 0, 5);

        Assert.Equal(900, target.HP);
    }

    [Theory]
    [InlineData(""" "IsEnemy": true """, "foe beast")]
    [InlineData(""" "IsAtkMonster": false """, "foe")]
    [InlineData(""" "IsAtkHuman": false """, "beast")]
    [InlineData(""" "IsEnemy": false, "IsFriend": true """, "self friend")]
    [InlineData(""" "IsEnemy": false, "IsSelf": true """, "self")]
    [InlineData(""" "IsEnemy": false, "IsNeutral": true """, "")]
    public void An_area_hits_the_sides_and_kinds_that_it_is_meant_for(string fields, string expected)
    {
        // Everyone is within 2 units of the shooter and the area reaches 3 to each side, so only
        // the filters decide who is hit. The expected names follow the order of these entries.
        var units = new Dictionary<string, Agent>
        {
            ["self"] = Stand(0, 0, 0),
            ["friend"] = Stand(0, 2, 0),
            ["foe"] = Stand(1, -2, 0),
            ["beast"] = Stand(1, 0, 2, Npc(("BigType", 2))),
            ["ghost"] = Stand(1, 0, -2),
        };
        // With this state the ghost is passed over in all cases, even where foes are meant.
        units["ghost"].AddState(State("507:1"));

        StepsOf(Shoot(units["self"], null, Bullet("TRAP", $""" "ColliderSize": [6, 1, 6], "HitNum": 9, "Duration": 0.2, {fields}""")));

        Assert.Equal(expected, string.Join(' ', units.Where(unit => unit.Value.HP < 1000).Select(unit => unit.Key)));
    }

    [Fact]
    public void A_burn_does_not_walk_along_with_the_next_life_of_its_target()
    {
        var (attacker, target) = (Stand(0, 0, 0), Stand(1, 0, 4));
        var burn = Bullet("FOLLOW", """ "BlastOffPoint": "BULLET_BLAST_OFF_POINT_DEST", "Duration": 5, "HitNum": 9 """);
        var shot = Load(attacker, target, burn);
        var bullet = shot.BulletObj!;

        // The target's object gets its next life between loading and firing. The waiting burn must
        // then end by itself, without a hit, and give back its count.
        Recycle(target, 1, 0, 4);
        shot.Fire();
        Frame(3);

        Assert.Equal((true, 1000, 0), (bullet.Released, target.HP, attacker.beBulletUsedConut));
    }

    [Theory]
    [InlineData("DIRECTTISSIMA", "")]
    [InlineData("DIRECTTISSIMA", AtDestination)]
    [InlineData("TRAP", AtDestination)]
    [InlineData("GENUINE", """ "Speed": 15, "Range": 20 """)]
    public void A_shot_that_waited_does_not_strike_the_next_life_of_its_target_far_away(string type, string fields)
    {
        var (attacker, target) = (Stand(0, 0, 0), Stand(1, 0, 2));
        var shot = Load(attacker, target, Bullet(type, fields));
        var bullet = shot.BulletObj!;

        // The same object is now another unit at (6, -12). A shot that went by the object alone
        // would still find it there.
        Recycle(target, 1, 6, -12);
        shot.Fire();
        StepsOf(bullet);

        Assert.Equal((1000, 1000), (target.HP, attacker.HP));
    }

    [Fact]
    public void A_sapper_blows_himself_up_and_leaves_burns_that_walk_along()
    {
        var victim = Stand(1, 0, 0);
        var sapper = Battle.Spawn(0, Card(107, attack: 130), 0, 2);

        Until(() => victim.HP < 1000, "the keg", 8);
        Assert.False(sapper.IsAlive);
        // Far from where the keg burst, so the burns can hurt him only if they move with him.
        victim.Position = new Vector3(5, 0, -5);
        Run(4);

        // 130 from the keg and three burns of 20 leave 810.
        Assert.Equal(1000 - 130 - 3 * 20, victim.HP);
        Until(() => sapper.Unit is null, "his body to leave", 3);
    }

    [Fact]
    public void One_that_follows_keeps_the_heading_of_its_unit_and_ends_with_it()
    {
        var attacker = Stand(0, 4, 4);
        var bullet = Shoot(attacker, Stand(1, -4, 0), Bullet("FOLLOW", """ "Duration": 9 """));
        // The target lies behind and to the side, so a heading towards it would fail here; the
        // attacker's own is +z.
        Assert.True(bullet.GetDir().Z > 0.95f);

        attacker.Position = new Vector3(-3, 0, 8);
        // No frame passes between the move and this check, so the bullet has to hang on its unit
        // and not catch up step by step.
        Assert.True(Mathfx.Distance(attacker.Position, bullet.GetPos()) < 0.1f);

        Kill(attacker);
        Assert.Equal(1, StepsOf(bullet));
        Assert.Null(bullet.Node.Parent);
    }

    [Fact]
    public void The_top_runs_on_and_topples_where_it_ends()
    {
        // Both stand 1.8 beside the path, one at its start and one near its end, so only the
        // toppling can reach either.
        var atTheEnd = Stand(1, 1.8f, 8);
        var atTheStart = Stand(1, 1.8f, 0);

        StepsOf(Shoot(Stand(0, 0, 0), null, "top", 20));
        Frame(3);

        Assert.Equal((true, false), (atTheEnd.IsHaveState(21), atTheStart.IsHaveState(21)));
    }

    [Fact]
    public void What_a_hit_lets_loose_spares_that_unit_also_when_its_template_comes_late()
    {
        var attacker = Stand(0, 0, 0);
        var target = Stand(1, 0, 3);
        var neighbour = Stand(1, 1, 3);
        var blow = Shoot(attacker, target, "slam");
        // Forgotten after the blow is loaded, so the blow itself works and only the ring that it
        // lets loose has to wait.
        ForgetTemplate("Bullet_Sphere");

        StepsOf(blow);
        Until(() => neighbour.HP < 1000, "the ring", 5);

        // The blow took 100 from the target and the ring 100 from the neighbour; 800 for the
        // target would mean that the ring forgot whom to spare.
        Assert.Equal((900, 900), (target.HP, neighbour.HP));
    }

    [Fact]
    public void One_that_only_its_script_moves_ends_with_its_target()
    {
        var attacker = Stand(0, 0, 0);
        var target = Stand(1, 0, 5);
        var bullet = Shoot(attacker, target, Bullet("SELF_FAKE", """ "Speed": 10, "Range": 8 """));
        var start = bullet.GetPos();

        Run(2);
        // Speed and range are set, yet without a script nothing moves it in two seconds.
        Assert.Equal(start, bullet.GetPos());
        Kill(target);

        Assert.Equal(1, StepsOf(bullet));
    }

    [Theory]
    [InlineData("SELF", 0, 0, 2, 100)] // its own axes: ahead is +x
    [InlineData("WORLD", 2, 0, 0, 10)]
    public void Offset_and_turn_count_in_its_own_axes_or_in_the_worlds(string axes, float x, float y, float z, float yaw)
    {
        var attacker = Stand(0, 0, 0);
        // Turned by 90°, so that the attacker's own ahead is +x and the two kinds of axes give
        // different results.
        attacker.Rotation = Quaternion.CreateFromYawPitchRoll(MathF.PI / 2, 0, 0);
        var fields = $"""
            {Sphere}, "Range": 9, "BlastOffPointOffset": [{x}, {y}, {z}], "OffsetBySelf": "POS_BY_{axes}_IS",
            "SelfDir": [0, 10, 0], "SelfDirBySelf": "POS_BY_{axes}_IS"
            """;

        var bullet = Shoot(attacker, null, Bullet("GENUINE", fields));

        // Two ahead in its own axes and two along x in the world are the same spot here. The turn
        // of 10° is added to the 90° of the attacker in the first case and stands alone in the
        // second.
        Assert.True(Mathfx.Distance(new Vector3(2, 0, 0), bullet.GetPos()) < 0.05f);
        Assert.Equal(yaw, bullet.Node.Angles.Y, 0.5f);
    }

    [Theory]
    [InlineData("FAKE", "")] // without a target
    [InlineData("GENUINE", AtDestination)]
    [InlineData("TRAP", AtDestination)]
    [InlineData("FOLLOW", AtDestination)]
    [InlineData("TRAP", """ "HitType": "BULLET_HIT_TYPE_BOWED" """)]
    public void One_that_cannot_be_placed_leaves_nothing_behind(string type, string fields)
    {
        var attacker = Stand(0, 0, 0);

        var shot = Load(attacker, null, Bullet(type, fields));

        // The slot itself remains, but without a bullet; a count left behind would keep the
        // attacker's body waiting.
        Assert.Equal((null, 0, 0), (shot.BulletObj, attacker.beBulletUsedConut, NewPool.Bullet!.ActiveCount));
    }

    [Fact]
    public void One_without_its_row_ends_at_once_and_does_not_count()
    {
        var attacker = Stand(0, 0, 0);
        var target = Stand(1, 0, 2);

        Assert.Equal(1, StepsOf(Shoot(attacker, target, "melee", state: 777)));
        Assert.Equal((0, 1000), (attacker.beBulletUsedConut, target.HP));
    }

    [Fact]
    public void It_is_unseen_and_harmless_until_it_is_fired_in_every_life()
    {
        var attacker = Stand(0, 0, 0);
        var target = Stand(1, 0, 1);
        var nodes = new HashSet<Node>();

        // Enough lives for pooled nodes to come round again, so a mesh left visible by the last
        // life would show.
        for (var life = 1; life <= 25; life++)
        {
            target.HP = 1000;
            var shot = Load(attacker, target, "arrow");
            var arrow = shot.BulletObj!;
            var mesh = arrow.Node.GetBelow<SkinDrawable>()!;
            nodes.Add(arrow.Node);
            Frame(3);
            Assert.Equal((false, 1000), (mesh.IsRunning, target.HP));

            shot.Fire();
            Assert.True(mesh.IsRunning);
            StepsOf(arrow);
            Assert.Equal(900, target.HP);
        }

        // Fewer nodes than lives proves that some were reused, without which the loop would test
        // new arrows only.
        Assert.True(nodes.Count < 25);
    }

    [Fact]
    public void A_pause_holds_it_and_the_end_of_the_battle_takes_it_away()
    {
        var target = Stand(1, 0, 8);
        var arrow = Shoot(Stand(0, 0, 0), target, "arrow");
        var released = 0;
        arrow.m_cReleaseEvent += _ => released++;
        var start = arrow.GetPos();

        // Time stands still while frames go on. The scale is static, so it must be back at 1
        // before the test ends.
        TsTime.timeScale = 0;
        Frame(20);
        Assert.Equal(start, arrow.GetPos());

        TsTime.timeScale = 1;
        Battle.Room.EndCombat();
        Frame();
        // The end of the battle has released the arrow already; this second call must not raise
        // the event again.
        arrow.Release();

        Assert.Equal((1, 1000), (released, target.HP));
    }

    [Theory]
    [InlineData(TestBattle.AgainstComputer, 1, 1)]
    [InlineData(TestBattle.TwoPlayers, 0, 1)]
    [InlineData(TestBattle.TwoPlayers, 1, 0)] // the other client asks
    public void A_summoning_shot_asks_the_server_once(int stage, int player, int expected)
    {
        // The stage decides who plays, so this battle takes the place of the prepared one before
        // any unit stands.
        Battle = TestBattle.Start(stage: stage);
        var caller = Stand(player, 2, -3);
        caller.Rotation = Quaternion.CreateFromYawPitchRoll(-MathF.PI / 2, 0, 0);

        StepsOf(Shoot(caller, null, "call", 1106));

        var calls = Battle.Sent.Where(message => message.Id == 10006).ToList();
        // Against the computer this client also asks for player 1, as nobody else would. With two
        // players it asks for player 0 only, or the server would be asked twice.
        Assert.Equal(expected, calls.Count);
        foreach (var call in calls.Select(message => CallUnit.Read(ByteBuffer.CreateByteBuffer(message.Body))))
        {
            Assert.Equal((player, caller.UnitId, 101, 1106), (call.Player, call.Unit, call.SubSkill, call.State));
            // X, yaw and Z are packed into one vector to compare them together; the turn of -90°
            // is sent as 270°.
            AssertNear(new Vector3(2, 270, -3), new Vector3(call.X, call.Yaw, call.Z));
        }
    }

    [Fact]
    public void A_script_follows_the_whole_life_of_its_projectile()
    {
        // Each function notes only its first call, with a "?" if the bullet has no attacker yet,
        // as in Start. Each also sets the radius to 0.4, which the last check uses.
        Own.Script("Game.Bullet.probe", """
            G.calls = ''
            local seen = {}
            for _, name in ipairs { 'Start', 'OnInitAfter', 'Update', 'AfterHitUnit', 'FixedUpdate', 'HitUnit', 'OnTriggerEnter',
                'OnTriggerStay', 'OnTriggerExit', 'OnCollisionEnter', 'OnCollisionStay', 'OnCollisionExit' } do
              _ENV[name] = function(bullet, argument)
                if seen[name] then return end
                seen[name] = true
                G.calls = G.calls .. name .. (bullet.Attacker and '' or '?') .. (name == 'HitUnit' and argument or '') .. ' '
                bullet.sBulletLib.Radius = 0.4
              end
            end
            """);
        var name = Bullet("GENUINE", $"""{Sphere}, "Speed": 5, "Range": 5, "IsEnemy": false, "ScriptFile": "probe" """);
        var attacker = Stand(0, 0, 0);
        var bullet = Shoot(attacker, null, name);

        Run(0.5f);
        // As a solid body instead of a trigger the bullet gets the collision calls. The wall is
        // put around it for these and then moved away, which brings the exit.
        bullet.Node.Get<Volume>()!.IsTrigger = false;
        var wall = new Node("Wall").Add<SphereVolume>();
        wall.Radius = 5;
        Run(0.1f);
        wall.Node.Position = new Vector3(0, -50, 0);
        Run(0.1f);
        wall.Node.DestroyNow();

        Assert.Equal(
            "Start? OnInitAfter Update AfterHitUnit FixedUpdate HitUnit9001 OnTriggerEnter OnTriggerStay OnTriggerExit "
            + "OnCollisionEnter OnCollisionStay OnCollisionExit ",
            Lua("return G.calls").Read<string>());
        // The scale is twice the script's 0.4, while the stored definition still has 0.3: a script
        // changes the copy of its own bullet only.
        Assert.Equal((0.8f, 0.3f), (bullet.Node.LocalScale.X, ResourceLoadManager.Instance.GetBullet(name)!.Radius));
    }

    [Theory]
    [InlineData("Start")]
    [InlineData("OnInitAfter")]
    [InlineData("Update")]
    [InlineData("AfterHitUnit")]
    [InlineData("HitUnit")]
    [InlineData("OnTriggerStay")]
    public void A_script_may_release_its_projectile_at_any_moment(string function)
    {
        Own.Script("Game.Bullet.quitter", $"function {function}(bullet) bullet:Release() end");
        var attacker = Stand(0, 0, 0);

        Load(attacker, null, Bullet("TRAP", """ "Duration": 9, "IsEnemy": false, "ScriptFile": "quitter" """)).Fire();
        Frame(3);

        // Zero in both shows that the early release neither leaves the bullet behind nor counts it
        // back twice.
        Assert.Equal((0, 0), (attacker.beBulletUsedConut, NewPool.Bullet!.ActiveCount));
    }

    [Theory]
    [InlineData("Start")]
    [InlineData("OnInitAfter")]
    [InlineData("HitUnit")]
    public void A_script_that_fails_costs_a_line_and_not_the_hit(string function)
    {
        Own.Script("Game.Bullet.broken", $"function {function}() error('out of order') end");
        var (attacker, target) = (Stand(0, 0, 0), Stand(1, 0, 2));

        StepsOf(Shoot(attacker, target, Bullet("DIRECTTISSIMA", """ "ScriptFile": "broken" """)));

        ExpectError("out of order");
        Assert.Equal((900, 0), (target.HP, attacker.beBulletUsedConut));
    }

    [Fact]
    public void Without_its_module_it_flies_as_a_plain_one()
    {
        var target = Stand(1, 0, 2);

        StepsOf(Shoot(Stand(0, 0, 0), target, Bullet("DIRECTTISSIMA", """ "ScriptFile": "nobody" """)));

        ExpectError("Lua module:Game.Bullet.nobody not found");
        Assert.Equal(900, target.HP);
    }

    [Fact]
    public void A_copy_of_a_definition_has_every_field_of_it()
    {
        var copy = new BulletLib();
        // The nested effect object is left out because it must be a separate copy, so it is
        // compared by content and identity below.
        var fields = typeof(BulletLib).GetFields().Where(field => field.FieldType != typeof(UnitBeHitEffect)).ToArray();
        var original = new BulletLib { UnitBeHitEffectObj = { BuildingEffctObjName = "dust" } };
        foreach (var field in fields)
        {
            // Each value has to differ from that of a new object, or a field that CloneTo forgets
            // would still compare equal. A null field gets a string, so a field of another
            // reference type needs its own arm here.
            field.SetValue(original, field.GetValue(copy) switch
            {
                bool flag => !flag,
                Vector3 => new Vector3(7),
                float => 7f,
                string or null => "seven",
                _ => (object)3,
            });
        }

        original.CloneTo(copy);

        Assert.All(fields, field => Assert.Equal(field.GetValue(original), field.GetValue(copy)));
        Assert.Equal("dust", copy.UnitBeHitEffectObj.BuildingEffctObjName);
        Assert.NotSame(original.UnitBeHitEffectObj, copy.UnitBeHitEffectObj);
    }

    /// <summary>
    /// The tolerance is far below one step of flight, 0.33 at speed 10, so being a single step off
    /// fails.
    /// </summary>
    private static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.03f, $"{actual} is not {expected}");
}
