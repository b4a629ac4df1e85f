namespace Meridel;

/// <param name="go">The element with the trigger.</param>
public delegate void VoidDelegate(Node go);

public delegate void VoidDelegateEventData(Node go, PointerData eventData);
