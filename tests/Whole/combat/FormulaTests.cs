/*
 * Calls the functions of Formula directly and compares their results with numbers worked out by
 * hand. Some tests use the factors as they are loaded, others write their own into the static
 * fields of FormulaParam. Those fields outlive the test, so Dispose loads them again after each
 * case. Units are stood up only where a function reads levels, attributes or states from them.
 */
using static Meridel.AttributeType;
using static Meridel.FormulaParam;

namespace Whole.Tests;

public sealed class FormulaTests : ShootingRange
{
    public override void Dispose()
    {
        // Emptied before the load, so that nothing a test left in it remains beside the loaded
        // values.
        C26.Clear();
        FormulaParam.Load();
        base.Dispose();
    }

    /// <summary>
    /// Growth counts from level 1, so levels 0 and 1 give the value back, whatever the difficulty.
    /// A negative value ends at 0.
    /// </summary>
    [Theory]
    [InlineData(100, 1, -1, 100)]
    [InlineData(100, 0, 3, 100)]
    [InlineData(100, 5, 2, 150)] // 4 × 0.1 + 20 / 200
    [InlineData(-100, 5, 2, 0)]
    public void An_attribute_grows_with_the_level(float value, int level, int difficulty, float expected) =>
        Assert.Equal(expected, Formula.CalcAttribute(value, level, difficulty), 3);

    /// <summary>
    /// With a divisor of 0 the difficulty's part drops out and the level's part stays: 100 × (1 + 4
    /// × 0.1) = 140. Two births and one direct call meet the zero, yet one error is expected.
    /// </summary>
    [Fact]
    public void Without_the_divisor_units_live_and_the_log_says_it_once()
    {
        var divisor = GameParam.AttributeCalcC2;
        GameParam.AttributeCalcC2 = 0;
        try
        {
            Assert.Equal((1000, 1000), (Stand(0, 0, 0).HP, Stand(1, 0, 2).HP));
            Assert.Equal(140, Formula.CalcAttribute(100, 5), 3);
            ExpectError("AttributeCalc.C2");
        }
        finally
        {
            // Dispose reloads FormulaParam but not GameParam, so this value has to be put back
            // here, even after a failed assertion.
            GameParam.AttributeCalcC2 = divisor;
        }
    }

    [Fact]
    public void As_they_are_shipped_the_factors_change_nothing()
    {
        var (attacker, target) = (Stand(0, 0, 0), Stand(1, 0, 2));

        Assert.Equal(100, Formula.AttAtkCalc(100, 9, 2));
        Assert.Equal(50, Formula.AttDefCalc(300, 100, 50));
        Assert.Equal(1, Formula.HitRate(attacker, target));
        Assert.Equal(20, Formula.LuckHurtRate(20, 4), 3);
        Assert.Equal(1.5f, Formula.LuckHurtCalc(0.5f, 0));
        Assert.Equal((0, 0), (Formula.DamageBalance(50, 10), Formula.DamageBalance(50, 0)));
        Assert.Equal(30, Formula.BaseDamageCalc(attacker, target, 50, 20, 0, 1, bIsLuck: true));
    }

    /// <summary>
    /// The gap is held between -2 and 5, and each side has its own slope. 4 against 1 gives 100 × 2
    /// × (1 + 3 × 0.1) = 260; 1 against 9 gives 100 × 2 × (1 - 2 × 0.05) = 180. A level outside 1
    /// to 200 gives 0.
    /// </summary>
    [Theory]
    [InlineData(4, 1, 260)]
    [InlineData(200, 1, 300)]
    [InlineData(1, 9, 180)]
    [InlineData(0, 1, 0)]
    [InlineData(1, 201, 0)]
    public void Attack_follows_the_gap_between_the_levels(int level, int otherLevel, float expected)
    {
        (C1, C2, C3) = (2, 5, -2);
        (C4, C5) = (0.1f, 0.05f);

        Assert.Equal(expected, Formula.AttAtkCalc(100, level, otherLevel), 3);
    }

    /// <summary>
    /// The gap loses its fraction toward zero: 119.9 against 100 counts as 19, so 50 × 2 × (1 -
    /// 0.19) = 81, and 80.1 as -19, so 100 × (1 + 19 × 0.02) = 138. For 300 the gap of 200 is cut
    /// to 50.
    /// </summary>
    [Theory]
    [InlineData(119.9f, 81)]
    [InlineData(80.1f, 138)]
    [InlineData(300, 50)]
    public void Defence_follows_the_gap_between_the_attacks_in_whole_percent(float attack, float expected)
    {
        (C11, C12, C13) = (2, 50, -30);
        (C14, C15) = (0.01f, 0.02f);

        Assert.Equal(expected, Formula.AttDefCalc(attack, 100, 50), 3);
    }

    [Fact]
    public void Luck_and_balance_keep_their_bounds()
    {
        (C6, C7) = (0.5f, 6);
        (C8, C9, C10) = (2, 0.1f, 1.2f);
        (C1, C11) = (2, 4);
        (C21, C22, C23, C24) = (5, 0.5f, 0.4f, -1);

        Assert.Equal(6, Formula.LuckHurtRate(20, 4), 3);
        Assert.Equal(2.4f, Formula.LuckHurtCalc(2, 3), 3);
        Assert.Equal(1.2f, Formula.LuckHurtCalc(2, 30), 3);
        Assert.Equal(25, Formula.DamageBalance(50, 10), 3); // 100 × 0.5 × (40 - 20) / 40
        // 100 × 0.5 × (400 - 20) / 400 would be 47.5; the bound is 100 × 0.4.
        Assert.Equal(40, Formula.DamageBalance(50, 100), 3);
    }

    [Fact]
    public void Hit_rate_and_base_damage_take_the_effects_of_both_units()
    {
        var attacker = Stand(0, 0, 0);
        var target = Stand(1, 0, 2);
        attacker.Level = 3;
        attacker.AttributeEffect.SetFloat(AttRateHit, 20);
        target.AttributeEffect.SetFloat(AttRateDodge, 34);
        attacker.AddState(State("5:4 13:50% 10:100%"));
        target.AddState(State("12:20% 11:-25%"));
        (C16, C17, C18) = (0.4f, 1, 0.1f);
        (C19, C20, C25) = (2, 0.05f, 0);

        // 0.4 × 30 / 40 + 0.1 = 0.4; half more; a fifth less.
        Assert.Equal(0.48f, Formula.HitRate(attacker, target), 4);
        Assert.Equal(0, Formula.HitRate(attacker, null));
        C18 = 2;
        // Unbounded it would be (0.3 + 2) × 1.5 × 0.8 = 2.76; the rate stops at 2.
        Assert.Equal(2, Formula.HitRate(attacker, target));

        // (50 - 20 + 10) × 3 for luck × 2 × 0.75 = 180. Without luck the 3 is ignored, and an
        // attack below the defence leaves 1, times 1.5. A luck factor of 0 still ends at 1.
        Assert.Equal(180, Formula.BaseDamageCalc(attacker, target, 50, 20, 10, 3, bIsLuck: true), 3);
        Assert.Equal(1.5f, Formula.BaseDamageCalc(attacker, target, 5, 20, 0, 3, bIsLuck: false), 3);
        Assert.Equal(1, Formula.BaseDamageCalc(attacker, target, 50, 20, 10, 0, bIsLuck: true));
    }
}
