/*
 * Tests how requests for a battle become a room, and who may enter it. Apply puts a player into
 * the queue or, against the computer, opens a battle without waiting for anyone; Follow takes the
 * way that the lobby has sent and enters with its token, and Load tells that his stage is ready.
 * The battle begins when its players have all loaded. Two limits run before that: 30 s to come and
 * 120 s to load.
 */
namespace Server.Tests;

public sealed class MatchmakingTests : SteppedServer
{
    [Fact]
    public void The_first_two_meet_and_asking_twice_makes_one_room()
    {
        var (first, second, third) = (Guest(), Guest(), Guest());

        first.Apply(ForTwo);
        // Asking again must neither pair a player with himself nor open a second room.
        first.Apply(ForTwo);
        Assert.Empty(first.Lobby.Ids());
        second.Apply(ForTwo);
        second.Apply(ForTwo);
        third.Apply(ForTwo);

        Assert.Equal(Admission.New, second.Follow(skins: [810]));
        Assert.Empty(second.Battle.Ids()); // nobody loads before all have come
        Assert.Equal(Admission.New, first.Follow());
        first.Load();
        second.Load();
        // Seats go by the order of asking, not of coming: the second player entered first and is
        // still player 1.
        Assert.Equal((0, 1, 3), (first.Player, second.Player, first.Room.Stage));
        Assert.Equal([[], [810]], first.Room.Players.Select(player => player.Skins));
        Assert.Equal(1_800_000_000_000, first.Room.Room);
        Assert.NotEqual(first.Way.Token, second.Way.Token);
        Assert.Equal(1, Count("opened"));
        Assert.Empty(third.Lobby.Ids());
    }

    [Fact]
    public void Only_games_of_one_version_meet_and_the_others_learn_why()
    {
        var (author, friend, stranger, third) = (Guest(), Guest(), Guest(), Guest());
        // Author and third share a version, the stranger has another and the friend tells none.
        // Author and friend hear of the mismatch once, so the stranger's later request is news to
        // him alone.
        stranger.TellVersion("old cards");
        author.TellVersion("new cards");
        third.TellVersion("new cards");

        author.Apply(ForTwo);
        Assert.Empty(author.Lobby.Ids());
        friend.Apply(ForTwo); // an older game does not tell its version
        Assert.Equal([GameVersion.OtherId], author.Lobby.Ids());
        Assert.Equal([GameVersion.OtherId], friend.Lobby.Ids());
        author.Lobby.Clear();
        friend.Lobby.Clear();
        stranger.Apply(ForTwo);
        Assert.Equal([GameVersion.OtherId], stranger.Lobby.Ids());
        Assert.Empty(author.Lobby.Ids().Concat(friend.Lobby.Ids())); // they know
        third.Apply(ForTwo);

        Assert.Equal(Admission.New, author.Follow());
        Assert.Equal(Admission.New, third.Follow());
    }

