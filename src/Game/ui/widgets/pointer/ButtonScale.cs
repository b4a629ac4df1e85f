namespace Meridel;

/// <summary>A button shrinks while it is held, and springs back.</summary>
public sealed class ButtonScale : Component, IPressed, IReleased, IFixedStep
{
    // Scale by seconds, for narrow, medium and wide buttons: the larger, the less it takes to see it.
    private static readonly Curve[] curveList =
    [
        new(new(0, 1), new(0.08f, 0.92f), new(0.14f, 1.05f), new(0.2f, 0.98f), new(0.26f, 1)),
        new(new(0, 1), new(0.08f, 0.94f), new(0.14f, 1.04f), new(0.2f, 0.98f), new(0.26f, 1)),
        new(new(0, 1), new(0.08f, 0.96f), new(0.14f, 1.02f), new(0.2f, 0.99f), new(0.26f, 1)),
    ];

    private float currentTime, totalTime, endTime;
    private bool isStart;

    /// <summary>The template's own; with fewer than two keys one of the three above.</summary>
    public Curve? curve;

    /// <summary>Shown while the button is held.</summary>
    public Node? down;

    /// <summary>Up to here the curve belongs to the press, then to the release.</summary>
    public float downTime = 0.08f;

    /// <summary>Nothing to do: the curves are there from the start.</summary>
    public static void SetCurve() { }

    public int ButtonType(UiRect? rectTransform) => rectTransform?.Area.Width switch { null => 1, <= 100 => 0, <= 200 => 1, _ => 2 };

    public Curve GetCurve(int type) => curveList[type];

    public void Pressed(PointerData p)
    {
        ShowDown(true);
        endTime = downTime;
        Begin(0);
    }

    public void Released(PointerData p)
    {
        ShowDown(false);
        endTime = totalTime;
        Begin(downTime);
    }

    public void Init() => Node.LocalScale = Vector3.One;

    public void ShowDown(bool value) => down.OrNull()?.Active = value;

    public void Begin(float startTime)
    {
        isStart = true;
        currentTime = startTime;
    }

    void IFixedStep.FixedStep() => Controller();

    /// <summary>One step of the movement.</summary>
    public void Controller()
    {
        if (!isStart)
            return;

        currentTime += Clock.StepLength;
        if (currentTime >= totalTime || currentTime >= endTime)
            isStart = false;
        else
            Scale(currentTime);
    }

    public void Scale(float currentTime) => Node.LocalScale = new(curve!.At(currentTime));

    protected override void OnCreated()
    {
        if (curve is not { Keys.Count: > 1 })
            curve = GetCurve(ButtonType(Node.Get<UiRect>()));

        totalTime = curve.Keys[^1].Time;
    }

    protected override void OnDisabled()
    {
        Init();
        isStart = false;
    }
}
