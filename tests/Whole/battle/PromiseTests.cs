using System.Runtime.CompilerServices;
using Meridel.Server;
using Xunit.Abstractions;

namespace Whole.Tests;

/// <summary>Ordinary fights against the computer. Frames are as uneven as on a busy machine, and both play at odd moments.</summary>
public sealed class PromiseTests(ITestOutputHelper output) : OnlineGame
{
    private int _nextCard; // its place in the hand

    [Theory]
    [MemberData(nameof(RandomBattleTests.Seeds), MemberType = typeof(RandomBattleTests))]
    public void Each_card_brings_the_toys_that_its_panel_promises_and_none_falls_without_a_cause(int seed)
    {
        // A seed that runs alone gives the same fight each time.
        var random = new Random(seed);
        RandomOf(Server) = new Random(seed);
        Chance.Seed(seed);
        Until(() => GlobalManager.CurFrameCount % 60 == 0, "the beat of the reports");

        Do($"Battle.Fight(Battle.COMPUTER, 'Deck {1 + seed % 3}', {{}})"); // together the three have all cards
        Until(Room.HasCombat, "the fight");
        var witness = Witness.Join(Own);

        while (Outcome == 0)
        {
            if (random.Next(8) == 0)
                PlayCarelessly(random);

            Frame(1, random.Next(100) == 0 ? 0.5f : 0.005f * random.Next(1, 25));
        }

        output.WriteLine($"seed {seed}: {Room.mFrameCount} frames, {witness}");
        Assert.Empty(witness.Faults);
        Assert.DoesNotContain(0, witness.CardsPlayed);
    }

    private void PlayCarelessly(Random random)
    {
        var hand = Hand();
        var card = hand[_nextCard];
        if (card.IsUsingHandCard || card.Cost > Player.GetEnergy())
            return;

        var (foes, depth) = (UnitsOf(1), random.NextSingle());
        var place = card.BindSkillId > 0
            ? Room.GetUnit(1, foes[random.Next(foes.Length)])!.Position
            : new Vector3(random.Next(-8, 9), 0, Mathfx.Lerp(Player.NearestPlayCardPosition, Player.FrontLinePosition, depth));
        Player.ChangeEnergy(-card.Cost);
        Player.UseHandCard(card.CardId, place);
        _nextCard = random.Next(hand.Count);
    }

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "<Random>k__BackingField")]
    private static extern ref Random RandomOf(PracticeServer server);
}
