/*
 * The constructor starts the fight and keeps its Room; the tests then wait for conditions with
 * Until, since the server sets the pace.
 */
namespace Whole.Tests;

/// <summary>The room in a battle against the computer that the real server leads.</summary>
public sealed class RoomOnServerTests : OnlineGame
{
    private readonly Room _room;

    public RoomOnServerTests()
    {
        FightComputer();
        _room = Room;
    }

    [Fact]
    public void The_computer_plays_its_hand_and_beats_a_player_who_does_nothing()
    {
        var (own, computer) = (_room.LocalPlayer!, _room.EnemyPlayer!);
        Assert.Equal((3, 3, 4, 4), (own.UnitCount, computer.UnitCount, own.GetHandCardCount(), computer.GetHandCardCount()));
        // Taken now, because GetBase can give null once the base has fallen.
        var ownBase = own.GetBase()!.Agent!;

        Until(() => computer.FrontLinePosition > 0, "its march", 150);
        Until(() => _room.IsEnd, "the end", 180);

        // With a weak deck it wins on points.
        Assert.Equal((ownBase.IsReleased ? 3 : 2, 1), (_room.mLocalStatus, _room.mOpponentStatus));
    }

    [Fact]
    public void A_lost_connection_holds_the_battle_until_it_is_back()
    {
        Server.Faults.Add("drop@15016");
        Until(() => _room.IsPaused, "the loss", 2);
        // Read after the pause has begun, so that the same time later shows a clock that stood
        // still until the connection was back.
        var time = TsTime.time;
        // A value other than 0, to see it reset.
        _room.mReConnectCount = 7;

        Until(NetworkManager.Instance.IsRoomServerConnected, "the new connection");
        Assert.Equal(time, TsTime.time);
        Until(() => !_room.IsPaused, "the battle");

        Assert.Equal((0, true), (_room.mReConnectCount, _room.mIsSyncMsg));
    }
}