    /// <summary>
    /// Reason 1 answers a type or stage that cannot be had, reason 2 the name of a deck that the
    /// player does not have.
    /// </summary>
    [Theory]
    [InlineData(StageType.Duel, -1, "Deck 1", 1)]
    [InlineData(AgainstComputer, 3, "Deck 1", 1)] // a stage of another type
    [InlineData(AgainstComputer, -1, "Deck 9", 2)]
    public void A_wish_that_cannot_be_met_is_refused(int type, int stage, string deck, byte reason)
    {
        var player = Guest();

        player.Apply(type, stage, deck);

        Assert.Equal((CombatRefusal)reason, player.Lobby.Take(CanelCombatApply.Id, CanelCombatApply.Read).Reason);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_cancels_or_is_lost_leaves_the_queue(bool cancels)
    {
        var (first, second) = (Guest(), Guest());
        first.Apply(ForTwo);

        if (cancels)
            first.Lobby.Send(MsgClientToLobby.IdCancelApply);
        else
            first.Lobby.Dispose();

        // The server has to see the cancelling or the hang-up before the second player asks, or
        // the two would be paired.
        Wait(0);
        second.Apply(ForTwo);
        Assert.Empty(second.Lobby.Ids());
    }

    [Fact]
    public void An_opponent_who_does_not_come_is_waited_for_30_seconds()
    {
        var (first, second) = (Guest(), Guest());
        first.Apply(ForTwo);
        second.Apply(ForTwo);
        first.Follow();

        Wait(29);
        Assert.Empty(first.Lobby.Ids());
        Wait(1);

        Assert.Equal("03", first.Lobby.Take(CanelCombatApply.Id));
        Assert.Equal(Admission.Refused, second.Follow());
    }

    [Fact]
    public void Who_does_not_finish_loading_loses_and_nothing_is_gained()
    {
        var (first, second) = (Guest(), Guest());
        first.Apply(ForTwo);
        second.Apply(ForTwo);
        first.Follow();
        second.Follow();
        second.Load();

        Wait(119);
        Assert.Empty(second.Battle.Ids());
        Wait(1);

        Assert.Equal([EndCombat.Id], second.Battle.Ids());
        Assert.Equal("0100" + "0300", second.Battle.Take(EndCombat.Id));
        // He has won and still gains 0, where a battle that was fought brings the winner 30.
        Assert.Equal(new StageEnd(Outcome.Won, 0, 1, 0, second.Way.Room), second.Lobby.Take(StageEnd.Id, StageEnd.Read));
    }

    [Fact]
    public void A_token_opens_its_own_seat_alone()
    {
        var (victim, forger) = (Guest(), Guest());
        Fight(victim);
        Fight(forger);
        var own = forger.Way;

        // Three ways that must fail: another's seat as a whole, his own token with another's room,
        // and his own room without a token. The giving up sent after each refusal must reach no
        // battle, which the count of ended ones shows below.
        foreach (var way in (WayToBattle[])[victim.Way, own with { Room = victim.Way.Room }, own with { Token = "" }])
        {
            forger.Way = way;
            Assert.Equal(Admission.Refused, forger.Enter(hasRoom: true, 0));
            forger.Battle.Send(MsgClientToRoom.IdGiveUpCombat);
        }

        forger.Way = own;
        // The way is his own again, so only the skins can cause these refusals; the second list
        // names 809 twice.
        Assert.Equal(Admission.Refused, forger.Enter(hasRoom: true, 0, skins: [101]));
        Assert.Equal(Admission.Refused, forger.Enter(hasRoom: true, 0, skins: [809, 810, 809]));
        Assert.Equal(0, Count("ended"));
    }

    [Fact]
    public void The_tutorial_has_its_own_cards_and_ends_when_its_player_is_in_the_city()
    {
        var player = Guest();
        player.Apply(StageType.Story, stage: 1);
        player.Follow();
        player.Load();

        Assert.Equal(600, player.Room.Seconds);
        Assert.Equal([101, 111, 102, 141], player.Battle.TakeAll(AddHandCard.Id, AddHandCard.Read).Select(card => card.Row));
        // One update and four cards, where a battle against the computer opens with two and eight:
        // no hand or energy of the computer is told.
        Assert.Equal([new(0, 10, 65535, 0.5f)], player.Battle.TakeAll(EnergyUpdate.Id, EnergyUpdate.Read));

        Wait(3);
        // This request shows that he is back in the city, and that ends the tutorial.
        player.Lobby.Send(MsgClientToLobby.IdRequestClinetData);
        Assert.Equal(EndCombat.Id, player.Battle.Ids()[^1]); // and no replay
        Assert.DoesNotContain(MsgLobbyToClient.IdReApplyCombat, player.Lobby.Ids());
        Assert.Empty(Guest(player.Account).Lobby.Ids()); // he has left it, and is not told how it has ended
    }

    [Fact]
    public void Who_has_left_the_tutorial_is_not_greeted_with_a_defeat()
    {
        var player = Guest();
        player.Apply(StageType.Story, stage: 1);
        player.Follow();
        player.Load();
        Wait(3);

        player.Dispose();
        Server.EndWhenUnused();
        // After EndWhenUnused, 30 s are enough to end the battle he has left, and a tutorial
        // leaves no StageEnd for the next login.
        Wait(30);

        Assert.Equal(1, Count("ended"));
        Assert.Empty(Guest(player.Account).Lobby.Ids());
    }

    [Fact]
    public void A_battle_ends_on_demand_while_it_loads()
    {
        // The fault has to be set before the battle opens, since it acts on message 15002: the
        // end, 15005, follows right after it, without any Load.
        Server.Faults.Add("end@15002");
        var player = Guest();
        player.Apply(AgainstComputer);
        player.Follow();

        Assert.Equal([15001, 15002, 15005], player.Battle.Ids());
    }
}
