/*
 * Turns the unit to its attack target, until the attack manager reports that it looks there or the
 * turn is over.
 */
namespace Meridel;

public sealed class GoapActionLookAtAttackTarget(Agent agent) : TurningAction(GoapActionType.LookAtAttackTarget, agent)
{
    private protected override Vector3? Aim => Attack.Target.Exists() ? Attack.TargetPos : null;

    public override bool IsActionComplete() => Attack.LookingAtTarget || base.IsActionComplete();
}
