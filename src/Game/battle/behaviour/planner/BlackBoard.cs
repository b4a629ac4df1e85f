namespace Meridel;

public enum MotionType { None, Rotate, Run, Roll, Attack, Injury, Knockdown, Death, Knockback, Pull, Charge }

/// <summary>The memory through which the parts of a unit talk. It outlives the unit's death: writers set what they need.</summary>
public sealed class BlackBoard
{
    // Seconds for which a goal rests after it was dropped.
    public float GoapGoToDelay = 0.1f;
    public float GoapAttackTargetDelay = 0;
    public float GoapLookAtDesiredTargetDelay = 0.5f;
    public float GoapSwitchWeaponDelay = 1;
    public float GoapFollowDelay = 1;
    public float GoapFrzDelay = 0.1f;

    // What each goal is worth. Of two equals the one registered first wins.
    public float GoapGoToRelevancy = 10;
    public float GoapLookAtDesiredTargetRelevancy = 20;
    public float GoapAttackTargetAutoSkillRelevancy = 50;
    public float GoapMoveRelevancy = 110;
    public float GoapAttackTargetManualSkillRelevancy = 120;
    public float GoapSwitchWeaponRelevancy = 130;
    public float GoapReactToInjuryRelevancy = 150;
    public float GoapFollowRelevancy = 200;
    public float GoapReactToKnockbackRelevancy = 210;
    public float GoapReactToPullRelevancy = 220;
    public float GoapChargeRelevancy = 230;
    public float GoapPlayAnimRelevancy = 250;
    public float GoapReturnRelevancy = 250;
    public float GoapFrzRelevancy = 400;
    public float GoapReactToDeathRelevancy = 500;
    public float GoapBornRelevancy = 1000;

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

    public void Update()
    {
        IdleTimer += TsTime.deltaTime;
        RestTime = MathF.Max(RestTime - TsTime.deltaTime, 0);
    }
}
