/*
 * Breaks the connection to the battle, the lobby or both in the middle of a game, and checks that
 * the player comes back to the right state or learns how it ended. The tests set faults on the
 * server, cut connections through Lua or stop the server, let time pass, clear the faults and
 * compare hand, units, energy and clock with what the server must have counted. In a duel this
 * player is side 1 and the scripted one side 0; against the computer he is side 0. Unit 1 is a
 * side's base, and units up to 3 are its buildings.
 */
using Meridel.Server;

namespace Whole.Tests;

public sealed class ComingBackTests : OnlineGame
{
    [Fact]
    public void After_ten_seconds_without_a_connection_hand_energy_and_units_are_right()
    {
        var other = FightPlayer();
        var hand = Hand();
        Server.Faults.Add("drop@15011");
        // Without this the game would be back at once, and there would be no ten seconds to miss.
        Server.Faults.Add("refuse@battle*");

        Assert.True(PlayTroops()); // the server has taken the card, and the game does not hear of it
        var played = hand.Single(card => card.IsUsingHandCard);
        Frame(5);
        Assert.True(Room.IsPaused);
        Assert.NotNull(Shown("NetWorkBroken/Waiting"));
        // One of this player's own buildings falls while he is away, so he can know of it only
        // from what he is sent on his return.
        other.Kill(1, 3);
        Run(5);
        other.KeepAlive();
        Run(4.5f);
        Server.Faults.Clear();
        Until(() => !Room.IsPaused, "the way back", 3);
        Until(() => UnitsOf(1).Any(unit => unit > 3), "the units that he has missed", 1);
        Until(() => Clock.Scale == 1, "the end of the missed part", 6);
        Run(0.5f);

        Assert.Null(Shown("NetWorkBroken/Waiting"));
        // Both sides are lists of yes and no by place in the hand. If the second of four cards was
        // played, both must read true, false, true, true: the others keep their places and a new
        // card fills the gap.
        Assert.Equal(hand.Select(card => card != played), Hand().Select(hand.Contains));
        // Energy starts at 5 and grows by one point in two seconds. With a card of cost 3 and 12 s
        // gone, that makes 5 - 3 + 6 = 8. Rounding down to whole points takes less than 1 and the
        // half second 0.25, hence the 1.3 below.
        var energy = 5 - played.Cost + (180 - SecondsLeft) / 2;
        Assert.InRange(Player.GetEnergy(), energy - 1.3, energy); // whole points, as they stood half a second ago
        Assert.Equal([1, 2], UnitsOf(1).Where(unit => unit <= 3));
        Assert.Empty(Logged("dropped"));
    }

    [Fact]
    public void After_forty_seconds_without_a_network_the_player_is_led_back_to_his_battle()
    {
        FightComputer();
        var battle = Room.RoomId;
        Server.Faults.Add("refuse@battle*");
        Do("NetworkManager.Instance:DisconnectRoomServer()");

        Run(40);
        Server.Faults.Clear();

        Until(Room.HasCombat, "the battle again", 20);
        Assert.Equal(battle, Room.RoomId);
    }

