/*
 * Checks how the replay store writes, lists, evicts, copies and reads back a player's own replays,
 * byte for byte. Most tests record the battle of Whole through Fight or Save and then compare
 * files, keys or blocks; others put a damaged file or list on disk first. The blocks in memory
 * belong to the one shared store: a successful save empties them and a failed one leaves them for
 * another try.
 */
namespace Game.Tests;

public sealed class ReplayStoreTests : ReplayTest
{
    [Fact]
    public void A_saved_battle_has_its_file_and_its_line_to_the_byte()
    {
        Fight();
        // This moves the read position to the end of the three bytes; the file must still hold the
        // block from its start.
        Store.ReadKeyFrameData(0, out _)!.Postion = 3; // the room has read it

        Store.SaveCurRecord("a");

        Assert.Equal(Whole, HexOf(Own("a")));
        // One entry: the key with its own length byte, then ten bytes of value, the nine of the
        // header and a 00.
        Assert.Equal("02000000" + "0161" + "0A000000" + Mark + "07" + "00", HexOf(OwnList));
        Assert.Null(Store.ReadCreateRoomData());
        Assert.True(Store.ReadRecordItem("a", isGlobal: false));
        Assert.Equal([0xAA, 0xBB], Store.ReadCreateRoomData()!.ToArray);
        Assert.Equal(Mark + "07", Convert.ToHexString(Store.TakeRecHeader("a", false)!.ToArray));
    }

    /// <summary>
    /// In order: a wrong last letter in the mark, a room before the header, a type above 05, a
    /// second header, the lengths -1 and 2147483647, and a missing room or end. In the two length
    /// cases type 04 also comes twice, but the message is about the length.
    /// </summary>
    [Theory]
    [InlineData("01000000" + "00" + "09000000" + "4B5A5245504C415A07" + RoomPair + EndPair + OtherPairs, "does not begin")]
    [InlineData(RoomPair + HeaderPair + EndPair + OtherPairs, "does not begin")]
    [InlineData(Whole + "01000000" + "06" + "00000000", "no known type")]
    [InlineData(Whole + HeaderPair, "no known type")]
    [InlineData(Whole + "01000000" + "04" + "FFFFFFFF", "no record of -1 bytes")]
    [InlineData(Whole + "01000000" + "04" + "FFFFFF7F", "no record of 2147483647 bytes")]
    [InlineData(HeaderPair + EndPair + OtherPairs, "_createRoomData Is empty!")]
    [InlineData(HeaderPair + RoomPair + OtherPairs, "_endData Is empty!")]
    public void A_falsified_file_is_refused_and_leaves_nothing(string hex, string line)
    {
        Put(Own("a"), hex);

        Assert.False(Store.ReadRecordItem("a", isGlobal: false));

        ExpectError(line);
        Assert.Null(Store.ReadCreateRoomData());
    }

    [Fact]
    public void A_file_cut_at_any_byte_is_no_replay()
    {
        // Whole has 69 bytes, so the lengths 0 to 68 are tried. Some cuts fall exactly between two
        // blocks, for instance at 39 behind the end block, so a file must hold its later blocks
        // even where they are empty.
        var bytes = Convert.FromHexString(Whole);

        for (var length = 0; length < bytes.Length; length++)
            Assert.Throws<InvalidDataException>(() => ReplayFile.Read(new MemoryStream(bytes[..length]), ReplayFile.NewBlocks()));
    }

    [Fact]
    public void The_oldest_replay_goes_with_its_copy_and_each_player_has_his_own_list()
    {
        Save("a", "b", "c");
        Assert.True(Store.CompressFile("a", false));

        // The list is full with three, so the fourth pushes out a, together with the packed copy
        // made above.
        Save("d");

        Assert.False(File.Exists(Own("a")) || File.Exists(Own("a", "Zip")));
        SignIn(72);
        Assert.Equal(0, Store.totalCount);
        // Player 71 has a b too. Were his keys still in memory, this save would be refused as a
        // duplicate.
        Save("b"); // no key is left of the other one
        SignIn(71);
        Assert.Equal(["b", "c", "d"], Store.RecordKey);
    }

    [Fact]
    public void What_a_killed_game_could_not_list_goes_when_the_player_signs_in()
    {
        Save("a");
        Store.CompressFile("a", false);
        // Files without a line in the list, as if the game had ended between writing the replay
        // and writing the list. Loading the list at sign-in removes them and their copies.
        Put(Own("b"), Whole);
        Put(Own("b", "Zip"), Whole);

        SignIn(71);

        var files = Directory.GetFiles(Utility.GetUserRootPath(false), "*", SearchOption.AllDirectories);
        Assert.Equal([Own("a", "Zip"), OwnList, Own("a")], files.Order(StringComparer.Ordinal));
    }

    [Theory]
    [InlineData("Rec/share/d.rec.part")]
    [InlineData("Rec/share/d.rec")]
    [InlineData("Rec/recordlist.bytes.part")]
    public void A_disk_that_fails_loses_neither_the_list_nor_the_battle(string inTheWay)
    {
        Save("a", "b", "c");
        var list = HexOf(OwnList);
        // A directory where a file has to go makes the write fail. The three cases hit the
        // replay's temporary file, the replay itself and the temporary file of the list.
        var obstacle = Directory.CreateDirectory(Path.Combine(Utility.GetUserRootPath(false), inTheWay));

        Save("d");

        ExpectError("Exception");
        // Saving d would have evicted a, so the eviction must not happen before both writes have
        // succeeded.
        Assert.Equal(["a", "b", "c"], Store.RecordKey);
        Assert.Equal((list, Whole), (HexOf(OwnList), HexOf(Own("a"))));

        obstacle.Delete();
        // There is no new Fight here: the save only works because the failed one kept the blocks.
        Store.SaveCurRecord("d");
        Assert.Equal(Whole, HexOf(Own("d")));
    }

