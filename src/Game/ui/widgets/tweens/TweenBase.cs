using System.Collections;

namespace Meridel;

/// <summary>Makes tweens of their descriptions. They move the node that this is on.</summary>
public abstract partial class TweenBase : Component
{
    // The answers of GetValueType.
    private protected const int Floats = 0, Texts = 1, Vectors = 2;

    /// <summary>The tween, or the chain of them, that moves the node now.</summary>
    protected Tween? Running { get; private set; }

    /// <summary>Null when the node lacks what is to be moved.</summary>
    public Tween? GetTween(UITweenClass tweenClass) => SetTween(tweenClass.uiTweenType switch
    {
        UITweenType.Active => SetActive(tweenClass),
        UITweenType.Alpha => SetAlpha(tweenClass),
        UITweenType.FillAmount => SetFillAmount(tweenClass),
        UITweenType.MovePosition => SetMovePosition(tweenClass),
        UITweenType.PunchPosition => SetPunchPosition(tweenClass),
        UITweenType.PunchRotation => SetPunchRotation(tweenClass),
        UITweenType.PunchScale => SetPunchScale(tweenClass),
        UITweenType.Rotation => SetRotation(tweenClass),
        UITweenType.Scale => SetScale(tweenClass),
        UITweenType.SizeDelta => SetSizeDelta(tweenClass),
        UITweenType.Slider => SetSlider(tweenClass),
        UITweenType.Text => SetText(tweenClass),
        UITweenType.Destroy => SetDestroy(tweenClass),
        UITweenType.MoveX => SetMoveX(tweenClass),
        UITweenType.MoveY => SetMoveY(tweenClass),
        _ => null,
    }, tweenClass);

    /// <summary>What all kinds have in common.</summary>
    public Tween? SetTween(Tween? tween, UITweenClass tweenClass)
    {
        if (tween is null)
            return null;

        tween.Delay = tweenClass.delay;
        tween.Ease = tweenClass.ease;
        tween.Unscaled = tweenClass.ignoreTimeScale;
        tween.Started = () => TweenStart(tweenClass);
        if (tweenClass.loopType <= UITweenLoopType.Incremental)
        {
            tween.Loops = tweenClass.loopTimes;
            tween.LoopKind = (LoopKind)tweenClass.loopType;
            tween.StepDone = () => OnComplete(tween, tweenClass);
        }
        else
        {
            tween.Completed = () => OnComplete(tween, tweenClass);
        }

        return tween;
    }

    public void TweenStart(UITweenClass tweenClass)
    {
        CallBack(tweenClass.eventOnStartCallBackClassList);
        tweenClass.Start?.Invoke();
    }

    public void OnComplete(Tween tween, UITweenClass tweenClass)
    {
        CallBack(tweenClass.eventFinishCallBackClassList);
        tweenClass.Complete?.Invoke();
        if (tweenClass.uiTweenType == UITweenType.Destroy)
            Node.Destroy();
        else if (tweenClass.uiTweenType == UITweenType.Active)
            Node.Active = false;

        // A callback may have ended it, or begun another one. Steps of a chain go on with the chain.
        if (tween != Running || tweenClass.stepInterval <= 0 || tweenClass.loopType == UITweenLoopType.None || !Node.ActiveInTree)
            return;

        tween.Pause();
        Run(DelayReStart(tween, tweenClass.stepInterval, tweenClass));
    }

    public IEnumerator DelayReStart(Tween tween, float delay, UITweenClass tweenClass)
    {
        yield return Wait.Seconds(delay);
        if (tween != Running)
            yield break;

        tween.Restart();
        TweenStart(tweenClass);
    }

    public static void CallBack(List<EventCallBackClass> list) => DelegateEventEditor.Call(list);

    /// <summary>Which values of its description a type uses: 0 the floats, 1 the texts, 2 the vectors.</summary>
    public static int GetValueType(UITweenType type) => type switch
    {
        >= UITweenType.MovePosition and <= UITweenType.SizeDelta => Vectors,
        UITweenType.Text => Texts,
        _ => Floats,
    };

    protected override void OnDisabled() => Release();

    protected void Play(Tween? tween)
    {
        Running = tween;
        tween?.Play();
    }

    /// <summary>Ends what runs where it is. Only what a punch has pushed away goes back, or it would wander off push by push.</summary>
    protected void Release()
    {
        Running?.Kill();
        Running = null;
        _calm?.Invoke();
        _calm = null;
    }
}
