namespace Meridel;

public partial class GoapManager
{
    private readonly AStarGoapMap _map = new();
    private readonly AStarStorage _storage = new();
    private readonly AStarGoapGoal _goal = new();
    private readonly AStarEngine _aStar = new();

    private int _currentGoalCounter; // goals taken up so far, for a debugger

    /// <summary>Makes the goal the current one if there is a plan for it.</summary>
    public void CreatePlan(GoapGoal goal)
    {
        goal.PreBuildPlan();
        var plan = BuildPlan(goal);
        goal.PostBuildPlan(plan is not null);
        if (plan is null)
            return;

        _currentGoal = goal;
        goal.Activate(plan);
        _currentGoalCounter++;
    }

    /// <summary>When it fails, the goal stays current without a plan.</summary>
    public bool ReplanCurrentGoal()
    {
        if (_currentGoal is not { } goal)
            return false;

        goal.ReplanReset();
        if (BuildPlan(goal) is not { } plan)
            return false;

        goal.Activate(plan);
        return true;
    }

    /// <summary>Null when no actions lead to the goal, or when it needs none.</summary>
    public GoapPlan? BuildPlan(GoapGoal? goal)
    {
        if (goal is null)
            return null;

        var node = Search(goal);
        if (node is null or { NodeId: AStarGoapNode.RootId })
            return NoPlan(goal, "[BuildPlan] invalid a* node, {0}{1}");

        // The search went backwards, so it ended at the first action.
        var plan = goal.EmptyPlan();
        for (; node is { NodeId: not AStarGoapNode.RootId }; node = node.Parent)
        {
            if (_map.GetAction(node.NodeId) is not { } action)
                return NoPlan(goal, "[BuildPlan] cannot find action, {0}{1}");

            plan.PushBack(action);
        }

        goal.HasReportedNoPlan = false;
        return plan;
    }

    private AStarNode? Search(GoapGoal goal)
    {
        _map.Initialise(_agent);
        _goal.Initialise(_map, goal);
        _storage.ResetStorage(_map);
        _aStar.End = AStarGoapNode.RootId;
        _aStar.RunAStar(_agent);
        return _aStar.CurrentNode;
    }

    // The goal is tried again on every step, but reported once.
    private GoapPlan? NoPlan(GoapGoal goal, string message)
    {
        // No fault: a unit that a blow has both thrown and killed only waits for the server to confirm its death.
        var isTooLate = !_agent.IsAlive && goal.IsReactionOfTheLiving;
        if (goal.HasReportedNoPlan || isTooLate)
            return null;

        goal.HasReportedNoPlan = true;
        Repo.LogErrorFormat(message, _agent.Name, goal.GetType().Name);
        return null;
    }
}
