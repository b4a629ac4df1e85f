namespace Meridel;

/// <summary>Moves an element out of a phone's notch. No device that the game runs on has one, so none is moved.</summary>
public sealed class AdapterPhoneUI : Component, IEveryFrame
{
    private enum Orientation { Upright, LandscapeLeft, LandscapeRight }

    /// <summary>Moves the other way: each initialisation turns the sign of the pixels round.</summary>
    public bool isRation;

    /// <summary>The side that the element is on.</summary>
    public bool isLeft = true;

    /// <summary>Moves anew whenever it is enabled, for elements that something else puts back.</summary>
    public bool isEnabled;
    public float movePix = 88;

    private float defMovePix = 88; // the last shift, with its sign
    private Orientation defOrientation; // that the present shift belongs to
    private UITween? uiTween;
    private float defFromFloat, defToFloat; // of the tween, before any shift
    private Vector3 defFromVector3, defToVector3;

    public bool IsLeft => isLeft && defOrientation == Orientation.LandscapeLeft;
    public bool IsRight => !isLeft && defOrientation == Orientation.LandscapeRight;
    public bool IsLeftOrRight => IsLandscape(Held);

    // A window never turns; the setting pretends that it does.
    private static Orientation Held => (Orientation)Settings.Get("Orientation", (int)Orientation.LandscapeLeft);

    public void InitAdapterInfo()
    {
        if (!IsLandscape(defOrientation))
            return;

        if (isRation)
            movePix = -movePix;

        Shift(movePix, isStart: true);
    }

    /// <summary>Takes the old shift back and makes the one for how the device is held now.</summary>
    public void UpdateAdapterInfo()
    {
        Shift(-movePix, isStart: false);
        defOrientation = Held;
        Shift(movePix, isStart: false);
    }

    /// <summary>Moves the element by the last shift. At the start the tween that brings it in takes it there.</summary>
    public void AadapterInfo(bool isStart)
    {
        if (!Repo.IsIphoneX)
            return;

        var offset = new Vector3(defMovePix, 0, 0);
        switch (isStart ? uiTween?.uiTweenClass?.uiTweenType : null)
        {
            case UITweenType.MoveX:
                uiTween!.SetFloatFromTo(defFromFloat, defToFloat + defMovePix);
                break;
            case UITweenType.MovePosition:
                uiTween!.SetVectorFromTo(defFromVector3, defToVector3 + offset);
                break;
            default:
                Node.LocalPosition += offset;
                break;
        }
    }

    void IEveryFrame.EveryFrame()
    {
        if (IsLeftOrRight && Held != defOrientation)
            UpdateAdapterInfo();
    }

    protected override void OnCreated()
    {
        uiTween = Node.Get<UITween>();
        if (uiTween?.uiTweenClass is { } tween)
        {
            (defFromFloat, defToFloat) = (tween.fromFloat, tween.toFloat);
            (defFromVector3, defToVector3) = (tween.fromVector3, tween.toVector3);
        }

        defOrientation = Held;
        InitAdapterInfo();
    }

    protected override void OnEnabled()
    {
        if (isEnabled)
            InitAdapterInfo();
    }

    private static bool IsLandscape(Orientation held) => held is Orientation.LandscapeLeft or Orientation.LandscapeRight;

    // Away from the edge, and only when the notch is on the element's side.
    private void Shift(float pixels, bool isStart)
    {
        if (!IsLeft && !IsRight)
            return;

        defMovePix = IsLeft ? pixels : -pixels;
        AadapterInfo(isStart);
    }
}
