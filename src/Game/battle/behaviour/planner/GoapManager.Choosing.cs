namespace Meridel;

public partial class GoapManager
{
    private GoapGoal? _currentGoal;

    public void Update()
    {
        UpdateCurrentGoal();
        ManageGoals();
    }

    /// <summary>Runs the plan, and drops the goal when the plan is done or cannot go on.</summary>
    public void UpdateCurrentGoal()
    {
        if (_currentGoal is not { } goal)
            return;

        var goesOn = goal.UpdateGoal();
        if (goesOn && goal.ReplanRequired())
            ReplanCurrentGoal();

        if (!goesOn || goal.IsPlanFinished())
            DropCurrentGoal();
    }

    /// <summary>Keeps the current goal or takes up another.</summary>
    public void ManageGoals()
    {
        if (!FindCriticalGoal() && !WeighCurrentGoal())
            FindNewGoal();
    }

    // False when the goal has had its time.
    private bool WeighCurrentGoal()
    {
        if (_currentGoal is not { } goal)
            return false;

        if (goal.ReplanRequired())
            return ReplanCurrentGoal();

        if (!goal.IsPlanValid() || goal.IsSatisfied())
            return false;

        if (goal.IsPlanInterruptible())
            FindMostImportantGoal();

        return true;
    }

    /// <summary>True when a critical goal has ended the current one, even if it found no plan.</summary>
    public bool FindCriticalGoal() => SwitchTo(GetCriticalGoal());

    public void FindMostImportantGoal() => SwitchTo(GetMostImportantGoal(_currentGoal?.GoalRelevancy ?? 0));

    public void FindNewGoal()
    {
        DropCurrentGoal();
        SwitchTo(GetMostImportantGoal(0));
    }

    public GoapGoal? GetCriticalGoal() => BestGoal(0, criticalOnly: true);

    public GoapGoal? GetMostImportantGoal(float minRelevancy) => BestGoal(minRelevancy, criticalOnly: false);

    private GoapGoal? BestGoal(float toBeat, bool criticalOnly)
    {
        GoapGoal? best = null;
        for (var i = 0; i < _goalList.Count; i++)
        {
            var goal = _goalList[i];
            var canWin = criticalOnly ? goal.Critical : goal.GetMaxRelevancy() > toBeat;
            if (!canWin || goal.IsDisabled())
                continue;

            // A running goal stays worth what it was chosen for.
            if (!goal.Active)
                goal.CalculateGoalRelevancy();

            if (goal.GoalRelevancy > toBeat)
            {
                toBeat = goal.GoalRelevancy;
                best = goal;
            }
        }

        return best;
    }

    private bool SwitchTo(GoapGoal? goal)
    {
        if (goal is null || goal == _currentGoal)
            return false;

        DropCurrentGoal();
        CreatePlan(goal);
        return true;
    }

    // Ending an action calls the unit's script, which may come back here.
    private void DropCurrentGoal()
    {
        var goal = _currentGoal;
        _currentGoal = null;
        goal?.Deactivate();
    }
}
