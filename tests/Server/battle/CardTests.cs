/*
 * Tests how a running server deals hands, counts energy and takes played cards, judged by the
 * messages that a game receives. Prepare brings a player to the countdown and Fight into the
 * battle itself; then Wait moves the clock by seconds and Run by key frames of 0.99 s, 30 steps of
 * 0.033 s each. What a test takes from player.Battle is gone from there, so Take, TakeAll and
 * Clear have to stand in the order in which the messages are to be judged.
 */
using System.Text.RegularExpressions;

namespace Server.Tests;

public sealed class CardTests : SteppedServer
{
    private const int Pikeman = 101, Bear = 123, FireRain = 141;

    [Fact]
    public void A_battle_opens_with_both_hands_and_the_buildings()
    {
        var player = Guest();

        Prepare(player);

        // Four cards and then the energy, once for each side: against the computer a player is
        // also told the computer's hand, which his game may play.
        int[] hand = [15010, 15010, 15010, 15010, 15012];
        Assert.Equal([.. hand, .. hand, 15016, 15003], player.Battle.Ids());
        Assert.Equal("00" + "0000A040" + "0100" + "0000003F", player.Battle.Take(EnergyUpdate.Id));
        Assert.StartsWith(
            "0000" + "06" + "01" + "00" + "0100" + "21030000" + "02" + "00000000" + "0000A041" + "B400" + "0000" + "0000",
            player.Battle.Take(KeyFrame.Id));

        // The countdown lasts 3 s. The numbers 30, 60 and 90 then show that steps are counted from
        // its end and not from the loading.
        Wait(2.9);
        Assert.DoesNotContain(15004, player.Battle.Ids());
        Wait(0.1);
        Run(3, player);
        Assert.Contains(15004, player.Battle.Ids());
        Assert.Equal([30, 60, 90], player.Battle.TakeAll(KeyFrame.Id, KeyFrame.Read).Select(keyFrame => (int)keyFrame.Number));
    }

    [Fact]
    public void Against_the_computer_a_played_card_is_paid_replaced_and_born_at_once()
    {
        var player = GuestWith(Pikeman);
        Fight(player);
        var card = Draw(player, Pikeman);
        // 19.8 s bring 9.9 energy on top of the first 5, which the limit of 10 cuts off; the price
        // of 3 then leaves the 7 checked below.
        Run(20, player);
        player.Battle.Clear();

        player.Play(card, 2, 16);

        Assert.Equal([15011, 15010, 15012, 15016], player.Battle.Ids());
        var next = player.Battle.Take(AddHandCard.Id, AddHandCard.Read);
        Assert.Equal(card.Place, next.Place);
        // The opening deals eight cards, so a number above 8 means a new one. Its row is the one
        // that the played card had announced as Next.
        Assert.True(next.Card > 8 && next.Row == card.Next && next.Next != card.Next);
        Assert.Equal(7, player.Battle.Take(EnergyUpdate.Id, EnergyUpdate.Read).Energy);

        var births = EventsFor(player).Cast<Birth>().ToList();
        Assert.Equal([new(2.8f, 16), new(1.2f, 16), new(2, 15.2f)], births.Select(birth => birth.Place));
        Assert.Equal([0, 1, 2], births.Select(birth => birth.Unit - births[0].Unit));
    }

    [Fact]
    public void A_deck_with_a_card_that_has_left_the_tables_becomes_a_whole_one()
    {
        var player = GuestWith(142);
        Restart(options =>
        {
            var file = Path.Combine(Data, "accounts.json");
            // The pattern takes 142 only after white space and as a whole number, so 1142 and 1420
            // stay as they are.
            File.WriteAllText(file, Regex.Replace(File.ReadAllText(file), @"(?<=\s)142\b", "999"));
            return options;
        });

        Fight(Guest(player.Account));
    }

