/*
 * Plays births, deaths, corrections and reports in a running TestBattle and compares units, places
 * and message bodies. Add queues a record that a later Step carries out, while Spawn returns the
 * agent itself. RecordDestroyUnit brings a death told by the server; RequestDestroyUnit, mostly
 * called through Kill, brings one decided here. A step lasts 33 ms. Messages gather in
 * battle.Sent, so a test clears it before the act whose messages it compares. The battle numbers
 * its units from 4 on, as 1 to 3 belong to the buildings of a side.
 */
namespace Whole.Tests;

/// <summary>Births, deaths and reports, on the real stage.</summary>
public sealed class RoomUnitTests : WholeGame
{
    private const int Pikeman = 101, Captain = 103, Watchtower = 131, Palisade = 132, ToyChest = 133, Fireball = 141;

    /// <summary>
    /// Start has these loaded before the battle. Tests that need an object still on its way call
    /// TestBattle.Start without them.
    /// </summary>
    private static readonly int[] Cards = [Pikeman, Captain, Watchtower, Palisade, ToyChest, Fireball];

    /// <summary>
    /// Unit 9 is born on the first step and unit 7 on the third; the second record for 9 is
    /// dropped, so it remains a Palisade. Unit 5 is due on the first step too, but its 500 ms take
    /// 16 steps more: it is missing after 15 and there after 18.
    /// </summary>
    [Fact]
    public void Units_are_born_on_their_frame_once_and_listed_by_id()
    {
        using var battle = Start();
        var player = battle.LocalPlayer;
        var frame = battle.Room.mFrameCount;
        Announce(id: 7, frame + 3);
        Announce(id: 9, frame + 1);
        Announce(id: 9, frame + 2, row: Pikeman);
        Announce(id: 5, frame + 1, delay: 500);
        Announce(id: 2, 40000); // beyond 16 bits: at once

        // The elements are evaluated from left to right, and each call moves the battle on, so
        // their order is the order in time.
        Assert.Equal(["2 9", "2 9", "2 7 9"], [IdsAfter(1), IdsAfter(1), IdsAfter(1)]);
        Assert.Equal(["2 7 9", "2 5 7 9"], [IdsAfter(12), IdsAfter(3)]);
        Assert.Equal(Palisade, player.GetUnit(9)!.Agent!.ExcelId);
        // Id 6 lies in the gap between the listed 5 and 7, where a search by order must not settle
        // for a neighbour.
        Assert.Null(player.GetUnit(6));

        void Announce(int id, int birth, int delay = 0, int row = Palisade) => battle.Add(0, row, 0, id, record =>
        {
            record.UnitId = id;
            record.BirthFrameNum = birth;
            record.DelayTime = delay;
        });

        string IdsAfter(int steps)
        {
            battle.Step(steps);
            return string.Join(' ', player.Units.Select(entry => entry.UnitId));
        }
    }

