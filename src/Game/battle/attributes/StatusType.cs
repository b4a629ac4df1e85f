namespace Meridel;

/// <summary>The conditions that a unit can be in, grouped by how they end.</summary>
public enum StatusType
{
    Invalid = -1,

    // Bad: by time, by their value being used up, by either, by being switched off.
    BadStatusStn, BadStatusFrz, BadStatusPsn, BadStatusCannotHit, BadStatusCannotMove,
    BadStatusCannotMedical,
    BadStatusDoublingDamageMoving,
    BadStatusNotMove,

    // Good: the same four groups.
    GoodStatusBaTi, GoodImmunityDamage, GoodImmunityBadStatus,
    GoodStatusInvildV,
    GoodStatusDoublingAttMoving, GoodStatusGoUpEffect, GoodStatusDamageCounteract, GoodStatusDamageCounteractCount,
    EffectSwitchStatusLowspeedImmune, EffectSwitchStatusHitdownImmune, EffectSwitchStatusHitbackImmune,
    EffectSwitchStatusFrzImmune, EffectSwitchStatusAllhurtImmone, EffectSwitchStatusCannotBeHit,
    EffectSwitchStatusCannotBeSearch, EffectStatusNoAction,

    // The borders of the groups; an end is the first that does not belong.
    StatusBegin = 0, StatusEnd = 24, StatusCount = 24,
    BadStatusBegin = 0, BadStatusEnd = 8, BadStatusCount = 8,
    BadStatusTimeBegin = 0, BadStatusTimeEnd = 5,
    BadStatusValueBegin = 5, BadStatusValueEnd = 6,
    BadStatusTimeValueBegin = 6, BadStatusTimeValueEnd = 7,
    BadStatusSwitchBegin = 7, BadStatusSwitchEnd = 8,
    GoodStatusBegin = 8, GoodStatusEnd = 24, GoodStatusCount = 16,
    GoodStatusTimeBegin = 8, GoodStatusTimeEnd = 11,
    GoodStatusValueBegin = 11, GoodStatusValueEnd = 12,
    GoodStatusTimeValueBegin = 12, GoodStatusTimeValueEnd = 16,
    GoodStatusSwitchBegin = 16, GoodStatusSwitchEnd = 24,
}
