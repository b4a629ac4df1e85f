/*
 * Compares AgentManager's enemy query with a scan over flat arrays. Fight lets a battle run for 30
 * seconds, then copies the foes' places and radii; no benchmark advances the game, so both
 * searches see the same still battle.
 */
using Whole.Tests;

namespace Benchmarks;

/// <summary>
/// Each unit of one side in a battle of 200 looks for its foes within 8 m, and for the nearest of them. Goal: at most twice
/// the time of a bare scan over flat arrays, and 0 bytes.
/// </summary>
[MemoryDiagnoser]
public class TargetSearchBenchmark : WholeGameBenchmark
{
    private const int Searches = 100;
    private const float Range = 8;

    private readonly List<Agent> _found = [];
    /// <summary>
    /// Room for the units of both sides, while a scan lists foes of one side only.
    /// </summary>
    private readonly int[] _hits = new int[2 * Searches];
    private HeadlessGame _game = null!;
    private Agent[] _searchers = [];
    private float[] _x = [], _z = [], _radius = [];

    [GlobalSetup]
    public void Fight()
    {
        _game = new HeadlessGame();
        var melee = new Melee(2 * Searches);
        melee.Run(seconds: 30);

        Agent[] UnitsOf(int player) => [.. melee.Battle.Room.GetPlayer(player)!.Units.Select(entry => entry.Unit.Agent!)];
        _searchers = UnitsOf(0);
        var foes = UnitsOf(1);
        _x = Array.ConvertAll(foes, foe => foe.Position.X);
        _z = Array.ConvertAll(foes, foe => foe.Position.Z);
        _radius = Array.ConvertAll(foes, foe => foe.Reach);
    }

    [GlobalCleanup]
    public void End() => End(_game);

    [Benchmark(Baseline = true, OperationsPerInvoke = Searches)]
    public int BareScan()
    {
        var nearest = -1;
        // Always 100 searches, to match OperationsPerInvoke, however many searchers there are:
        // with 90 of them, search 95 takes number 5. There must be at least one.
        for (var search = 0; search < Searches; search++)
            nearest = Scan(_searchers[search % _searchers.Length].Position);

        return nearest;
    }

    [Benchmark(OperationsPerInvoke = Searches)]
    public Agent? Registry()
    {
        Agent? nearest = null;
        for (var search = 0; search < Searches; search++)
            AgentManager.Instance.QueryAgent(AgentQuery.SearchEnemy(_searchers[search % _searchers.Length], Range), _found, out nearest);

        return nearest;
    }

    /// <summary>
    /// Returns the index of the nearest foe, or -1 if none is in range.
    /// </summary>
    private int Scan(Vector3 from)
    {
        var (count, nearest, least) = (0, -1, float.MaxValue);
        for (var i = 0; i < _x.Length; i++)
        {
            var (x, z) = (_x[i] - from.X, _z[i] - from.Z);
            // Range counts to the foe's edge. With a radius of 0.5 the limit is 8.5, and squares
            // are compared (72.25), so foes out of range cost no root.
            var limit = Range + _radius[i];
            if (x * x + z * z > limit * limit)
                continue;

            _hits[count++] = i;
            var distance = MathF.Sqrt(x * x + z * z) - _radius[i];
            // Nearest by edge, not by centre: a foe at 5 with radius 1 (4) beats one at 4.5 with
            // radius 0.2 (4.3). Of equals the later wins.
            if (distance <= least)
                (nearest, least) = (i, distance);
        }

        return nearest;
    }
}
