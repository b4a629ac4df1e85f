namespace Meridel;

public sealed class GoapActionGoToAttackRange(Agent agent) : WalkingAction(GoapActionType.GoToAttackRange, agent)
{
    // A little nearer than needed, so that the walk never ends just short of the range.
    private protected override float Reach => Attack.AttackRange - 0.5f;

    private protected override void Begin()
    {
        if (Attack.Target.Exists())
            WalkTo(Attack.TargetPos);
    }

    protected override void Update()
    {
        base.Update();
        if (Attack.Target.Exists())
            Chase(Attack.TargetPos);
    }

    public override bool IsActionComplete() => Attack.TargetInAttackRange || _action.IsOver && !_action.HasFailed;

    public override bool ValidateAction() =>
        Attack.Target == Agent.TargetManager.DesiredTarget && Attack.CanAttack() && base.ValidateAction();
}
