/*
 * Runs a unit's death as a skill, once its event is Died.
 */
namespace Meridel;

public sealed class GoapActionDeath(Agent agent) : SkillAction(GoapActionType.Death, agent)
{
    public override bool ValidateContextPreconditions() => Facts.Event == GoapEventType.Died;
}
