namespace Meridel;

/// <summary>Actions in the order they run, and the one that runs now.</summary>
public sealed class GoapPlan
{
    private readonly List<GoapAction> _actions = [];
    private int _currentStep;

    /// <summary>Null when the plan is done.</summary>
    public GoapAction? CurrentAction => _currentStep < _actions.Count ? _actions[_currentStep] : null;
    public int CurrentStepIndex => _currentStep;
    public int NumberOfSteps => _actions.Count;
    public IReadOnlyList<GoapAction> ActionList => _actions;

    public void PushBack(GoapAction action) => _actions.Add(action);

    public bool IsDone() => _currentStep >= _actions.Count;
    public bool IsPlanStepComplete() => CurrentAction?.IsActionComplete() ?? true;
    public bool IsPlanStepInterruptible() => CurrentAction?.Interruptible ?? false;
    public bool IsPlanValid() => CurrentAction?.ValidateAction() ?? false;

    public void Activate()
    {
        _currentStep = 0;
        StartStep();
    }

    public void Update() => CurrentAction?.UpdateAction();

    /// <summary>False when the next action cannot run now.</summary>
    public bool AdvancePlan()
    {
        if (CurrentAction is not { } action)
            return true;

        action.Deactivate();
        _currentStep++;
        return StartStep();
    }

    public void Deactivate()
    {
        CurrentAction?.Deactivate();
        Clear();
    }

    internal void Clear()
    {
        _actions.Clear();
        _currentStep = 0;
    }

    private bool StartStep()
    {
        if (CurrentAction is not { } action)
            return true;

        if (!action.ValidateContextPreconditions())
            return false;

        action.Activate();
        return true;
    }
}
