/*
 * Turns base values, levels and the constants of GameParam and FormulaParam into attributes and
 * combat numbers. CalcAttribute grows a table value by level and, in one overload, scales it by
 * difficulty; HasQuadraticGrowth guards its division. The other public methods are independent
 * steps for attack, defence, hit, luck and damage, which do not call each other, and Limit keeps
 * several of them in bounds. The only state is the flag for the missing divisor.
 */
using static Meridel.AttributeType;
using static Meridel.FormulaParam;

namespace Meridel;

/// <summary>Formulas over the tuning constants. The battle itself uses only CalcAttribute; the others are for scripts.</summary>
public static class Formula
{
    private const int TopLevel = 200;

    private static bool _hasMissedC2;

    /// <summary>A value of the unit table, grown to this level.</summary>
    public static float CalcAttribute(float initValue, int level)
    {
        var value = MathF.Max(0, initValue);
        var n = Math.Max(1, level);
        // With C1 = 0.1, C2 = 2 and level 3 the growth is 0.2 + 6 / 2 = 3.2, so 100 becomes 420.
        // Level 1 gives no growth. The cast to long keeps the product from overflowing.
        var growth = GameParam.AttributeCalcC1 * (n - 1);
        if (HasQuadraticGrowth())
            growth += (long)n * (n - 1) / GameParam.AttributeCalcC2;

        return value + value * growth;
    }

    public static float CalcAttribute(float initValue, int level, int difficulty)
    {
        // The cast to uint turns a negative difficulty into a huge one, so values off either end
        // of the list get factor 1.
        var factors = GameParam.AttributeCalcDifficulty;
        return CalcAttribute(initValue, level) * ((uint)difficulty < factors.Count ? factors[difficulty] : 1);
    }

    /// <summary>Attack, by the gap between the levels.</summary>
    public static float AttAtkCalc(float fBaseValue, int nLevel, int nBeLevel)
    {
        if (nLevel is < 1 or > TopLevel || nBeLevel is < 1 or > TopLevel)
            return 0;

        var factor = nLevel > nBeLevel ? C4 : C5;
        return C1 * fBaseValue * (factor * Limit(nLevel - nBeLevel, most: C2, least: C3) + 1);
    }

    /// <summary>Defence, by the gap between the attacks in whole percent.</summary>
    public static float AttDefCalc(float fAtack, float fBeAtack, float fBeDef)
    {
        // 150 against 100 gives 50; the cast drops the fraction toward zero.
        var percent = (int)(100 * (fAtack - fBeAtack) / fBeAtack);
        var factor = fAtack > fBeAtack ? C14 : C15;
        return C11 * fBeDef * (1 - factor * Limit(percent, most: C12, least: C13));
    }

    public static float HitRate(Agent? aAttackerAgent, Agent? aBeAttackerAgent)
    {
        if (aAttackerAgent is null || aBeAttackerAgent is null)
            return 0;

        var attacker = aAttackerAgent.AttributeEffect;
        var target = aBeAttackerAgent.AttributeEffect;
        var byLevel = C19 * aAttackerAgent.Level; // weighs on both sides
        var rate = C16 * (attacker.HItRate + byLevel) / (target.Dodge + byLevel);
        rate += C20 * (aAttackerAgent.Level - aBeAttackerAgent.Level);
        // Each step works on the rate left by the one before, so the dodge part is reckoned from a
        // rate that already has the hit bonus.
        rate += attacker.CalcPropValue(AttHitAdd, rate);
        rate -= target.CalcPropValue(AttDodgeAdd, rate);
        return Limit(rate, most: C17, least: C18);
    }

    /// <summary>
    /// Falls as the level rises: C6 * Luck at level 0, half of that where the level equals C7.
    /// </summary>
    public static float LuckHurtRate(float Luck, int nLevel) => C7 * (C6 * Luck / (nLevel + C7));

    public static float LuckHurtCalc(float LuckHurt, float beLuckAnt) => MathF.Max(LuckHurt + 1 - C8 * beLuckAnt * C9, C10);

    public static float DamageBalance(float Atack, float BeDef)
    {
        var attack = C1 * Atack;
        var defence = C11 * BeDef;
        return attack * Limit(C22 * (defence - attack / C21) / defence, most: C23, least: C24);
    }

    /// <summary>Damage with a random spread, at least 1.</summary>
    public static float BaseDamageCalc(
        Agent? aAttack, Agent? aBettack, float fAtack, float BeDef, float HurtBanlance, float fLuckHurt, bool bIsLuck)
    {
        if (aAttack is null || aBettack is null)
            return 0;

        var damage = MathF.Max(fAtack - BeDef, 1) + HurtBanlance;
        damage += aAttack.AttributeEffect.CalcPropValue(AttDamageAdd, damage);
        damage += aBettack.AttributeEffect.CalcPropValue(AttDamageSub, damage);
        if (bIsLuck)
            damage *= fLuckHurt;

        return MathF.Max(Chance.Range(1 - C25, 1 + C25) * damage, 1);
    }

    /// <summary>Where the bounds cross, the lower one wins.</summary>
    private static float Limit(float value, float most, float least) => MathF.Max(MathF.Min(value, most), least);

    /// <summary>Says once that the divisor is missing.</summary>
    private static bool HasQuadraticGrowth()
    {
        var isMissing = GameParam.AttributeCalcC2 == 0;
        if (isMissing && !_hasMissedC2)
            Repo.LogError("AttributeCalc.C2 is missing or 0: attributes grow by AttributeCalc.C1 alone");

        // Follows the constant, so the error is logged again if the divisor comes back and goes
        // missing a second time.
        _hasMissedC2 = isMissing;
        return !isMissing;
    }
}
