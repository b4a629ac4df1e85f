/*
 * Picks a planner by a unit's AI type and fills it with that kind's goals and actions. Create only
 * constructs the planner; the lists are registered when Initialize of the base class calls
 * PreInitialize, before it builds the table of action effects. The order of goals counts, since
 * the earlier of two equals wins, while actions are stored by their type.
 */
using Act = Meridel.GoapActionType;
using Goal = Meridel.GoapGoalType;

namespace Meridel;

/// <summary>Each kind of unit has its own set of goals and actions. Scripts may add more.</summary>
public static class GoapManagerFactory
{
    public static GoapManager? Create(Agent agent)
    {
        switch (agent.GetAIType())
        {
            case TsAIType.CAIMonster: return new GoapManagerMonster(agent);
            case TsAIType.CAIBuilding: return new GoapManagerBuilding(agent);
            case TsAIType.CAIArmory: return new GoapManagerArmory(agent);
            case TsAIType.CAIControlTower: return new GoapManagerStockade(agent);
        }

        // A type without a case above is logged and yields null, so callers must cope with a unit
        // that has no planner.
        Repo.LogErrorFormat("[GoapManager] invalid agent type, {0}", agent.Name);
        return null;
    }
}

public sealed class GoapManagerMonster(Agent agent) : GoapManager(agent)
{
    /// <summary>
    /// Goto, knockback, pull and charge are registered only here, each goal beside the action of
    /// its name.
    /// </summary>
    public override void PreInitialize() => Register(
        [
            Goal.LookAtDesiredTarget, Goal.AttackTarget, Goal.ReactToInjury, Goal.ReactToDeath, Goal.Born,
            Goal.ReactToKnockback, Goal.ReactToPull, Goal.Charge, Goal.Frz, Goal.Goto, Goal.PlayAnim,
        ],
        [
            Act.GoToAttackRange, Act.LookAtAttackTarget, Act.LookAtDesiredTarget, Act.AttackTarget, Act.Injury, Act.Death,
            Act.Born, Act.Knockback, Act.Pull, Act.Charge, Act.Frz, Act.GoTo, Act.PlayAnim,
        ]);
}

public sealed class GoapManagerBuilding(Agent agent) : GoapManager(agent)
{
    /// <summary>
    /// With no GoToAttackRange registered, the search cannot put that step into an attack plan.
    /// </summary>
    public override void PreInitialize() => Register(
        [Goal.LookAtDesiredTarget, Goal.AttackTarget, Goal.ReactToInjury, Goal.ReactToDeath, Goal.Born, Goal.Frz, Goal.PlayAnim],
        [
            Act.LookAtAttackTarget, Act.LookAtDesiredTarget, Act.AttackTarget, Act.Injury, Act.Death,
            Act.Born, Act.Frz, Act.PlayAnim,
        ]);
}

public sealed class GoapManagerArmory(Agent agent) : GoapManager(agent)
{
    public override void PreInitialize() => Register(
        [Goal.ReactToInjury, Goal.ReactToDeath, Goal.Born, Goal.Frz, Goal.PlayAnim],
        [Act.Injury, Act.Death, Act.Born, Act.Frz, Act.PlayAnim]);
}

public sealed class GoapManagerStockade(Agent agent) : GoapManager(agent)
{
    /// <summary>
    /// Without Frz in either list, that goal is never weighed unless something adds it later.
    /// </summary>
    public override void PreInitialize() => Register(
        [Goal.ReactToInjury, Goal.ReactToDeath, Goal.Born, Goal.PlayAnim],
        [Act.Injury, Act.Death, Act.Born, Act.PlayAnim]);
}
