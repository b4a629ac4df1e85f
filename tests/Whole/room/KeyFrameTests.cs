/*
 * Checks how a room runs the server's key frames, catches up with them and notices when they stop.
 * Records go into REC_RecordData, and setting KeyFrameNoFromServer tells the room how far the
 * server has come; the next step then hands the due records to the script. That script is replaced
 * by Read, which notes each record with the room's frame, and requests to reconnect are only
 * counted. A frame lasts 0.033 s of battle time.
 */
namespace Whole.Tests;

public sealed class KeyFrameTests : RoomTest
{
    private const string Script = "Game.Room.LGRoom";

    private readonly List<(int Record, int Frame)> _read = [];
    private int _reconnects;

    public KeyFrameTests()
    {
        Replace(Script, "DoKeyFrameData", call => Read(call.Arguments[1]));
        Replace("Game.UI.NetWorkBroken", "ReConnectRoom", _ => _reconnects++);
    }

    private static REC_RecordData Store => REC_RecordData.Instance;

    [Fact]
    public void All_that_have_arrived_run_in_the_next_step()
    {
        var room = Fight(AgainstComputer);
        Store.RecordKeyFrameData(Records(90, 120, 150, 180));
        room.KeyFrameNoFromServer = 150;

        Frame();

        // Against the computer the room jumps to frame 150, and the step makes it 151. Record 180
        // is not yet due and stays in the store.
        Assert.Equal([(90, 151), (120, 151), (150, 151)], _read);
        Assert.Equal(150, room.ExecuteKeyFrame);
    }

    [Fact]
    public void The_end_runs_those_that_are_left()
    {
        var room = Fight();
        Store.RecordKeyFrameData(Records(0, 30, 60));

        room.EndCombat();

        Assert.Equal([(0, 0), (30, 0), (60, 0)], _read);
    }

    [Fact]
    public void A_script_that_reads_nothing_is_reported_once_and_holds_nothing_up()
    {
        // The block never moves on with this script, so a loop that waits for it to be read would
        // not end.
        Replace(Script, "DoKeyFrameData", _ => { });
        var room = Fight(AgainstComputer);
        Store.RecordKeyFrameData(Records(30, 60));
        room.KeyFrameNoFromServer = 60;

        Frame(10);
        room.EndCombat();

        ExpectError("DoKeyFrameData has not read the record");
        Assert.Equal((true, false), (room.IsEnd, Store.HasKeyFrameData()));
    }

    [Fact]
    public void A_script_may_leave_the_battle_in_a_key_frame()
    {
        Replace(Script, "DoKeyFrameData", _ => Room.DestoryRoom());
        var room = Fight(AgainstComputer);
        // Two records are due, so the room disappears while one is still waiting.
        Store.RecordKeyFrameData(Records(30, 60));
        room.KeyFrameNoFromServer = 60;

        Frame(2);

        Assert.Null(Room.Current);
    }

    [Fact]
    public void In_a_replay_each_record_waits_for_its_frame()
    {
        Replace(Script, "DoUpdateUnitData", call => Read(call.Arguments[1]));
        Replace(Script, "DoOpponentData", call => Read(call.Arguments[1]));
        // The player's own update is switched off, so the frames and CombatState change only
        // through the room.
        Replace("RecPlay.Update", _ => { });
        var room = Fight();
        Store.RecordKeyFrameData(Records(10, 20));
        Store.RecordUpdateUnitData(Records(5));
        // Two records share number 7: one is read in a step, so the second follows at frame 8.
        Store.RecordOpponentData(Records(7, 7));
        TestReplay.Pretend(true);
        RecPlay.Instance.CombatState = 3;
        // A server number far ahead must not make a replay jump or run its records early.
        room.KeyFrameNoFromServer = 500;

        Frame(19);
        Assert.Equal([(5, 5), (7, 7), (7, 8), (10, 10)], _read);
        Assert.Equal(3, RecPlay.Instance.CombatState);

        Frame();
        // The state moves from 3 to 4 in the step that reads the last key frame.
        Assert.Equal(((20, 20), 4), (_read[^1], RecPlay.Instance.CombatState));
    }

    /// <summary>
    /// The room stands at frame 100: 105 is five behind and changes nothing, 106 is six and sets
    /// triple speed. Against the computer the room takes over the number itself, backwards too.
    /// </summary>
    [Theory]
    [InlineData(TwoPlayers, 105, 1, 100)]
    [InlineData(TwoPlayers, 106, 3, 100)]
    [InlineData(TwoPlayers, 0, 1, 100)]
    [InlineData(AgainstComputer, 250, 1, 250)]
    [InlineData(AgainstComputer, 90, 1, 90)]
    public void Six_frames_behind_the_room_catches_up_unless_it_fights_the_computer(int stage, int number, float scale, int frame)
    {
        var room = Fight(stage);
        Frame(100);

        room.KeyFrameNoFromServer = number;

        Assert.Equal((scale, frame), (Clock.Scale, room.mFrameCount));
    }

