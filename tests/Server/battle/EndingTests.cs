namespace Server.Tests;

public sealed class EndingTests : SteppedServer
{
    [Fact]
    public void A_fallen_base_ends_it_for_both_and_the_experience_lasts()
    {
        var (first, second) = (Guest(), Guest());
        Fight(first, second);
        Run(1, first, second);
        first.Battle.Clear();

        second.Kill(0, 1);
        first.Kill(1, 1); // too late

        Assert.Equal([15016, 15005, 15021, 15023, 15024], first.Battle.Ids());
        Assert.Equal(36, first.Battle.Take(KeyFrame.Id, KeyFrame.Read).Number);
        Assert.Equal(("0300" + "0100", "0100" + "0300"), (first.Battle.Take(EndCombat.Id), second.Battle.Take(EndCombat.Id)));
        Assert.Equal("02" + "0A000000" + "01" + "0A00000000000000", first.Lobby.Take(StageEnd.Id));
        var reward = second.Lobby.Take(StageEnd.Id, StageEnd.Read);
        Assert.Equal((Outcome.Won, 30), (reward.Outcome, reward.Gained));

        Wait(60);
        first.Battle.AwaitEnd();
        Restart(options => options);
        var again = Guest(first.Account);
        again.Lobby.Send(MsgClientToLobby.IdRequestClinetData);
        Assert.Equal(10, again.Lobby.Take(InitRoleBaseData.Id, InitRoleBaseData.Read).Experience);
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

    [Theory]
    [InlineData(100, 100, 100, 100, "0400" + "0400")]
    [InlineData(100, 100, 150, 49, "0100" + "0200")]
    [InlineData(100, 100, 150, 51, "0200" + "0100")]
    public void On_time_base_and_towers_count(ushort ownBase, ushort ownTower, ushort otherBase, ushort otherTower, string statuses)
    {
        static UnitState[] Army(ushort baseHp, ushort towerHp) => [new(UnitState.HpFlag, 1, baseHp), new(UnitState.HpFlag, 2, towerHp)];
        var player = Guest();
        Fight(player);
        player.Report(Army(ownBase, ownTower), Army(otherBase, otherTower));
        player.Play(player.Battle.Take(AddHandCard.Id, AddHandCard.Read), 0, 18); // troops do not count

        Run(181, player); // 179.2 s
        Assert.DoesNotContain(EndCombat.Id, player.Battle.Ids());
        Wait(0.8);

        Assert.Equal(statuses, player.Battle.Take(EndCombat.Id));
    }

    [Fact]
    public void A_pause_stops_the_clock_for_ten_minutes_at_most()
    {
        var player = Guest();
        void Pause(bool isPaused) => player.Battle.Send(MsgClientToRoom.IdSetPauseState, body => body.WriteBoolean(isPaused));
        Fight(player);
        Wait(0.33);

        Pause(true);
        Wait(599);
        Pause(false);
        Wait(0.66);
        Assert.Equal([10, 30], player.Battle.TakeAll(KeyFrame.Id, KeyFrame.Read).Select(keyFrame => (int)keyFrame.Number));

        Pause(true);
        Wait(600);
        Assert.Equal("0300" + "0100", player.Battle.Take(EndCombat.Id));
    }

    [Fact]
    public void A_running_battle_keeps_the_server_alive_for_its_player()
    {
        var player = Guest();
        Fight(player);
        player.Dispose();
        Server.EndWhenUnused();

        Wait(29);
        Assert.False(Server.HasEnded);
        Wait(1);
        Wait(1);
        Assert.True(Server.HasEnded);
    }
}