    [Fact]
    public void Full_energy_is_told_once()
    {
        var player = GuestWith(Pikeman);
        Fight(player);

        // The player now has 5 + 4.95, just under 10. He is full after 10 s and the computer, at
        // 0.4 a second, after 12.5 s, so both updates fall into the next Run.
        Run(10, player); // 9.9 s
        Assert.DoesNotContain(EnergyUpdate.Id, player.Battle.Ids());
        Run(5, player);

        Assert.Equal([new(0, 10, 65535, 0.5f), new(1, 10, 65535, 0.4f)], player.Battle.TakeAll(EnergyUpdate.Id, EnergyUpdate.Read));

        player.Play(Draw(player, Pikeman), 0, 16); // and again after each card
        Run(12, player);
        Assert.Equal(10, player.Battle.TakeAll(EnergyUpdate.Id, EnergyUpdate.Read)[^1].Energy);
    }

    [Theory]
    [InlineData(269, 0.4f)]
    [InlineData(270, 0.425f)] // level 4
    [InlineData(5000, 0.5f)]
    public void The_computer_gains_more_the_higher_its_opponents_level_on_the_one_stage_that_all_games_know(int experience, float gain)
    {
        var account = GuestWith(Pikeman).Account;
        Restart(options =>
        {
            var file = Path.Combine(Data, "accounts.json");
            // Replace changes nothing if the spacing in the file differs, so this depends on how
            // accounts are written and on a new one having 0.
            File.WriteAllText(file, File.ReadAllText(file).Replace("\"Experience\": 0", $"\"Experience\": {experience}"));
            return options;
        });
        var player = Guest(account);

        Prepare(player);

        Assert.Equal(2, player.Room.Stage);
        Assert.Equal([0.5f, gain], player.Battle.TakeAll(EnergyUpdate.Id, EnergyUpdate.Read).Select(update => update.PerSecond));
    }

    [Fact]
    public void Playing_as_fast_as_he_can_a_forger_spends_no_more_than_he_has()
    {
        var player = Guest();
        Fight(player);
        var hand = new Dictionary<int, AddHandCard>();
        var spent = 0;

        for (var second = 0; second <= 40; second++)
        {
            foreach (var card in player.Battle.TakeAll(AddHandCard.Id, AddHandCard.Read).Where(card => card.Player == 0))
                hand[card.Card] = card;

            foreach (var card in hand.Values) // also those that he has played
                player.Play(card, 0, 18);

            spent += player.Battle.TakeAll(MsgRoomToClient.IdPlayHandCard, CardAnswer.Read).Sum(played => hand[played.Card].Cost);
            Wait(1);
        }

        // More than 25 would be energy that he never had; less than 21 would mean that cards were
        // refused which he could pay.
        Assert.InRange(spent, 21, 25); // 5, and 20 in 40 s
    }

    [Fact]
    public void A_card_that_cannot_be_played_is_given_back_with_the_energy()
    {
        var player = Guest();
        Prepare(player);
        var card = player.Battle.Take(AddHandCard.Id, AddHandCard.Read);

        void ExpectRefusal(AddHandCard played, float x)
        {
            player.Battle.Clear();
            player.Play(played, x, 18);
            Assert.Equal([15028, 15012], player.Battle.Ids());
            Assert.Equal(new CardAnswer(0, played.Card), player.Battle.Take(MsgRoomToClient.IdUnLockCard, CardAnswer.Read));
            Assert.Equal(5, player.Battle.Take(EnergyUpdate.Id, EnergyUpdate.Read).Energy);
        }

        ExpectRefusal(card, 0); // before the fight
        Wait(3);
        ExpectRefusal(card with { Card = 5 }, 0); // the computer's
        ExpectRefusal(card, float.NaN);
        Run(1, player);
        Assert.Empty(EventsFor(player));
    }