    [Fact]
    public void Bad_records_and_corrections_harm_nobody()
    {
        using var battle = Start();

        // A position that is no number is refused at once, before a step is made.
        battle.Add(0, Palisade, float.NaN, 0);
        ExpectError("not created: position");
        var unknown = battle.Add(0, 7777, 0, 0);
        battle.Step();
        ExpectError("Create unit failed, invalid excelid, 7777");
        // The unit with the unknown row stays listed after its error, so the server's order to
        // destroy it still finds it.
        Assert.True(battle.LocalPlayer.DestroyUnit(new UnitDestroyData { UnitId = unknown }));

        // Finite positions are brought back to the edge of the map, x 1e9 to 10 and z -1e9 to -25.
        // An infinite one is refused, and the unit stays where it is.
        var unit = battle.Spawn(0, Palisade, 1e9f, 3).Unit!;
        Assert.Equal((10f, 3f), (unit.Position.X, unit.Position.Z));
        unit.SetCurInfoFromGS(0, 0, new Vector3(0, 0, float.PositiveInfinity), 0, 0);
        ExpectError("not moved");
        unit.SetCurInfoFromGS(0, 0, new Vector3(1, 0, -1e9f), 0, 0);
        Assert.Equal(new Vector3(1, 0, -25), unit.Position);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, false)]
    [InlineData(1, true)]
    public void Units_face_the_enemy_and_buildings_turn_with_their_side(int localPlayer, bool isMirrored)
    {
        // Start builds the record itself, so the mirror mode is forced through the getter that the
        // room reads.
        if (isMirrored)
            Own.Run("ScriptOverrides.Set('RoomCreateData.get_IsImageMode', function() return true end)");

        using var battle = Start(localPlayer);
        // Unmirrored, player 0 stands at greater z; in the mirrored case it is player 1, who is
        // the local player there.
        var home = isMirrored ? 1 : 0; // at greater z
        var away = 1 - home;

        (int Player, int Row, float Z)[] units =
        [
            (home, Pikeman, 18), (away, Pikeman, -18),
            (home, Palisade, 8), (away, Palisade, -8),
            (home, ToyChest, 12), (away, ToyChest, -12),
        ];
        var ids = Array.ConvertAll(units, unit => battle.Add(unit.Player, unit.Row, 0, unit.Z));
        battle.Step();

        var yaws = units.Zip(ids, (unit, id) => battle.Room.GetUnit(unit.Player, id)!.Transform!.Angles.Y);
        // Adding 360 before the remainder makes -180 and 180 the same 180, and -90 becomes 270.
        // Home units look towards smaller z, away units towards greater z; the away ToyChest is
        // the exception with 270.
        Assert.Equal([180, 0, 180, 0, 180, 270], yaws.Select(yaw => (int)MathF.Round(yaw + 360) % 360));
    }

    [Fact]
    public void A_building_from_the_pool_is_turned_as_in_its_first_life()
    {
        using var battle = Start();
        var first = battle.Spawn(0, Palisade, 0, 8);
        // Read before the death, because the same node is turned again for the second life.
        var yaw = first.Node.Angles.Y;
        Kill(first);
        Until(() => first.Unit is null, "its return to the pool");

        var second = battle.Spawn(0, Palisade, 3, 8);

        Assert.Same(first, second);
        // A turn added to the one left over from the first life would give 360 in place of 180.
        Assert.Equal((180, 180), (MathF.Round(yaw), MathF.Round(second.Node.Angles.Y)));
    }

    [Fact]
    public void A_unit_whose_turn_is_no_number_stands_beside_its_creator_all_the_same()
    {
        using var battle = Start();
        var creator = battle.Spawn(0, Palisade, 0, 8);

        var agent = battle.Spawn(0, Pikeman, 4, 8, record =>
        {
            record.CreatorId = creator.UnitId;
            record.Rotation = Quaternion.CreateFromYawPitchRoll(float.NaN, 0, 0);
            record.OffsetPosition = Vector3.UnitX;
        });

        // The offset of length 1 is still applied to the record's place (4, 0, 8). Its direction
        // is left open, as the turn is no number, so only the distance is compared.
        Assert.Equal(1, Vector3.Distance(new Vector3(4, 0, 8), agent.Position), 0.2f);
    }

    [Fact]
    public void A_unit_that_lives_on_the_server_comes_with_its_state_and_follows_large_corrections_only()
    {
        using var battle = Start();
        var enemy = battle.Spawn(1, Palisade, 0, -18);

        // With bIsSyn the unit takes 700 of 2000 hit points from its record and counts as born at
        // once, with no birth to wait for.
        var agent = battle.Spawn(0, Palisade, 2, 3, record => (record.bIsSyn, record.MaxHp, record.CurHp) = (true, 2000, 700));
        Assert.Equal((700f, 2000f, true), (agent.HP, agent.AttributeEffect.MaxHealth, agent.IsBorned));
        Assert.Equal(0.02f, agent.Position.Y, 0.001f);

        // The unit stands at x 2. A correction to 3.2 is 1.2 away and ignored, and the 5 does not
        // touch its hit points, but the target named by player 1 and unit id is taken over.
        agent.Unit!.SetCurInfoFromGS(0, 5, new Vector3(3.2f, 0, 3), 1, (short)enemy.UnitId);
        Assert.Equal((700f, 2f), (agent.HP, agent.Position.X));
        Assert.Same(enemy, agent.TargetManager.DesiredTarget);

        // Now 1.3 away, which is enough to move it. The limit lies between the two distances.
        agent.Unit.SetCurInfoFromGS(0, 0, new Vector3(3.3f, 0, 3), 0, 0);
        Assert.Equal(3.3f, agent.Position.X);

        // The second target under key 50 replaces the first, and reading it takes it out, so the
        // next read gives null.
        battle.LocalPlayer.SetCacherServerTarget(50, 0, agent.UnitId);
        battle.LocalPlayer.SetCacherServerTarget(50, 1, enemy.UnitId);
        Assert.Equal([enemy, null], [battle.LocalPlayer.GetCacherTarget(50), battle.LocalPlayer.GetCacherTarget(50)]);
    }

    /// <summary>
    /// Player 0's line starts at 15 and moves towards smaller z. The enemy at z 5 does not count,
    /// the own unit at 7 pulls the line to 7, and the one at -12 only as far as the limit of -10.
    /// </summary>
    [Fact]
    public void The_front_line_jumps_forward_with_own_units_and_falls_back_slowly()
    {
        using var battle = Start(buildings: true);
        var player = battle.LocalPlayer;
        battle.Spawn(1, Palisade, 5, 5);
        var near = battle.Spawn(0, Palisade, -5, 7);
        battle.Step();
        Assert.Equal(7, player.FrontLinePosition);

        var far = battle.Spawn(0, Palisade, 0, -12);
        battle.Step();
        Assert.Equal(-10, player.FrontLinePosition);

        Kill(far);
        battle.Step(30);
        // Thirty steps are 0.99 s, and at 4 units of length a second the line gives back 3.96.
        Assert.Equal(-10 + 3.96f, player.FrontLinePosition, 0.001f);

        Kill(near);
        // Six seconds would carry the line beyond 15, so this also shows that it stops at its
        // start.
        battle.Run(6);
        Assert.Equal(15, player.FrontLinePosition, 0.001f);
    }

    [Fact]
    public void A_death_is_reported_after_its_hits_and_a_base_stays_until_the_server_says_so()
    {
        using var battle = Start(buildings: true);
        var player = battle.Room.GetPlayer(1)!;
        // Id 258 needs two bytes and appears as 02010000 in the body, which shows the byte order.
        var wall = battle.Spawn(1, Palisade, 2.5f, -2, record => record.UnitId = 258);
        // A hit still waiting to be sent. It has to go out, as 10020, before the death that it
        // caused, which is 10003.
        wall.mSyncNpcData.AddBeAttackInfo(1001, 0, 9, -90, false, 1, 258, record: true);
        battle.Sent.Clear();

        player.RequestDestroyUnit(wall.Unit, 0, 9, true, DeathType.Burn, 1001, 90);
        // For the base the request sends its messages but does not remove it. The count of 3 below
        // is the base and the two other buildings, without the wall.
        player.RequestDestroyUnit(player.GetBase(), 0, 9, false, DeathType.Default, 1001, 90);

        Assert.Equal([10020, 10003, 10003, 10012], battle.Sent.Select(message => (int)message.Id));
        // After the id come the attacker's player 0 and unit 9, then 1001, the damage 90 as a
        // float, and the place x 2.5, z -2.
        Assert.Equal("010301" + "02010000" + "00" + "09000000" + "E9030000" + "0000B442" + "00002040" + "000000C0" + "01",
            Convert.ToHexString(battle.Sent[1].Body));
        Assert.Equal((false, 3), (wall.IsAlive, player.UnitCount));

        // Unit 1 is the base. Told by the server, it is gone at once, without the wait that other
        // units have.
        player.RecordDestroyUnit(new UnitDestroyData(1, DeathType.Default));
        Assert.Null(player.GetBase());
    }

    [Fact]
    public void The_death_of_a_unit_that_a_script_has_given_away_is_reported_under_its_first_player()
    {
        using var battle = Start();
        var wall = battle.Spawn(1, Palisade, 0, 0);
        // Kill asks the agent's present Player, so the request goes to player 0, while the report
        // must still name player 1, under whom the server knows the unit.
        wall.Player = battle.LocalPlayer;
        battle.Sent.Clear();

        Kill(wall);

        Assert.Equal(1, KillUnit.Read(new ByteBuffer(battle.Sent.Single(sent => sent.Id == KillUnit.Id).Body)).Player);
        Assert.False(wall.IsAlive);
    }

    /// <summary>
    /// The last step is the first to reach the time: 24 steps are 0.792 s and 25 are 0.825 s; 30
    /// are 0.99 s and 31 are 1.023 s. No KillUnit goes back, as the server already knows of the
    /// death.
    /// </summary>
    [Theory]
    [InlineData(DeathType.Default, 25)] // 0.8 s
    [InlineData(DeathType.Blow, 31)] // 1 s
    public void A_death_that_the_server_tells_waits_a_moment(DeathType type, int steps)
    {
        using var battle = Start();
        var wall = battle.Spawn(0, Palisade, 0, 0);

        battle.LocalPlayer.RecordDestroyUnit(new UnitDestroyData(wall.UnitId, type));
        battle.Step(steps - 1);
        Assert.True(wall.IsAlive);

        battle.Step();
        Assert.False(wall.IsAlive);
        Assert.DoesNotContain(battle.Sent, message => message.Id == KillUnit.Id);
    }

    [Fact]
    public void In_a_replay_a_recorded_death_comes_at_once()
    {
        using var battle = Start();
        var wall = battle.Spawn(0, Palisade, 0, 0);

        // Only the record is made under the pretended replay. No step follows, so the unit must be
        // gone when the call returns.
        TestReplay.Pretend(true);
        battle.LocalPlayer.RecordDestroyUnit(new UnitDestroyData(wall.UnitId, DeathType.Blow));
        TestReplay.Pretend(false);

        Assert.Equal((false, 0), (wall.IsAlive, battle.LocalPlayer.UnitCount));
    }

    [Fact]
    public void A_skill_is_cast_along_the_map_by_a_unit_that_is_in_no_list()
    {
        using var battle = Start();

        battle.Cast(0, Fireball, 6, 2);
        battle.Step();

        // Without buildings the caster is the only agent in the scene, and it has to be looked up
        // there because the player's list does not hold it.
        var caster = Scenes.First<Agent>()!;
        Assert.Equal((Fireball, 4, CampType.Camp1), (caster.BirthSkill, caster.SkillUnitId, caster.Camp));
        Assert.True(Mathfx.Approx(caster.Position, new Vector3(6, 0, 2), 0.001f), $"{caster.Position}");
        // Player 0 casts from greater z, so the caster looks along -z, level with the ground.
        Assert.True(Mathfx.Approx(caster.Node.Forward, -Vector3.UnitZ, 0.001f), $"{caster.Node.Forward}");
        Assert.Equal(0, battle.LocalPlayer.UnitCount);
    }

    /// <summary>
    /// Of the six orders two count: the Palisade and the Fireball of player 0. Row 801 is a base,
    /// and player 1 is the computer.
    /// </summary>
    [Fact]
    public void The_tutorial_hears_of_what_a_human_places_but_not_of_bases_or_the_computer()
    {
        using var battle = TestBattle.Start(cards: Cards);
        var placed = 0;
        var before = GameGuideData.Instance.click3dCallBack;
        GameGuideData.Instance.click3dCallBack = () => placed++;
        for (var player = 0; player < 2; player++)
        {
            battle.Add(player, 801, 0, 20 - 40 * player);
            battle.Add(player, Palisade, 0, 10 - 20 * player);
            battle.Cast(player, Fireball, 0, 0);
        }

        battle.Step(3);
        // The callback hangs on a static instance that outlives the battle, so the former one is
        // put back.
        GameGuideData.Instance.click3dCallBack = before;

        Assert.Equal(2, placed);
    }

    [Fact]
    public void A_death_that_overtakes_the_birth_waits_for_it()
    {
        using var battle = Start();
        // No unit 50 exists yet. The death is kept until the birth two seconds later and then
        // carried out, with its usual delay, within the last four seconds.
        battle.LocalPlayer.RecordDestroyUnit(new UnitDestroyData(50, DeathType.Default));
        battle.Run(2);

        battle.Add(0, Palisade, 0, 0, record => record.UnitId = 50);
        battle.Run(4);

        Assert.Equal(0, battle.LocalPlayer.UnitCount);
    }

    /// <summary>
    /// In either order the second notice must use up what the first has left. False at the end
    /// means that no death is still stored, which could otherwise strike a later unit with the same
    /// id.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_death_that_came_here_and_by_the_server_is_done_with(bool serverIsFirst)
    {
        using var battle = Start();
        var wall = battle.Spawn(0, Palisade, 0, 0);
        var death = new UnitDestroyData(wall.UnitId, DeathType.Default);

        if (serverIsFirst)
            battle.LocalPlayer.RecordDestroyUnit(death);

        Kill(wall);
        if (!serverIsFirst)
            battle.LocalPlayer.RecordDestroyUnit(death);

        battle.Run(1);
        Assert.False(battle.LocalPlayer.ModifyPreDestroyUnit(death.UnitId));
    }

    /// <summary>
    /// Half a turn makes the offset (1, 0, 2) into (-1, 0, -2). With a living creator it is added
    /// to the record's own place (-4, 12), giving about (-5, 10); with a dying one to the creator's
    /// place (4, 6), giving about (3, 4).
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_a_dying_unit_leaves_rises_where_it_fell(bool isDying)
    {
        using var battle = Start();
        var creator = battle.Spawn(0, Palisade, 4, 6);
        if (isDying)
            battle.LocalPlayer.RecordDestroyUnit(new UnitDestroyData(creator.UnitId, DeathType.Default));

        var child = battle.Spawn(0, Pikeman, -4, 12, record =>
        {
            record.CreateType = UnitCreateData.MadeByUnit;
            record.CreatorId = creator.UnitId;
            record.Rotation = Quaternion.CreateFromYawPitchRoll(MathF.PI, 0, 0);
            record.OffsetPosition = new Vector3(1, 0, 2);
        });

        // Both are turned round, and so is the offset.
        var expected = isDying ? new Vector3(3.05f, 0, 4) : new Vector3(-4.95f, 0, 10);
        Assert.InRange(Mathfx.Distance(expected, child.Position), 0, 0.06f);
        // The recorded death is complete by the time the child stands, though its creator was
        // still dying when the record came.
        Assert.Equal(!isDying, creator.IsAlive);
    }

    [Fact]
    public void After_a_lost_connection_only_the_named_units_and_the_base_stay()
    {
        using var battle = Start(buildings: true);
        var player = battle.LocalPlayer;
        // The death is waiting when unit 3 is named as existing, and naming it must cancel the
        // death.
        player.RecordDestroyUnit(new UnitDestroyData(3, DeathType.Default));

        player.SaveExistNpc(3);
        player.RemoveDeadNpc();
        // Longer than the 0.8 s that a recorded death waits, so one still pending would show. Unit
        // 2 was not named and goes; the base stays unnamed.
        battle.Run(1.5f);

        Assert.Equal([1, 3], player.Units.Select(entry => entry.UnitId));
    }

    [Fact]
    public void The_server_only_ever_lowers_a_bases_hit_points()
    {
        using var battle = Start(buildings: true);
        var agent = battle.AgentOf(0, 1);

        // From 4000 the first value lowers the base to 3000. The higher 3500 is ignored, and so is
        // 0, which does not kill it.
        foreach (var hp in new ushort[] { 3000, 3500, 0 })
            battle.LocalPlayer.SetBaseHp(hp);

        Assert.Equal((3000f, 4000f), (agent.HP, agent.AttributeEffect.MaxHealth));

        // SetBaseDeath does bring the hit points to 0, and the place of the base can still be
        // read. For player 2, who does not exist, it is the zero vector.
        Assert.Equal(20, Lua("FunctionToLua.SetBaseDeath(0); return FunctionToLua.GetBasePosition(0).Z").Read<int>());
        Assert.Equal((0f, Vector3.Zero), (agent.HP, FunctionToLua.GetBasePosition(2)));
    }

    [Theory]
    [InlineData("after the end")]
    [InlineData("by a script")]
    public void A_handle_that_is_back_in_the_pool_is_no_longer_listed(string death)
    {
        using var battle = Start();
        var captain = battle.Spawn(0, Captain, 0, 10);
        // Taken while the agent lives, since its Unit is null once the handle is back in the pool.
        var script = captain.Unit!.Script!;
        if (death == "by a script")
        {
            // Goes round RequestDestroyUnit, so the player's list must be cleared from the agent's
            // own death. In both cases no KillUnit is sent.
            captain.OnDeath(DeathType.Default, -1, -1);
        }
        else
        {
            battle.Room.EndCombat();
            Kill(captain);
        }

        battle.Run(5);

        Assert.Equal((0, false), (battle.LocalPlayer.UnitCount, script.loaded));
        Assert.DoesNotContain(battle.Sent, message => message.Id == KillUnit.Id);
    }

    [Fact]
    public void A_handle_that_a_full_pool_drops_is_no_longer_listed_either()
    {
        using var battle = Start();
        var captain = battle.Spawn(0, Captain, 0, 10);
        var script = captain.Unit!.Script!;
        // Fills the pool, so that the captain's handle is dropped on its return and not kept for
        // another use.
        for (var i = 0; i < 60; i++)
            NewObjectPoolManager.Instance.RoomUnitPool.ReturnObject(new RoomUnit());

        captain.OnDeath(DeathType.Default, -1, -1);
        battle.Run(5);

        Assert.Equal((0, false), (battle.LocalPlayer.UnitCount, script.loaded));
    }

    [Fact]
    public void An_object_that_arrives_for_a_dead_unit_is_thrown_away()
    {
        using var battle = TestBattle.Start();
        var id = battle.Add(0, Pikeman, 0, 0);
        // Nothing was loaded ahead, so this starts a load that is still running when the unit is
        // destroyed. The object that arrives later finds no owner.
        battle.LocalPlayer.VisableUnit();

        battle.LocalPlayer.DestroyUnit(new UnitDestroyData(id, DeathType.Default));
        battle.Run(1);

        ExpectError("gameobject is Destroyed, 101");
        Assert.Null(Scenes.First<Agent>());
    }

    [Fact]
    public void Births_that_are_under_way_end_with_their_battle()
    {
        using (var first = TestBattle.Start())
        {
            // Four births are left open at the end of the first battle: a delayed skill object, a
            // delayed unit, one whose object is loading, and a cast.
            first.Add(0, Fireball, 0, 0, record => (record.CreateType, record.DelayTime) = (UnitCreateData.SkillObject, 20000));
            first.Add(0, Pikeman, 0, 0, record => record.DelayTime = 20000);
            first.Add(0, Captain, 0, 0); // still loading
            first.Cast(0, Fireball, 0, 0);
            first.LocalPlayer.VisableUnit();
        }

        using var second = TestBattle.Start();
        for (var step = 0; step < 600; step++)
        {
            second.Step();
            // Looked at after each step, because an agent of the first battle might appear and
            // vanish again before the last one.
            Assert.Null(Scenes.First<Agent>());
        }
    }

    [Fact]
    public void The_report_lists_each_players_units_and_never_more_than_its_count_can_say()
    {
        using var battle = Start();
        var hitPoints = battle.Spawn(0, Palisade, 1, 2.5f).MaxHP;
        // These units stand in rows of 16, x from -8 to 7, and z from -2 back to -18 for the last
        // one.
        for (var i = 0; i < 257; i++)
            battle.Add(1, Palisade, i % 16 - 8, -2 - i / 16);

        // Lets the births happen first; the report is then asked for directly, so it is the only
        // message in the list.
        battle.Step(3);
        battle.Sent.Clear();
        battle.Room.SendUpdateUnitInfo();

        var body = new ByteBuffer(Assert.Single(battle.Sent).Body);
        var armies = UnitReport.Read(body).Armies;
        var wall = Assert.Single(armies[0].Units);
        Assert.Equal((4, hitPoints, 1f, 2.5f), (wall.Unit, wall.Hp, wall.X, wall.Z));
        // The count is one byte, so 255 of the 257 are listed. The body must end exactly after
        // them, or the reader would be out of step with what was written.
        Assert.Equal((255, false, false), (armies[1].Units.Length, body.IsShort, body.IsHaveData));
    }

    [Fact]
    public void A_report_on_the_very_step_of_a_birth_says_nothing_of_the_new_unit()
    {
        using var battle = Start();
        var born = new List<int>();
        // A unit is added before each step until a report goes out, so one is certainly born on
        // the step that sends it. It is the last in the list and the one left out of the
        // comparison.
        while (!battle.Sent.Exists(sent => sent.Id == UnitReport.Id))
        {
            born.Add(battle.Add(0, Pikeman, 0, 10));
            battle.Step();
        }

        var report = UnitReport.Read(new ByteBuffer(battle.Sent.Find(sent => sent.Id == UnitReport.Id).Body));
        Assert.Equal(born.SkipLast(1), report.Armies[0].Units.Select(unit => (int)unit.Unit));
        Assert.DoesNotContain(report.Armies[0].Units, unit => unit.IsDead);
    }

    [Fact]
    public void A_short_freeze_is_reported_once_and_one_from_the_server_is_not()
    {
        using var battle = Start();
        var (own, other) = (battle.Spawn(0, Captain, -7, 20), battle.Spawn(1, Captain, 7, -20));
        battle.Run(2);

        // Given to unit 5 of player 1 by unit 4 of player 0, and not marked as from the server, so
        // this one has to be reported.
        other.AttributeEffect.StatusManager.AddStatus((StatusType)1, 0, 4, 1001, 1, 2.5f, (EffectType)300, bIsFromServer: false);
        // The server's freeze goes the other way, from unit 5 to unit 4. The second names a unit
        // 77 that does not exist and must do no harm.
        Lua("""
            local status = UBuffStatusSyncData()
            status.m_uAttackPlayerId, status.m_attackUnitid, status.m_BeAttackUnitid = 1, 5, 4
            status.m_StatusType, status.m_StatusTime, status.m_EffectType = 1, 1, 300
            Room.Current:AddBuffStatusFromServer(status)
            status.m_BeAttackUnitid = 77
            Room.Current:AddBuffStatusFromServer(status)
            """);
        Assert.True(own.IsHaveStatus((StatusType)1));
        // Longer than the 2.5 s of the freeze, so a second report during it or at its end would be
        // noticed.
        battle.Run(3);

        var report = Assert.Single(battle.Sent, message => message.Id == BuffReport.Id);
        // One entry: attacker 0 and 4, target 1 and 5, then 1001, status 1, the floats 1 and 2.5,
        // and 300 as 2C01.
        Assert.Equal("0100" + "000400" + "010500" + "E9030000" + "01" + "0000803F" + "00002040" + "2C01",
            Convert.ToHexString(report.Body));
    }

    [Fact]
    public void The_first_skin_of_each_kind_dresses_the_base()
    {
        // Two more rows of existing kinds: 9001 is like the base skin 810, 9002 like the flag skin
        // 809 but with "-1" as its prefab.
        Own.Row("skin", 9001, like: 810, ("PrefabName", "guard_tower"));
        Own.Row("skin", 9002, like: 809, ("PrefabName", "-1"));
        using var battle = Start();
        // The unknown 5555 is passed over, and 810 comes before 9001, so the base is a keep and no
        // guard_tower.
        Array.ForEach([5555, 809, 810, 9001], battle.LocalPlayer.AddSkin);
        // Here 9002 comes first and holds the place of its kind, so the 809 after it brings no
        // flag.
        Array.ForEach([9002, 809], battle.Room.GetPlayer(1)!.AddSkin);

        var own = battle.Spawn(0, 801, 0, 20);
        var other = battle.Spawn(1, 801, 0, -20);
        battle.Run(1);

        Assert.StartsWith("keep", own.Name, StringComparison.OrdinalIgnoreCase);
        Assert.StartsWith("base", other.Name, StringComparison.OrdinalIgnoreCase);
        var flag = battle.LocalPlayer.GetFlagAgent()!;
        Assert.Equal((809, own.Position, battle.LocalPlayer), (flag.ExcelId, flag.Position, flag.Player));
        Assert.Null(other.Player!.GetFlagAgent());
    }

    /// <summary>
    /// The card of a troop fills the Npc pool, that of a building the Buildings pool. The unit
    /// spawned later must wake the waiting object, which leaves the pool empty.
    /// </summary>
    [Theory]
    [InlineData(Pikeman)]
    [InlineData(Watchtower)]
    public void A_dealt_card_leaves_a_sleeping_unit_in_its_pool(int card)
    {
        using var battle = TestBattle.Start();
        var pool = card == Pikeman ? NewPool.Npc! : NewPool.Buildings!;

        battle.LocalPlayer.AddHandCard(new RoomCard { CardId = 1, ExcelId = card, CallGroupId = card }, -1);
        battle.Run(1);
        Assert.Equal((1, 0), (pool.PoolCount, pool.ActiveCount));

        var agent = battle.Spawn(0, card, 0, 10);
        Until(() => agent.IsBorned, "its birth");
        Assert.Equal(0, pool.PoolCount);
    }

    [Fact]
    public void Scripts_reach_units_maps_and_relations_through_names_that_have_several_forms()
    {
        using var battle = Start(buildings: true);

        // Calls the same names with players, camps, units, agents or ids, so the script bridge has
        // to pick the fitting form. Each check gives one letter, so an n in the answer shows by
        // its place which one failed.
        var answer = Lua("""
            local room = Room.Current
            local own, other, relations = room.LocalPlayer, room.EnemyPlayer, room.RelationManager
            local base, tower = own.Units[0].Unit, other:GetUnitByIndex(1)
            own:UpdateLocationMap()
            own.Statistics:AddItem(7, 2)
            own.Statistics:AddItem(7, 3)
            local offset, isFilled = room.StageConfig:GetCallGroupPosition(own, TableTool.GetCardCallGroupData(101), 1)
            local answers = {
              relations:GetRelation(own, other) == RelationType.Opposed,
              relations:GetRelation(own.Camp, other.Camp) == RelationType.Opposed,
              relations:GetRelation(base, tower.Agent) == RelationType.Opposed,
              relations:GetRelation(base.Agent, base.Agent) == RelationType.Allied,
              room:IsLocalTeam(own.Team) and not room:IsLocalTeam(1),
              room:IsLocalPlayer(own) and not room:IsLocalPlayer(1),
              own.LocationMap:GetGrid(base.Position).Value >= 10 and own.LocationMap:GetGrid(0, 0).Value == 0,
              room.StageConfig:IsPositionOccupied(base.Position) and room.StageConfig:IsInPlayCardBounds(0, 0),
              own.Statistics:GetItemList()[7] == 5,
              isFilled and offset.X > 0.7,
              not RoomPlayerAI(own):CheckCard(),
            }
            for i, answer in ipairs(answers) do
              answers[i] = answer and 'y' or 'n'
            end

            return table.concat(answers)
            """);

        Assert.Equal("yyyyyyyyyyy", answer.ToString());
    }

    /// <summary>
    /// Unlike the defaults of TestBattle.Start, this is a fight between two players with the cards
    /// loaded, and without buildings unless asked for.
    /// </summary>
    private static TestBattle Start(int localPlayer = 0, bool buildings = false) =>
        TestBattle.Start(stage: TestBattle.TwoPlayers, localPlayer: localPlayer, buildings: buildings, cards: Cards);

    /// <summary>
    /// A death decided here with no attacker, hence -1 for player and unit. It goes to the player
    /// whom the agent has at this moment.
    /// </summary>
    private static void Kill(Agent agent) => agent.Player!.RequestDestroyUnit(agent.Unit, -1, -1, false, DeathType.Default, 0, 0);
}