    [Fact]
    public void What_could_not_be_read_back_or_would_replace_another_is_not_saved()
    {
        Save("a");
        Fight();
        // With a block of this size the save of b fails and the battle stays in memory. The Save
        // calls below start with a fresh battle, so the block does not affect them.
        Store.RecordOpponentData(new ByteBuffer(new byte[102_401]));

        Store.SaveCurRecord("b");
        Assert.NotNull(Store.ReadCreateRoomData());
        Save("../../outside");
        Save("a");

        ExpectError("can have this name");
        ExpectError("a not saved");
        Assert.Equal(["a"], Store.RecordKey);
        var files = Directory.GetFiles(Utility.GetUserRootPath(false), "*", SearchOption.AllDirectories);
        Assert.Equal([Own("a"), OwnList], files.OrderDescending());
    }

    [Theory]
    [InlineData("00000000" + "00000000")]
    [InlineData("FFFFFFFF")]
    [InlineData("05000000" + "042E2E2F78" + "01000000" + "00")] // "../x"
    [InlineData("02000000" + "0163")] // cut off behind the key
    public void A_damaged_list_is_read_as_far_as_it_goes_and_put_aside(string damage)
    {
        Put(Own("c"), Whole);
        // One good entry, a, and then the damage: an empty key, a length of -1, a key that is a
        // path, or an end in the middle of an entry. Reading stops there and keeps a.
        var list = "02000000" + "0161" + "01000000" + "00" + damage;
        Put(OwnList, list);

        Store.LoadRecordList();
        Save("b");

        ExpectError("as far as 1 replays");
        Assert.Equal(["a", "b"], Store.RecordKey);
        Assert.Equal(list, HexOf(OwnList + ".bad"));

        SignIn(71);
        // Normally a sign-in deletes a replay that is not listed. With a damaged list put aside, c
        // has to stay.
        Assert.True(File.Exists(Own("c"))); // only the list aside knows it
    }

    [Fact]
    public void A_copy_is_served_in_slices_and_never_for_another_replay()
    {
        Save("a", "b");
        Store.CompressFile("a", false);
        var copy = File.ReadAllBytes(Own("a", "Zip"));

        Assert.Equal(copy.Length, Store.GetCompressFileSize("a"));
        // The requested length is cut to what is left behind the offset, and an offset at the end
        // gives an empty slice.
        Assert.Equal(copy[10..], Store.GetCompressFileByteBuffer("a", 10, int.MaxValue).ToArray);
        Assert.Empty(Store.GetCompressFileByteBuffer("a", copy.Length, 1).ToArray);
        Assert.Empty(Store.GetCompressFileByteBuffer("b", 0, 10).ToArray);
        Assert.Equal(0, Store.GetCompressFileModifyTime("b"));

        // Makes a the replay last asked for again, after the calls for b. Once a is saved anew,
        // the old copy must not be served for it.
        Store.GetCompressFileSize("a");
        Store.SaveRecordItem("a");
        Assert.Empty(Store.GetCompressFileByteBuffer("a", 0, 10).ToArray);
    }

    [Fact]
    public void Key_frames_are_due_at_once_in_a_battle_and_at_their_frame_or_later_in_a_replay()
    {
        Save("a");
        Fight();
        // The key frame begins with 1E, frame 30. A running battle hands it out already at frame
        // 0.
        Assert.NotNull(Store.ReadKeyFrameData(0, out var number));
        Assert.Equal(30, number);

        Assert.False(RecPlay.Instance.Play("b", false));
        Assert.True(RecPlay.Instance.Play("a", false));
        var heard = Hear("Game.Network", "OnReceiveMessage");
        Frame(15);
        Store.RecordOpponentData(Bytes("1E00"));

        Assert.StartsWith("OnReceiveMessage 15001", Assert.Single(heard));
        // A replay that is playing is not started a second time.
        Assert.False(RecPlay.Instance.Play("a", false));
        // The loop reads at 30 and again at 31 and gets data both times, so reading does not use a
        // frame up.
        foreach (var frame in (int[])[29, 30, 31])
        {
            Assert.Equal(frame >= 30, Store.ReadKeyFrameData(frame, out _) is not null);
            Assert.Equal(frame >= 30, Store.ReadOpponentData(frame) is not null);
        }
    }

    [Fact]
    public void A_paused_replay_keeps_its_place()
    {
        Save("a");
        RecPlay.Instance.Play("a", isGlobal: false);
        RecPlay.Instance.Update();
        TsTime.timeScale = 0;
        var before = GlobalManager.CurFrameCount;

        Frame(3);
        Assert.Equal(before, GlobalManager.CurFrameCount);

        // The clock goes on from the count at which it stopped: three frames add three, and none
        // is made up for the pause.
        GlobalManager.ResumeTimeScale();
        Frame(3);
        Assert.Equal(before + 3, GlobalManager.CurFrameCount);
    }
}
