/*
 * Passes drag, drop, scroll and hold events of an element first to the script's delegate and then
 * to the callbacks set up in the template. Holds are timed by the base class frame by frame, which
 * calls back into the two overrides here. A drag under way stops that timing through the flag they
 * share, so a hold is counted from zero once the drag ends.
 */
namespace Meridel;

/// <summary>Tells scripts and templates how an element is dragged and held.</summary>
public sealed class UIEventTriggerT : PressTrigger, IDragBegan, IDragged, IDragEnded, IDropped, IScrolled
{
    private bool isBeginDrag;

    /// <summary>A bit for each UIEventTriggerTType whose callbacks in triggerEventList run.</summary>
    public int uiEventType;
    public List<UIEventTriggerTClass> triggerEventList = [];

    public VoidDelegateEventData? onBeginDrag, onDrag, onDrop, onEndDrag, onScroll;

    private protected override bool IsDragged => isBeginDrag;

    /// <summary>The trigger of an element, which gets one if need be.</summary>
    public static UIEventTriggerT Get(Node go) => go.Get<UIEventTriggerT>() ?? go.Add<UIEventTriggerT>();

    public void DragBegan(PointerData p)
    {
        isBeginDrag = true;
        // The guide hears of a drag only when a script listens; template callbacks alone do not
        // tell it.
        if (onBeginDrag is not null)
        {
            onBeginDrag(Node, p);
            GameGuideData.Instance.DragUICallBack();
        }

        CallTemplate(UIEventTriggerTType.OnBeginDrag);
    }

    public void Dragged(PointerData p) => Raise(UIEventTriggerTType.OnDrag, onDrag, p);

    public void Dropped(PointerData p) => Raise(UIEventTriggerTType.OnDrop, onDrop, p);

    public void Scrolled(PointerData p) => Raise(UIEventTriggerTType.OnScroll, onScroll, p);

    public void DragEnded(PointerData p)
    {
        isBeginDrag = false;
        Raise(UIEventTriggerTType.OnEndDrag, onEndDrag, p);
    }

    public override void OnLongPress()
    {
        base.OnLongPress();
        CallTemplate(UIEventTriggerTType.OnLongPress);
    }

    /// <summary>
    /// Pressed fills the repetition counter, so the first call comes in the first undragged frame,
    /// not after pressContinuousTime.
    /// </summary>
    public override void OnLongContinuousPress()
    {
        base.OnLongContinuousPress();
        CallTemplate(UIEventTriggerTType.OnLongContinuousPress);
    }

    /// <summary>
    /// With mask 18, bits 1 and 4 are set, so OnDrag and OnLongPress pass.
    /// </summary>
    public bool IsSelectEventType(UIEventTriggerTType type, int mask) => (mask >> (int)type & 1) != 0;

    /// <summary>
    /// Of several entries for one type only the last counts; null if there is none.
    /// </summary>
    public UIEventTriggerTClass? GetEventClass(UIEventTriggerTType type) => triggerEventList.FindLast(e => e.uiEventType == type);

    public void CallBack(List<EventCallBackClass> list) => DelegateEventEditor.Call(list);

    protected override void OnDisabled()
    {
        base.OnDisabled();
        // Without this, a drag cut off by disabling would keep later presses from counting as
        // held.
        isBeginDrag = false;
    }

    private void Raise(UIEventTriggerTType type, VoidDelegateEventData? handler, PointerData data)
    {
        handler?.Invoke(Node, data);
        CallTemplate(type);
    }

    private void CallTemplate(UIEventTriggerTType type)
    {
        // An entry in the list stays silent until its bit is set too.
        if (IsSelectEventType(type, uiEventType) && GetEventClass(type) is { } callbacks)
            CallBack(callbacks.eventTriggerList);
    }
}

/// <summary>The number is the bit in a trigger's mask.</summary>
public enum UIEventTriggerTType { OnBeginDrag, OnDrag, OnDrop, OnEndDrag, OnLongPress, OnScroll, OnLongContinuousPress }

/// <summary>What a template has called at an event.</summary>
public sealed class UIEventTriggerTClass
{
    public UIEventTriggerTType uiEventType;
    public List<EventCallBackClass> eventTriggerList = [];
}
