/*
 * Checks how the client treats units when a server's message or a replay has the say. A fight
 * against the computer comes first, since the helpers read the current room. The tests then write
 * a message and hand it straight to the NetworkManager, or strike a unit themselves, and compare
 * what the unit does some frames later. PlayUnit brings a unit on by way of a card, and AwaitUnit
 * finds one by its number.
 */
using Meridel.Server;

namespace Whole.Tests;

/// <summary>What the server and a replay do to units, over real sockets.</summary>
public sealed class OnlineUnitTests : OnlineGame
{
    private const int Dizzy = 21; // a freeze of one second
    private const int FirstBuildingCard = 131; // skills come after the buildings
    private const short Base = 1;

    [Fact]
    public void A_short_freeze_that_a_server_passes_on_stops_the_unit_and_is_not_sent_back()
    {
        FightComputer();
        var unit = PlayUnit();
        Run(0.5f);

        var body = new ByteBuffer();
        var freeze = new BuffReport.Entry(
            1, Base, 0, (short)unit.UnitId, Dizzy, (byte)StatusType.BadStatusFrz, Seconds: 1, Value: 1, (short)EffectType.StatusFrz501);
        new BuffReport([freeze]).Write(body);
        NetworkManager.Instance.OnReceiveMessage(MsgRoomToClient.IdSyncBuffStatus, body, 0);
        Frame(2);
        var frozenAt = unit.Position;
        Run(0.8f);
        Assert.Equal(frozenAt, unit.Position);

        // The freeze lasts 1 s and the check above came after about 0.8 s, so two more seconds
        // cover its end and leave time to walk.
        Run(2);
        Assert.False(unit.IsHaveStatus(StatusType.BadStatusFrz));
        Assert.True(Vector3.Distance(frozenAt, unit.Position) > 0.5f);
        Assert.Empty(Logged("got 10016"));
    }

    [Fact]
    public void In_a_replay_against_the_computer_a_unit_outlives_any_blow_and_dies_on_its_recorded_frame()
    {
        FightComputer();
        var unit = PlayUnit();
        var id = unit.UnitId;
        // This second of life leaves time in the replay for the test's own blow before the
        // recorded death.
        Run(1);
        Kill(unit);
        var killedAt = Room.mFrameCount;
        Run(2);
        Do("Battle.GiveUp()");
        Run(2);
        GoBackToCity();

        Assert.True(Do("return Replays.Play(Replays.Own()[1])").ToBoolean());
        Until(Room.HasCombat, "the replay");
        // The agent from the battle went with its room, but the replay gives the unit the same
        // number.
        unit = AwaitUnit(id);
        Kill(unit);
        Assert.Equal(6, unit.HP);

        Until(() => !unit.IsAlive, "its death", 5);
        Assert.InRange(Room.mFrameCount, killedAt, killedAt + 31); // with the next key frame
    }

    [Fact]
    public void A_unit_that_lives_already_keeps_its_age_and_its_mistress_and_begins_no_birth_state()
    {
        const int Tank = 113, GooseGirl = 106, Goose = 151, BirthFrame = 60;
        FightComputer();
        Run(5);
        // Five seconds in, frame 60 is past. At frame 150, say, the tank must be 90 steps old.
        // Unit 500 is the counterexample, born now and without the flag.
        var living = new Birth(0, 501, Tank, BirthFlags.LivesAlready, new Vector2(0, 18)) { Frame = BirthFrame, MaxHp = 900, Hp = 400 };
        var body = new ByteBuffer();
        new KeyFrame((ushort)Room.mFrameCount, [
            living with { Unit = 500, Flags = BirthFlags.None, Frame = (ushort)Room.mFrameCount },
            living,
            living with { Unit = 502, Row = GooseGirl },
            living with { Unit = 503, Row = Goose, Flags = BirthFlags.LivesAlready | BirthFlags.MadeByUnit, Creator = 502 },
        ]).Write(body);

        NetworkManager.Instance.OnReceiveMessage(KeyFrame.Id, body, 0);
        var (born, tank, goose) = (AwaitUnit(500), AwaitUnit(501), AwaitUnit(503));

        Assert.True(born.IsHaveStatus(StatusType.GoodStatusDamageCounteractCount));
        Assert.False(tank.IsHaveStatus(StatusType.GoodStatusDamageCounteractCount));
        Assert.Equal((Room.mFrameCount - BirthFrame) * Clock.StepLength, tank.m_fSinceTimeLogic, 0.1f);
        Assert.Same(AwaitUnit(502), goose.Master);
    }

    /// <summary>The first of a card's. Five of his eight cards walk, so any hand has one.</summary>
    private static Agent PlayUnit()
    {
        var card = Hand().First(card => card.ExcelId < FirstBuildingCard);
        Until(() => Player.GetEnergy() >= card.Cost, "the energy", 20);
        Player.UseHandCard(card.CardId, new Vector3(0, 0, Player.FrontLinePosition));
        Frame(2); // against the computer a card is answered at once
        // Numbers come in ascending order and three units stand there beforehand, so index 3 is
        // the card's first. A second call in the same battle would give the same unit again.
        return AwaitUnit(UnitsOf(0)[3]);
    }

    private static Agent AwaitUnit(int id)
    {
        Until(() => Room.GetUnit(0, id)?.Agent is { IsBorned: true }, "the unit", 8);
        return Room.GetUnit(0, id)!.Agent!;
    }

    private static void Kill(Agent unit) => unit.SetCurHP(1, Base, 1, -100_000, false);
}
