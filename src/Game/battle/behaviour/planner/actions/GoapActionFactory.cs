/*
 * Builds the action object for a type and lets InitAction fill it before handing it out, so that
 * the caller gets it with its cost, precedence and facts in place.
 */
namespace Meridel;

public static class GoapActionFactory
{
    public static GoapAction? Create(GoapActionType type, Agent agent)
    {
        // A new type needs a case here and, if it is a TableAction, a row in ActionTable. A type
        // without a case, such as SwitchWeapon or Count, is logged and gives null.
        GoapAction? action = type switch
        {
            GoapActionType.AttackTarget => new GoapActionAttackTarget(agent),
            GoapActionType.Born => new GoapActionBorn(agent),
            GoapActionType.Death => new GoapActionDeath(agent),
            GoapActionType.Knockback => new GoapActionKnockback(agent),
            GoapActionType.Follow => new GoapActionFollow(agent),
            GoapActionType.GoTo => new GoapActionGoTo(agent),
            GoapActionType.GoToAttackRange => new GoapActionGoToAttackRange(agent),
            GoapActionType.Injury => new GoapActionInjury(agent),
            GoapActionType.LookAtAttackTarget => new GoapActionLookAtAttackTarget(agent),
            GoapActionType.LookAtDesiredTarget => new GoapActionLookAtDesiredTarget(agent),
            GoapActionType.Move => new GoapActionMove(agent),
            GoapActionType.Pull => new GoapActionPull(agent),
            GoapActionType.Charge => new GoapActionCharge(agent),
            GoapActionType.PlayAnim => new GoapActionPlayAnim(agent),
            GoapActionType.Frz => new GoapActionFrz(agent),
            GoapActionType.Return => new GoapActionReturn(agent),
            _ => null,
        };
        if (action is null)
            Repo.LogError("Unknown GoapAction");

        // Until this has run, the cost is 0 and the action has no effects or preconditions for the
        // search to use.
        action?.InitAction();
        return action;
    }
}
