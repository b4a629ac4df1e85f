namespace Meridel;

/// <summary>No action of ours switches a weapon: a script that adds this goal must give an action that effect.</summary>
public sealed class GoapGoalSwitchWeapon(Agent agent) : TableGoal(GoapGoalType.SwitchWeapon, agent)
{
    private protected override bool IsPossible() => !AttackManager.IsAttacking && Agent.IsAlive && !WorldState.Is(PropKey.InBorn);
}
