/*
 * Plays whole battles between random decks and judges the game by their figures: energy spent,
 * fairness of sides and cards, and a newcomer's chances. Fight steps a RandomBattle to its end and
 * turns it into a Result, from which the tests take scores and averages. The two statistical tests
 * are skipped unless an environment variable gives their range of seeds; the remaining one has two
 * fixed seeds.
 */
using System.Globalization;
using Meridel.Server;
using Xunit.Abstractions;

namespace Whole.Tests;

public sealed class BalanceTests(ITestOutputHelper output) : WholeGame
{
    /// <summary>
    /// Environment variables, each of which both switches its test on and holds the seeds.
    /// </summary>
    private const string CardSeeds = "MERIDEL_BALANCE", NewcomerSeeds = "MERIDEL_NEWCOMER";

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void The_computer_spends_its_energy_and_beats_a_player_who_does_nothing(int seed)
    {
        var result = Fight(seed, Players.ComputerAlone);

        // Side 1 is the computer. For the range below, a fight of 100 s gives it 5 + 50 = 55
        // points, of which 47 to 56 must be spent: up to 8 may be left over.
        Assert.Equal((1, true), (result.Winner, result.HasBaseFallen));

        // 5 points at the start, and one more every 2 s. It may be saving up for a card.
        Assert.InRange(result.Played[1].Sum(card => card.Cost), result.Seconds / 2 - 3, result.Seconds / 2 + 6);
    }

    [SlowFact(CardSeeds, "After a change of the cards")]
    public void No_side_and_no_card_is_favoured_when_the_computer_plays_both_decks()
    {
        var results = SeedsOf(CardSeeds).Select(seed => Fight(seed, Players.Computers)).ToList();

        var home = results.Average(result => result.ScoreOf(0));
        var fallen = results.Average(result => result.HasBaseFallen ? 1 : 0);
        // A card gets the score of its side in each fight. One that is in both decks of a fight
        // gets 1 and 0, or twice a half, and so pulls its average towards 0.5.
        var cards = results
            .SelectMany(result => result.Decks.SelectMany((deck, side) => deck.Select(card => (Card: card, Score: result.ScoreOf(side)))))
            .GroupBy(entry => entry.Card, entry => entry.Score)
            .ToDictionary(scores => scores.Key, scores => scores.Average());
        // Written before the assertions, so the figures are there when one of them fails.
        output.WriteLine($"home wins {home:P0}; a base falls in {fallen:P0}; {results.Average(result => result.Seconds):F0} s on average");
        output.WriteLine(string.Join(", ", cards.OrderBy(card => card.Value).Select(card => $"{card.Key}: {card.Value:P0}")));

        Assert.InRange(home, 0.45, 0.55);
        Assert.InRange(fallen, 0.3, 1);
        Assert.All(cards, card => Assert.InRange(card.Value, 0.4, 0.6));
    }

    [SlowFact(NewcomerSeeds, "After a change of the computer's strength")]
    public void A_clumsy_newcomer_wins_about_half_of_his_first_fights()
    {
        double ShareAgainst(Stage stage) =>
            SeedsOf(NewcomerSeeds).Average(seed => Fight(seed, Players.Newcomer, stage.ComputersGain).ScoreOf(0));

        var tables = HeadlessGame.Current.Server.Tables;
        // Several levels can lead to the same stage, and Distinct keeps it once. LowestLevel then
        // serves as the key, so it has to differ between stages.
        var stages = Enumerable.Range(1, 20).Select(level => tables.FindStage(StageType.PastimePVE, -1, level)!).Distinct();
        var shares = stages.ToDictionary(stage => stage.LowestLevel, ShareAgainst);
        output.WriteLine(string.Join(", ", shares.Select(share => $"from level {share.Key} on he wins {share.Value:P0}")));

        // Only the stage that begins at level 1 is held to a range; the other shares are just
        // printed.
        Assert.InRange(shares[1], 0.4, 0.65);
    }

    /// <summary>
    /// Both ends count: "1-200" gives 200 seeds. The variable must be set, which SlowFact sees to
    /// by skipping the test otherwise.
    /// </summary>
    private static IEnumerable<int> SeedsOf(string setting)
    {
        var seeds = Array.ConvertAll(Environment.GetEnvironmentVariable(setting)!.Split('-'), Number);
        return Enumerable.Range(seeds[0], seeds[1] - seeds[0] + 1);
    }

    private static int Number(string text) => int.Parse(text, CultureInfo.InvariantCulture);

    /// <summary>
    /// The outcome is read before the battle is disposed on return. The seconds are frames times
    /// the step length, so they are the game's time and not the computer's.
    /// </summary>
    private Result Fight(int seed, Players players, float computersGain = Hand.EnergyPerSecond)
    {
        using var battle = new RandomBattle(seed, players, computersGain);
        while (!battle.IsOver)
            battle.Step();

        var result = new Result(battle.Decks, battle.Played, battle.Winner, battle.HasBaseFallen, battle.Frame * Clock.StepLength);
        var played = result.Played.Select(cards => string.Join(' ', cards.Select(card => card.IDCard)));
        output.WriteLine($"seed {seed}; winner {result.Winner}; {result.Seconds:F0} s; played {string.Join(" against ", played)}");
        return result;
    }

    private sealed record Result(int[][] Decks, List<SBaseCardData>[] Played, int? Winner, bool HasBaseFallen, float Seconds)
    {
        /// <summary>
        /// A draw counts half for both sides, so the two scores of a fight add up to 1.
        /// </summary>
        public double ScoreOf(int side) => Winner is null ? 0.5 : Winner == side ? 1 : 0;
    }

    private sealed class SlowFactAttribute : FactAttribute
    {
        public SlowFactAttribute(string setting, string occasion)
        {
            // xUnit skips a fact whose Skip is not null and shows that text as the reason.
            if (Environment.GetEnvironmentVariable(setting) is null)
                Skip = $"Takes minutes. {occasion}, set {setting} to the first and last seed, such as \"1-200\".";
        }
    }
}
