/*
 * Tests how a battle ends and how the players and their accounts learn of it. It ends when a base
 * falls, when a player gives up or stays away too long, or at 180 s, when the health reported for
 * bases and towers decides. EndCombat tells of it on the battle's connection and StageEnd on the
 * lobby's; StageEnd stays due across logins and restarts until the game answers with StageEndSeen
 * or the player asks for another battle. In the reports and deaths built here, unit 1 is the base
 * and unit 2 a tower.
 */
using Meridel.Server.Scripted;

namespace Server.Tests;

public sealed class EndingTests : SteppedServer
{
    /// <summary>
    /// 180 s in steps of 0.033 s, rounded down: 5454 steps are 179.98 s. A report for this frame or
    /// a later one is a player's last word.
    /// </summary>
    private const int LastFrame = 5454;

    [Fact]
    public void A_fallen_base_ends_it_for_both_and_the_experience_lasts()
    {
        var (first, second) = (Guest(), Guest());
        Fight(first, second);
        Run(1, first, second);
        first.Battle.Clear();

        second.Kill(0, 1);
        // The server has to handle the first death before the second is sent; on one step the two
        // would make a draw.
        Server.Settle();
        first.Kill(1, 1); // too late

        Assert.Equal([15016, 15005, 15021, 15023, 15024], first.Battle.Ids());
        // The closing key frame does not wait for the next multiple of 30: after 30 comes 36.
        Assert.Equal(36, first.Battle.Take(KeyFrame.Id, KeyFrame.Read).Number);
        Assert.Equal(("0300" + "0100", "0100" + "0300"), (first.Battle.Take(EndCombat.Id), second.Battle.Take(EndCombat.Id)));
        Assert.Equal("02" + "0A000000" + "01" + "0A00000000000000" + "00505C18A3010000", first.Lobby.Take(StageEnd.Id));
        var reward = second.Lobby.Take(StageEnd.Id, StageEnd.Read);
        Assert.Equal((Outcome.Won, 30), (reward.Outcome, reward.Gained));

        // A minute after the end the battle's connection is closed. The restart then shows that
        // the 10 were written to the account and not only kept in memory.
        Wait(60);
        first.Battle.AwaitEnd();
        Restart(options => options);
        var again = Guest(first.Account);
        again.Lobby.Send(MsgClientToLobby.IdRequestClinetData);
        Assert.Equal(10, again.Lobby.Take(InitRoleBaseData.Id, InitRoleBaseData.Read).Experience);
    }

    [Fact]
    public void Two_bases_that_fall_on_one_step_are_a_draw()
    {
        var player = Guest();
        Fight(player);

        // Both deaths go out in one Send, so that they are judged on one step; two calls of Kill
        // could fall on different ones.
        player.Battle.Socket.Send([.. Death(0), .. Death(1)]);

        Assert.Equal("0400" + "0400", player.Battle.Take(EndCombat.Id));
    }

    [Fact]
    public void Who_leaves_a_battle_for_a_new_one_keeps_the_experience_of_the_first()
    {
        var player = Guest();
        Fight(player);
        player.Battle.Dispose();
        Wait(1);

        player.Apply(AgainstComputer);

        Assert.Equal(10, player.Lobby.Take(StageEnd.Id, StageEnd.Read).Experience);
        player.Lobby.Send(MsgClientToLobby.IdRequestClinetData);
        Assert.Equal(10, player.Lobby.Take(InitRoleBaseData.Id, InitRoleBaseData.Read).Experience);
    }

    /// <summary>
    /// Base and tower are added up for each side: 200 against 200 is a draw, 200 against 199 wins
    /// and 200 against 201 loses.
    /// </summary>
    [Theory]
    [InlineData(100, 100, 100, 100, "0400" + "0400")]
    [InlineData(100, 100, 150, 49, "0100" + "0200")]
    [InlineData(100, 100, 150, 51, "0200" + "0100")]
    public void On_time_base_and_towers_count(ushort ownBase, ushort ownTower, ushort otherBase, ushort otherTower, string statuses)
    {
        var player = Guest();
        Fight(player);
        player.Play(player.Battle.Take(AddHandCard.Id, AddHandCard.Read), 0, 18); // troops do not count

        Run(181, player); // 179.2 s
        Assert.DoesNotContain(EndCombat.Id, player.Battle.Ids());
        // Now 179.99 s have passed and with them the last step, yet nothing is decided until the
        // report for LastFrame has come.
        Wait(0.8);
        Assert.DoesNotContain(EndCombat.Id, player.Battle.Ids());
        player.Report(Army(ownBase, ownTower), Army(otherBase, otherTower), LastFrame);

        Assert.Equal(statuses, player.Battle.Take(EndCombat.Id));
    }

