/*
 * Delivers events by integer id to the callbacks registered for that id, synchronously and on the
 * caller's stack. The table holds one combined delegate per id: Subscribe adds to it, UnSubscribe
 * subtracts from it and Fire invokes it with a single payload object. Startup has to run first,
 * because it creates the table; before that a call ends in its catch block and leaves only an
 * error line.
 */
namespace Meridel;

public delegate void DelegateCallBack(object? obj);

public static class EventId
{
    public const int EVENT_ENERGY_UPDATE = 0;
    public const int EVENT_MAIN_LINE_UPDATE = 1;
    public const int EVENT_SELECT_WEAPON_UPDATE = 2;
    public const int EVENT_NUMEN_INIT = 3;
    public const int EVENT_SELECT_NUMEN_UPDATE = 4;
    public const int EVENT_NUMEN_STATE_UPDATE = 5;
    public const int EVENT_NUMEN_CREATE = 6;
    public const int EVENT_NUMEN_DEATH = 7;
    public const int EVENT_NUMEN_HP_CHANGE = 8;
    public const int EVENT_PLAYER_DEATH = 9;
    public const int EVENT_LEVEL_UP = 10;
    public const int EVENT_PASS_STAGE = 11;
    public const int EVENT_KILL_MONSTOR = 12;
    public const int EVENT_JINGU_ACTIVE = 13;
    public const int EVENT_MISSION_NORMAL_UNRECEIVE = 14;
    public const int EVENT_MISSION_GROW_UP_UNRECEIVE = 15;
    public const int EVENT_MISSION_UNLOCK = 16;
    public const int EVENT_GUIDEID_UPDATE = 17;
    /// <summary>Payload: card id, ENUM_CARD_STATE, player id.</summary>
    public const int EVENT_NPC_CARD_STATE_UPDATE = 18;
    public const int EVENT_NPC_CARD_SELECT = 19;
}

/// <summary>Callbacks by event id. Never throws: a failure is one error line.</summary>
public sealed class EventSystem
{
    private Dictionary<int, DelegateCallBack?>? m_dicEvent;

    public static EventSystem Instance { get; } = new();

    /// <summary>
    /// A repeated call begins with an empty table, so earlier subscriptions are lost.
    /// </summary>
    public void Startup() => m_dicEvent = [];

    /// <summary>Subscriptions stay.</summary>
    public void Shutdown() { }

    /// <summary>Nothing waits: events are delivered as they are fired.</summary>
    public void Update() { }

    public void Subscribe(int eventId, DelegateCallBack cd)
    {
        try
        {
            m_dicEvent!.TryGetValue(eventId, out var callbacks);
            // Adding to null gives cd alone, so the first subscription needs no case of its own. A
            // callback subscribed twice is called twice per event.
            m_dicEvent[eventId] = callbacks + cd;
        }
        catch (Exception e)
        {
            LogFailure("Subscribe", eventId, e);
        }
    }

    public void UnSubscribe(int eventId, DelegateCallBack cd)
    {
        try
        {
            // Subtraction takes out one occurrence. When the last callback goes, the id stays in
            // the table with a null delegate, which is why Fire tests for null as well as for the
            // key.
            if (m_dicEvent!.TryGetValue(eventId, out var callbacks))
                m_dicEvent[eventId] = callbacks - cd;
            else if (Repo.IsLog)
                Repo.LogFormat("EventSystem.UnSubscribe : eventId {0:d} no subscribed", eventId);
        }
        catch (Exception e)
        {
            LogFailure("UnSubscribe", eventId, e);
        }
    }

    /// <summary>A callback that throws ends this firing.</summary>
    public void Fire(int eventId, object? obj)
    {
        try
        {
            // Delegates are immutable, so a callback that subscribes or unsubscribes while it runs
            // affects the next firing, not this one.
            if (m_dicEvent!.TryGetValue(eventId, out var callbacks))
                callbacks?.Invoke(obj);
        }
        catch (Exception e)
        {
            LogFailure("Fire", eventId, e);
        }
    }

    private static void LogFailure(string call, int eventId, Exception e) =>
        Repo.LogErrorFormat("EventSystem." + call + " : eventId {0:d} {1:s}", eventId, e.Message);
}
