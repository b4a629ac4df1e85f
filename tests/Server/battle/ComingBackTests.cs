/*
 * Tests what the server sends to a player who has lost his connection or started his game anew
 * during a battle, and how long it waits for him. A test drops Battle alone, or the whole player
 * with Dispose, lets time pass and enters again: hasRoom says whether his game still holds the
 * battle, and lastKeyFrame how far it has got. With a room he gets the key frames he has missed;
 * without one he has to Load first. Run speaks only for the players it names, and the others are
 * silent meanwhile.
 */
namespace Server.Tests;

public sealed class ComingBackTests : SteppedServer
{
    /// <summary>
    /// What a player hears of one hand: four cards, then the energy. Against the computer it comes
    /// twice, once for each side.
    /// </summary>
    private static readonly int[] Hand = [15010, 15010, 15010, 15010, 15012];

    [Fact]
    public void Who_has_his_room_gets_what_he_has_missed()
    {
        var (first, second) = (Guest(), Guest());
        Fight(first, second);
        Run(1, first, second);
        first.Battle.Dispose();
        second.Kill(0, 3);
        Run(2, second);
        // Three steps of 0.033 s beyond frame 90. The energy below is therefore counted to step
        // 93, 5 + 1.53, while the state still names key frame 90.
        Wait(0.1);

        Assert.Equal(Admission.Rejoined, first.Enter(hasRoom: true, lastKeyFrame: 30));

        Assert.Equal([.. Hand, 15017, 15004, 15034], first.Battle.Ids());
        Assert.Equal("3C00" + "01" + "0200030001010200" + "5A00" + "00", first.Battle.Take(15017));
        Assert.Equal(5 + 93 * 0.033 / 2, first.Battle.Take(EnergyUpdate.Id, EnergyUpdate.Read).Energy, 0.001);
        var state = first.Battle.Take(BattleState.Id, BattleState.Read);
        Assert.Equal((RoomStatus.Fighting, 90, 3), (state.Status, state.Frame, state.Seconds));
        Assert.Empty(state.Armies); // he knows them by himself

        // 61.4 s, and he was away for 2 s before: together more than the minute after which an
        // absent player loses.
        Run(62, first, second);
        Assert.DoesNotContain(EndCombat.Id, first.Battle.Ids()); // his absence is forgiven
    }

    [Fact]
    public void Between_people_who_has_started_anew_gets_all_key_frames_and_time_to_set_the_stage_up()
    {
        var (first, second) = (Guest(), Guest());
        Fight(first, second);
        second.Kill(0, 3);
        Run(2, first, second);
        first.Battle.Dispose();

        first.Enter(hasRoom: false, lastKeyFrame: -1);
        first.Load();
        Assert.Equal([.. Hand, 15017, 15003], first.Battle.Ids());
        Assert.StartsWith("0000" + "06" + "01", first.Battle.Take(15017));

        Wait(1);
        first.Battle.Dispose();
        Assert.Equal(Admission.Rejoined, first.Enter(hasRoom: true, lastKeyFrame: 60));
        // With this, 3.9 s have passed since Load, yet nothing starts: the 3 s count again from
        // his second entry.
        Wait(2.9);
        Assert.DoesNotContain(15004, first.Battle.Ids());
        Wait(0.1);
        Assert.Equal([15004, 15034], first.Battle.Ids()[^2..]);
    }

    [Fact]
    public void Who_fights_the_battle_again_is_not_taken_for_silent()
    {
        var (first, second) = (Guest(), Guest());
        Fight(first, second);
        second.Battle.Dispose();
        second.Enter(hasRoom: false, -1);
        second.Load();

        // 39.6 s, more than the half minute of silence that otherwise cuts a player off.
        Run(40, first);

        second.Battle.Receive();
        Assert.False(second.Battle.IsClosed);
    }

