namespace Meridel;

public delegate void UITweenCallBack();

public enum UITweenType
{
    [AliasName("Hide")] Active,
    [AliasName("Alpha")] Alpha,
    [AliasName("Fill")] FillAmount,
    [AliasName("Move")] MovePosition,
    [AliasName("Punch move")] PunchPosition,
    [AliasName("Punch rotation")] PunchRotation,
    [AliasName("Punch scale")] PunchScale,
    [AliasName("Rotation")] Rotation,
    [AliasName("Scale")] Scale,
    [AliasName("Width and height")] SizeDelta,
    [AliasName("Progress bar")] Slider,
    [AliasName("Text")] Text,
    [AliasName("Destroy")] Destroy,
    [AliasName("Move on X")] MoveX,
    [AliasName("Move on Y")] MoveY,
    [AliasName("Choose an animation type")] None,
}

public enum UITweenLoopType { Restart, Yoyo, Incremental, None = 5 }

/// <summary>What a tween does, and how. Numbers and vectors serve the types that need them.</summary>
public sealed class UITweenClass : UITweenCalls
{
    public UITweenType uiTweenType = UITweenType.None;

    public float fromFloat, toFloat;
    public string? fromString, toString;

    /// <summary>Of a punch, the second one is its strength.</summary>
    public Vector3 fromVector3, toVector3;

    /// <summary>Fades the group of the node in place of its picture or text.</summary>
    public bool isUseAlphaGroup;

    /// <summary>Off: it starts from where the element is.</summary>
    public bool isUseFrom = true;

    public UITweenLoopType loopType = UITweenLoopType.None;

    /// <summary>-1 is endless.</summary>
    public int loopTimes = -1;
    public Ease ease = Ease.Linear;
    public bool ignoreTimeScale = true;

    /// <summary>Seconds. With an interval above 0 it rests that long after each loop, then begins anew.</summary>
    public float delay, duration = 1, stepInterval = -1;

    /// <summary>Of punches: half swings, and how far they go to the other side, 0 to 1.</summary>
    public int vibrato = 10;
    public float elasticity = 1;

    /// <summary>A text takes as long as its letters need at this speed, in letters a second.</summary>
    public bool useSpeed;
    public float speed;

    public List<EventCallBackClass> eventOnStartCallBackClassList = [];

    /// <summary>Called at the end of each loop, if there are loops.</summary>
    public List<EventCallBackClass> eventFinishCallBackClassList = [];
}

/// <summary>The callbacks of scripts. They stand apart since templates store all that a description itself has.</summary>
public abstract class UITweenCalls
{
    private UITweenCallBack? _start, _complete;

    public UITweenCallBack? Start { get => _start; set => _start = value; }
    public UITweenCallBack? Complete { get => _complete; set => _complete = value; }
}
