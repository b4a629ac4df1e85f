/*
 * Answers what GoapGoal leaves open from a single table row, which is looked up once at
 * construction. Subclasses narrow this through IsPossible or override single steps.
 */
namespace Meridel;

/// <summary>A goal as its row of <see cref="GoalTable"/> describes it.</summary>
public abstract class TableGoal(GoapGoalType goalType, Agent agent) : GoapGoal(goalType, agent)
{
    /// <summary>
    /// The type must have a row, as the members read it without a check.
    /// </summary>
    private readonly GoalRow _row = GoalTable.RowOf(goalType);

    public override void InitGoal() => Critical = _row.Critical;

    /// <summary>
    /// IsPossible is asked only when the fact holds, so an override may do real work there, such as
    /// choosing an attack.
    /// </summary>
    public override void CalculateGoalRelevancy() =>
        GoalRelevancy = _row.When.HoldsIn(WorldState) && IsPossible() ? _row.Worth(BlackBoard) : 0;

    /// <summary>What the goal needs beside the fact of its row.</summary>
    private protected virtual bool IsPossible() => true;

    public override float GetMaxRelevancy() => _row.Worth(BlackBoard);

    /// <summary>
    /// Without EndsWithFact a goal that has no plan counts as satisfied too.
    /// </summary>
    public override bool IsSatisfied() => _row.EndsWithFact ? _row.Wants.HoldsIn(WorldState) : IsPlanFinished();

    public override void SetWsSatisfactionForPlanning(WorldState worldState) => _row.Wants.WriteTo(worldState);

    public override bool IsWsSatisfiedForPlanning(WorldState worldState) => _row.Wants.HoldsIn(worldState);

    /// <summary>
    /// Without a rest the time is 0, which has already passed, so IsDisabled does not hold the goal
    /// back.
    /// </summary>
    protected override void SetDisableTime() =>
        NextEvaluationTime = _row.Rest is { } rest ? TsTime.timeSinceLevelLoad + rest(BlackBoard) : 0;
}