    [Fact]
    public void After_a_loss_of_the_whole_network_the_result_still_shows_the_experience()
    {
        FightComputer();
        Server.Faults.Add("refuse@login*");
        Do("NetworkManager.Instance:DisconnectLobbyServer()");
        Run(12); // longer than an attempt may take
        Do("Battle.GiveUp()");
        Until(() => Shown("ResultPanel/Back") is not null, "the result");
        // The result comes over the battle's connection, which still stands, but the experience
        // has to wait for the lobby.
        Assert.Null(Shown("ResultPanel/Gained"));
        Server.Faults.Clear();

        Until(() => Shown("ResultPanel/Gained") is not null, "the experience", 5);

        Assert.Equal("Experience: +10", Shown("ResultPanel/Gained")!.Get<Label>()!.Text);
        GoBackToCity();
        Run(1);
        // What the result panel has already shown must not be told again in the city.
        Assert.Null(Shown("TipsType/Tip"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // his game has been started anew
    public void Who_was_away_when_his_duel_ended_reads_once_in_the_city_how(bool startsAnew)
    {
        var other = FightPlayer();
        LoseNetwork();
        other.Kill(1, 1);
        if (startsAnew)
        {
            Lua("include('Game.Data.Session').Close()");
            Until(() => HeadlessGame.IsIn(SceneType.Login), "the login screen");
        }

        Server.Faults.Clear();
        // The lobby can be reached again but the battle cannot, so the word of the defeat has to
        // come through the lobby.
        Server.Faults.Add("refuse@battle*");
        if (startsAnew)
            Headless.GoToCity();

        const string Word = "Last battle: Defeat\nExperience: +10";
        Until(() => Shown("TipsType/Text")?.Get<Label>()?.Text == Word, "the word of it", 70);
        Until(() => Shown("TipsType/Tip") is null, "its end");
        // A further sign-in must not bring the same news a second time.
        Lua("include('Game.Network.Lobby').Reconnect()");
        Run(3);
        Assert.Null(Shown("TipsType/Tip"));
        Assert.Single(Logged("got 20062"));
    }

    [Fact]
    public void After_a_minute_without_a_network_the_first_that_he_reads_is_how_his_duel_has_ended()
    {
        var other = FightPlayer();
        LoseNetwork();
        other.Kill(0, 1);
        Until(() => HeadlessGame.IsIn(SceneType.City), "the city", 70);
        Run(1);
        // The duel has been decided, but with the lobby out of reach the game cannot know how, so
        // it must not say anything yet.
        Assert.Null(Shown("TipsType/Tip"));
        Server.Faults.Clear();

        Click("NetWorkBroken/Question/Face/OK");

        Until(() => Shown("TipsType/Tip") is not null, "a word", 10);
        Assert.Equal("Last battle: Victory\nExperience: +30", Shown("TipsType/Text")!.Get<Label>()!.Text);
    }

    [Fact]
    public void Who_has_signed_in_elsewhere_is_led_back_to_his_duel_when_he_returns()
    {
        FightPlayer();
        var battle = Room.RoomId;
        Receive(MsgLobbyToClient.IdForceLeaveGame, "");
        Until(() => HeadlessGame.IsIn(SceneType.Login), "the login screen");

        Headless.GoToCity();

        Until(Room.HasCombat, "the duel again", 20);
        Assert.Equal(battle, Room.RoomId);
    }

    [Fact]
    public void Who_ends_his_game_before_the_result_is_shown_reads_it_at_the_next_start()
    {
        FightComputer();
        Do("Battle.GiveUp()");
        // The session is closed only after the reward has arrived but before the player has seen
        // it; that is the moment this test is about.
        Until(() => Outcome == Lost && Lua("return G.reward ~= nil").ToBoolean(), "the end");
        Lua("include('Game.Data.Session').Close()");
        Until(() => HeadlessGame.IsIn(SceneType.Login), "the login screen");

        Headless.GoToCity();

        Until(() => Shown("TipsType/Text")?.Get<Label>()?.Text == "Last battle: Defeat\nExperience: +10", "the word of it", 5);
        Run(4.5f);
        Assert.NotNull(Shown("TipsType/Tip")); // each line takes its time to read
    }

    [Fact]
    public void An_attempt_that_gets_no_answer_is_soon_given_up_for_a_new_one()
    {
        FightComputer();
        try
        {
            // After the first attempt the game is told that it is still connecting and may not
            // reconnect. An attempt thus hangs for good, and a second can come only if the game
            // gives up waiting by itself.
            Lua("""
                G.attempts = 0
                ScriptOverrides.Set('NetworkManager.get_IsRoomConnecting', function() return G.attempts > 0 end)
                ScriptOverrides.Set('NetworkManager.get_IsCanReConnectRoomServer', function() return G.attempts == 0 end)
                ScriptOverrides.Set('NetworkManager.ConnectRoomServer', function() G.attempts = G.attempts + 1 end)
                """);
            Do("NetworkManager.Instance:DisconnectRoomServer()");
            Run(13);
        }
        finally
        {
            // The overrides outlive the test unless they are taken away, and no later battle could
            // then connect.
            foreach (var name in (string[])["get_IsRoomConnecting", "get_IsCanReConnectRoomServer", "ConnectRoomServer"])
                Lua($"ScriptOverrides.Set('NetworkManager.{name}', nil)");
        }

        Assert.Equal(3, Lua("return G.attempts").Read<double>());
    }

    [Fact]
    public void A_game_that_has_stood_still_has_the_energy_that_the_server_counts()
    {
        FightComputer();
        Run(1.1f);
        // The sum below holds only if PlayTroops plays this same card, because its cost is the one
        // that is subtracted.
        var cost = Hand().First(card => card.CallGroupId > 0 && card.Cost <= 5).Cost;
        Assert.True(PlayTroops());
        Player.ChangeEnergy(-cost);

        // Time passes here without the game taking its steps, so it falls behind the server and
        // has to make up the energy as well.
        Headless.PassTime(6);
        Run(1.5f);

        var energy = 5 - cost + (180 - SecondsLeft) / 2;
        Assert.InRange(Player.GetEnergy(), energy - 1.5, energy);
    }

    [Fact]
    public void A_silent_server_is_left_after_fifteen_seconds_for_a_new_connection()
    {
        FightComputer();
        Run(1.1f);
        Server.Faults.Add("silence@15016");

        // This ends just before the fifteen seconds are over, so the first connection must still
        // be the only one. The clock has stood since the last key frame that came.
        Run(14.5f);
        Assert.Single(Logged("got 10000"));
        Assert.Equal(178, SecondsLeft, 0.1); // one key frame beyond the last
        Run(2);

        Assert.Equal(2, Logged("got 10000").Length);
        Assert.False(Room.IsPaused);
        // 1.1 + 14.5 + 2 s have run, which makes 17.6. The clock must have made up the whole
        // silence and not gone on from where it stood.
        Assert.Equal(180 - 17.6, SecondsLeft, 0.3);
    }

    [Fact]
    public void Between_people_a_silent_server_shows_soon_why_the_battle_stands_and_is_left_after_fifteen_seconds()
    {
        var other = FightPlayer();
        Run(1);
        // A fault without a star is used up by one message, so each of the two players needs his
        // own.
        Server.Faults.Add("silence@15016"); // for the other one
        Server.Faults.Add("silence@15016");

        Run(1.4f);
        Assert.Null(Shown("NetWorkBroken/Waiting"));
        Run(1);
        Assert.NotNull(Shown("NetWorkBroken/Waiting"));
        var step = Room.mFrameCount;
        other.KeepAlive();
        Run(11.6f);
        // 1.4 + 1 + 11.6 s make 14, still short of fifteen. The battle has not moved a step, and
        // the two sign-ins are those of the two players; the third, after 2 s more, is this
        // player's new connection.
        Assert.Equal((step, 2), (Room.mFrameCount, Logged("got 10000").Length));
        Run(2);

        Assert.Equal(3, Logged("got 10000").Length);
        Assert.Null(Shown("NetWorkBroken/Waiting"));
        Assert.InRange(Room.mFrameCount, step + 1, step + 200);
    }

    [Fact]
    public void A_connection_that_is_lost_while_loading_comes_back()
    {
        Server.Faults.Add("drop@15010");

        FightComputer();
        Run(2);

        Assert.Equal(4, Hand().Count);
        Assert.Equal([1, 2, 3], UnitsOf(0));
        Assert.False(TsTime.IsPause);
    }

    [Fact]
    public void The_tutorial_still_takes_a_card_after_a_lost_connection()
    {
        Lua("include('Game.Guide').Ask()");
        Until(() => Shown("GuidePanel/Arrow") is not null && !SelectCardGridItem.isLockCard, "the first card to choose");
        Server.Faults.Add("drop@15016");
        Run(4);

        Click("Hand/Card101");

        Assert.StartsWith("Put them down", Shown("GuidePanel/Speech/Text")!.Get<Label>()!.Text);
    }

    [Fact]
    public void A_game_that_begins_anew_is_led_back_and_gets_the_whole_replay()
    {
        FightComputer();
        PlayTroops();
        Run(4.2f);
        var before = (string.Join(' ', Hand()), string.Join(' ', UnitsOf(0)), ComputersGain, Room.RoomId);
        var left = SecondsLeft;

        // With the mark left in place, the game would take the battle for one that the player had
        // left by choice.
        Do("Battle.Leave() G.leftRoom = nil"); // a new game would not know that it has left
        Until(Room.HasCombat, "the battle again");
        Run(0.5f);

        Assert.Equal(before, (string.Join(' ', Hand()), string.Join(' ', UnitsOf(0)), ComputersGain, Room.RoomId));
        Assert.Equal(left - 0.5, SecondsLeft, 0.3);

        Run(3);
        var key = $"{Room.RoomId}-0";
        Do("Battle.GiveUp()");
        Until(() => Room.IsEnd, "the end");
        // The game began anew in mid-battle and did not record the start itself, so its copy can
        // match only with what it has fetched; the log shows that it fetched once.
        Settle(() => OwnCopyOf(key).SequenceEqual(ServersCopyOf(key)), "the server's copy");
        Assert.Single(Logged("GET /replays/SportCombat"));
        Assert.Empty(Logged("dropped"));
    }

    [Fact]
    public void When_the_server_dies_the_player_is_told_and_reaches_the_lobby()
    {
        FightComputer();

        Headless.StopServer();
        Run(29);
        Assert.NotNull(Shown("NetWorkBroken/Waiting"));
        Assert.Null(Shown("NetWorkBroken/Question"));
        Headless.StartServer();
        Until(() => HeadlessGame.IsIn(SceneType.City), "the city", 20);

        Until(() => Logged("sent 25001").Length > 0, "the player's data", 10);
        Until(() => Shown("TipsType/Tip") is not null, "the word of it", 3);
        Assert.Null(Shown("NetWorkBroken/Waiting"));
    }

    private void LoseNetwork()
    {
        // The refusals must be in place before the connections are cut, or the game could
        // reconnect in between.
        Server.Faults.Add("refuse@battle*");
        Server.Faults.Add("refuse@login*");
        Do("NetworkManager.Instance:DisconnectLobbyServer() NetworkManager.Instance:DisconnectRoomServer()");
        Frame(5);
    }
}