    [Fact]
    public void Catching_up_ends_at_the_servers_frame()
    {
        var room = Fight();
        room.KeyFrameNoFromServer = 150;

        // At triple speed 49 frames make 147 steps, still short of 150; two more reach 153 at
        // most.
        Frame(49);
        Assert.Equal(3, Clock.Scale);

        Frame(2);
        Assert.Equal(1, Clock.Scale);
        Assert.InRange(room.mFrameCount, 150, 153);
    }

    [Fact]
    public void After_the_end_nothing_is_caught_up()
    {
        var room = Fight();
        room.EndCombat();

        room.KeyFrameNoFromServer = 150;

        Assert.Equal(1, Clock.Scale);
    }

    [Fact]
    public void A_pause_holds_the_battle_until_the_next_key_frame()
    {
        var room = Fight();
        Frame(10);

        room.Pause();
        // 20 s is longer than the silence that otherwise leads to a request, so the count of 0
        // shows that a pause is exempt.
        Run(20);
        Assert.Equal((true, 0), (room.IsPaused, _reconnects));
        Assert.Equal(0.33f, TsTime.time, 0.001f);

        room.KeyFrameNoFromServer = 600;
        Frame(10);
        Assert.False(room.IsPaused);
        // Ten frames before the pause and ten after it make 0.66 s; the pause itself adds nothing.
        Assert.Equal(0.66f, TsTime.time, 0.001f);
    }

    [Fact]
    public void A_silent_server_is_asked_for_after_15_seconds_and_at_every_450th_failed_check()
    {
        var room = Fight();

        Frame(454);
        Assert.Equal(0, _reconnects);

        Frame();
        Assert.Equal(1, _reconnects);

        // Earlier messages are dropped, so the checks on 10012 see only what is sent from here on.
        Sent.Clear();
        Until(() => _reconnects == 2, "the second request");
        Assert.InRange(room.mReConnectCount, 450, 453); // up to four checks in a step
        Assert.Empty(SentAs(10012));

        // The room's own frame number ends the silence without any need to catch up.
        room.KeyFrameNoFromServer = room.mFrameCount;
        Frame(30);
        Assert.Single(SentAs(10012));
    }

    [Fact]
    public void Scripts_measure_how_late_the_next_key_frame_is()
    {
        var room = Fight();

        // 29 frames are 0.96 s, within the usual 0.99, and the delay is held at 0 instead of going
        // negative.
        Frame(29);
        Lua("Room.FixedUpdate()");
        Assert.Equal(0, room.mCurrentDelayTime);

        Frame(31);
        Lua("Room.FixedUpdate()");
        Assert.Equal(0.99f, room.mCurrentDelayTime, 0.01f); // 1.98 s, less the 0.99 that are usual
    }

    [Fact]
    public void While_it_loads_only_a_lost_connection_counts()
    {
        Create(Record(), RoomStatus.Loading);
        Run(20);
        Assert.Equal(0, _reconnects);

        // The script environment reports the cut connection; five frames may lead to one request
        // only.
        LuaManager.SharedEnv["isCut"] = true;
        Frame(5);

        Assert.Equal(1, _reconnects);
    }

    [Fact]
    public void An_allowed_delay_of_nothing_asks_at_every_check()
    {
        var room = Fight();
        var allowed = GameParam.MaxAllowDelay;
        GameParam.MaxAllowDelay = 0;
        try
        {
            Assert.Equal((false, false), (room.CheckReConnect(), room.CheckReConnect()));
        }
        finally
        {
            // The setting is static, so it has to be restored even when the assertion throws.
            GameParam.MaxAllowDelay = allowed;
        }

        Assert.Equal(2, _reconnects);
    }

    /// <summary>
    /// All numbers go into one block, two bytes each, and must fit into a ushort.
    /// </summary>
    private static ByteBuffer Records(params int[] numbers)
    {
        var block = new ByteBuffer();
        Array.ForEach(numbers, number => block.WriteUShort((ushort)number));
        return block;
    }

    /// <summary>
    /// Reads exactly one number, which moves the shared block on to the next record.
    /// </summary>
    private void Read(Lua.LuaValue block) =>
        _read.Add((As<ByteBuffer>(block).ReadUShort(), Room.Current!.mFrameCount));
}
