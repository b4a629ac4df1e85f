using Meridel.Server;
using Meridel.Server.Scripted;

namespace Whole.Tests;

/// <summary>What both players must see of a unit, over real sockets. The game is player 1.</summary>
public sealed class OnlineUnitTests : OnlineGame
{
    private const int Dizzy = 21; // a freeze of one second
    private const int FirstBuildingCard = 131; // skills come after the buildings
    private const short Base = 1, FirstTroop = 4;

    [Fact]
    public void A_short_freeze_of_his_unit_reaches_the_other_player()
    {
        var other = FightPlayer();
        var his = AwaitTroopOf(other);

        BuffState.AddBuffStateFromSkill(his, Player.GetBase()!.Agent, Dizzy, EffectFlag.AttIsInitSkill);
        Run(2);

        var entries = StatusesSentTo(other);
        Assert.NotEmpty(entries);
        Assert.All(entries, entry => Assert.Equal(Freeze(by: 1, of: 0), entry));
    }

    [Fact]
    public void A_short_freeze_from_the_other_player_stops_the_unit_here_and_is_not_sent_back()
    {
        var other = FightPlayer();
        var unit = AwaitTroopOf(other);
        Run(0.5f);

        other.Battle.Send(BuffReport.Id, new BuffReport([Freeze(by: 1, of: 0)]).Write);
        Until(() => unit.IsHaveStatus(StatusType.BadStatusFrz), "the freeze", 1);
        Frame(2);
        var frozenAt = unit.Position;
        Run(0.8f);
        Assert.Equal(frozenAt, unit.Position);

        Run(2);
        Assert.False(unit.IsHaveStatus(StatusType.BadStatusFrz));
        Assert.True(Vector3.Distance(frozenAt, unit.Position) > 0.5f);
        Assert.Empty(StatusesSentTo(other));
    }

    [Fact]
    public void In_a_replay_a_unit_outlives_any_blow_and_dies_on_its_recorded_frame()
    {
        var other = FightPlayer();
        AwaitTroopOf(other);
        Run(1);
        other.Battle.Clear();
        other.Kill(0, FirstTroop);
        Run(2);
        var keyFrames = other.Battle.TakeAll(KeyFrame.Id, KeyFrame.Read);
        var recorded = keyFrames.Single(keyFrame => keyFrame.Events.OfType<Death>().Any()).Number;
        other.Battle.Send(MsgClientToRoom.IdGiveUpCombat);
        Run(2);
        GoBackToCity();

        Assert.True(Do("return Replays.Play(Replays.Own()[1])").ToBoolean());
        Until(Room.HasCombat, "the replay");
        var unit = AwaitFirstTroop();
        unit.SetCurHP(1, Base, 1, -100_000, false);
        Assert.Equal(6, unit.HP);

        Until(() => !unit.IsAlive, "its death", 5);
        Assert.Equal(recorded, Room.mFrameCount);
    }

    private static BuffReport.Entry Freeze(byte by, byte of) => new(
        by, Base, of, FirstTroop, Dizzy, (byte)StatusType.BadStatusFrz, Seconds: 1, Value: 1, (short)EffectType.StatusFrz501);

    /// <summary>Five of his eight cards walk, so any hand has one.</summary>
    private static Agent AwaitTroopOf(ScriptedPlayer other)
    {
        var hand = other.Battle.TakeAll(AddHandCard.Id, AddHandCard.Read);
        other.Play(hand.First(card => card.Row < FirstBuildingCard), 0, 16);
        return AwaitFirstTroop();
    }

    private static Agent AwaitFirstTroop()
    {
        Until(() => Room.GetUnit(0, FirstTroop)?.Agent is { IsBorned: true }, "his unit", 5);
        return Room.GetUnit(0, FirstTroop)!.Agent!;
    }

    private static List<BuffReport.Entry> StatusesSentTo(ScriptedPlayer other) =>
        [.. other.Battle.TakeAll(MsgRoomToClient.IdSyncBuffStatus, BuffReport.Read).SelectMany(report => report.Entries)];
}
