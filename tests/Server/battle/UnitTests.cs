/*
 * Scripted guests talk to a server over sockets, and the tests check what it makes of the units
 * they report: deaths, lost hit points of a base, and summoned units. Guests enter a battle
 * through Fight and send their messages, then Run takes the server on by key frames. What it has
 * decided is read back through EventsFor, which takes the frames out of the inbox, so a later call
 * sees newer events only. Messages that the server refuses show in the count "dropped".
 */
using Meridel.Server.Scripted;

namespace Server.Tests;

public sealed class UnitTests : SteppedServer
{
    /// <summary>
    /// PutDown plays a card by its row; Goose, SmallDoll and Pikeman are the rows that summoned
    /// units are expected to have.
    /// </summary>
    private const int GooseGirl = 106, NestingDoll = 108, ToyChest = 133, Pikeman = 101, Goose = 151, SmallDoll = 152;

    /// <summary>
    /// These units stand from the start. No flag is set, so neither hit points nor a place are
    /// reported. The order matters to the slices: [..2] leaves out unit 3.
    /// </summary>
    private static readonly UnitState[] Buildings = [new(0, 1), new(0, 2), new(0, 3)];

    [Fact]
    public void A_death_counts_once_and_both_hear_the_same()
    {
        var (first, second) = (Guest(), Guest());
        Fight(first, second);

        first.Kill(1, 3);
        second.Kill(1, 3);
        Run(1, first, second);

        // Compared as raw bytes and not through KeyFrame.Read, so that a change of the layout
        // shows here too. Both guests report the same death, yet the frame holds it once.
        const string Bytes = "1E00" + "01" + "02" + "01" + "0300" + "01" + "00" + "0200";
        Assert.Equal((Bytes, Bytes), (first.Battle.Take(KeyFrame.Id), second.Battle.Take(KeyFrame.Id)));
        Assert.Equal(0, Count("dropped"));
    }

    [Fact]
    public void A_unit_that_was_reported_and_is_left_out_is_dead()
    {
        var player = Guest();
        Fight(player);

        player.Report(Buildings, Buildings[..2]); // the last tower has not loaded yet
        Run(1, player);
        Assert.Empty(EventsFor(player));

        // Unit 3 of player 0 was in the last report and is missing now, so it has died. Unit 3 of
        // player 1 was missing before, but had never been reported, so that meant nothing.
        player.Report(Buildings[..2], Buildings);
        Run(1, player);
        Assert.Equal([new Death(0, 3, DeathType.Default)], EventsFor(player));
    }

    [Fact]
    public void Forged_reports_change_nothing()
    {
        var (first, second) = (Guest(), Guest());
        Fight(first, second);
        // A believable hit on a base. It stands before a bad entry in two reports, and since no
        // event comes of it, one bad entry voids the whole report.
        var hurtBase = new UnitState(UnitState.HpFlag, 1, Hp: 5);

        first.Kill(1, 4);
        first.Kill(1, 2, x: float.PositiveInfinity);
        first.Report([], [hurtBase, new(0, 77)]);
        first.Report([], [hurtBase, new(UnitState.PositionFlag, 2, X: float.NaN)]);
        first.Battle.Send(UnitReport.Id, body => body.WriteBytes([0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 255]));
        first.Battle.Send(UnitTarget.Id, new UnitTarget(1, 2, 0, 1).Write);
        first.Battle.Send(BuffReport.Id, new BuffReport([new(0, 2, 1, 2, 2, 1, Seconds: 600, 0, 501)]).Write);
        first.Battle.Send(MsgClientToRoom.IdSetPauseState, body => body.WriteByte(1));
        second.Battle.Clear();
        Run(1, first, second);

        // Eight messages were sent above, and each is one drop.
        Assert.Equal(8, Count("dropped"));
        Assert.Equal([KeyFrame.Id], second.Battle.Ids());
        Assert.Empty(EventsFor(second));
    }