    // The first has lost a tower in the last second. Honest games agree on that; the other words of him are lies.
    [Theory]
    [InlineData(100, 1, "0200" + "0100")]
    [InlineData(300, 1, "0400" + "0400")]
    [InlineData(300, 0, "0400" + "0400")]
    [InlineData(null, 1, "0200" + "0100")]
    public void Hits_of_the_last_second_count_and_neither_a_lie_nor_silence_wins(int? told, int toldOfOther, string statuses)
    {
        var (first, second) = (Guest(), Guest());
        Fight(first, second);
        // Reports name player 0's army first, whoever sends them. If the last words agree that his
        // tower has 100, he loses; if they differ, it is a draw, so neither claiming 300 for
        // himself nor 0 for the other brings him a victory.
        first.Report(Army(300, 300), Army(300, 300));
        second.Report(Army(300, 300), Army(300, 300));
        Run(181, first, second);
        Wait(0.8);

        if (told is { } own)
            first.Report(Army(300, (ushort)own), Army(300, (ushort)(toldOfOther * 300)), LastFrame + 8);

        second.Report(Army(300, 100), Army(300, 300), LastFrame + 8);
        if (told is null)
        {
            Server.Settle();
            Assert.DoesNotContain(EndCombat.Id, second.Battle.Ids());
            // A missing last word is waited for only this long; then the second player's report
            // stands alone.
            Wait(1);
        }

        Assert.Equal(statuses, first.Battle.Take(EndCombat.Id));
    }

    [Fact]
    public void A_pause_stops_the_clock_for_a_day_at_most()
    {
        var player = Guest();
        void Pause(bool isPaused) => player.Battle.Send(MsgClientToRoom.IdSetPauseState, body => body.WriteBoolean(isPaused));
        Fight(player);
        Wait(0.33);

        // The pause sends a key frame at once, at step 10 (0.33 s). Afterwards the count goes on
        // where it stopped, and 0.66 s more lead to step 30.
        Pause(true);
        Wait(23 * 3600);
        Pause(false);
        Wait(0.66);
        Assert.Equal([10, 30], player.Battle.TakeAll(KeyFrame.Id, KeyFrame.Read).Select(keyFrame => (int)keyFrame.Number));

        Pause(true);
        Wait(24 * 3600);
        Assert.Equal("0300" + "0100", player.Battle.Take(EndCombat.Id));
    }

    [Fact]
    public void Who_leaves_while_the_stage_loads_keeps_nobody_waiting()
    {
        var (first, second) = (Guest(), Guest());
        Array.ForEach([first, second], player => player.Apply(ForTwo));
        Array.ForEach([first, second], player => player.Follow());
        first.Load();

        second.Battle.Dispose();
        Wait(1);
        // These 11 s are enough because he has hung up; a player who stays connected has 120 s to
        // load.
        Wait(10);

        Assert.Equal("0100" + "0300", first.Battle.Take(EndCombat.Id));
    }

    [Fact]
    public void Who_has_missed_the_end_against_the_computer_hears_of_it_when_he_comes_back()
    {
        var player = Guest();
        Fight(player);
        player.Battle.Send(MsgClientToRoom.IdGiveUpCombat);
        player.Battle.Dispose();
        Wait(1);

        player.Enter(hasRoom: true, 0);

        Assert.Equal("0300" + "0100", player.Battle.Take(EndCombat.Id));
    }

    [Theory]
    [InlineData(true, "0100" + "0200")]
    [InlineData(false, "0200" + "0100")] // what he has told before
    public void The_computer_waits_for_the_last_word_of_who_loses_his_connection_on_the_last_step(bool comesInTime, string statuses)
    {
        var player = Guest();
        Fight(player);
        // 200 against 250, which counts if he comes too late. After 599 s he is in time, and his
        // last word of 200 against 150 replaces it.
        player.Report(Army(100, 100), Army(100, 150));
        Run(181, player);
        Wait(0.8);
        player.Battle.Dispose();
        Wait(comesInTime ? 599 : 600);

        player.Enter(hasRoom: true, LastFrame - 30);
        if (comesInTime)
        {
            Assert.DoesNotContain(EndCombat.Id, player.Battle.Ids());
            player.Report(Army(100, 100), Army(100, 50), LastFrame);
        }

        Assert.Equal(statuses, player.Battle.Take(EndCombat.Id));
    }

