namespace Meridel;

public sealed class GoapGoalLookAtDesiredTarget(Agent agent) : TableGoal(GoapGoalType.LookAtDesiredTarget, agent)
{
    // A unit that is under way turns only when it has arrived.
    private protected override bool IsPossible() =>
        TargetManager.DesiredTarget.Exists() && (!Agent.MoveableObject || WorldState.Is(PropKey.AtTargetPos));

    public override bool IsPlanValid() =>
        TargetManager.DesiredTarget.Exists() && !WorldState.Is(PropKey.LookAtDesiredTarget) && base.IsPlanValid();
}
