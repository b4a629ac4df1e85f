/*
 * Checks the turn-based mode, in which a game may step only as far as the server's key frames
 * allow. Tell stores a record and announces its number, and the replaced script notes the frame in
 * which it is read. With turns of six frames, key frame n is due in step n + 3, and the room stops
 * before that step while it is missing.
 */
namespace Whole.Tests;

/// <summary>Two games that keep together: a turn is six frames long, and key frames take effect three frames after their number.</summary>
public sealed class LockstepTests : RoomTest
{
    private readonly List<(int Record, int Frame)> _read = [];

    public LockstepTests() => Replace("Game.Room.LGRoom", "DoKeyFrameData", call =>
        _read.Add((As<ByteBuffer>(call.Arguments[1]).ReadUShort(), Room.Current!.mFrameCount)));

    [Fact]
    public void A_key_frame_waits_for_its_step_and_no_game_goes_on_without_the_next()
    {
        var room = Fight();
        Frame(30);
        // Key frame 6 is due in step 9, so 8 is the last step without it; with 6 told the room
        // gets to 14, and with 12 to 20.
        Assert.Equal(8, room.mFrameCount);

        Tell(6);
        Frame(30);
        Assert.Equal((14, false), (room.mFrameCount, World.MayStep!()));

        Tell(12);
        Frame();
        Assert.Equal(15, room.mFrameCount); // in the very next frame
        Frame(30);
        Assert.Equal([(6, 9), (12, 15)], _read);
        Assert.Equal(20, room.mFrameCount);
    }

    [Fact]
    public void A_game_that_has_lost_its_connection_stands_and_fights_what_it_has_missed()
    {
        var room = Fight();
        Frame(6);
        Tell(6);

        room.Pause();
        Frame(30);
        Assert.Equal(6, room.mFrameCount);

        // Telling key frames ends the pause without a call of Resume.
        Tell(12, 18, 24, 30);
        Assert.Equal(3, Clock.Scale);
        Frame(30);
        Assert.Equal([(6, 9), (12, 15), (18, 21), (24, 27), (30, 33)], _read);
    }

    [Fact]
    public void A_game_that_catches_up_unseen_is_silent_to_the_end_whatever_comes_meanwhile()
    {
        var room = Fight();
        room.Pause();
        Tell([.. Enumerable.Range(1, 100).Select(turn => 6 * turn)]);
        Meridel.Game.Instance!.Run(room.CatchUpUnseen());

        // Comes while the room is still catching up and must not make it visible or heard early.
        Tell(606);
        Assert.True(Room.IsUnseen);

        Frame(30);
        // Key frame 606 allows steps up to 614. Thirty frames at triple speed would make only 90,
        // so the unseen way has to be much faster.
        Assert.InRange(room.mFrameCount, 600, 620);
        Assert.False(Room.IsUnseen);
    }

    [Fact]
    public void A_server_that_stays_silent_is_asked_for()
    {
        var reconnects = 0;
        Replace("Game.UI.NetWorkBroken", "ReConnectRoom", _ => reconnects++);
        Fight();

        // The room stands still at frame 8 meanwhile, so silence is measured in time and not in
        // steps.
        Run(14.5f);
        Assert.Equal(0, reconnects);
        Run(1);
        Assert.Equal(1, reconnects);
    }

    [Fact]
    public void A_server_that_has_told_more_turns_may_be_silent_meanwhile()
    {
        var room = Fight();
        Tell([.. Enumerable.Range(1, 90).Select(turn => 6 * turn)]);
        // Telling so many turns starts the catching up; Resume brings back normal speed, so that
        // 17 s make about 510 steps.
        room.Resume(); // at normal speed these are 18 s

        Run(17);

        Assert.InRange(room.mFrameCount, 510, 520);
        Assert.Equal((510, 513), _read[^1]);
    }

    private static Room Fight()
    {
        var record = Record();
        // The turn length has to be in the record before the room is created from it.
        record.TurnLength = 6;
        var room = Create(record, RoomStatus.Loading);
        room.StartCombat();
        return room;
    }

    private static void Tell(params int[] keyFrames)
    {
        foreach (var number in keyFrames)
        {
            var record = new ByteBuffer();
            record.WriteUShort((ushort)number);
            // The record is stored before its number is told, so that a step let through by the
            // number finds it.
            REC_RecordData.Instance.RecordKeyFrameData(record);
            Room.Current!.KeyFrameNoFromServer = number;
        }
    }
}