    [Fact]
    public void Whoever_plays_the_computers_first_card_each_time_comes_to_all_of_them()
    {
        var player = Guest();
        Fight(player);
        var (hand, played) = (new List<AddHandCard>(), new List<int>());
        while (played.Count < 8)
        {
            // Place is the index in the server's hand, so inserting there, after the played card
            // has been removed, keeps this list in the server's order.
            foreach (var card in player.Battle.TakeAll(AddHandCard.Id, AddHandCard.Read).Where(card => card.Player == 1))
                hand.Insert(card.Place, card);

            // The wait grows with the price, so that energy comes back between the plays: a card
            // of 3 waits for Run(6), 5.94 s.
            Run(hand[0].Cost * 2, player);
            player.Play(hand[0], 0, -18);
            played.Add(hand[0].Row);
            hand.RemoveAt(0);
        }

        Assert.Equal(8, played.Distinct().Count());
    }

    [Fact]
    public void Only_the_computer_can_be_played_for()
    {
        var (alone, first, second) = (Guest(), Guest(), Guest());
        Fight(alone);
        Fight(first, second);

        alone.Play(alone.Battle.TakeAll(AddHandCard.Id, AddHandCard.Read).First(card => card.Player == 1), 0, -18);
        var hers = second.Battle.TakeAll(AddHandCard.Id, AddHandCard.Read);
        // The card is the second player's but the message comes from the first. The server drops
        // it, and the second player hears nothing.
        first.Play(hers[0], 0, -18);

        Assert.Contains(MsgRoomToClient.IdPlayHandCard, alone.Battle.Ids());
        Assert.Equal([1, 1, 1, 1], hers.Select(card => (int)card.Player)); // nobody sees the other's hand
        Assert.Empty(second.Battle.Ids());
        Assert.Equal(1, Count("dropped 10005"));
    }

    /// <summary>
    /// The field ends at 8 to each side and at 22 lengthwise. A unit's card is also held back at
    /// -10, while FireRain may go on to -22.
    /// </summary>
    [Theory]
    [InlineData(Bear, 99, 99, 8, 22)]
    [InlineData(Bear, 0, -21, 0, -10)] // the farthest front line
    [InlineData(FireRain, -8.25f, -99, -8, -22)]
    public void A_point_outside_is_moved_in(int row, float x, float z, float movedX, float movedZ)
    {
        var player = GuestWith(row);
        Fight(player);

        player.Play(Draw(player, row), x, z);
        Run(1, player);

        var birth = (Birth)Assert.Single(EventsFor(player));
        Assert.Equal((row, row == FireRain, new Vector2(movedX, movedZ)), (birth.Row, birth.Flags == BirthFlags.CastsSkill, birth.Place));
    }

    [Fact]
    public void Against_a_human_no_card_falls_where_no_unit_can_have_been()
    {
        var (first, second) = (GuestWith(Bear), GuestWith(Bear));
        Fight(first, second);
        var hand = second.Battle.TakeAll(AddHandCard.Id, AddHandCard.Read);

        // He asks for z 9, far beyond his line, and the point is pulled back to -15 + 1 + 2 = -12.
        // The range leaves 0.8 either way for units that stand around it.
        second.Play(hand[0], 0, 9);
        Run(1, first, second);
        var births = EventsFor(first).Cast<Birth>().ToList();
        Assert.NotEmpty(births);
        Assert.All(births, birth => Assert.InRange(birth.Place.Y, -12.8f, -11.2f)); // his line at -15, 1 m for the card, 2 m of slack
        Assert.All(births, birth => Assert.Equal(30, birth.Frame));
        Assert.Equal(births, EventsFor(second).Cast<Birth>());

        // After 15 more key frames his units can have come far enough, and the same point is taken
        // as it is.
        Run(15, first, second);
        second.Play(hand[1], 0, 9);
        Run(1, first, second);
        var later = EventsFor(first).Cast<Birth>().ToList();
        Assert.NotEmpty(later);
        Assert.All(later, birth => Assert.InRange(birth.Place.Y, 8.2f, 9.8f));
    }
}
