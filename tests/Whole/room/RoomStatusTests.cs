using static Meridel.RoomStatus;

namespace Whole.Tests;

public sealed class RoomStatusTests : RoomTest
{
    /// <summary>
    /// None of these calls leads out of Invalid or back from FightEnd. Loading may skip
    /// FightPrepare, or the whole fight.
    /// </summary>
    [Theory]
    [InlineData(Invalid, "PrepareCombat()", Invalid)]
    [InlineData(Invalid, "StartCombat()", Invalid)]
    [InlineData(Invalid, "CheckRoomStatus(5, 0)", Invalid)]
    [InlineData(Loading, "PrepareCombat()", FightPrepare)]
    [InlineData(Loading, "StartCombat()", Fighting)]
    [InlineData(Loading, "EndCombat()", FightEnd)]
    [InlineData(FightPrepare, "StartCombat()", Fighting)]
    [InlineData(Fighting, "LoadScene()", Fighting)]
    [InlineData(Fighting, "PrepareCombat()", Fighting)]
    [InlineData(Fighting, "CheckRoomStatus(2, 0)", Fighting)]
    [InlineData(Fighting, "CheckRoomStatus(200, 0)", FightEnd)]
    [InlineData(Fighting, "RoomReleaseFromServer()", FightEnd)]
    [InlineData(FightEnd, "StartCombat()", FightEnd)]
    public void Scripts_lead_the_room_forward_only(RoomStatus from, string call, RoomStatus to)
    {
        // The status alone would not show a second load begun while Fighting.
        Replace("SceneManager.LoadScene", _ => Assert.Fail("No load may begin"));
        var room = Create(Record(), from);

        Lua("Room.Current:" + call);

        Assert.Equal(to, room.GetStatus());
    }

    [Fact]
    public void Each_unit_hears_once_of_the_start_and_the_end_even_when_another_fails()
    {
        var room = Create(Record(), Loading);
        var heard = new List<string>();
        // The failing handler comes first, so the next is heard only if an exception does not end
        // the round of calls.
        room.StartHandler += () => throw new InvalidOperationException("A broken unit");
        room.StartHandler += () => heard.Add("start");
        room.EndHandler += () => heard.Add("end");

        room.StartCombat();
        room.StartCombat();
        Assert.True(ApplicationStatus.InRoom());
        Run(2);
        room.EndCombat();
        room.EndCombat();

        ExpectError("A broken unit");
        Assert.Equal(["start", "end"], heard);
        Assert.Equal(2, room.Statistics.CostTime, 0.05f);
    }

    [Fact]
    public void Frames_count_from_the_start_of_the_fight()
    {
        var room = Create(Record(), FightPrepare);
        Frame(50);
        Assert.Equal(0, room.mFrameCount);

        room.StartCombat();
        Frame(50);

        Assert.Equal((50, 2), (room.mFrameCount, room.CombatPassTime())); // 1.65 s
    }

    [Fact]
    public void Who_joins_a_running_fight_takes_over_its_frame_and_its_time()
    {
        var room = Create(Record(), FightPrepare);
        var messages = new List<int>();
        // Answers the message in the script's place by starting the fight. The second
        // CheckRoomStatus then finds it running and must not send the message again.
        Replace("Game.Network", "OnReceiveMessage", call =>
        {
            messages.Add(call.GetArgument<int>(0));
            room.StartCombat();
        });

        room.SetFightElapsed(30);
        room.CheckRoomStatus(4, 900);
        room.CheckRoomStatus(4, 900);
        Run(2);

        Assert.Equal([15004], messages);
        // Two seconds take 61 steps of 33 ms: 900 + 61 = 961 frames, and 30 + 2 = 32 seconds.
        Assert.Equal((961, 32), (room.mFrameCount, room.CombatPassTime()));
    }

    /// <summary>
    /// A 3 brings bases down; with 1 and 2 none falls. In the first row both sides have a 3, and
    /// only the local player's base falls.
    /// </summary>
    [Theory]
    [InlineData(0, 3, 3, new[] { 0 })]
    [InlineData(0, 1, 3, new[] { 1 })]
    [InlineData(2, 1, 3, new[] { 0, 1 })]
    [InlineData(0, 1, 2, new int[0])]
    public void The_end_status_says_whose_base_falls(int local, short own, short opponents, int[] fallen)
    {
        Seat(4);
        var room = Create(Record(localPlayer: local, teams: [0, 1, 0, 1]), Fighting);
        var killed = new List<int>();
        Replace("RoomPlayer.KillBase", call => killed.Add(As<RoomPlayer>(call.Arguments[0]).PlayerId));

        room.SetCombatEndStatus(own, opponents);
        room.EndCombat();

        Assert.Equal(fallen, killed);
    }

    [Theory]
    [InlineData(0, 1, true)]
    [InlineData(2, 2, false)]
    [InlineData(4.2f, 3, false)]
    [InlineData(float.NaN, 3, false)]
    public void Scripts_set_the_speed_within_limits(float asked, float scale, bool isHeld)
    {
        var room = Fight();
        // Makes a refused value visible: 4.2 and NaN leave the 3, while 0 holds the clock and puts
        // the scale at 1.
        room.ChangeTimeScale(3);

        room.ChangeTimeScale(asked);

        Assert.Equal((scale, isHeld), (Clock.Scale, TsTime.IsPause));
    }

    [Fact]
    public void Units_are_reported_every_two_seconds_of_the_fight()
    {
        var room = Fight();
        room.UpdateUnitCheckCode = 0x1234;

        // Both bodies begin with the check code, low byte first, then the line as a float and the
        // frame: 1E is 30, 78 is 120. Two players follow, each an id and a count of 0.
        Frame(125);

        // At frames 30 and 120: 90 comes 0.02 s too early. The line is at 15.
        const string Head = "3412" + "00007041", NoUnits = "02" + "0000" + "0100";
        Assert.Equal([Head + "1E000000" + NoUnits, Head + "78000000" + NoUnits], SentAs(10012));
    }

    [Theory]
    [InlineData("catching up")]
    [InlineData("ended")]
    [InlineData("replay")]
    [InlineData("no local player")]
    public void Nothing_is_reported(string when)
    {
        var room = Fight(localPlayer: when == "no local player" ? 5 : 0);
        TestReplay.Pretend(when == "replay");
        if (when == "catching up")
            room.KeyFrameNoFromServer = 900;
        else if (when == "ended")
            room.EndCombat();

        // Goes past frame 30, where an undisturbed fight sends its first report.
        Frame(40);

        Assert.Empty(SentAs(10012));
    }
}
