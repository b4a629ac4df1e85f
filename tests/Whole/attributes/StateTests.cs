/*
 * Puts states on units and checks what they do to attributes, hit points and statuses, how they
 * stack, exclude one another and end, and how scripts may interfere. Most tests build a state with
 * `State` from effect texts such as "2:20%", give it to a unit from `Stand` and advance its time
 * with `Tick`, where one tick is half a second. The plain unit starts with 100 attack and 1000 hit
 * points, from which the expected numbers follow. Tests that need walking, fighting or messages
 * run the whole battle with `Run`, `Frame` and `Until` instead.
 */
using static Meridel.StatusType;

namespace Whole.Tests;

/// <summary>States on real units.</summary>
public sealed class StateTests : ShootingRange
{
    private const int Pikeman = 101;
    /// <summary>
    /// Expected values below rest on the rows of these states: the march adds 20% attack and 30%
    /// speed, honey halves speed, and varnish absorbs 150 damage and lasts 12 s.
    /// </summary>
    private const int Frost = 2, March = 12, Honey = 19, Dizzy = 21, Varnish = 22;

    [Fact]
    public void Layers_add_up_and_run_out_one_by_one()
    {
        var unit = Stand(0, 0, 0);
        var state = State("2:20%", time: 5, ("OverLayer", 3));
        var attacks = new List<float>();

        // At 0, 1 and 2 s; a fourth at 3 s only gives the newest layer its time again.
        for (var second = 0; second < 9; second++)
        {
            if (second < 4)
                unit.AddState(state);

            attacks.Add(MathF.Round(unit.AttributeEffect.Patk));
            Tick(unit, 2);
        }

        // The layers of 0 and 1 s end at 5 and 6 s. The third, renewed at 3 s, lasts until 8 s, so
        // 120 stands twice before the attack is back at 100.
        Assert.Equal([120, 140, 160, 160, 160, 140, 120, 120, 100], attacks);
        Assert.False(unit.IsHaveState(state));
    }

    [Fact]
    public void A_second_coat_of_varnish_is_as_good_as_the_first()
    {
        var unit = Stand(0, 0, 0);
        var (first, second) = (100f, 200f);

        unit.AddState(Varnish);
        unit.CastStatusValue(GoodStatusDamageCounteract, ref first);
        Tick(unit, 16);
        // The first coat would end after 24 ticks. This one comes at tick 16, so at tick 32 only a
        // renewed state can still be there.
        unit.AddState(Varnish);
        Tick(unit, 16);

        Assert.True(unit.IsHaveState(Varnish) && unit.IsHaveStatus(GoodImmunityBadStatus));
        unit.CastStatusValue(GoodStatusDamageCounteract, ref second);
        // A full shield takes 150 of the 200. Had the 100 absorbed earlier still counted against
        // it, 150 would be left over.
        Assert.Equal(50, second);
    }

    [Fact]
    public void A_short_state_leaves_the_status_to_a_longer_one()
    {
        var unit = Stand(0, 0, 0);
        var (brief, lasting) = (State("506:1", time: 2), State("506:1 2:50%", time: 6));

        unit.AddState(lasting);
        unit.AddState(brief);
        // Eight ticks are 4 s: past the 2 s of the brief state, but within the 6 s of the lasting
        // one. Both give the same status, so the end of one must not clear it.
        Tick(unit, 8);
        Assert.False(unit.IsHaveState(brief));
        Assert.True(unit.IsHaveStatus(GoodImmunityBadStatus));
        Assert.Equal(150, unit.AttributeEffect.Patk, 2);

        unit.DeleteState(lasting);
        Assert.False(unit.IsHaveStatus(GoodImmunityBadStatus));
    }

