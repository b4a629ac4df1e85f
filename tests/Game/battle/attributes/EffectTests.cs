/*
 * Checks how effects change attributes: which attribute an effect kind belongs to, how level and
 * formula give a value, and when an effect acts, is replaced or is taken back. An AttributeEffect
 * without an owner starts with a physical attack of 100. Tests add effects through Add or Make,
 * move time with Logic, and read the attribute or the lines that the callbacks left in _heard.
 */
using static Meridel.AttributeType;
using static Meridel.EffectType;
using Mode = Meridel.EffectExecuteMode;

namespace Game.Tests;

/// <summary>Effects on attributes that belong to no unit.</summary>
public sealed class EffectTests : TestGame
{
    private readonly AttributeEffect _hub = new(null);
    private readonly List<string> _heard = [];

    public EffectTests()
    {
        // Set before the callbacks are attached, so this first value leaves no line in _heard.
        _hub.SetFloat(AttPAtk, 100);
        _hub.SetFuncOnEffect(
            (kind, old, isBase, isUndo) => _heard.Add($"{kind} was {old:0.#}, base {isBase}, undo {isUndo}"),
            null, null, (effect, value, _) => _heard.Add($"{effect.EffectType} {value}"), null);
    }

    [Theory]
    [InlineData(AttHpMax, 1, true)]
    [InlineData(AttHpMax0, 1, false)]
    [InlineData(AttLuckHurt, 8, true)]
    [InlineData(AttSpeed, 9, false)]
    [InlineData(AttBloodAbsorb, 20, false)]
    [InlineData(AttDamageSubHuman, 24, false)]
    [InlineData(AttDamageBlood, 30, false)]
    public void An_attribute_is_changed_by_its_kind_of_effect(AttributeType attribute, int kind, bool isBase) =>
        Assert.Equal((kind, isBase), ((int)AttributeDefine.GetEffectType(attribute), AttributeDefine.IsBaseValue(attribute)));

    [Fact]
    public void What_is_no_attribute_reads_0_and_says_so()
    {
        // Bad input doesn't throw: a read gives 0, a write is dropped, and both log an error.
        Assert.Equal(0, _hub.GetFloat(AttEffectEnd));
        ExpectError("Invalid float attribute: T[AttEffectEnd]");
        _hub.SetFloat((AttributeType)40, 1);
        ExpectError("Invalid float attribute: T[40]");
        Assert.Equal(0, _hub.EffectAddDataValue((AttributeType)(-1)));
        ExpectError("Invalid attribute type.");
        Assert.Equal(0, _hub.EffectValueManager.GetTotalValue(LoseHp300));
        ExpectError("Invalid AttrEffect.");
        _hub.EffectValueManager.ChangeValue(HpAdd400, true, 1);
        ExpectError("Invalid effect type.");
    }

    [Theory]
    [InlineData(0, 0.2f)]
    [InlineData(1, 0)]
    [InlineData(2, 0.2f)]
    [InlineData(3, 20)]
    [InlineData(-1, 20)]
    [InlineData(-2, 0)]
    public void The_formula_turns_a_level_into_a_value(int formula, float expected) =>
        Assert.Equal(expected, EffectCalc.CalcEffectValue(formula, 20, 0.01f, PAtk2), 5);

    [Fact]
    public void Shares_count_on_the_base_and_amounts_come_on_top()
    {
        // 20% of 100 is 20, and formula 3 adds a plain 15, so the extra part is 35.
        var share = Add(PAtk2, 20);
        Add(PAtk2, 15, formula: 3);
        Assert.Equal(35, _hub.GetFloat(AttPAtk0), 3);

        // The share follows the new base: 200 + 40 + 15 = 255.
        _hub.SetFloat(AttPAtk, 200);
        Assert.Equal(255, _hub.Patk, 3);

        // The extra part can be overwritten directly, but this lasts until the next calculation:
        // taking the share back gives 200 + 15, without the 7.
        _hub.SetFloat(AttPAtk0, 7);
        Assert.Equal(207, _hub.Patk);

        _hub.UndoAndDelEffect(share);
        Assert.Equal(215, _hub.Patk, 3);
        Assert.Equal(
        [
            "PAtk2 was 100, base False, undo False",
            "PAtk2 was 120, base False, undo False",
            "PAtk2 was 135, base True, undo True",
            "PAtk2 was 255, base False, undo True",
            "PAtk2 was 207, base False, undo True",
        ], _heard);
    }

