/*
 * Gives a class to each goal that needs no condition, skill or plan check of its own. Each only
 * passes its type to TableGoal, which reads relevancy, wanted fact and rest from the row, so their
 * behaviour is changed in GoalTable.
 */
namespace Meridel;

// The goals that are nothing but their row.

public sealed class GoapGoalGoTo(Agent agent) : TableGoal(GoapGoalType.Goto, agent);

public sealed class GoapGoalReturn(Agent agent) : TableGoal(GoapGoalType.Return, agent);

public sealed class GoapGoalCharge(Agent agent) : TableGoal(GoapGoalType.Charge, agent);

public sealed class GoapGoalPlayAnim(Agent agent) : TableGoal(GoapGoalType.PlayAnim, agent);

public sealed class GoapGoalFrz(Agent agent) : TableGoal(GoapGoalType.Frz, agent);

public sealed class GoapGoalReactToInjury(Agent agent) : TableGoal(GoapGoalType.ReactToInjury, agent);

public sealed class GoapGoalReactToKnockback(Agent agent) : TableGoal(GoapGoalType.ReactToKnockback, agent);

public sealed class GoapGoalReactToPull(Agent agent) : TableGoal(GoapGoalType.ReactToPull, agent);
