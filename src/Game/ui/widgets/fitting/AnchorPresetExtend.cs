/*
 * Applies the stored layout values to the node's UiRect through AnchorPresetSetRect. OnStarted,
 * Enable and EnableStart lead to Set, where anchorsType picks the helper and with it the fields
 * that count. A flag lets this automatic pass happen once, while Set and the methods with
 * parameters work at any time. Without a UiRect nothing is changed.
 */
namespace Meridel;

public enum AnchorsType
{
    /// <summary>
    /// The order matters: Set tests ranges such as TopLeft to BottomRight, so a new member belongs
    /// inside the range whose fields it uses.
    /// </summary>
    TopLeft, TopCenter, TopRight, MiddleLeft, MiddleCenter, MiddleRight, BottomLeft, BottomCenter, BottomRight,
    StretchLeft, StretchCenter, StretchRight, StretchTop, StretchMiddle, StretchBottom, StretchStretch, None,
}

/// <summary>Lays its element out once, when it starts or when a tween on it begins.</summary>
public sealed class AnchorPresetExtend : Component
{
    private bool isCall;

    public bool enableSet = true;

    /// <summary>Which of the values below count. The anchors stay those of the template.</summary>
    public AnchorsType anchorsType = AnchorsType.None;
    public float stretchLeft, stretchTop, stretchRight, stretchBottom, posX, posY, width, hight;

    public bool IsHasRectTrans => rectTrans is not null;

    /// <summary>
    /// Looked up again as long as none is found, then kept.
    /// </summary>
    private UiRect? rectTrans => field ??= Node.Get<UiRect>();

    public void Enable() => EnableStart();

    public void EnableStart()
    {
        // Without a parent the flag stays unset, so a later call can still lay the element out.
        if (isCall || Node.Parent is null)
            return;

        // Set even when enableSet is false: after that, only a direct call of Set applies the
        // values.
        isCall = true;
        if (enableSet)
            Set();
    }

    public void Set()
    {
        // None matches no case and leaves the element as it is.
        switch (anchorsType)
        {
            case >= AnchorsType.TopLeft and <= AnchorsType.BottomRight:
                SetLeftMiddleRight(posX, posY, width, hight);
                break;
            case >= AnchorsType.StretchLeft and <= AnchorsType.StretchRight:
                StretchLeftCenterRight();
                break;
            case >= AnchorsType.StretchTop and <= AnchorsType.StretchBottom:
                StretchBottomMiddleTop();
                break;
            case AnchorsType.StretchStretch:
                SetStretchStretch();
                break;
        }
    }

    public void SetLeftMiddleRight(float posX, float posY, float width, float hight)
    {
        if (rectTrans is { } rect)
            AnchorPresetSetRect.SetLeftMiddleRight(rect, posX, posY, width, hight);
    }

    /// <summary>
    /// Takes the fixed-size path whatever anchorsType says. The field posX keeps its value, so a
    /// later Set goes back to it.
    /// </summary>
    public void SetPosX(float posX) => SetLeftMiddleRight(posX, posY, width, hight);

    public void StretchLeftCenterRight()
    {
        if (rectTrans is { } rect)
            AnchorPresetSetRect.SetStretchLeftCenterRight(rect, posX, stretchTop, width, stretchBottom);
    }

    public void StretchBottomMiddleTop()
    {
        if (rectTrans is { } rect)
            AnchorPresetSetRect.SetStretchBottomMiddleTop(rect, stretchLeft, stretchRight, posY, hight);
    }

    public void SetStretchStretch()
    {
        if (rectTrans is { } rect)
            AnchorPresetSetRect.SetStretchStretch(rect, stretchLeft, stretchBottom, stretchRight, stretchTop);
    }

    /// <summary>Here right and top are the offset of the upper right corner itself, which points inwards when negative.</summary>
    public void SetStretchStretch(float left, float bottom, float right, float top)
    {
        // The helper negates right and top, so they are negated here first: a right of -20 is
        // passed as 20 and ends as a corner offset of -20.
        if (rectTrans is { } rect)
            AnchorPresetSetRect.SetStretchStretch(rect, left, bottom, -right, -top);
    }

    public void SetWidthHight(Vector2 size, Vector2 position)
    {
        if (rectTrans is { } rect)
            AnchorPresetSetRect.SetWidthHight(rect, size, position);
    }

    public void SetWidthHeight(float width, float height)
    {
        if (rectTrans is { } rect)
            AnchorPresetSetRect.SetWidthHeight(rect, width, height);
    }

    protected override void OnStarted() => EnableStart();
}
