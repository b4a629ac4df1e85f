namespace Meridel;

/// <summary>Plays several tweens of its element one after the other.</summary>
public sealed class UITweenQuence : TweenBase
{
    /// <summary>Of the whole chain; each tween has its own as well.</summary>
    public UITweenLoopType loopType = UITweenLoopType.None;
    public int loopTimes = 1;

    /// <summary>Begins whenever it is enabled.</summary>
    public bool enablePlay = true;
    public List<UITweenClass> uiTweenClassList = [];

    public void Begin()
    {
        if (uiTweenClassList.Count == 0)
            return;

        // Each one puts the element where it starts. The first shall have the last word.
        ReleaseSequence();
        var steps = new List<Tween>();
        for (var i = uiTweenClassList.Count - 1; i >= 0; i--)
        {
            if (GetTween(uiTweenClassList[i]) is { } step)
                steps.Insert(0, HoldToEnd(step));
        }

        if (steps.Count == 0)
            return;

        var sequence = Tween.Chain(this, steps);
        sequence.Unscaled = steps[0].Unscaled;
        if (loopType <= UITweenLoopType.Incremental)
        {
            sequence.Loops = loopTimes;
            sequence.LoopKind = (LoopKind)loopType;
        }

        Play(sequence);
    }

    public void ReleaseSequence() => Release();

    protected override void OnEnabled()
    {
        if (enablePlay)
            Begin();
    }

    private Tween HoldToEnd(Tween step)
    {
        if (step.Loops >= 0)
            return step;

        Repo.LogError($"{Utility.objectName(Node)} has an endless tween in a chain, where it runs once");
        step.Loops = 1;
        return step;
    }
}
