namespace Meridel;

/// <summary>Moves an element out of a phone's notch. No device that the game runs on has one, so for now none is moved.</summary>
public sealed class AdapterPhoneUI : Component, IEveryFrame
{
    public enum Orientation { Upright, LandscapeLeft, LandscapeRight }

    private float defMovePix; // how far the element has been moved
    private Orientation defOrientation;

    /// <summary>How the device is held. A window never turns.</summary>
    public static Orientation Held { get; set; }

    /// <summary>The side that the element is on.</summary>
    public bool isLeft = true;

    /// <summary>Moves the other way.</summary>
    public bool isRation;

    /// <summary>Moves anew whenever it is enabled, for elements that something else puts back.</summary>
    public bool isEnabled;
    public float movePix = 88;

    public bool IsLeft => isLeft && Held == Orientation.LandscapeLeft;
    public bool IsLeftOrRight => Held != Orientation.Upright;
    public bool IsRight => !isLeft && Held == Orientation.LandscapeRight;

    private float Wanted => IsLeft ? Pixels : IsRight ? -Pixels : 0;
    private float Pixels => isRation ? -movePix : movePix;

    public void InitAdapterInfo()
    {
        defOrientation = Held;
        AadapterInfo(isStart: true);
    }

    public void UpdateAdapterInfo()
    {
        defOrientation = Held;
        AadapterInfo(isStart: false);
    }

    /// <summary>Moves the element to where it belongs now. At the start the tween that brings it in takes it there.</summary>
    public void AadapterInfo(bool isStart)
    {
        var before = defMovePix;
        defMovePix = Wanted;
        if (!Repo.IsIphoneX)
            return;

        var tween = isStart ? Node.Get<UITween>()?.uiTweenClass : null;
        if (tween?.uiTweenType == UITweenType.MoveX)
            tween.toFloat += defMovePix - before;
        else if (tween?.uiTweenType == UITweenType.MovePosition)
            tween.toVector3.X += defMovePix - before;
        else
            Node.LocalPosition += new Vector3(isStart ? defMovePix : defMovePix - before, 0, 0);
    }

    public void EveryFrame()
    {
        if (IsLeftOrRight && Held != defOrientation)
            UpdateAdapterInfo();
    }

    protected override void OnCreated()
    {
        if (!isEnabled)
            InitAdapterInfo();
    }

    protected override void OnEnabled()
    {
        if (isEnabled)
            InitAdapterInfo();
    }
}
