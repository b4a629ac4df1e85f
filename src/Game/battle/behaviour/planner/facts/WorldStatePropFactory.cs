/*
 * Keeps one shared queue of spare facts, so that world states can change without a new object for
 * each value. Each Create takes a fact through Take, which stamps key and time, and then sets the
 * value. Return blanks the fact and queues it, so whoever returns one must drop its own reference:
 * the same object will serve another state.
 */
namespace Meridel;

/// <summary>Recycles the facts of all world states, the longest unused first.</summary>
public static class WorldStatePropFactory
{
    private static readonly Queue<WorldStateProp> UnusedProps = new();

    public static int UnusedPropsCount => UnusedProps.Count;

    public static WorldStateProp Create(PropKey key, bool value) => Take(key).Set(value);
    public static WorldStateProp Create(PropKey key, int value) => Take(key).Set(value);
    public static WorldStateProp Create(PropKey key, float value) => Take(key).Set(value);
    public static WorldStateProp Create(PropKey key, Vector3 value) => Take(key).Set(value);
    public static WorldStateProp Create(PropKey key, Agent? value) => Take(key).Set(value);
    public static WorldStateProp Create(PropKey key, GoapEventType value) => Take(key).Set(value);
    public static WorldStateProp Create(PropKey key, AgentOrder.EOrderType value) => Take(key).Set(value);

    public static void Return(WorldStateProp? prop)
    {
        // Queued twice, it would serve two states at once.
        if (prop is null or { PropKey: PropKey.Invalid })
            return;

        // The invalid key marks a fact as queued, and the check above goes by it. The agent is let
        // go so that a spare does not keep it in memory.
        prop.PropKey = PropKey.Invalid;
        prop.Agent = null;
        UnusedProps.Enqueue(prop);
    }

    /// <summary>A fact that still needs its value.</summary>
    internal static WorldStateProp Take(PropKey key)
    {
        // A spare still carries its old value, as only key and agent were blanked.
        var prop = UnusedProps.TryDequeue(out var spare) ? spare : new WorldStateProp(false);
        prop.PropKey = key;
        prop.Time = TsTime.timeSinceLevelLoad;
        return prop;
    }
}
