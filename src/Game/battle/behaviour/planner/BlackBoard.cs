namespace Meridel;

public enum MotionType { None, Rotate, Run, Roll, Attack, Injury, Knockdown, Death, Knockback, Pull, Charge }

/// <summary>The memory through which the parts of a unit talk. It outlives the unit's death: writers set what they need.</summary>
public sealed class BlackBoard
{
    // Seconds for which a goal rests after it was dropped.
    public float
        GoapGoToDelay, GoapAttackTargetDelay, GoapLookAtDesiredTargetDelay, GoapSwitchWeaponDelay, GoapFollowDelay,
        GoapFrzDelay;

    // What each goal is worth. Of two equals the one registered first wins.
    public float
        GoapGoToRelevancy, GoapLookAtDesiredTargetRelevancy, GoapAttackTargetAutoSkillRelevancy, GoapMoveRelevancy,
        GoapAttackTargetManualSkillRelevancy, GoapSwitchWeaponRelevancy, GoapReactToInjuryRelevancy, GoapFollowRelevancy,
        GoapReactToKnockbackRelevancy, GoapReactToPullRelevancy, GoapChargeRelevancy, GoapPlayAnimRelevancy,
        GoapReturnRelevancy, GoapFrzRelevancy, GoapReactToDeathRelevancy, GoapBornRelevancy;

    public BlackBoard() => ResetGoals();

    // What the unit is asked to do.
    public Vector3 DesiredDirection { get; set; }
    public Vector3 DesiredPosition { get; set; }
    public string? DesiredAnim { get; set; }
    public AgentActionGoTo.EFollwType FollowType { get; set; }

    /// <summary>Where the unit marches when it has nothing else to do; zero = nowhere.</summary>
    public Vector3 Destination { get; set; }

    /// <summary>Whether a hit makes the unit flinch. Only its script sets this.</summary>
    public bool ReactOnHit { get; set; }

    // What the unit is doing, as its animation states tell.
    public MotionType MotionType { get; set; }
    public Vector3 MoveDir { get; set; }
    public float Speed { get; set; }
    public Vector3 Velocity { get; set; }

    /// <summary>Seconds since the last command.</summary>
    public float IdleTimer { get; set; }

    /// <summary>Seconds for which the unit does not set out, because it has just got nowhere.</summary>
    public float RestTime { get; set; }

    // What has happened to the unit.
    public ActionDataKnockback ActionDataKnockback { get; } = new();
    public ActionDataPull ActionDataPull { get; } = new();
    public ActionDataCharge ActionDataCharge { get; } = new();
    public DeathType DeathType { get; set; }
    public Vector3 DamageSourcePosition { get; set; }

    /// <summary>Takes back what scripts have changed.</summary>
    internal void ResetGoals()
    {
        GoapGoToDelay = 0.1f;
        GoapAttackTargetDelay = 0;
        GoapLookAtDesiredTargetDelay = 0.5f;
        GoapSwitchWeaponDelay = 1;
        GoapFollowDelay = 1;
        GoapFrzDelay = 0.1f;

        GoapGoToRelevancy = 10;
        GoapLookAtDesiredTargetRelevancy = 20;
        GoapAttackTargetAutoSkillRelevancy = 50;
        GoapMoveRelevancy = 110;
        GoapAttackTargetManualSkillRelevancy = 120;
        GoapSwitchWeaponRelevancy = 130;
        GoapReactToInjuryRelevancy = 150;
        GoapFollowRelevancy = 200;
        GoapReactToKnockbackRelevancy = 210;
        GoapReactToPullRelevancy = 220;
        GoapChargeRelevancy = 230;
        GoapPlayAnimRelevancy = 250;
        GoapReturnRelevancy = 250;
        GoapFrzRelevancy = 400;
        GoapReactToDeathRelevancy = 500;
        GoapBornRelevancy = 1000;
    }

    public void Update()
    {
        IdleTimer += TsTime.deltaTime;
        RestTime = MathF.Max(RestTime - TsTime.deltaTime, 0);
    }
}
