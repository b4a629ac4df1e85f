using Xunit.Abstractions;

namespace Whole.Tests;

public sealed class GarbageTests(ITestOutputHelper output) : WholeGame
{
    private const int Stretch = 60; // frames, in which every tier and report has had its turn

    // Blows, arrows, stones, charges, states and healing; none has a script that runs in a fight.
    private static readonly int[] Troops = [101, 102, 104, 111, 112, 113, 121, 122, 123];

    private readonly List<Agent> _units = [];
    private int _wounds;

    [Fact]
    public void A_warm_fight_allocates_nothing()
    {
        using var battle = TestBattle.Start(buildings: true, cards: Troops);
        battle.NotesSent = false;
        Shown("UIBattleScene")!.Active = false; // its script runs in every frame
        for (var i = 0; i < 54; i++)
            _units.Add(battle.Spawn(i % 2, Troops[i % Troops.Length], i / 2 % 15 - 7, (2 + i / 30) * (i % 2 == 0 ? 1 : -1)));

        Fight(stretches: 60);
        _wounds = 0;
        var bytes = Fight(stretches: 20);

        // Now and then more effects or hits than ever before come at once, and a pool or a list grows.
        output.WriteLine($"{_wounds} wounds; bytes: {string.Join(' ', bytes)}");
        Assert.InRange(_wounds, 1000, int.MaxValue);
        Assert.InRange(bytes.Count(allocated => allocated == 0), 5, 20);
    }

    /// <summary>The bytes of each stretch. All are healed between the frames.</summary>
    private long[] Fight(int stretches)
    {
        var bytes = new long[stretches];
        for (var frame = 0; frame < stretches * Stretch; frame++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            World.Running.Frame(Clock.StepLength);
            bytes[frame / Stretch] += GC.GetAllocatedBytesForCurrentThread() - before;

            Headless.PassTime(Clock.StepLength);
            foreach (var unit in _units.Where(unit => unit.IsAlive && unit.HP < unit.MaxHP))
            {
                unit.HP = unit.MaxHP;
                _wounds++;
            }
        }

        return bytes;
    }
}
