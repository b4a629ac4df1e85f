namespace Meridel;

/// <summary>Tells scripts how long an element is held, and leaves drags to the list that it may be in.</summary>
public sealed class UIEventTriggerNoDrag : PressTrigger
{
    /// <summary>The trigger of an element, which gets one if need be.</summary>
    public static UIEventTriggerNoDrag Get(Node go) => go.Get<UIEventTriggerNoDrag>() ?? go.Add<UIEventTriggerNoDrag>();
}
