/*
 * Sorts effects and statuses into kinds, mostly by comparing enum values, so the answers depend on
 * the order and numbers of the enum members. AttributeEffect uses it to choose an effect's mode
 * and flags and to decide whether a newcomer replaces a held effect. Effect2Status links an effect
 * kind to the status it sets. A new kind must be numbered inside the right range, and a new status
 * effect also needs an entry there.
 */
using static Meridel.EffectType;
using static Meridel.StatusType;

namespace Meridel;

/// <summary>What kind of effect or status a number stands for.</summary>
public static class AttributeUtility
{
    /// <summary>
    /// The last number that still counts as a status effect. One without an entry in Effect2Status
    /// passes IsStatusEffect, yet GetStatusType answers Invalid for it.
    /// </summary>
    private const EffectType LastStatusEffect = (EffectType)800;

    public static readonly Dictionary<EffectType, StatusType> Effect2Status = new()
    {
        [CannotHit500] = BadStatusCannotHit,
        [StatusFrz501] = BadStatusFrz,
        [StatusBaTi502] = GoodStatusBaTi,
        [StatusDamageCounteract503] = GoodStatusDamageCounteract,
        [StatusDamageCounteractCount504] = GoodStatusDamageCounteractCount,
        [ImmunityDamage505] = GoodImmunityDamage,
        [StatusImmunityBadStatus506] = GoodImmunityBadStatus,
        [StatusInviolacy507] = EffectSwitchStatusCannotBeHit,
        [StatusCamouflage508] = EffectSwitchStatusCannotBeSearch,
        [StatusNoAction509] = EffectStatusNoAction,
    };

    public static bool IsAttributeEffect(EffectType effectType) => effectType < LoseHp300;
    public static bool IsKeepingEffect(EffectType effectType) => effectType is >= LoseHp300 and <= AddMp303;
    /// <summary>
    /// Takes the id of an effect, not its kind; 5 and 8 are both included.
    /// </summary>
    public static bool IsKeepingEffectById(int effectId) => effectId is >= 5 and <= 8;
    public static bool IsInvalidInBorn(EffectType effectType) => effectType == StatusFrzTime19;
    public static bool IsStatusEffect(EffectType effectType) => effectType is >= CannotHit500 and <= LastStatusEffect;

    /// <summary>These set their status again on every tick.</summary>
    public static bool IsMultiTimeEffect(EffectType effectType) =>
        effectType is CannotHit500 or StatusFrz501 or StatusBaTi502 or StatusInviolacy507 or StatusCamouflage508;

    // No kind is any of these, unless a script replaces the answer.
    public static bool IsCanGoUpEffect(EffectType effectType) => false;
    public static bool IsOnlyCalcEffect(EffectType effectType) => false;
    public static bool IsDropDecimalEffect(EffectType effectType) => false;

    /// <summary>What is next to nothing counts as 0.</summary>
    public static float GetAvoidFloat(float effecValue) => MathF.Abs(effecValue) < 0.0001f ? 0 : effecValue;

    /// <summary>
    /// 0 is a valid id. DoUseSingleEffect passes -1 for an effect that belongs to no state.
    /// </summary>
    public static bool IsValidBuffId(int buffId) => buffId >= 0;

    /// <summary>A weaker repeat of an effect does not replace it.</summary>
    /// <param name="left">The newcomer.</param>
    public static bool CanReplaceEffect(Effect? left, Effect? right)
    {
        // Different effects do not compete, so their levels are not compared.
        if (left is null || right is null || left.EffectId != right.EffectId)
            return true;

        // A Single newcomer wins at whatever level, and a held effect with an Invalid mode cannot
        // defend its place.
        if (left.ExecuteMode == EffectExecuteMode.Single || right.ExecuteMode == EffectExecuteMode.Invalid)
            return true;

        // Signs are ignored and a tie goes to the newcomer: -4 replaces 3, 3 replaces 3, but 2
        // does not replace -3.
        return Math.Abs(left.EffectLevel) >= Math.Abs(right.EffectLevel);
    }

    public static StatusType GetStatusType(Effect effect) =>
        Effect2Status.TryGetValue(effect.EffectType, out var status) ? status : StatusType.Invalid;

    /// <summary>
    /// In the status ranges Begin is inside and End is the first value beyond.
    /// </summary>
    public static bool IsValidStatusType(StatusType statusType) => statusType is >= StatusBegin and < StatusEnd;
    public static bool IsBadStatus(StatusType statusType) => statusType is >= BadStatusBegin and < BadStatusEnd;
    public static bool IsGoodStatus(StatusType statusType) => statusType is >= GoodStatusBegin and < GoodStatusEnd;

    /// <summary>
    /// The family has two separate ranges, one among the bad statuses and one among the good; the
    /// three tests that follow are built the same way.
    /// </summary>
    public static bool IsTimeStatus(StatusType statusType) => statusType
        is (>= BadStatusTimeBegin and < BadStatusTimeEnd)
        or (>= GoodStatusTimeBegin and < GoodStatusTimeEnd);

    public static bool IsValueStatus(StatusType statusType) => statusType
        is (>= BadStatusValueBegin and < BadStatusValueEnd)
        or (>= GoodStatusValueBegin and < GoodStatusValueEnd);

    public static bool IsTimeValueStatus(StatusType statusType) => statusType
        is (>= BadStatusTimeValueBegin and < BadStatusTimeValueEnd)
        or (>= GoodStatusTimeValueBegin and < GoodStatusTimeValueEnd);

    public static bool IsSwitchStatus(StatusType statusType) => statusType
        is (>= BadStatusSwitchBegin and < BadStatusSwitchEnd)
        or (>= GoodStatusSwitchBegin and < GoodStatusSwitchEnd);
}