    [Fact]
    public void Noise_from_one_room_breaks_nothing_and_reaches_no_other()
    {
        (ushort Id, int Length)[] messages = [(10003, 29), (10004, 10), (10005, 13), (10006, 28), (10012, 21), (10013, 1), (10016, 23)];
        // Zero fills six of the eleven places, so many fields come out small; 127 and 255 are the
        // extremes of a signed and an unsigned byte.
        byte[] likely = [0, 0, 0, 0, 0, 0, 1, 2, 3, 127, 255];
        // The seed is fixed, so that a failing run can be repeated.
        var random = new Random(1);
        var (forger, neighbour) = (Guest(), Guest());
        Fight(neighbour);
        neighbour.Battle.Clear();

        // Each round stops short of the hundred broken messages for which he would be thrown out.
        for (var round = 0; round < 30; round++)
        {
            forger.Apply(AgainstComputer);
            forger.Follow();
            forger.Load();
            Run(4, neighbour);
            for (var i = 0; i < 99; i++)
            {
                var (id, length) = messages[random.Next(messages.Length)];
                forger.Battle.Send(id, body => body.WriteBytes(random.GetItems(likely, length)));
            }

            forger.Battle.Send(MsgClientToRoom.IdGiveUpCombat);
            forger.Battle.Dispose();
        }

        // 30 rounds of 4 key frames make 120. Each must have come, be readable and hold no event.
        Assert.Equal(Enumerable.Repeat(0, 120), neighbour.Battle.TakeAll(KeyFrame.Id, KeyFrame.Read).Select(frame => frame.Events.Length));
    }

    [Fact]
    public void Targets_and_statuses_stay_here_since_both_games_find_them()
    {
        var (first, second) = (Guest(), Guest());
        Fight(first, second);
        second.Battle.Clear();

        var status = new BuffReport.Entry(0, 2, 1, 2, 21, 1, Seconds: 1, 0, 501);
        first.Battle.Send(BuffReport.Id, new BuffReport([status, status with { Seconds = -1 }]).Write); // the second is endless
        first.Battle.Send(UnitTarget.Id, new UnitTarget(0, 2, 1, 3).Write);

        // Ids gives the server a turn first, so it has had its chance to pass the messages on. The
        // count below shows that they were not refused either.
        Assert.Empty(second.Battle.Ids());
        Assert.Equal(0, Count("dropped"));
    }

    [Fact]
    public void For_a_base_the_lowest_hit_points_count_and_never_rise()
    {
        var (first, second) = (Guest(), Guest());
        Fight(first, second);

        first.Report([new(UnitState.HpFlag, 1, Hp: 300)], []);
        second.Report([new(UnitState.HpFlag, 1, Hp: 200)], []);
        Run(1, first, second);
        second.Report([new(UnitState.HpFlag, 1, Hp: 250)], []);
        Run(1, first, second);

        // 300 and 200 within one key frame give a single hit with the lower value, and the later
        // 250 gives none.
        Assert.Equal([new BaseHit(0, 200)], EventsFor(first));
    }

    [Fact]
    public void A_birth_skill_summons_once_and_only_what_the_unit_can()
    {
        var (player, girl) = PutDown(GooseGirl);
        var call = new CallUnit(0, girl, 1106, 1106, 1, 15, -90);

        // Another unit than the girl, the skill that the doll has, and a Z of 26 make three drops.
        // The call that is repeated after 30 key frames is the fourth.
        foreach (var forged in (CallUnit[])[call with { Unit = 2 }, call with { SubSkill = 1108, State = 1108 }, call with { Z = 26 }])
            player.Battle.Send(CallUnit.Id, forged.Write);

        player.Battle.Send(CallUnit.Id, call.Write);
        Run(30, player);
        player.Battle.Send(CallUnit.Id, call.Write);
        Run(1, player);

        var geese = EventsFor(player).Cast<Birth>().ToList();
        Assert.Equal([new(-1, -1), new(1, -1), new(0, -2)], geese.Select(goose => goose.Offset));
        // The yaw of -90 in the call comes back as 270.
        Assert.All(geese, goose => Assert.Equal(
            (Goose, BirthFlags.MadeByUnit, girl, new Vector2(1, 15), (short)270),
            (goose.Row, goose.Flags, goose.Creator, goose.Place, goose.Yaw)));
        Assert.Equal(4, Count("dropped"));
    }

