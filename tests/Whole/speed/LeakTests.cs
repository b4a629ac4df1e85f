using System.Diagnostics;
using Xunit.Abstractions;

namespace Whole.Tests;

/// <summary>Short forms. For the long ones set MERIDEL_LONG: 50 rounds, and ten minutes of 200 units.</summary>
public sealed class LeakTests(ITestOutputHelper output) : OnlineGame
{
    private const long MiB = 1 << 20;

    // Shader variants and pictures stay from one scene to the next, and which ones depends on the cards that were played.
    private const int KeptOnCard = 15;

    private static readonly bool IsLong = Environment.GetEnvironmentVariable("MERIDEL_LONG") is not null;

    [Fact]
    public void Rounds_of_lobby_and_battle_leave_all_level()
    {
        var units = PlayRounds(IsLong ? 25 : 2);
        var (things, heap, onCard) = (Things(), Heap(), Front.Gpu.LiveCount);

        PlayRounds(IsLong ? 25 : 3);

        Assert.Equal(things, Things());
        Assert.InRange(Front.Gpu.LiveCount, 0, onCard + KeptOnCard);
        Assert.DoesNotContain(units, unit => unit.IsAlive);
        if (IsLong) // for some twenty rounds the runtime's own pool of arrays grows, by a megabyte for each processor
            Assert.InRange(Heap() - heap, long.MinValue, 4 * MiB);
    }

    [Fact]
    public void A_long_battle_does_not_grow_and_leaves_nothing_behind()
    {
        new Melee(units: 2).Dispose();
        var things = Things();
        using (var melee = new Melee(units: IsLong ? 200 : 50))
        {
            var span = IsLong ? 60 : 12; // seconds
            var heaps = new List<long>();
            for (var i = 0; i < 10; i++)
            {
                melee.Run(span);
                heaps.Add(Heap());
            }

            Assert.True(melee.Fallen > 50, $"Only {melee.Fallen} have fallen");
            Assert.InRange(heaps[9] - heaps[4], long.MinValue, 4 * MiB);
        }

        Assert.Equal(things, Things());
    }

    /// <summary>Gives those who stood on the board at the ends.</summary>
    private List<WeakReference> PlayRounds(int count)
    {
        var units = new List<WeakReference>();
        for (var round = 0; round < count; round++)
        {
            FightComputer();
            for (var second = 0; second < 20; second++)
            {
                PlayTroops();
                Run(1);
            }

            units.AddRange(Room.Players.SelectMany(player => player.Units).Select(entry => new WeakReference(entry.Unit.Agent)));
            Do("Battle.GiveUp()");
            Click("ResultPanel/Back");
            Until(() => HeadlessGame.IsIn(SceneType.City), "the city");
            Heap();
        }

        return units;
    }

    /// <summary>Bytes that are in use. The graphics card gets back what was collected in the frame after.</summary>
    private long Heap()
    {
        GC.Collect();
        GC.WaitForPendingFinalizers();
        Frame();
        var bytes = GC.GetTotalMemory(forceFullCollection: true);
        using var process = Process.GetCurrentProcess();
        output.WriteLine($"heap {bytes >> 10} KiB, working set {process.WorkingSet64 / MiB} MiB, {process.HandleCount} handles, "
            + $"{Front.Gpu.LiveCount} on the graphics card");
        return bytes;
    }

    private string Things()
    {
        Run(3); // the loading screen fades
        Heap();
        var nodes = new List<Node>();
        foreach (var root in World.Running.Roots)
            root.GetAllBelow(nodes, inactive: true);

        NewSpawnPool[] pools = [NewPool.Npc!, NewPool.Buildings!, NewPool.Bullet!, NewPool.Particle!, NewPool.HUD!, NewPool.AudioPrefab!];
        return $"{nodes.Count} nodes, {World.Running.Routines.Count} routines, "
            + $"{RegisteredUnits()} units, {LiveEffects.Count} effects, "
            + $"in pools {string.Join(' ', pools.Select(pool => $"{pool.ActiveCount}+{pool.PoolCount}"))}";
    }

    /// <summary>Of both sides. The registry lists only the own, so it is asked for every id that has been given out.</summary>
    private static int RegisteredUnits()
    {
        var newest = new Node("Newest");
        newest.DestroyNow();
        return Enumerable.Range(1, newest.Id).Count(id => AgentManager.Instance.FindAgentByID(id) is not null);
    }
}
