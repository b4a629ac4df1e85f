using System.Net;
using System.Numerics;
using System.Runtime.InteropServices;

namespace Meridel.Server;

/// <summary>
/// Keeps the connections of all ports within what the process can hold. A full server does not turn newcomers away, for
/// then whoever fills it would lock out all others. Somebody has to leave in their place: a stranger before anybody who has
/// signed in, and of the largest crowd the one who has been there, or silent, for longest. A stranger gets a moment to say
/// who he is; until one has had it, newcomers wait in the system's queue.
/// </summary>
internal sealed class Gate(Timers timers, int capacity)
{
    /// <summary>Milliseconds between two looks for room while the server is full.</summary>
    public const int Glance = 10;

    private const int MostConnections = 2000;
    private const int OwnHandles = 256; // for the runtime's libraries and our files

    private static readonly TimeSpan Grace = TimeSpan.FromMilliseconds(200);

    private readonly Dictionary<IPAddress, HashSet<Visitor>> _visitors = [];
    private int _handles;

    public bool IsEmpty => _handles == 0;

    public bool IsFull => _handles >= capacity;

    public bool CanMakeRoom => !IsFull || WhoLeaves() is not null;

    /// <summary>The most connections that this process can afford.</summary>
    public static int MostPossible()
    {
        var resource = OperatingSystem.IsLinux() ? 7 : 8; // the number of open files
        if (OperatingSystem.IsWindows() || GetLimit(resource, out var limit) != 0)
            return MostConnections;

        return (int)Math.Clamp(limit.Present, OwnHandles + 16, OwnHandles + MostConnections) - OwnHandles;
    }

    public void Enter(Visitor visitor)
    {
        if (!_visitors.TryGetValue(visitor.From, out var neighbours))
            _visitors[visitor.From] = neighbours = [];

        neighbours.Add(visitor);
        _handles += visitor.Handles;
        while (_handles > capacity && WhoLeaves() is { } other)
            other.Close("the server is full");
    }

    public void Leave(Visitor visitor)
    {
        if (!_visitors.TryGetValue(visitor.From, out var neighbours) || !neighbours.Remove(visitor))
            return;

        _handles -= visitor.Handles;
        if (neighbours.Count == 0)
            _visitors.Remove(visitor.From);
    }

    public void DropSilent()
    {
        var now = timers.Now;
        Close(visitor => now - visitor.LastHeard > visitor.Patience, "is silent");
    }

    public void CloseAll(string reason) => Close(_ => true, reason);

    private void Close(Func<Visitor, bool> isMeant, string reason)
    {
        foreach (var visitor in _visitors.Values.SelectMany(neighbours => neighbours).Where(isMeant).ToArray())
            visitor.Close(reason);
    }

    private Visitor? WhoLeaves()
    {
        int strangers = 0, all = 0;
        foreach (var neighbours in _visitors.Values)
        {
            strangers += Count(neighbours, areKnown: false);
            all += neighbours.Count;
        }

        // Signing in takes no more than asking, so those who have must leave some room for those who want to.
        if (strangers * 4 < all)
            return OldestOfLargestCrowd(areKnown: true);

        var stranger = OldestOfLargestCrowd(areKnown: false);
        return timers.Now - stranger?.LastHeard >= Grace ? stranger : null;
    }

    // Who fills the server may come from one address or from thousands, and players may share one. So a crowd is all
    // addresses with about as many connections: up to twice as many.
    private Visitor? OldestOfLargestCrowd(bool areKnown)
    {
        var crowds = new (int Size, Visitor? Oldest)[32];
        foreach (var neighbours in _visitors.Values)
        {
            ref var crowd = ref crowds[BitOperations.Log2((uint)Count(neighbours, areKnown))];
            foreach (var visitor in neighbours)
            {
                if (visitor.IsKnown != areKnown)
                    continue;

                crowd.Size++;
                if (crowd.Oldest is null || visitor.LastHeard < crowd.Oldest.LastHeard)
                    crowd.Oldest = visitor;
            }
        }

        return crowds.MaxBy(crowd => crowd.Size).Oldest;
    }

    private static int Count(HashSet<Visitor> neighbours, bool areKnown)
    {
        var count = 0;
        foreach (var visitor in neighbours)
            count += visitor.IsKnown == areKnown ? 1 : 0;

        return count;
    }

    [DllImport("libc", EntryPoint = "getrlimit")]
    private static extern int GetLimit(int resource, out Limit limit);

    private readonly record struct Limit(ulong Present, ulong Highest);
}
