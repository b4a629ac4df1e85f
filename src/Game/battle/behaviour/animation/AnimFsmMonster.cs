/*
 * Supplies the states that the base machine picks from by command type.
 */
namespace Meridel;

/// <summary>The machine that every unit has.</summary>
public sealed class AnimFsmMonster(Agent agent) : AnimFsm(agent)
{
    private protected override AnimState[] MakeStates(Agent unit) => StatesOfEveryUnit(unit);

    /// <summary>
    /// Idle must stay first: Initialize takes entry 0 as the state to fall back to. AnimFsmPlayer
    /// appends its own state behind these.
    /// </summary>
    internal static AnimState[] StatesOfEveryUnit(Agent unit) =>
    [
        new AnimStateIdle(unit), new AnimStateGoTo(unit), new AnimStateRotate(unit), new AnimStateAttackTarget(unit),
        new AnimStateInjury(unit), new AnimStateDeath(unit), new AnimStateBorn(unit), new AnimStateKnockback(unit),
        new AnimStatePull(unit), new AnimStateCharge(unit), new AnimStatePlayAnim(unit), new AnimStateFrz(unit),
    ];
}