    [Theory]
    [InlineData(1, 0.5f, 3)]
    [InlineData(1, 0.495f, 4)] // the third tick steps over 0, which must not make it endless
    [InlineData(-1, 0.5f, 100)]
    public void A_timed_effect_is_taken_back_one_tick_after_its_time(float time, float tick, int expectedTicks)
    {
        Add(PAtk2, 20, mode: Mode.SingleTime, time: time);

        var ticks = 0;
        // 119 lies between 120 with the effect and 100 without it.
        for (; ticks < 100 && _hub.Patk > 119; ticks++)
            _hub.Logic(tick);

        Assert.Equal(expectedTicks, ticks);
    }

    [Fact]
    public void A_multi_effect_acts_on_every_tick_and_a_single_one_once()
    {
        Add(HpAdd400, 5, formula: 3, mode: Mode.MultiTime, time: 1);
        Add(HpMulti401, 7, formula: 3, mode: Mode.SingleTime, time: 1);

        for (var i = 0; i < 5; i++)
            _hub.Logic(0.5f);

        // The repeating effect acts when added and on the ticks at 0.5 and 1.0; the other three
        // ticks bring nothing more.
        Assert.Equal(["HpAdd400 5", "HpMulti401 7", "HpAdd400 5", "HpAdd400 5"], _heard);
    }

    [Theory]
    [InlineData(3, -1, 105)]
    [InlineData(5, -1, 105)]
    [InlineData(-5, -1, 95)]
    [InlineData(9, -1, 109)]
    [InlineData(9, 4, 105)] // an effect of a state never replaces
    public void A_repeated_skill_effect_replaces_the_former_unless_it_is_weaker(int level, int buffId, float expected)
    {
        Assert.True(_hub.AddAndUseEffect(FromSkill(5, -1)));

        _hub.AddAndUseEffect(FromSkill(level, buffId));

        Assert.Equal(expected, _hub.Patk, 3);

        static Effect FromSkill(int level, int buffId)
        {
            var effect = Make(PAtk2, level, 0, Mode.SingleForever, 0);
            // Source, effect id and giver are equal in both effects, which makes the second a
            // repetition of the first.
            effect.Source = EffectSource.Skill;
            effect.EffectId = 7;
            effect.FromObjectId = 1;
            effect.BuffId = buffId;
            return effect;
        }
    }

    [Fact]
    public void Clearing_bad_effects_spares_the_good_one_between_them()
    {
        // Two bad effects stand next to each other, which would expose a loop that skips an entry
        // after removing one. Just +50% remains, so 100 becomes 150.
        foreach (var level in (int[])[-10, -20, 50, -5])
            Add(PAtk2, level).SetEffectFlag(level < 0 ? EffectFlag.IsBad : EffectFlag.None);

        _hub.ClearBadEffect();

        Assert.Equal(150, _hub.Patk, 3);
    }

    [Fact]
    public void A_list_refuses_what_it_cannot_do_and_keeps_the_effect_as_it_is()
    {
        var effect = Add(PAtk2, 20);
        Assert.False(effect.Manager!.AddEffect(effect));
        ExpectError("Duplicate effect");

        var endless = Add(HpAdd400, 1, mode: Mode.MultiForever);
        Assert.False(endless.Manager!.UndoEffect(endless, 0, isForce: true));
        ExpectError("Invalid execute mode.");

        // The refused second add didn't count the 20% twice, and the refused undo left the mode as
        // it was.
        Assert.Equal((120, Mode.MultiForever), (MathF.Round(_hub.Patk), endless.ExecuteMode));
    }

    [Fact]
    public void An_effect_of_an_item_keeps_the_value_that_it_was_given()
    {
        // Computed from its level, the effect would be 99 * 0.01, a share of 0.99. The given value
        // 8 counts instead, as an amount: 100 + 8.
        var effect = Make(PAtk2, 99, 2, Mode.SingleForever, 0);
        effect.Source = EffectSource.Item;
        effect.DesValue = 8;

        _hub.AddAndUseEffect(effect);

        Assert.Equal(108, _hub.Patk);
    }

    private Effect Add(EffectType kind, int level, int formula = 0, Mode mode = Mode.SingleForever, float time = 0)
    {
        var effect = Make(kind, level, formula, mode, time);
        Assert.True(_hub.AddAndUseEffect(effect));
        return effect;
    }

    /// <summary>
    /// The parameter 0.01 makes a level a percentage under formulas 0 and 2. Both time fields get
    /// the same value.
    /// </summary>
    private static Effect Make(EffectType kind, int level, int formula, Mode mode, float time)
    {
        var effect = Effect.Create();
        effect.Source = EffectSource.Buff;
        effect.EffectType = kind;
        effect.EffectLevel = level;
        effect.FormulaId = formula;
        effect.Param0 = 0.01f;
        effect.ExecuteMode = mode;
        effect.EffectTime = effect.DataEffectTime = time;
        return effect;
    }
}