    /// <summary>
    /// The battle waits up to 600 s for one of them, but only up to 30 s once EndWhenUnused has
    /// been called. In time, the new report of 400 against 500 makes player 0 lose; too late, the
    /// older 600 against 500 stands.
    /// </summary>
    [Theory]
    [InlineData(20, false, "0200" + "0100")]
    [InlineData(599, false, "0200" + "0100")]
    [InlineData(29, true, "0200" + "0100")]
    [InlineData(600, false, "0100" + "0200")] // what they have told before
    [InlineData(30, true, "0100" + "0200")]
    public void With_both_away_the_first_to_come_back_tells_how_it_stood(int seconds, bool isLastCall, string statuses)
    {
        var (first, second) = (Guest(), Guest());
        Fight(first, second);
        first.Report(Army(300, 300), Army(300, 200));
        second.Report(Army(300, 300), Army(300, 200));
        Run(178, first, second);
        first.Dispose();
        second.Dispose();
        // 176.2 s and 3.8 s make 180 s, so the time runs out with nobody there.
        Wait(3.8);
        if (isLastCall)
            Server.EndWhenUnused();

        Wait(seconds);
        first.Enter(hasRoom: true, LastFrame - 100);
        Wait(29); // he fights the rest
        first.Report(Army(300, 100), Army(300, 200), LastFrame + 8);

        Assert.Equal(statuses, first.Battle.Take(EndCombat.Id));
    }

    [Fact]
    public void Who_may_not_know_of_the_end_is_told_each_time_he_comes_until_his_game_says_that_he_does()
    {
        var player = Guest();
        Fight(player);
        player.Lobby.Dispose();
        player.Battle.Send(MsgClientToRoom.IdGiveUpCombat);
        Wait(1);
        var end = new StageEnd(Outcome.Lost, 10, 1, 10, player.Way.Room);

        Assert.Equal(end, Guest(player.Account).Lobby.Take(StageEnd.Id, StageEnd.Read));
        Restart(options => options);
        player = Guest(player.Account);
        Assert.Equal(end, player.Lobby.Take(StageEnd.Id, StageEnd.Read));

        // The receipt is matched by its room: one for another room leaves the news due, and the
        // right one ends it, even across a restart.
        player.Lobby.Send(StageEndSeen.Id, new StageEndSeen(end.Room - 1).Write); // of another battle
        Assert.Equal(end, Guest(player.Account).Lobby.Take(StageEnd.Id, StageEnd.Read));
        player = Guest(player.Account);
        player.Lobby.Send(StageEndSeen.Id, new StageEndSeen(end.Room).Write);
        Restart(options => options);
        Assert.Empty(Guest(player.Account).Lobby.Ids());
    }

    [Fact]
    public void Who_asks_for_another_battle_is_no_longer_told_of_the_last()
    {
        var player = Guest();
        Fight(player);
        player.Battle.Send(MsgClientToRoom.IdGiveUpCombat);
        Wait(1);

        player.Apply(AgainstComputer);

        Assert.DoesNotContain(StageEnd.Id, Guest(player.Account).Lobby.Ids());
    }

    [Fact]
    public void A_running_battle_keeps_the_server_alive_for_its_player()
    {
        var player = Guest();
        Fight(player);
        player.Dispose();
        Server.EndWhenUnused();

        // The player is gone, yet his battle holds the server for the 30 s in which he may still
        // return.
        Wait(29);
        Assert.False(Server.HasEnded);
        Wait(1);
        Wait(1);
        Assert.True(Server.HasEnded);
    }

    /// <summary>
    /// Makes the packets for the fall of a player's base, unit 1. The other side is 1 - player, so
    /// Death(0) names 1 and Death(1) names 0.
    /// </summary>
    private static byte[] Death(byte player) =>
        ScriptedLink.Packets(KillUnit.Id, new KillUnit(player, DeathType.Blow, false, 1, (byte)(1 - player), 2, 1, 50, 0, 0).Write);

    private static UnitState[] Army(ushort baseHp, ushort towerHp) => [new(UnitState.HpFlag, 1, baseHp), new(UnitState.HpFlag, 2, towerHp)];
}
