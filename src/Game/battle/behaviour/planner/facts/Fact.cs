namespace Meridel;

/// <summary>A fact as the tables of goals and actions name it: a flag with its value, or an event.</summary>
internal readonly record struct Fact(PropKey Key, bool Flag, GoapEventType Event)
{
    public static Fact Is(PropKey key) => new(key, true, default);
    public static Fact Not(PropKey key) => new(key, false, default);
    public static Fact EventIs(GoapEventType happened) => new(PropKey.EventType, false, happened);

    public bool HoldsIn(WorldState state) =>
        state._propState[(int)Key] is { } prop && (Key == PropKey.EventType ? prop.Event == Event : prop.Bool == Flag);

    public void WriteTo(WorldState state)
    {
        if (Key == PropKey.EventType)
            state.SetWsProperty(Key, Event);
        else
            state.SetWsProperty(Key, Flag);
    }
}
