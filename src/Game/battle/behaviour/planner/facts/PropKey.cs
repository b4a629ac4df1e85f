namespace Meridel;

/// <summary>The facts that a unit's planner knows about it. All are flags, but for the order and the event.</summary>
public enum PropKey
{
    Invalid = -1,
    Idling,
    InFightState,
    InBlock,
    InDodge,
    AtTargetPos,
    AttackTarget,
    InAttackRange,
    LookAtAttackTarget,
    LookAtDesiredTarget,
    PlayAnim,
    OrderType,
    EventType,
    SwitchWeapon,
    Follow,
    InBorn,
    Charge,
    InFrz,
    Return,
    Count,
}

public enum PropType { Invalid = -1, Bool, Int, Float, Vector, Agent, Event, Order }

/// <summary>What has hit a unit; "In" while it reacts. A later value replaces an earlier one, never the reverse.</summary>
public enum GoapEventType { None, Injury, InInjury, Knockback, InKnockback, Pull, InPull, Died }
