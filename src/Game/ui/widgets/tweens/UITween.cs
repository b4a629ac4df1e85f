namespace Meridel;

/// <summary>Moves, fades or otherwise changes its element.</summary>
public sealed class UITween : TweenBase
{
    /// <summary>Begins whenever it is enabled.</summary>
    public bool enablePlay;
    public UITweenClass? uiTweenClass;

    public bool IsPlaying => Running is { IsPlaying: true };

    private AnchorPresetExtend? anchorPresetExtend => field ??= Node.Get<AnchorPresetExtend>();

    public void Begin()
    {
        anchorPresetExtend?.EnableStart(); // the tween needs to know where the element belongs
        ReleaseTween();
        if (uiTweenClass is not null)
            Play(GetTween(uiTweenClass));
    }

    /// <summary>Goes back, and forth again when called once more. A text is typed as before.</summary>
    public void ReverseBegin()
    {
        if (uiTweenClass is { } tween)
        {
            if (GetValueType(tween.uiTweenType) == Floats)
                (tween.fromFloat, tween.toFloat) = (tween.toFloat, tween.fromFloat);
            else if (GetValueType(tween.uiTweenType) == Vectors)
                (tween.fromVector3, tween.toVector3) = (tween.toVector3, tween.fromVector3);
        }

        Begin();
    }

    public void ReleaseTween() => Release();

    // The settings count from the next beginning on.

    public float GetDuration() => uiTweenClass?.duration ?? 0;

    public float GetDelay() => uiTweenClass?.delay ?? 0;

    public void SetDuration(float duration) => uiTweenClass?.duration = duration;

    public void SetDelay(float delay) => uiTweenClass?.delay = delay;

    public void SetFloatFromTo(float from, float to)
    {
        uiTweenClass?.fromFloat = from;
        uiTweenClass?.toFloat = to;
    }

    public void SetStringFromTo(string from, string to)
    {
        uiTweenClass?.fromString = from;
        uiTweenClass?.toString = to;
    }

    public void SetText(string from, string to) => SetStringFromTo(from, to);

    public void SetVectorFromTo(Vector3 from, Vector3 to)
    {
        uiTweenClass?.fromVector3 = from;
        uiTweenClass?.toVector3 = to;
    }

    public void SetStartCallBack(UITweenCallBack? callBack) => uiTweenClass?.Start = callBack;

    public void SetCompleteCallBack(UITweenCallBack? callBack) => uiTweenClass?.Complete = callBack;

    protected override void OnEnabled()
    {
        if (enablePlay)
            Begin();
    }
}