    [Fact]
    public void Who_has_started_anew_is_led_back_and_the_computer_has_waited()
    {
        var player = Guest();
        Fight(player);
        Run(2, player);
        // Unit 2 is told with far too much health. The comparison with unit 3 below, which is not
        // in the report, shows that it is cut to the table's value.
        player.Report([new(0, 1), new(UnitState.HpFlag, 2, Hp: 65000)], [new(UnitState.HpFlag, 1, Hp: 900)]);
        player.Kill(1, 2);
        Run(1, player);
        player.Battle.Send(MsgClientToRoom.IdSetPauseState, body => body.WriteBoolean(true));
        player.Dispose();
        // One second less than the 600 s for which a battle against the computer waits. The 100 s
        // further down stay under the 120 s allowed for loading.
        Wait(599);

        var again = Guest(player.Account);
        again.Lobby.Send(MsgClientToLobby.IdRequestClinetData);
        Wait(29); // a slow machine
        Assert.Equal(Admission.Rejoined, again.Follow(MsgLobbyToClient.IdReApplyCombat));
        Wait(100);
        again.Load();

        Assert.Equal([.. Hand, .. Hand, 15016, 15003, 15034], again.Battle.Ids());
        var births = EventsFor(again).Cast<Birth>().ToDictionary(birth => ((int)birth.Player, (int)birth.Unit));
        Assert.Equal([(0, 1), (0, 2), (0, 3), (1, 1), (1, 3)], births.Keys);
        Assert.All(births.Values, birth => Assert.Equal((BirthFlags.LivesAlready | BirthFlags.WithStage, 0), (birth.Flags, birth.Frame)));
        Assert.Equal((900, births[(0, 3)].Hp), (births[(1, 1)].Hp, births[(0, 2)].Hp)); // no more than the table's
        Assert.Equal([0.5f, 0.4f], again.Battle.TakeAll(EnergyUpdate.Id, EnergyUpdate.Read).Select(update => update.PerSecond));
        Assert.Equal(90, again.Battle.Take(BattleState.Id, BattleState.Read).Frame);

        again.Report([], []); // his units are still loading: that kills none
        Run(1, again);
        Assert.Equal("7800" + "00", again.Battle.Take(KeyFrame.Id));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_has_installed_an_update_comes_back_only_to_the_computer(bool isAgainstComputer)
    {
        var (first, second) = (Guest(), Guest());
        Fight(isAgainstComputer ? [first] : [first, second]);
        first.Dispose();

        var again = Guest(first.Account);
        again.TellVersion("new cards");
        again.Lobby.Send(MsgClientToLobby.IdRequestClinetData);
        // Moves no time, but lets the server handle what has been sent.
        Wait(0);

        Assert.Equal(isAgainstComputer, again.Lobby.Ids().Contains(MsgLobbyToClient.IdReApplyCombat));
        Assert.Equal(!isAgainstComputer, again.Lobby.Ids().Contains(GameVersion.OtherId));
        Assert.Equal(isAgainstComputer ? 0 : 2, Count("ended"));
    }

    [Fact]
    public void Who_was_still_loading_goes_on_with_that_and_his_old_connection_ends()
    {
        var player = Guest();
        player.Apply(AgainstComputer);
        player.Follow();
        var old = player.Battle;

        Assert.Equal(Admission.Rejoined, player.Enter(hasRoom: true, lastKeyFrame: -1));
        Assert.Empty(player.Battle.Ids());
        old.AwaitEnd();
        Wait(60);
        player.Battle.Send(MsgClientToRoom.IdLoadCompleted);
        // The second message must change nothing: the opening below comes once.
        player.Battle.Send(MsgClientToRoom.IdLoadCompleted);

        Assert.Equal([.. Hand, .. Hand, 15016, 15003], player.Battle.Ids());
    }

    /// <summary>
    /// Who hangs up has a minute: 60 key frames are 59.4 s, and three more pass the limit. Silence
    /// first takes 30 s to count as absence, hence about 90.
    /// </summary>
    [Theory]
    [InlineData(true, 60)]
    [InlineData(false, 91)] // half a minute of silence first
    public void Who_stays_away_loses(bool hangsUp, int keyFrames)
    {
        var (first, second) = (Guest(), Guest());
        Fight(first, second);
        if (hangsUp)
            first.Battle.Dispose();

        Run(keyFrames, second);
        Assert.DoesNotContain(EndCombat.Id, second.Battle.Ids());
        Run(3, second);

        Assert.Equal("0100" + "0300", second.Battle.Take(EndCombat.Id));
        Assert.Equal(Admission.Rejoined, first.Enter(hasRoom: true, 0)); // and sees how it came
        Assert.Equal("0300" + "0100", first.Battle.Take(EndCombat.Id));
        // A minute after the end the room is gone, and the same way is refused.
        Wait(60);
        Assert.Equal(Admission.Refused, first.Enter(hasRoom: true, 0));
    }

    [Fact]
    public void Who_has_left_a_battle_may_ask_for_the_next()
    {
        var player = Guest();
        Fight(player);
        player.Battle.Dispose();
        Wait(0);

        // Asking for a new battle gives up the one he has left, so the defeat is told before he
        // enters the new one.
        player.Apply(AgainstComputer);

        Assert.Equal(Outcome.Lost, player.Lobby.Take(StageEnd.Id, StageEnd.Read).Outcome);
        Assert.Equal(Admission.New, player.Follow());
    }
}
