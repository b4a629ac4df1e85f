namespace Meridel;

/// <summary>An action that uses the attack manager's skill. The shots are built first, and the clip's events fire them.</summary>
public abstract class SkillAction(GoapActionType type, Agent agent) : TableAction(type, agent)
{
    private protected override void Begin()
    {
        Attack.BeginAttack();
        Send();
    }

    public override void Deactivate()
    {
        Attack.FinishAttack();
        base.Deactivate();
    }
}
