/*
 * Plays cards through the referee's board and waits for the units that their toys bring. Play, All
 * and Await find units by ExcelId, while Await and Wait move time on by stepping the referee, at
 * 30 frames to a second. InBothLives runs each scenario twice with a clearing in between, so that
 * the second run shows whether anything of the first is left over.
 */
namespace Whole.Tests;

/// <summary>The cards whose toys bring others. The server bears those, so its board takes part.</summary>
public sealed class SummoningCardTests : WholeGame
{
    private const int Pikeman = 101, GooseGirl = 106, NestingDoll = 108, Palisade = 132, ToyChest = 133, Goose = 151, SmallDoll = 152;

    private readonly TestBattle _battle;
    private readonly Referee _referee;

    public SummoningCardTests()
    {
        // The battle has to exist before the referee, which is built upon it.
        _battle = TestBattle.Start();
        _referee = new Referee(_battle);
    }

    public override void Dispose()
    {
        _battle.Dispose();
        base.Dispose();
    }

    [Fact]
    public void Three_geese_follow_their_girl_and_fly_at_her_foe_and_go_on_without_her() => InBothLives(() =>
    {
        var girl = Play(0, GooseGirl, 0, 14);
        var geese = Await(Goose, 3);
        Wait(seconds: 5);
        Assert.Equal(geese.ToHashSet(), girl.HirelingList.ToHashSet());
        // Player 0 marches towards lower z, so a positive difference means that the goose is
        // behind the girl.
        Assert.All(geese, goose => Assert.InRange(goose.Position.Z - girl.Position.Z, 0.3f, 6));

        var line = girl.Position.Z - 7;
        var wall = Play(1, Palisade, 0, line);
        Await(() => geese.All(goose => goose.AttackManager.Target == wall), "that all geese fly at the wall");
        Await(() => geese.Any(goose => goose.AnimManager.IsPlaying("Attack")), "a peck");

        Kill(girl);
        Kill(wall);
        Await(() => geese.All(goose => goose.Master is null && goose.Position.Z < line - 3), "that they go on alone");
        Assert.Empty(girl.HirelingList);
    });

    [Fact]
    public void Two_small_dolls_step_out_of_the_nesting_doll_where_she_falls() => InBothLives(() =>
    {
        var doll = Play(0, NestingDoll, 3, 10);
        Wait(seconds: 3);
        var place = doll.Position;

        Kill(doll);

        Assert.All(Await(SmallDoll, 2), small => Assert.InRange(Vector3.Distance(small.Position, place), 0.2f, 1.2f));
        // Await is content with two or more and returns at once, so the extra time and the exact
        // count catch dolls that come too many or too late.
        Wait(seconds: 4);
        Assert.Equal(2, All(SmallDoll).Length);
    });

    [Fact]
    public void The_toy_chest_opens_for_one_pikeman_after_another() => InBothLives(() =>
    {
        var chest = Play(0, ToyChest, 0, 14);

        var first = Assert.Single(Await(Pikeman, 1));
        Assert.InRange(chest.Position.Z - first.Position.Z, 1.2f, 2.5f);
        Await(() => chest.AnimManager.IsPlaying("Open"), "the lid");

        // Counting starts when the lid is seen open, a little after the first pikeman, hence the
        // wide tolerance.
        var since = _referee.Frame;
        Await(Pikeman, 2);
        var interval = TableTool.GetArmoryData(ToyChest)!.ProduceInterval;
        Assert.Equal(interval, (_referee.Frame - since) * Clock.StepLength, tolerance: 1.2f);
    });

    /// <summary>
    /// Takes the full MaxHP, which kills at any current HP, in the name of the other player: 1 - 0
    /// = 1. The toy must still have its Player.
    /// </summary>
    private static void Kill(Agent toy) => toy.SetCurHP((byte)(1 - toy.Player!.PlayerId), 1, 1, -toy.MaxHP, false);

    private void InBothLives(Action trick)
    {
        trick();
        // ToArray takes a snapshot, so that deaths cannot disturb the loop. Toys from 200 upwards
        // stay; the pause after it gives the bodies time to leave.
        foreach (var toy in _referee.UnitsOf(0).Where(toy => toy.ExcelId < 200).ToArray())
            Kill(toy);

        Wait(seconds: 4);
        trick();
    }

    /// <summary>
    /// Returns the first match, so no older unit of the same card may stand on that side.
    /// </summary>
    private Agent Play(byte player, int card, float x, float z)
    {
        _referee.Board.Play(player, TableTool.GetBaseCardData(card)!, new Vector2(x, z));
        Await(() => All(card, player).Length > 0, $"card {card}");
        return All(card, player)[0];
    }

    private Agent[] All(int unit, int player = 0) => [.. _referee.UnitsOf(player).Where(toy => toy.ExcelId == unit)];

    private Agent[] Await(int unit, int count)
    {
        Await(() => All(unit).Length >= count, $"{count} of {unit}");
        return All(unit);
    }

    private void Await(Func<bool> isDone, string what)
    {
        // The condition is tested before each step, so one that already holds costs no time.
        for (var end = _referee.Frame + 300; !isDone(); _referee.Step())
            Assert.True(_referee.Frame < end, $"Waited 10 s for {what}");
    }

    /// <summary>
    /// Must not exceed 10 seconds, since Await fails after 300 frames; 5 seconds are 150.
    /// </summary>
    private void Wait(int seconds)
    {
        var end = _referee.Frame + 30 * seconds;
        Await(() => _referee.Frame == end, "the time");
    }
}
