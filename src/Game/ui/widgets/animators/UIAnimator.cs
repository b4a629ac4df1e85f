namespace Meridel;

/// <summary>
/// Lets scripts set the parameters of a state animator by number, from 1; the template has their names. An animator
/// forgets them with its node's deactivation, so they are set after showing it.
/// </summary>
public sealed class UIAnimator : Component
{
    /// <summary>None: the one of this node.</summary>
    public StateAnimator? _animator;
    public string[]? _triggerbool, _integer, _trigger;

    public float Speed
    {
        get => Animator?.Speed ?? 0;
        set => Animator?.Speed = value;
    }

    private StateAnimator? Animator => _animator ??= Node.Get<StateAnimator>();

    public void Stop() => Speed = 0;

    public void Begin() => Speed = 1;

    public void SetSpeed(float speed) => Speed = speed;

    public bool IsStop() => Speed <= 0;

    public void SetEnableFalse() => SetAnimatorEnabled(false);

    public void SetAnimatorEnabled(bool value) => Animator?.Enabled = value;

    public bool AnimatorIsEnabled() => Animator is { Enabled: true };

    public void SetBoolName(string name, int index) => Rename(_triggerbool, index, name);

    public void SetIntegerName(string name, int index) => Rename(_integer, index, name);

    public void SetTriggerName(string name, int index) => Rename(_trigger, index, name);

    public void SetBool(bool value, int index)
    {
        if (NameIn(_triggerbool, index) is { } name)
            Animator?.Set(name, value);
    }

    /// <summary>Only an animator that has begun takes it.</summary>
    public void SetInteger(int value, int index)
    {
        if (NameIn(_integer, index) is { } name && Animator is { IsReady: true } animator)
            animator.Set(name, value);
    }

    public void SetTrigger(int index)
    {
        if (NameIn(_trigger, index) is { } name)
            Animator?.Fire(name);
    }

    public void SetCanvasGroupAlpha(float alpha) => Node.Get<UiGroup>()?.Alpha = alpha;

    private static bool Has(string[]? names, int number) => number >= 1 && number <= names?.Length;

    private static string? NameIn(string[]? names, int number) =>
        Has(names, number) && names![number - 1] is { Length: > 0 } name ? name : null;

    private static void Rename(string[]? names, int number, string name)
    {
        if (Has(names, number))
            names![number - 1] = name;
    }
}
