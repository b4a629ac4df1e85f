/*
 * Turns the unit to the target manager's desired target, until the fact LookAtDesiredTarget holds
 * or the turn is over.
 */
namespace Meridel;

public sealed class GoapActionLookAtDesiredTarget(Agent agent) : TurningAction(GoapActionType.LookAtDesiredTarget, agent)
{
    private protected override Vector3? Aim => Agent.TargetManager.DesiredTarget.OrNull()?.Position;

    public override bool IsActionComplete() => Facts.Is(PropKey.LookAtDesiredTarget) || base.IsActionComplete();
}