    [Theory]
    [InlineData(3, 1, 8)] // it runs out
    [InlineData(-1, 1, 0)] // it comes twice and begins anew
    [InlineData(60, 3, 0)] // it comes twice and gets a layer
    public void A_state_that_a_script_gives_again_when_it_ends_counts_once(float time, int layers, int ticks)
    {
        var unit = Stand(0, 0, 0);
        var state = State("2:50% 9:10%", time, ("OverLayer", layers));
        // The script gives the state back from within the notice of its end, while the change is
        // still under way. The 50% must then be counted once, for an attack of 150, whichever way
        // that end came about.
        Lua($$"""
            ScriptOverrides.Set('Agent.OnEffectChange', function(unit, id, level, isAdd)
              if not isAdd then unit:AddState({{state}}) end
            end)
            """);

        unit.AddState(state);
        if (ticks == 0)
            unit.AddState(state);

        Tick(unit, ticks);
        Lua("ScriptOverrides.Set('Agent.OnEffectChange', nil)");

        Assert.Equal(150, unit.AttributeEffect.Patk, 2);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_frozen_unit_is_not_thrown_after_the_thaw(bool isPulledFirst)
    {
        var unit = Stand(0, 0, 0, Pikeman);
        var place = unit.Position;
        // In the second case a pull is already pending when the frost comes, so the frost has to
        // clear it. The pull after the frost has to be refused in both cases.
        if (isPulledFirst)
            unit.SetPullData("Injury", 0.3f, 2, place + new Vector3(0, 0, 5));

        unit.AddState(Frost);
        unit.SetPullData("Injury", 0.3f, 2, place + new Vector3(0, 0, 5));

        Assert.Equal(GoapEventType.None, unit.WorldState.Event);
    }

    [Fact]
    public void Layers_that_come_at_once_last_and_are_taken_off_singly()
    {
        var unit = Stand(0, 0, 0);
        var state = State("2:20%", time: 5, ("OverLayer", 3));

        // The number counts layers on top of the first. Three would make four, over the limit of
        // 3, and is refused whole; two make three layers and an attack of 160.
        Assert.False(BuffState.AddBuffStateFromBuffState(unit, state, 3));
        Assert.True(BuffState.AddBuffStateFromBuffState(unit, state, 2));
        Tick(unit, 4);
        Assert.Equal(160, unit.AttributeEffect.Patk, 2);

        unit.DeleteState(state);
        Tick(unit);
        Assert.Equal(140, unit.AttributeEffect.Patk, 2);
        // Two layers are left by now, so a request to take off three is refused.
        Assert.False(BuffState.DelBuffLayerNumB(unit, state, 3));
    }

    // Each method tells a, b, c and d of what comes or goes. The script answers once.
    [Theory]
    [InlineData("SetStatusEffect", "b", false)]
    [InlineData("OnEffectChange", "c", false)]
    [InlineData("OnAfterChangeEffectValue", "not d", false)]
    [InlineData("OnEffectChange", "not c", true)]
    [InlineData("OnAfterChangeEffectValue", "d", true)]
    public void A_script_may_shake_a_state_off_in_answer_to_its_coming_or_its_end(string method, string when, bool isEnd)
    {
        var unit = Stand(0, 0, 0);
        // With this state the attack is 100 × 1.5 + 5 = 155 and the speed 2 × 1.5 = 3. Two effects
        // on one attribute and one on another show whether a removal halfway through leaves any of
        // them behind.
        var state = State("2:50% 2:5 9:50%", time: 5, ("OverLayer", 3));
        unit.AttributeBasic.MaxRunSpeed = 2;
        // `hasAnswered` is set before `DeleteState`, because the deletion can raise the same
        // notice again and would otherwise call itself without end.
        Lua($$"""
            local hasAnswered = false
            ScriptOverrides.Set('Agent.{{method}}', function(unit, a, b, c, d)
              if not hasAnswered and {{when}} then
                hasAnswered = true
                unit:DeleteState({{state}})
              end
            end)
            """);

        unit.AddState(state);
        if (isEnd)
            unit.DeleteState(state);

        Assert.Equal((100, 2), (unit.AttributeEffect.Patk, unit.AttributeBasic.MaxRunSpeed));
        // A removed state may stay listed until the next tick, though its effects are gone at
        // once.
        Tick(unit);
        Assert.False(unit.IsHaveState(state));

        // The script has already answered, so this time the state stays. Exact values show that
        // the broken-off round left nothing to be added or subtracted.
        unit.AddState(state);
        Assert.Equal((155, 3), (unit.AttributeEffect.Patk, unit.AttributeBasic.MaxRunSpeed));
    }

    [Fact]
    public void A_script_may_shake_off_a_layer_as_it_comes()
    {
        var unit = Stand(0, 0, 0);
        var state = State("2:50% 2:5 9:50%", time: 5, ("OverLayer", 3));
        unit.AttributeBasic.MaxRunSpeed = 2;
        // The first layer comes before the script is set, so the script answers only the second.
        // One layer must remain, with its full effect.
        unit.AddState(state);
        Lua($$"""
            local hasAnswered = false
            ScriptOverrides.Set('Agent.OnEffectChange', function(unit, _, _, isAdd)
              if isAdd and not hasAnswered then
                hasAnswered = true
                unit:DeleteState({{state}})
              end
            end)
            """);

        unit.AddState(state);

        Assert.Equal((155, 3), (unit.AttributeEffect.Patk, unit.AttributeBasic.MaxRunSpeed));
    }

    [Fact]
    public void A_state_that_has_lost_its_group_does_not_come_back_when_a_layer_is_taken_off()
    {
        var unit = Stand(0, 0, 0);
        var hurry = State("2:20%", time: 5, ("OverLayer", 3));
        // Gives the new state the exclusion row of the march, so that honey throws it out as well.
        Own.Row("buffmutex", hurry, like: March);
        unit.AddState(hurry);
        unit.AddState(hurry);

        unit.AddState(Honey);
        var sticky = unit.AttributeEffect.Patk;
        // Two layers were given, and this takes off one. If the other were applied again, the
        // attack would rise above what was read under honey.
        unit.DeleteState(hurry);

        Assert.Equal(sticky, unit.AttributeEffect.Patk);
    }

    [Theory]
    [InlineData(50, 650)]
    [InlineData(-50, 350)]
    public void Healing_and_poison_act_as_their_layers_come_and_not_as_they_fade(int amount, float expected)
    {
        var unit = Stand(0, 0, 0);
        var state = State($"400:{amount}", time: 5, ("OverLayer", 3));
        unit.HP = 500;

        unit.AddState(state);
        Tick(unit, 2);
        unit.AddState(state);
        // The first coming changes the hit points by 50 and the second, with two layers, by 100:
        // 500 + 150 = 650, or 500 - 150 = 350 for poison.
        Assert.Equal(expected, unit.HP);

        Tick(unit, 9);
        // Eleven ticks, or 5.5 s, have passed: the first layer ended at 5 s and the second lasts
        // until 6 s. The count leaves out the basic layer, so it is 0 while the state is still
        // there.
        Assert.Equal(0, BuffState.GetBuffLayerNumB(unit, state));
        Assert.True(unit.IsHaveState(state));
        Assert.Equal(expected, unit.HP);
    }

    [Fact]
    public void A_maximum_that_has_fallen_below_1_gives_back_what_it_took()
    {
        var unit = Stand(0, 0, 0);
        var state = State("1:-1500");
        unit.HP = 900;

        unit.AddState(state);
        // 1000 - 1500 would be -500, but the unit is kept at 1 hit point. On removal the 900 must
        // return, not just the maximum.
        Assert.Equal(1, unit.HP);
        unit.DeleteState(state);

        Assert.Equal((900, 1000), (unit.HP, unit.MaxHP));
    }

    [Theory]
    [InlineData(-1, 0, 100)] // endless
    [InlineData(0, 0, 1)]
    [InlineData(3, 1, 6)] // a second or less: the state's own time
    [InlineData(3, 1.5f, 3)]
    public void A_state_that_comes_twice_counts_once_and_lasts_its_time(float own, float given, int expectedTicks)
    {
        var unit = Stand(0, 0, 0);
        var state = State("2:20%", own);

        for (var i = 0; i < 2; i++)
            BuffState.AddBuffState(unit, 0, 1, state, 0, given, EffectSource.Buff, EffectFlag.None, false);

        // Without "OverLayer" a second coming does not stack, so the attack is 120 and not 140.
        Assert.Equal(120, unit.AttributeEffect.Patk, 2);
        var ticks = 0;
        // The limit of 100 ends the count for an endless state, which is why its case expects
        // exactly 100. A given time of 1.5 s makes 3 ticks, while a given 1 s yields to the
        // state's own 3 s, or 6 ticks.
        for (; ticks < 100 && unit.IsHaveState(state); ticks++)
            Tick(unit);

        Assert.Equal(expectedTicks, ticks);
    }

    [Fact]
    public void A_state_without_a_row_is_refused()
    {
        var unit = Stand(0, 0, 0);

        Assert.False(BuffState.AddBuffStateFromBuffState(unit, 777, 0));
        Assert.False(unit.IsHaveState(777));
    }

    [Fact]
    public void Honey_throws_the_march_out_and_keeps_it_out()
    {
        var unit = Stand(0, 0, 0);
        unit.AttributeBasic.MaxRunSpeed = 2;
        var equalOfHoney = State("9:10%");
        Own.Row("buffmutex", equalOfHoney, like: Honey);

        unit.AddState(March);
        Assert.Equal(2.6f, unit.AttributeBasic.MaxRunSpeed, 3);

        // The march is still listed when it comes again.
        unit.AddState(Honey);
        unit.AddState(March);
        unit.AddState(equalOfHoney);
        // Honey alone makes 2 × 0.5 = 1. The returning march and the newcomer of equal rank are
        // both refused; the newcomer's 10% would show in the speed.
        Assert.Equal(1, unit.AttributeBasic.MaxRunSpeed, 3);

        Tick(unit);
        Assert.False(unit.IsHaveState(March));

        // Eight ticks after honey came it has run out, and the group is open to the march again.
        Tick(unit, 7);
        unit.AddState(March);
        Assert.Equal(2.6f, unit.AttributeBasic.MaxRunSpeed, 3);
    }

    /// <summary>
    /// A fall of 150% stops at 0, a unit with speed 0 gains nothing from a flat bonus, and the last
    /// case gives 2 × 1.5 + 1 = 4.
    /// </summary>
    [Theory]
    [InlineData(5, "9:-150%", 0)]
    [InlineData(0, "9:3", 0)]
    [InlineData(2, "9:50% 9:1", 4)]
    public void Effects_neither_move_what_cannot_walk_nor_send_it_backwards(float speed, string effects, float expected)
    {
        var unit = Stand(0, 0, 0);
        unit.AttributeBasic.MaxRunSpeed = speed;

        unit.AddState(State(effects));

        Assert.Equal(expected, unit.AttributeBasic.MaxRunSpeed, 3);
    }

    [Fact]
    public void Varnish_ends_frost_and_honey_and_keeps_them_off()
    {
        var unit = Stand(0, 0, 0);
        // The order matters: varnish must end the two states before it and refuse the frost after
        // it.
        foreach (var state in (int[])[Frost, Honey, Varnish, Frost])
            unit.AddState(state);

        Assert.Equal((false, false, false), (unit.IsHaveStatus(BadStatusFrz), unit.IsHaveState(Frost), unit.IsHaveState(Honey)));

        // 25 ticks are 12.5 s, just past the 12 s of the varnish.
        Tick(unit, 25);
        unit.AddState(Frost);
        Assert.True(unit.IsHaveStatus(BadStatusFrz));
    }

    [Fact]
    public void A_frozen_unit_stands_still_and_thaws_by_itself()
    {
        Own.Row("stateeffect", Frost, like: Frost, ("EffectTime", 2.5f));
        var walker = Battle.Spawn(0, 101, 0, 10);
        walker.AddState(Frost);
        Assert.False(walker.IsHaveStatus(BadStatusFrz)); // not before its birth
        Run(2);

        Battle.Cast(1, 142, walker.Position.X, walker.Position.Z);
        Until(() => walker.IsHaveStatus(BadStatusFrz), "the frost", 3);
        Frame(2);
        var frozenAt = walker.Position;
        // Stays just within the 2.5 s set for the frost above, so the unit may not have moved at
        // all. The next 2 s cover the thaw and the first metre of walking.
        Run(2.4f);
        Assert.Equal(frozenAt, walker.Position);

        Run(2);
        Assert.False(walker.IsHaveStatus(BadStatusFrz));
        Assert.True(Vector3.Distance(frozenAt, walker.Position) > 1);
    }

    [Fact]
    public void A_frozen_unit_shows_its_icon_and_strikes_no_blow_until_it_thaws()
    {
        Own.Row("stateeffect", Frost, like: Frost, ("EffectTime", 2));
        var target = Stand(1, 0, -1);
        var fighter = Battle.Spawn(0, 101, 0, 1);
        Until(() => target.HP < 1000, "the first blow", 5);
        // Read right after a blow, so any further loss during the frost would be a blow struck
        // while frozen.
        var hp = target.HP;

        fighter.AddState(Frost);
        Run(1.4f);
        var icons = fighter.HUD!.HUDStateEffect!.Node;
        Assert.True(icons.Find("Icon_Frozen_2")!.Active);
        Until(() => !fighter.IsHaveStatus(BadStatusFrz), "the thaw", 1.7f);
        Assert.Equal(hp, target.HP);

        Until(() => target.HP < hp, "the next blow", 2);
        // The icon may outlast the status for a moment, so its removal is checked only after the
        // next blow and half a second more.
        Run(0.5f);
        Assert.Null(icons.Find("Icon_Frozen_2"));
    }

    [Fact]
    public void An_amount_that_is_no_number_leaves_a_shield_as_it_is()
    {
        var unit = Stand(0, 0, 0);
        unit.AddState(State("504:8"));
        // The shield stops 8 blows, so 10 leave 2. Had the NaN used up or spoiled the counter, the
        // second cast would give another number.
        var (nonsense, blows) = (float.NaN, 10f);

        Assert.False(unit.CastStatusValue(GoodStatusDamageCounteractCount, ref nonsense));
        Assert.True(unit.CastStatusValue(GoodStatusDamageCounteractCount, ref blows));
        Assert.Equal(2, blows);
    }

    [Theory]
    [InlineData(500, BadStatusCannotHit)]
    [InlineData(502, GoodStatusBaTi)]
    [InlineData(505, GoodImmunityDamage)]
    [InlineData(507, EffectSwitchStatusCannotBeHit)]
    [InlineData(508, EffectSwitchStatusCannotBeSearch)]
    [InlineData(509, EffectStatusNoAction)]
    public void A_status_lasts_as_long_as_its_state(int kind, StatusType status)
    {
        var unit = Stand(0, 0, 0);

        unit.AddState(State($"{kind}:1", time: 2));
        // Two seconds are four ticks: the status must hold after the third and be gone with the
        // fourth.
        Tick(unit, 3);
        Assert.True(unit.IsHaveStatus(status));

        Tick(unit);
        Assert.False(unit.IsHaveStatus(status));
    }

    [Theory]
    [InlineData("400:50", 550)]
    [InlineData("400:900", 1000)]
    [InlineData("401:10%", 600.1f)] // a tenth of the maximum, and the tenth itself
    [InlineData("300:50", 500)]
    public void Healing_acts_once(string effects, float expected)
    {
        var unit = Stand(0, 0, 0);
        unit.HP = 500;

        unit.AddState(State(effects, time: 3));
        // Eight ticks outlast the 3 s of the state, so healing that repeated itself or was taken
        // back at the end would show.
        Tick(unit, 8);

        Assert.Equal(expected, unit.HP, 2);
    }

    [Theory]
    [InlineData(TestBattle.TwoPlayers, 1, 1, 1)]
    [InlineData(TestBattle.TwoPlayers, 1, -1, 1)]
    [InlineData(TestBattle.TwoPlayers, 1, 1.5f, 0)]
    [InlineData(TestBattle.TwoPlayers, 1, 0.5f, 0)]
    [InlineData(TestBattle.TwoPlayers, 0, 1, 0)]
    [InlineData(TestBattle.AgainstComputer, 1, 1, 0)]
    public void Only_a_short_freeze_between_people_is_reported(int stage, byte releaser, float time, int expected)
    {
        Battle = TestBattle.Start(stage: stage);
        var statuses = Stand(0, 0, 0).AttributeEffect.StatusManager;

        // The two calls differ only in `bIsFromServer`, and one report at most is expected, so one
        // of the two origins must stay silent. Times of 1 and -1 are reported, 0.5 and 1.5 are
        // not, nor is a freeze by the unit's own player.
        statuses.AddStatus(BadStatusFrz, releaser, 7, Dizzy, time, 1, EffectType.StatusFrz501, bIsFromServer: true);
        statuses.AddStatus(BadStatusFrz, releaser, 7, Dizzy, time, 1, EffectType.StatusFrz501, bIsFromServer: false);
        Run(1);

        var reports = Battle.Sent.Where(message => message.Id == 10016).ToList();
        Assert.Equal(expected, reports.Count);
        Assert.All(reports, report => Assert.Equal(2 + 21, report.Body.Length));
    }

    [Fact]
    public void A_second_life_has_nothing_of_the_first()
    {
        var unit = Stand(0, 0, 0);
        foreach (var state in (int[])[Honey, Frost, State("1:500 2:50% 504:8 508:1")])
            unit.AddState(state);

        // The states are still running at this point, so their larger maximum, attack bonus,
        // shield and statuses all have to be cleared by the recycling itself.
        Recycle(unit, 0, 0, 0);

        Assert.Equal((1000, 1000, 100), (unit.HP, unit.MaxHP, unit.AttributeEffect.Patk));
        Assert.All(Enumerable.Range(0, 24), status => Assert.False(unit.IsHaveStatus((StatusType)status)));
        unit.AddState(March); // nobody holds the group
        Assert.Equal(120, unit.AttributeEffect.Patk, 2);
    }

    [Fact]
    public void Scripts_reach_attributes_pools_and_shields()
    {
        var unit = Stand(0, 0, 0);
        unit.AddState(Varnish);
        unit.AddState(State("1:100"));
        LuaManager.SharedEnv["unit"] = ScriptValue.From(unit);

        var answer = Lua("""
            local unit, hub = G.unit, G.unit.AttributeEffect
            G.unit = nil
            AttributePool.Instance:Update()
            BuffPool.Instance:Update()
            local effect = Effect.Create()
            effect:SetEffectFlag(EffectFlag.NeedSave)
            effect.EffectTime = 15
            local _, left = hub.StatusManager:CastStatusValue(StatusType.GoodStatusDamageCounteract, 200)
            return table.concat({
              hub:GetFloat(AttributeType.AttHpMax0), hub.BuffManager:GetBuffTime(22), left, EffectCalc.CalcEffectValue(500, 7),
              Formula.CalcAttribute(100, 1), tostring(effect:NeedSaveEffect()), tostring(SAutoCheckAddState() ~= nil) }, ' ')
            """);

        // In order: the 100 added to the maximum, the 12 s of varnish, what its 150 leave of 200
        // damage, two results of the formulas, and two checks that give true.
        Assert.Equal("100 12 50 7 100 true true", answer.Read<string>());
    }

    [Fact]
    public void The_tutorial_hears_of_every_hit_on_a_cracked_base_of_the_computer()
    {
        var own = Stand(0, 0, 10, 801);
        var computers = Stand(1, 0, -10, 801);
        // The callback sits on a shared instance, so it is kept and put back before the assertion,
        // which could otherwise fail and leave the counter in place.
        var hook = GameGuideData.Instance.baseBuildHalfHpCallBack;
        var calls = 0;
        GameGuideData.Instance.baseBuildHalfHpCallBack = () => calls++;

        foreach (var hp in (float[])[3600, 3599, 3000])
            own.HP = computers.HP = hp;

        GameGuideData.Instance.baseBuildHalfHpCallBack = hook;
        // The computer's base calls at 3599 and at 3000 but not at exactly 3600, and the player's
        // own base does not call at all.
        Assert.Equal(2, calls);
    }
}
