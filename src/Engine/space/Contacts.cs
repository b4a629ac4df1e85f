namespace Engine;

using System.Runtime.InteropServices;

/// <summary>
/// Tells components which volumes their node touches. Each step lists the overlapping pairs of which one is a trigger and
/// one has a body, sorts them by id and walks along them and those of the step before: a pair in the new list alone has
/// begun, one in both has stayed, one in the old list alone has ended.
/// </summary>
internal static class Contacts
{
    private static readonly Phase<Volume> Moving = new(1 << 12, FindPairsOf);
    private static readonly List<long> Keys = [];
    private static List<Pair> _now = [], _before = [];

    private delegate void Call(IContacts listener, Volume other);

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
                Tell(pair, static (listener, other) => listener.ContactStayed(other));
            else
                Tell(pair, static (listener, other) => listener.ContactBegan(other));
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
        foreach (var place in Space.Cells.Touching(bounds.Center - bounds.Extents, bounds.Center + bounds.Extents))
        {
            var other = Space.VolumeAt(place);
            if (other.Node == volume.Node || !(volume.IsTrigger || other.IsTrigger))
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

    private static void TellEnded(in Pair pair) => Tell(pair, static (listener, other) => listener.ContactEnded(other));

    private static void Tell(in Pair pair, Call call)
    {
        Tell(pair, pair.Older.Node, pair.Younger, call);
        Tell(pair, pair.Younger.Node, pair.Older, call);
    }

    private static void Tell(in Pair pair, Node node, Volume other, Call call)
    {
        var components = node.Components;
        for (var i = 0; i < components.Count; i++)
        {
            var component = components[i];
            if (component is not IContacts listener)
                continue;

            component.TellStarted(); // it may have been made in this very step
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