    [Fact]
    public void Companions_whose_call_got_lost_come_all_the_same()
    {
        var (player, girl) = PutDown(GooseGirl);
        UnitState[] army = [.. Buildings, new(UnitState.PositionFlag, girl, X: 2, Z: 9)];

        player.Report(army, Buildings);
        Run(8, player);
        player.Report(army, Buildings);
        Run(1, player);
        Assert.Empty(EventsFor(player)); // she may still be about to

        // Nine key frames after her first report nothing has come; with the tenth the server
        // summons the geese itself, at her reported place (2, 9). The late call names (1, 15) and
        // adds nothing, so there are three and not six.
        player.Report(army, Buildings);
        Run(1, player);
        player.Battle.Send(CallUnit.Id, new CallUnit(0, girl, 1106, 1106, 1, 15, 0).Write);
        Run(1, player);
        Assert.Equal(Enumerable.Repeat((Goose, girl, new Vector2(2, 9)), 3),
            EventsFor(player).Cast<Birth>().Select(goose => (goose.Row, goose.Creator, goose.Place)));
    }

    [Fact]
    public void A_death_skill_summons_where_the_unit_fell()
    {
        var (player, doll) = PutDown(NestingDoll);

        player.Battle.Send(CallUnit.Id, new CallUnit(0, doll, 1108, 1108, 0, 0, 0).Write); // while it lives
        // The death is told twice, but one death and two small dolls are all that comes, at the
        // place named here.
        player.Kill(0, doll, 3, -4);
        player.Kill(0, doll, 3, -4);
        Run(1, player);

        var events = EventsFor(player);
        Assert.IsType<Death>(events[0]);
        var births = events.Skip(1).Cast<Birth>().Select(birth => (birth.Row, birth.Place));
        Assert.Equal([(SmallDoll, new(3, -4)), (SmallDoll, new(3, -4))], births);
    }

    [Fact]
    public void A_producer_keeps_three_units_alive_while_it_stands()
    {
        var (player, chest) = PutDown(ToyChest);
        List<Birth> BirthsIn(int keyFrames)
        {
            Run(keyFrames, player);
            return [.. EventsFor(player).OfType<Birth>()];
        }

        Assert.Empty(BirthsIn(1));
        var first = Assert.Single(BirthsIn(1));
        Assert.Equal((Pikeman, chest, new Vector2(0, 16.2f)), (first.Row, first.Creator, first.Place));
        // 5.5 s are 165 frames, which the key frame at 180 carries; 11 s are 330. A fourth would
        // be due at 495, well within these 22 key frames, but three are alive.
        Assert.Equal([180, 330], BirthsIn(22).Select(birth => birth.Frame - first.Frame)); // every 5.5 s, with the next key frame

        player.Kill(0, first.Unit);
        var fourth = Assert.Single(BirthsIn(6));

        player.Kill(0, fourth.Unit);
        player.Kill(0, chest);
        // Only two are alive now, so it is the fall of the chest and not the limit that stops the
        // births.
        Assert.Empty(BirthsIn(12));
    }

    /// <summary>
    /// Plays the card at (0, 18) and reads the unit's number from the only event of the next key
    /// frame. That event is taken here, so the caller's EventsFor starts after the birth.
    /// </summary>
    private (ScriptedPlayer Player, short Unit) PutDown(int row)
    {
        var player = GuestWith(row);
        Fight(player);
        player.Play(Draw(player, row), 0, 18);
        Run(1, player);
        return (player, ((Birth)Assert.Single(EventsFor(player))).Unit);
    }
}
