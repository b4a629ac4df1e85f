using System.Collections;

namespace Meridel;

/// <summary>Tells scripts and templates what the pointer does to an element.</summary>
public sealed class UIEventTrigger : Component, IPointerEntered, IPointerLeft, IPressed, IReleased, IClicked, IEveryFrame
{
    /// <summary>Seconds. A click on one trigger keeps all others quiet for a moment: no button works twice, no two at once.</summary>
    public static float fastClickSplitTime = 0.3f, clickInterval = 0.1f;

    private static float lastClickTime = float.NegativeInfinity;
    private static bool inClickInterval;

    private bool isOneClick, isDoubleClick; // one is waiting to be raised
    private float clickTime;

    /// <summary>A bit for each UIEventTriggerType whose callbacks in triggerEventList run.</summary>
    public int uiEventType;
    public List<UIEventTriggerClass> triggerEventList = [];

    /// <summary>Single clicks are told from double ones, and so come later.</summary>
    public bool useDoubleClick;
    public bool allowFastClick;

    /// <summary>The longest time between the two clicks of a double click.</summary>
    public float splitTime = 0.3f;

    public VoidDelegate? onClickDouble, onClickOnce, onPointerDown, onPointerEnter, onPointerExit, onPointerUp, enableEvent;

    /// <summary>Hears of every click on any trigger, also of those that have no effect.</summary>
    public static VoidDelegate? OnClickEvent = _ => { };

    /// <summary>Hears of every release on any trigger.</summary>
    public static VoidDelegateEventData? OnPointerUpEventData = (_, _) => { };

    /// <summary>No trigger takes a click.</summary>
    public static bool LockOnClick { get; set; }

    /// <summary>For scripts.</summary>
    public static bool LockDrag { get; set; }

    /// <summary>The trigger of an element, which gets one if need be.</summary>
    public static UIEventTrigger Get(Node go) => go.Get<UIEventTrigger>() ?? go.Add<UIEventTrigger>();

    /// <summary>Whether the last click was just now. If not, this one counts as the last.</summary>
    public static bool IsFastClick()
    {
        if (Clock.RealNow - lastClickTime < fastClickSplitTime)
            return true;

        SetClickTime();
        return false;
    }

    public static void SetClickTime() => lastClickTime = Clock.RealNow;

    public void AllowFastClick(bool value) => allowFastClick = value;

    public void PointerEntered(PointerData p) => Raise(UIEventTriggerType.Enter, onPointerEnter);

    public void PointerLeft(PointerData p) => Raise(UIEventTriggerType.Exit, onPointerExit);

    public void Pressed(PointerData p) => Raise(UIEventTriggerType.Down, onPointerDown);

    public void Released(PointerData p)
    {
        OnPointerUpEventData?.Invoke(Node, p);
        Raise(UIEventTriggerType.Up, onPointerUp);
    }

    public void Clicked(PointerData p)
    {
        OnClickEvent?.Invoke(Node);
        if (LockOnClick)
            return;

        if (useDoubleClick)
            CountClick();
        else if (!IsFastClick() || allowFastClick)
            CallOneClick();
    }

    public void EveryFrame()
    {
        if (isOneClick && Clock.RealNow - clickTime >= splitTime)
        {
            isOneClick = false;
            CallOneClick();
        }
        else if (isDoubleClick)
        {
            isDoubleClick = false;
            CallTwoClick();
        }
    }

    public void CallOneClick()
    {
        if (inClickInterval)
            return;

        inClickInterval = true;
        Game.Instance!.Run(ReleaseClick(clickInterval));
        if (onClickOnce is not null)
        {
            onClickOnce(Node);
            GameGuideData.Instance.ClickUICallBack(Node);
        }

        CallTemplate(UIEventTriggerType.ClickOnce);
    }

    public void CallTwoClick() => Raise(UIEventTriggerType.ClickDouble, onClickDouble);

    /// <summary>Ends the lock after this time of the game, or of the player when the game stands still.</summary>
    public static IEnumerator ReleaseClick(float time)
    {
        var (game, real) = (Clock.Now + time, Clock.RealNow + time);
        while (Clock.Now < game && Clock.RealNow < real)
            yield return null;

        inClickInterval = false;
    }

    public bool IsSelectEventType(UIEventTriggerType type, int mask) => (mask >> (int)type & 1) != 0;

    public UIEventTriggerClass? GetEventClass(UIEventTriggerType type) => triggerEventList.FindLast(e => e.uiEventType == type);

    public void CallBack(List<EventCallBackClass> list) => DelegateEventEditor.Call(list);

    protected override void OnEnabled() => Raise(UIEventTriggerType.Enable, enableEvent);

    private void CountClick()
    {
        if (!isOneClick)
        {
            isOneClick = true;
            clickTime = Clock.RealNow;
        }
        else if (Clock.RealNow - clickTime <= splitTime)
        {
            isOneClick = false;
            isDoubleClick = true;
        }
    }

    private void Raise(UIEventTriggerType type, VoidDelegate? handler)
    {
        handler?.Invoke(Node);
        CallTemplate(type);
    }

    private void CallTemplate(UIEventTriggerType type)
    {
        if (IsSelectEventType(type, uiEventType) && GetEventClass(type) is { } callbacks)
            CallBack(callbacks.eventTriggerList);
    }
}

/// <summary>The number is the bit in a trigger's mask.</summary>
public enum UIEventTriggerType { ClickOnce, ClickDouble, Down, Enter, Exit, Enable, Up }

/// <summary>What a template has called at an event.</summary>
public sealed class UIEventTriggerClass
{
    public UIEventTriggerType uiEventType;
    public List<EventCallBackClass> eventTriggerList = [];
}
