/*
 * Plays whole battles against a real server, from the search to the result and the replay, and
 * checks the rules that game and server must agree on. FightComputer and FightPlayer start a
 * battle; in a duel a scripted player acts for the other side and has to be kept alive while time
 * passes. The tests then act through Lua, the room's units or messages of their own, and compare
 * the outcome, the clock, the buildings and the log. Buildings puts the standing ones into one
 * line, so that a live battle and its replay can be compared as text.
 */
using Meridel.Server;
using Meridel.Server.Scripted;

namespace Whole.Tests;

public sealed class OnlineBattleTests : OnlineGame
{
    [Fact]
    public void A_battle_goes_to_its_result_and_its_replay_ends_the_same_without_a_word()
    {
        var experience = (Client.Instance.Level, Client.Instance.Exp);
        Do("Battle.Fight(Battle.COMPUTER, 'Deck 1', {})");
        FightComputer();
        for (var second = 0; !Room.IsEnd; second++)
        {
            // A battle lasts 180 s, so a count of 185 means that it does not end, and the test
            // fails instead of running on.
            Assert.True(second < 185);
            if (second % 2 == 0)
                PlayTroops();

            Run(1);
        }

        Run(2);
        var live = (Outcome, Room.mLocalStatus, Room.mOpponentStatus, ComputersGain, string.Join(' ', Hand()));
        var standing = Buildings();
        // A victory earns 30, a defeat 10 and a draw 15. The fight is not steered, so the test has
        // to allow for each outcome.
        Assert.Equal(Outcome == Won ? 30 : Outcome == Lost ? 10 : 15, Ask("G.reward.gained"));
        Assert.NotEqual(experience, (Client.Instance.Level, Client.Instance.Exp));
        var key = $"{Room.RoomId}-0";
        GoBackToCity();

        string[] course = ["got 20004", "got 10000", "got 10002", "got 10012", "got 10005", "got 10003", "got 20041"];
        // Both lists are sorted, so this asks only that each of these messages has come at least
        // once, not in which order.
        Assert.Equal(course.Order(), Logged("got").Intersect(course).Order());
        Assert.Single(Logged("opened"));
        Assert.Empty(Logged("dropped"));
        Assert.Equal(ServersCopyOf(key), OwnCopyOf(key));

        Assert.True(Do("return Replays.Play(Replays.Own()[1])").ToBoolean());
        Until(Room.HasCombat, "the replay");
        // The count is taken before the replay runs on and compared after its end: a replay must
        // play from its recording without a word from the server.
        var heard = Logged("got").Length;
        Until(() => Room.IsEnd, "its end", 190);
        Run(2);

        Assert.Equal(live, (Outcome, Room.mLocalStatus, Room.mOpponentStatus, ComputersGain, string.Join(' ', Hand())));
        Assert.Equal(standing, Buildings());
        Assert.Equal(heard, Logged("got").Length);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_last_blow_before_a_surrender_or_a_fallen_base_shows_in_the_replay(bool hasWon)
    {
        FightComputer();
        Run(3.5f);
        // This hit falls right before the end. The 1100 for unit 0.2 below shows that the replay
        // has kept it, and the base of the losing side is missing from the line because it has
        // fallen.
        Room.GetUnit(0, 2)!.Agent!.SetCurHP(1, 2, 0, -100, false);
        if (hasWon)
            Room.GetUnit(1, 1)!.Agent!.SetCurHP(0, 2, 0, -4000, false);
        else
            Do("Battle.GiveUp()");

        Until(() => Room.IsEnd, "the end", 1);
        GoBackToCity();
        Assert.True(Do("return Replays.Play(Replays.Own()[1])").ToBoolean());
        Until(() => Room.Current is { IsEnd: true }, "the replay's end");

        Assert.Equal(hasWon ? "0.1:4000 0.2:1100 0.3:1200 1.2:1200 1.3:1200" : "0.2:1100 0.3:1200 1.1:4000 1.2:1200 1.3:1200", Buildings());
    }

    [Fact]
    public void A_replay_ends_with_the_hit_points_of_its_battle_even_if_it_strays_on_the_last_step()
    {
        FightComputer();
        Run(3.5f);
        Do("Battle.GiveUp()");
        Until(() => Room.IsEnd, "the end", 1);
        GoBackToCity();

        Assert.True(Do("return Replays.Play(Replays.Own()[1])").ToBoolean());
        Until(Room.HasCombat, "the replay");
        while (!Room.IsEnd)
        {
            // The replay is led astray on purpose, by 5 points in each frame. That the tower still
            // ends at 1200 shows that the recorded hit points are set at the end.
            Room.GetUnit(1, 2)!.Agent!.HP -= 5;
            Frame();
        }

        Assert.Equal("0.2:1200 0.3:1200 1.1:4000 1.2:1200 1.3:1200", Buildings());
    }

    [Fact]
    public void When_time_is_up_the_clock_shows_none_left_and_the_last_hit_has_counted()
    {
        var other = FightPlayer();
        // Whole seconds take the clock down to about 2, then tenths bring it to half a second
        // without overshooting. That is some 180 turns and 15 more, so 220 is reached only if the
        // clock stands.
        for (var turn = 0; SecondsLeft > 0.5; turn++)
        {
            Assert.True(turn < 220);
            other.KeepAlive();
            Run(SecondsLeft > 2 ? 1 : 0.1f);
        }

        // The buildings are even until now, so this one hit decides the battle, and it has to
        // reach the server before time is up.
        Room.GetUnit(Player.PlayerId, 2)!.Agent!.HP -= 100;
        Headless.PassTime(1); // the game is a moment behind
        Until(() => Room.IsEnd, "the end", 2);

        Assert.Equal((Lost, 0), (Outcome, SecondsLeft));
    }

    [Fact]
    public void A_refused_card_is_free_again_and_its_energy_comes_back()
    {
        FightComputer();
        var card = Hand()[0];

        // The cost is taken and the card marked by hand, as if it had been played. A place that is
        // not a number is then refused, and both have to be undone.
        Player.ChangeEnergy(-card.Cost);
        card.IsUsingHandCard = true;
        new PlayHandCard(0, card.CardId, float.NaN, 0).Send();
        Frame(3);

        Assert.Equal((false, 5), (card.IsUsingHandCard, Player.GetEnergy()));
    }

    [Fact]
    public void Who_cannot_reach_the_battle_does_not_blame_his_opponent()
    {
        Server.Faults.Add("refuse@battle*");

        Do("Battle.Fight(Battle.COMPUTER, 'Deck 1', {})");
        Until(() => !Lua("return include('Game.Data.Battle').IsSearching()").ToBoolean(), "the end of the search", 60);

        Assert.Equal("The battle could not be reached.", Shown("TipsType/Text")?.Get<Label>()?.Text);
    }

    [Fact]
    public void A_pause_holds_the_clock_also_through_a_lost_connection()
    {
        FightComputer();
        Run(5.5f);

        Do("Battle.Pause(true)");
        var left = SecondsLeft;
        Run(40);
        Assert.Equal((left, true), (SecondsLeft, TsTime.IsPause));
        // In a pause no key frames are due, so 40 s of silence must not be taken for a dead server
        // and lead to a new connection.
        Assert.Single(Logged("got 10000"));

        Do("Battle.Reconnect()");
        Run(40);
        Assert.Equal(2, Logged("got 10000").Length);
        Assert.True(TsTime.IsPause);

        Do("Battle.Pause(false)");
        Run(2);
        Assert.Equal(left - 2, SecondsLeft, 0.3);
        Assert.Equal(2, Logged("got 10000").Length);
    }

    [Fact]
    public void A_key_frame_is_late_while_it_is_awaited_but_not_in_a_pause()
    {
        FightComputer();
        Run(2);

        Do("Battle.Pause(true)");
        Run(6);
        Assert.Equal(0, Room.mCurrentDelayTime);

        Do("Battle.Pause(false)");
        Run(2);
        // The star keeps the fault in force, so that no further key frame arrives and the delay
        // goes on growing.
        Server.Faults.Add("skip@15016*");
        Run(6);
        Assert.InRange(Room.mCurrentDelayTime, 3, 5.1f);
    }

    [Fact]
    public void Against_a_player_his_units_are_born_on_their_frame_and_both_see_one_result()
    {
        var other = FightPlayer();
        other.Play(other.Battle.TakeAll(AddHandCard.Id, AddHandCard.Read).First(card => card.Group > 0), 0, 16);
        // Older messages are thrown away, so that the first birth found below belongs to the card
        // just played.
        other.Battle.Clear();

        Until(() => Room.GetUnit(0, 4) is not null, "his unit", 2);

        var birth = other.Battle.TakeAll(KeyFrame.Id, KeyFrame.Read).SelectMany(keyFrame => keyFrame.Events).OfType<Birth>().First();
        // The buildings have the numbers 1 to 3, so the first unit of a card is 4. It is seen
        // three frames after the frame that the server has named for its birth.
        Assert.Equal((4, birth.Row, birth.Frame + 3), ((int)birth.Unit, Room.GetUnit(0, 4)!.ExcelId, Room.mFrameCount));

        other.Report([], [new(UnitState.HpFlag, 1, Hp: 123)]);
        Run(1.1f);
        Assert.Equal(123, Player.GetBase()!.Agent!.AttributeBasic.HealthHp);

        other.Battle.Send(MsgClientToRoom.IdGiveUpCombat);
        Frame(10); // both see the turn to its end
        Assert.Equal((Won, Meridel.Server.Outcome.Lost), (Outcome, other.Battle.Take(EndCombat.Id, EndCombat.Read).Outcome));
        Assert.DoesNotContain(1, UnitsOf(0));
    }

    [Fact]
    public void The_end_brings_the_result_also_after_a_state_that_says_so()
    {
        FightComputer();

        Receive(MsgRoomToClient.IdNotifySyncServerData, "05" + "1E000000" + "0100" + "00");
        // The state message ends the battle but does not say who has won, so the outcome is still
        // 0 and must be filled in by the message that follows.
        Assert.Equal((true, 0), (Room.IsEnd, Outcome));
        Receive(MsgRoomToClient.IdEndCombat, "0100" + "0300");

        Assert.Equal(Won, Outcome);
    }

    /// <summary>
    /// The first two rows hold the same statuses the other way round, so the note is due whichever
    /// side has which.
    /// </summary>
    [Theory]
    [InlineData("0100" + "0200", true)]
    [InlineData("0200" + "0100", true)]
    [InlineData("0300" + "0100", false)] // his base has fallen
    [InlineData("0400" + "0400", false)]
    public void The_result_says_when_time_has_decided(string statuses, bool isSaid)
    {
        FightComputer();

        Receive(MsgRoomToClient.IdEndCombat, statuses);
        Until(() => Shown("ResultPanel/Back") is not null, "the result");

        Assert.Equal(isSaid, Shown("ResultPanel/TimeUp") is not null);
    }

    [Theory]
    [InlineData("Deck 3", 106, 151, 3)] // the goose girl calls her geese
    [InlineData("Deck 2", 133, 101, 1)] // the chest lets out a pikeman
    [InlineData("Deck 2", 108, 152, 2)] // the doll falls in two
    public void Units_that_are_made_by_units_come_through_the_server(string deck, int maker, int made, int count)
    {
        var other = FightPlayer(deck);
        int[] Living(int row) => [.. UnitsOf(1).Where(unit => Room.GetUnit(1, unit)!.ExcelId == row)];
        while (Living(maker).Length == 0)
        {
            // The maker may not be in the hand yet. Until it is, the card with the lowest number
            // is played, which makes room for new ones; this can go on only while the battle
            // lasts.
            Assert.False(Room.IsEnd);
            var card = Hand().Find(card => card.ExcelId == maker) ?? Hand().MinBy(card => card.CardId)!;
            if (card.Cost <= Player.GetEnergy())
                Player.UseHandCard(card.CardId, new Vector3(0, 0, -18));

            other.KeepAlive();
            Run(1);
        }

        var creator = Living(maker)[0];
        // The doll makes its units by dying, so it has to be killed; the other two make theirs
        // while they live.
        if (maker == 108)
            other.Kill(1, creator);

        Until(() => Living(made).Length == count, "what it makes", 5);
        Assert.All(Living(made), unit => Assert.Equal(creator, Ask($"Battle.Creator(1, {unit})")));
        Assert.Empty(Logged("dropped"));
    }

    [Fact]
    public void A_game_that_was_halted_catches_up_at_triple_speed()
    {
        FightPlayer();
        Run(2);

        for (var i = 0; i < 5; i++)
            Headless.PassTime(1);

        // The game is 5 s behind. At triple speed it gains 2 s in each second, so it needs about
        // 2.5 s and the 4 s below are enough.
        Frame();
        Assert.Equal(3, Clock.Scale);
        Until(() => Clock.Scale == 1, "normal speed", 4);
        Run(2);
        Assert.InRange(Room.mFrameCount - Room.KeyFrameNoFromServer, -5, 30);
    }

    [Fact]
    public void Who_waits_beside_a_friend_with_another_version_reads_why()
    {
        // The friend waits in the same search but has told the server of other cards, so the two
        // must not be put into one battle.
        using var friend = new ScriptedPlayer(Server.LoginPort, Server.Settle);
        friend.TellVersion("other cards");
        friend.Apply(StageType.PastimePVP);

        Do("Battle.Fight(Battle.PLAYER, 'Deck 1', {})");
        Frame(2);

        Assert.Contains("same version", Shown("PvpLoadingPanel/Message")!.Get<Label>()!.Text);
        Assert.Null(Room.Current);
    }

    [Fact]
    public void Between_people_no_fight_begins_before_all_towers_stand()
    {
        Server.Faults.Add("delay=3000@15003*"); // as when the game stands still until the other one fights

        FightPlayer();

        Assert.All(Room.Players, player => Assert.Equal(3, player.Units.Count(entry => entry.Unit.Agent is { IsBorned: true })));
        // So few steps show that the battle waited for the towers and did not run on while the
        // messages were late.
        Assert.InRange(Room.mFrameCount, 0, 5);
    }

    [Fact]
    public void A_battle_that_ends_while_it_loads_shows_its_result()
    {
        Server.Faults.Add("end@15002");

        Do("Battle.Fight(Battle.COMPUTER, 'Deck 1', {})");

        Until(() => Shown("ResultPanel") is not null, "the result");
        Assert.Equal(Draw, Outcome);
    }

    [Fact]
    public void After_a_battle_that_ends_before_it_loads_the_player_can_fight_again()
    {
        Server.Faults.Add("end@15001");
        // The message that would have followed is held back too, so the end reaches the game while
        // it still shows the search.
        Server.Faults.Add("skip@15002");

        Do("Battle.Fight(Battle.COMPUTER, 'Deck 1', {})");
        Until(() => Logged("sent 15005").Length > 0, "the end");
        Frame(10);

        Assert.Null(Shown("PvpLoadingPanel"));
        Assert.NotNull(Shown("TipsType/Tip"));
        // A new battle can start only if nothing of the broken one is left behind.
        FightComputer();
    }

    [Fact]
    public void Who_has_won_because_the_other_one_left_before_the_start_reads_so()
    {
        // The other player has been found, but he closes his connection to the battle before it
        // starts.
        MeetPlayer().Battle.Dispose();

        Until(() => Shown("ResultPanel/Gained") is not null, "the result");
        Assert.Equal((Won, "The opponent did not come."), (Outcome, Shown("ResultPanel/Gained")!.Get<Label>()!.Text));
    }

    [Fact]
    public void A_search_can_be_called_off_and_a_battle_that_is_out_of_reach_ends_it()
    {
        Do("Battle.Fight(Battle.PLAYER, 'Deck 1', {})");
        Click("PvpLoadingPanel/Cancel");
        Assert.Null(Shown("PvpLoadingPanel"));
        Assert.Single(Logged("sent 25088"));

        Server.Faults.Add("refuse@battle*");
        Do("Battle.Fight(Battle.COMPUTER, 'Deck 1', {})");
        // The game goes on trying for about half a minute: after 29 s the panel is still there,
        // after 31 s it has given up.
        Run(29);
        Assert.NotNull(Shown("PvpLoadingPanel"));
        Run(2);

        Assert.Null(Shown("PvpLoadingPanel"));
        Assert.NotNull(Shown("TipsType/Tip"));
    }

    /// <summary>Those that stand, as "player.unit:hit points".</summary>
    private static string Buildings() => string.Join(' ',
        from player in new[] { 0, 1 }
        from unit in UnitsOf(player)
        where unit <= 3
        select $"{player}.{unit}:{(int)Room.GetUnit(player, unit)!.Agent!.HP}");
}
