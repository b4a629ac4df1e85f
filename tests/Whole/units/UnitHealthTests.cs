/*
 * Tests hit points from the blow to what is shown and sent. Hit changes them, states move their
 * maximum, ResetHp takes over the server's values, and death sends a KillUnit message. The later
 * tests read the records and reports that tell the server of changes, and the bar and numbers on
 * the screen. Table rows are changed before the unit is placed, because its values come from them;
 * the first spawned unit has id 4, which the expected bytes contain.
 */
namespace Whole.Tests;

public sealed class UnitHealthTests : UnitsOnMeadow
{
    private const int Stout = 33; // a state that adds 100 to the maximum

    public UnitHealthTests()
    {
        // Fixes the maximum at 300, on which the sums in these tests rest.
        Own.Row("npcdata", Pikeman, like: Pikeman, ("HPmax", 300));
        Own.Row("stateeffect", Stout, like: March, ("IDEffect1", 101), ("EffectLevel1", 100));
    }

    [Fact]
    public void Healing_ends_at_the_maximum_and_a_rest_below_a_thousandth_is_death()
    {
        var unit = Standing(0, Pikeman, 2, 4);
        Hit(unit, 20);
        Hit(unit, -50);
        // 300 - 20 + 50 would be 330.
        Assert.Equal(300, unit.HP);

        unit.HP = 0.5f;
        // Leaves 0.0005, less than a thousandth, which counts as dead.
        Hit(unit, 0.4995f);

        var body = Assert.Single(Battle.Sent, sent => sent.Id == KillUnit.Id).Body;
        Assert.Equal("00 00 00 04000000 01 02000000 01000000".Replace(" ", ""), Convert.ToHexString(body[..16]));
        // The healing counts as a hit too, hence three. Bytes 16 to 19 are not compared.
        Assert.Equal("00000040" + "00008040" + "03", Convert.ToHexString(body[20..])); // x, z, three hits
        Assert.False(unit.IsAlive);
    }

    [Fact]
    public void Damage_passes_by_an_immune_unit_and_a_value_that_is_no_number_by_any()
    {
        var unit = Standing(0, Pikeman, 0, 4);
        Hit(unit, float.NaN);
        ExpectError("Hit points of pikeman(Clone) not changed");

        Hit(unit, 100);
        unit.AddStatus(StatusType.GoodImmunityDamage, unit, -1, 5, 0);
        Hit(unit, 100);
        // Immunity stops damage but not healing: 300 - 100 + 30 = 230.
        Hit(unit, -30);

        Assert.Equal(230, unit.HP);
    }

    [Fact]
    public void In_a_replay_nobody_dies_of_damage_and_a_low_base_holds_out()
    {
        var soldier = Standing(0, Pikeman, 0, 4);
        var castle = Standing(0, Base, 0, 12);
        TestReplay.Pretend(true);
        try
        {
            // A blow of 50 would kill the soldier at 7, but takes 1. The base at 80 loses 2
            // although it would survive the full blow; at 150 it takes all 50.
            foreach (var (unit, before, after) in new[] { (soldier, 7, 6), (castle, 80, 78), (castle, 150, 100) })
            {
                unit.HP = before;
                Hit(unit, 50);
                Assert.Equal(after, unit.HP);
            }
        }
        finally
        {
            // The pretence outlasts the test object, so it has to end even when an assertion
            // fails, or later tests would run as a replay.
            TestReplay.Pretend(false);
        }
    }

    [Fact]
    public void Hit_points_rise_and_fall_with_their_maximum_but_never_to_death()
    {
        var unit = Standing(0, Pikeman, 0, 4);
        Hit(unit, 50);

        unit.AddState(Stout);
        Assert.Equal((350f, 400f), (unit.HP, unit.MaxHP));

        unit.HP = 3;
        unit.DeleteState(Stout);
        // 3 - 100 would be below zero, so the loss of the state stops at 1.
        Assert.Equal((1f, 300f), (unit.HP, unit.MaxHP));
    }

    [Fact]
    public void The_servers_hit_points_hold_beyond_16_bits_and_through_a_change_of_the_maximum()
    {
        Own.Row("npcdata", 803, like: Base, ("HPmax", 40_000));
        var castle = Standing(0, 803, 0, 12);

        // The maximum comes first, then the current value. Both exceed 32,767, the most that a
        // signed 16-bit number holds.
        castle.ResetHp(40_000, 39_000);
        Assert.Equal((39_000f, 40_000f), (castle.HP, castle.MaxHP));

        castle.AddState(Stout);
        Assert.Equal((39_100f, 40_100f), (castle.HP, castle.MaxHP));
    }

    [Fact]
    public void Effects_heal_by_an_amount_or_a_share_and_wear_down_the_plating_of_another_state()
    {
        // State 31 leads to effect 701 and state 32 to 702, so both pairs of rows must exist
        // before the states are added.
        Own.Row("effectdata", 701, like: 500, ("EffectNo", 401), ("CalcType", 0), ("param1", 0.01f));
        Own.Row("effectdata", 702, like: 500, ("EffectNo", 402));
        Own.Row("stateeffect", 31, like: 11, ("IDEffect1", 701), ("EffectLevel1", 10));
        Own.Row("stateeffect", 32, like: 11, ("IDEffect1", 702), ("EffectLevel1", 8));
        Own.Row("npcdata", Tank, like: Tank, ("HPmax", 1300));
        var tank = Standing(0, Tank, 0, 4);
        tank.HP = 100;

        tank.AddState(11);
        Assert.Equal(150, tank.HP);

        tank.AddState(31);
        // A share of 0.01 times level 10 is a tenth of 1300, and 0.1 comes on top.
        Assert.Equal(150 + 130.1f, tank.HP, 0.001f);

        Assert.True(tank.IsHaveState(Plating));
        tank.AddState(32);
        // The plating is worn down over time, not at the moment the state is added.
        Run(1.1f);
        Assert.False(tank.IsHaveState(Plating));
    }

