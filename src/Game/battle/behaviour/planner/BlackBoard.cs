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
    public Vector3 DesiredDirection;
    public Vector3 DesiredPosition;
    public string? DesiredAnim;
    public AgentActionGoTo.EFollwType FollowType;

    /// <summary>Where the unit marches when it has nothing else to do; zero = nowhere.</summary>
    public Vector3 Destination;

    /// <summary>Whether a hit makes the unit flinch. Only its script sets this.</summary>
    public bool ReactOnHit;

    // What the unit is doing, as its animation states tell.
    public MotionType MotionType;
    public Vector3 MoveDir;
    public float Speed;
    public Vector3 Velocity;

    /// <summary>Seconds since the last command.</summary>
    public float IdleTimer;

    /// <summary>Seconds for which the unit does not set out, because it has just got nowhere.</summary>
    public float RestTime;

    // What has happened to the unit.
    public readonly ActionDataKnockback ActionDataKnockback = new();
    public readonly ActionDataPull ActionDataPull = new();
    public readonly ActionDataCharge ActionDataCharge = new();
    public DeathType DeathType;
    public Vector3 DamageSourcePosition;

    public void Update()
    {
        IdleTimer += TsTime.deltaTime;
        RestTime = MathF.Max(RestTime - TsTime.deltaTime, 0);
    }
}
