/*
 * Attacks the target and, once the attack phase is done, chains a serial skill within the same
 * step of the plan. SkillAction begins the attack and sends the first command; a follow-up
 * replaces _action, so completion then waits for the newer command.
 */
namespace Meridel;

public sealed class GoapActionAttackTarget(Agent agent) : SkillAction(GoapActionType.AttackTarget, agent)
{
    protected override void Update()
    {
        Interruptible = Attack.Interruptible;
        if (_action.Command is AgentActionAttackTarget { AttackPhaseDone: true } && !Facts.Is(PropKey.SwitchWeapon))
            FollowUp();
    }

    // A serial skill comes right after the blow, for the same target or the nearest other.
    private void FollowUp()
    {
        if (Agent.SkillManager.GetSerialSkill() is not { SubSkillData: { } row } skill)
            return;

        // The skill's own attack distance limits the search for another target.
        var target = Attack.CanAttack() ? Attack.Target : Agent.TargetManager.FindEnemy(row.AttackDistance);
        if (!target.Exists())
            return;

        Attack.SerialAttack(skill, target);
        Send();
    }

    public override bool IsActionComplete() => !_action.IsActive;

    public override bool ValidateAction() => base.ValidateAction() && Facts.Is(PropKey.AtTargetPos);
}
