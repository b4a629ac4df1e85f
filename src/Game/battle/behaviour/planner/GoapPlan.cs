/*
 * Runs the actions that the planner's search has found, one at a time. PushBack fills the row in
 * running order, Activate starts the first, and AdvancePlan ends the current action and starts the
 * next.
 */
namespace Meridel;

/// <summary>Actions in the order they run, and the one that runs now.</summary>
public sealed class GoapPlan
{
    private readonly List<GoapAction> _actions = [];
    private int _currentStep;

    /// <summary>Null when the plan is done.</summary>
    public GoapAction? CurrentAction { get; private set; }
    public int CurrentStepIndex => _currentStep;
    public int NumberOfSteps => _actions.Count;
    public IReadOnlyList<GoapAction> ActionList => _actions;

    public void PushBack(GoapAction action)
    {
        _actions.Add(action);
        // The first action becomes current at once, so a filled plan is not done even before
        // Activate.
        CurrentAction ??= action;
    }

    public bool IsDone() => CurrentAction is null;
    public bool IsPlanStepComplete() => CurrentAction?.IsActionComplete() ?? true;
    public bool IsPlanStepInterruptible() => CurrentAction?.Interruptible ?? false;
    public bool IsPlanValid() => CurrentAction?.ValidateAction() ?? false;

    public void Activate() => StartStep(0);

    public void Update() => CurrentAction?.UpdateAction();

    /// <summary>False when the next action cannot run now.</summary>
    public bool AdvancePlan()
    {
        if (CurrentAction is not { } action)
            return true;

        action.Deactivate();
        return StartStep(_currentStep + 1);
    }

    public void Deactivate()
    {
        // Must come before Clear, which forgets the running action.
        CurrentAction?.Deactivate();
        Clear();
    }

    internal void Clear()
    {
        _actions.Clear();
        _currentStep = 0;
        CurrentAction = null;
    }

    private bool StartStep(int step)
    {
        _currentStep = step;
        // With two actions, step 2 leaves null here and StartStep still returns true: the end
        // shows in IsDone, not in the result.
        CurrentAction = step < _actions.Count ? _actions[step] : null;
        if (CurrentAction is not { } action)
            return true;

        // A refused action stays current without being activated, so IsDone remains false.
        if (!action.ValidateContextPreconditions())
            return false;

        action.Activate();
        return true;
    }
}
