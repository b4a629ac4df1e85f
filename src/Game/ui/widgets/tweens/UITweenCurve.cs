namespace Meridel;

/// <summary>Fades, moves, turns or scales its element along curves, whose time is in seconds after the delay.</summary>
public sealed class UITweenCurve : Component, IFixedStep
{
    private const float Endless = -1;

    private UiRect? rectTrans;
    private UiShape? _shape; // the picture, else the text
    private UiGroup? alphaGroup;
    private Vector3 originPosition;

    public int flagID;

    /// <summary>Begins whenever it is enabled.</summary>
    public bool enableStart;
    [UseAliasName]
    public UITweenType uiTweenType = UITweenType.None;

    /// <summary>An axis without a curve stays as it is. Fading follows the first.</summary>
    public Curve? curveX, curveY, curveZ;

    /// <summary>Seconds; a total time of -1 never ends. The last step changes nothing, so curves end a step before it.</summary>
    public float delayTime, totalTime;

    /// <summary>Fades the group of the node in place of its picture or text.</summary>
    public bool isUseAlphaGroup;

    /// <summary>Moves count from where the element was at the beginning.</summary>
    public bool isRelativelyMove;

    public List<EventCallBackClass> eventOnStartCallBackClassList = [], eventOnFinishCallBackClassList = [];

    public int FlagID => flagID;

    public bool isStart { get; private set; }

    /// <summary>Seconds since the beginning, with the delay.</summary>
    public float currentTime { get; private set; }

    public void Begin()
    {
        if (!IsRunning)
            return;

        isStart = true;
        currentTime = 0;
        originPosition = Node.Anchored;
        OnStartCall();
        Controller();
    }

    public void StopTween() => isStart = false;

    void IFixedStep.FixedStep() => Controller();

    /// <summary>One step.</summary>
    public void Controller()
    {
        if (!isStart)
            return;

        currentTime += Clock.Delta;
        if (currentTime < delayTime)
            return;

        if (totalTime != Endless && currentTime >= totalTime + delayTime)
        {
            Finish();
            return;
        }

        delayTime = Math.Max(delayTime, 0);
        Apply(currentTime - delayTime);
    }

    public void OnStartCall() => TweenBase.CallBack(eventOnStartCallBackClassList);

    public void OnFinishCall() => TweenBase.CallBack(eventOnFinishCallBackClassList);

    public void DOFade(float t)
    {
        if (rectTrans is null || curveX is null)
            return;

        if (isUseAlphaGroup)
            (alphaGroup ??= Node.Get<UiGroup>())?.Alpha = curveX.At(t);
        else
            _shape?.Color = _shape.Color with { A = curveX.At(t) };
    }

    public void MovePosition(float t) => MoveTo(Along(t, Origin, Node.Anchored));

    public void MoveX(float t) => MoveTo(Node.Anchored with { X = Along(t, Origin, Node.Anchored).X });

    public void MoveY(float t) => MoveTo(Node.Anchored with { Y = Along(t, Origin, Node.Anchored).Y });

    public void Rotation(float t) => Node.LocalAngles = Along(t, Vector3.Zero, Node.LocalAngles);

    public void Scale(float t) => Node.LocalScale = Along(t, Vector3.Zero, Node.LocalScale);

    /// <summary>An element of the interface keeps its z.</summary>
    public void SetPosition(float x, float y, float z)
    {
        if (rectTrans is null)
            Node.LocalPosition = new Vector3(x, y, z);
        else
            rectTrans.Place = new Vector2(x, y);
    }

    protected override void OnCreated()
    {
        rectTrans = Node.Get<UiRect>();
        _shape = Node.Get<Picture>() ?? (UiShape?)Node.Get<Label>();
    }

    protected override void OnEnabled()
    {
        if (enableStart)
            Begin();
    }

    protected override void OnDisabled()
    {
        isStart = false;
        currentTime = 0;
    }

    private Vector3 Origin => isRelativelyMove ? originPosition : Vector3.Zero;

    private Vector3 Along(float t, Vector3 origin, Vector3 present) => new(
        origin.X + curveX?.At(t) ?? present.X,
        origin.Y + curveY?.At(t) ?? present.Y,
        origin.Z + curveZ?.At(t) ?? present.Z);

    private void MoveTo(Vector3 place) => SetPosition(place.X, place.Y, place.Z);

    private void Apply(float t)
    {
        switch (uiTweenType)
        {
            case UITweenType.Alpha: DOFade(t); break;
            case UITweenType.MovePosition: MovePosition(t); break;
            case UITweenType.MoveX: MoveX(t); break;
            case UITweenType.MoveY: MoveY(t); break;
            case UITweenType.Rotation: Rotation(t); break;
            case UITweenType.Scale: Scale(t); break;
        }
    }

    private void Finish()
    {
        isStart = false; // first, since a callback may begin it anew
        if (uiTweenType == UITweenType.Active)
            Node.Active = false;
        else if (uiTweenType == UITweenType.Destroy)
            Node.Destroy();

        OnFinishCall();
    }
}
