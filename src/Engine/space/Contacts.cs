using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Tells components which volumes their node touches. Each step lists the overlapping pairs of which one has a body, sorts
/// them by id and walks along them and those of the step before: a pair in the new list alone has begun, one in both has
/// stayed, one in the old list alone has ended. Two solid volumes make a pair only for a node that listens to them.
/// </summary>
internal static class Contacts
{
    private static readonly Phase<Volume> Moving = new(1 << 12, FindPairsOf);
    private static readonly List<long> Keys = [];
    private static List<Pair> _now = [], _before = [];

    public static void Add(Volume volume) => Moving.Offer(volume);

    public static void Pass()
    {
        (_before, _now) = (_now, _before);
        _now.Clear();
        Keys.Clear();
        Moving.Run();
        CollectionsMarshal.AsSpan(Keys).Sort(CollectionsMarshal.AsSpan(_now));

        var old = 0;
        foreach (var pair in _now)
        {
            for (; old < _before.Count && _before[old].Key < pair.Key; old++)
                TellEnded(_before[old]);

            // A volume that was switched off and on between two steps is another thing now.
            var wasThere = old < _before.Count && _before[old].Key == pair.Key && _before[old++].IsWhole;
            if (wasThere)
                Tell(pair, static (listener, other) => listener.ContactStayed(other), static (listener, other) => listener.CollisionStayed(other));
            else
                Tell(pair, static (listener, other) => listener.ContactBegan(other), static (listener, other) => listener.CollisionBegan(other));
        }

        for (; old < _before.Count; old++)
            TellEnded(_before[old]);
    }

    public static void Reset()
    {
        Moving.Run(); // nobody runs any more, so the phase lets go of all
        _now.Clear();
        _before.Clear();
    }

    private static void FindPairsOf(Volume volume)
    {
        if (!volume.IsMoving)
            return; // it has lost its body

        var bounds = volume.Bounds;
        var (low, high) = (bounds.Center - bounds.Extents, bounds.Center + bounds.Extents);
        foreach (var place in Space.Cells.Touching(low, high, ~volume.IgnoredLayers))
        {
            var other = Space.VolumeAt(place);
            if (other.Node == volume.Node || other.Ignores(volume))
                continue;

            if (AreSolid(volume, other) && !(volume.Node.HearsCollisions || other.Node.HearsCollisions))
                continue;

            // Of two bodies the older one finds the pair.
            var isOlder = volume.Id < other.Id;
            if (!isOlder && other.IsMoving || !volume.Overlaps(other))
                continue;

            var pair = isOlder ? new Pair(volume, other) : new Pair(other, volume);
            _now.Add(pair);
            Keys.Add(pair.Key);
        }
    }

    private static bool AreSolid(Volume volume, Volume other) => !(volume.IsTrigger || other.IsTrigger);

    private static void TellEnded(in Pair pair) =>
        Tell(pair, static (listener, other) => listener.ContactEnded(other), static (listener, other) => listener.CollisionEnded(other));

    private static void Tell(in Pair pair, Action<IContacts, Volume> contact, Action<ICollisions, Volume> collision)
    {
        if (AreSolid(pair.Older, pair.Younger))
            Tell(pair, collision);
        else
            Tell(pair, contact);
    }

    private static void Tell<T>(in Pair pair, Action<T, Volume> call) where T : class
    {
        Tell(pair, pair.Older.Node, pair.Younger, call);
        Tell(pair, pair.Younger.Node, pair.Older, call);
    }

    private static void Tell<T>(in Pair pair, Node node, Volume other, Action<T, Volume> call) where T : class
    {
        var components = node.Components;
        for (var i = 0; i < components.Count; i++)
        {
            var component = components[i];
            if (component is not T listener)
                continue;

            component.TellStarted(); // it may have been made in this very pass
            if (component.IsRunning && pair.IsWhole)
                Guard.Call((call, listener, other), static told => told.call(told.listener, told.other));
        }
    }

    private readonly struct Pair(Volume older, Volume younger)
    {
        public readonly Volume Older = older, Younger = younger;
        public readonly long Key = (long)older.Id << 32 | (uint)younger.Id;
        private readonly long _arrivals = Component.Arrivals;

        /// <summary>Both volumes have run without a break since the pair was found.</summary>
        public bool IsWhole => Older.IsRunning && Younger.IsRunning && Older.Arrival <= _arrivals && Younger.Arrival <= _arrivals;
    }
}