    [Fact]
    public void A_record_tells_each_change_once_and_nothing_of_the_dead()
    {
        Own.Row("npcdata", 161, like: Pikeman, ("HPmax", 70_000));
        var unit = Battle.Spawn(0, 161, 2, 4);
        unit.BlackBoard.Destination = Vector3.Zero;
        // The first byte tells what follows: 07 for both hit point values and the place, 01 for
        // hit points, 04 for the place, 00 for nothing new. 70,000 does not fit into 16 bits and
        // is sent as FFFF, the largest value.
        Assert.Equal("07" + "0400" + "FFFF" + "FFFF" + "00000040" + "00008040", Record(unit));
        Assert.Equal("00" + "0400", Record(unit));

        unit.HP = 1234.9f;
        // The fraction is cut off: 1234 is 04D2, low byte first.
        Assert.Equal("01" + "0400" + "D204", Record(unit));

        unit.Position = new Vector3(2.1f, 0, 4);
        AgentManager.Instance.Update();
        // A move of 0.1 m is too small to be told.
        Assert.Equal("00" + "0400", Record(unit));

        unit.Position = new Vector3(-2, 0, 4);
        AgentManager.Instance.Update();
        Assert.Equal("04" + "0400" + "000000C0" + "00008040", Record(unit));

        Hit(unit, 2000);
        Assert.Equal("09" + "0400", Record(unit));
    }

    [Fact]
    public void The_rooms_reports_tell_a_new_units_place_once_and_its_death_once()
    {
        Until(() => Battle.Sent.Exists(sent => sent.Id == UnitReport.Id), "a report", 4);
        // Starting right after a report leaves a full interval before the next, so the new unit is
        // in place when it comes.
        Battle.Sent.Clear();
        var unit = Battle.Spawn(0, Ram, 2, 4);
        unit.BlackBoard.Destination = Vector3.Zero;
        // It must not move, or the second report would carry a place again.
        unit.AttributeBasic.MaxRunSpeed = 0;
        Run(6.5f);
        Hit(unit, 2000);
        Run(3);

        // After the head of 11 bytes: player 0 with one unit, its record, player 1 with none.
        var armies = Battle.Sent.Where(sent => sent.Id == UnitReport.Id).Select(sent => Convert.ToHexString(sent.Body[11..]));
        var hitPoints = Convert.ToHexString(BitConverter.GetBytes((short)unit.MaxHP));
        var (first, idle) = ("07" + "0400" + hitPoints + hitPoints + "00000040" + "00008040", "00" + "0400");
        Assert.Equal(["0001" + first + "0100", "0001" + idle + "0100"], armies.Take(2));
        Assert.Equal(29, Assert.Single(Battle.Sent, sent => sent.Id == KillUnit.Id).Body.Length);
    }

    [Fact]
    public void Bar_and_numbers_follow_a_hit_but_the_servers_correction_raises_no_number()
    {
        Own.Row("npcdata", 803, like: Base, ("HPmax", 40_000));
        var castle = Standing(0, 803, 0, 12);
        Own.Run("""
            G.shown = ''
            ScriptOverrides.Set('UIHUD.AddFloatText(UIHUDFloatType,int)', function(_, _, number)
              G.shown = G.shown .. number .. ' '
            end)
            """);

        castle.ResetHp(40_000, 39_000);
        // 39,000 of 40,000 is 97.5 percent; how the fraction is written is left open.
        Assert.StartsWith("39000(97", Shown("BaseInfo/HP")!.Get<Label>()!.Text);
        Hit(castle, 9000);

        Assert.Equal("30000(75%)", Shown("BaseInfo/HP")!.Get<Label>()!.Text);
        // The correction by ResetHp moved the bar but added nothing here; the blow alone did.
        Assert.Equal("9000 ", Own.Run("return G.shown").ToString());
    }

    /// <summary>
    /// Kept are the hits with sign 0 or with the unit's own kind, here Pikeman; another kind, 1 and
    /// -1 are counted and dropped.
    /// </summary>
    [Theory]
    [InlineData(-1, 0)]
    [InlineData(0, 2)]
    [InlineData(1, 0)]
    [InlineData(Pikeman, 2)]
    [InlineData(Archer, 0)]
    public void Every_hit_is_counted_but_only_those_that_the_server_asks_for_are_kept(int recordSign, int kept)
    {
        var unit = Battle.Spawn(0, Pikeman, 0, 4);

        unit.SetBeAttackInfo(Blow, 1, 9, -10, false, recordSign);
        unit.SetAttackInfo(Blow, 1, 9, -20, false, recordSign);

        Assert.Equal(2, unit.mSyncNpcData.mBeAttackLen);
        // Pairs of attacker and attacked: unit 9 strikes 4, then 4 strikes 9. The slice leaves
        // none or both.
        Assert.Equal(new (int, int)[] { (9, 4), (4, 9) }[..kept],
            unit.mSyncNpcData.BeAttackList.Select(hit => ((int)hit.m_attackUnitid, (int)hit.m_BeAttackUnitId)));
    }

    private static string Record(Agent unit)
    {
        // 15 bytes hold the longest record: 1 + 2 + 2 + 2 + 4 + 4. Writing one also marks the
        // changes as told, so two calls in a row give different results.
        var body = ByteBuffer.CreateByteBuffer(15);
        unit.SendSyncNpcData(body);
        return Convert.ToHexString(body.ToArray);
    }
}
