/*
 * Checks the replays a server writes after battles and those that players share. Battles are
 * played on the stepped clock, so times, file names and even bytes can be foretold. Unpack turns a
 * stored file into its blocks as hex, to be compared with fixed text or with what the player was
 * sent. ReplayOf and Pack go the other way and make files to share, which Upload sends slice by
 * slice.
 */
using System.Text;
using Meridel.Server.Scripted;

namespace Server.Tests;

public sealed class ReplayTests : SteppedServer
{
    private string Folder => Path.Combine(Data, "replays");

    /// <summary>
    /// The first player gives up, so the second has won, and his file ends in -1. Only the first
    /// player's file is in the list, under a long name that serves as both entry and file name.
    /// </summary>
    [Fact]
    public void Each_human_gets_a_replay_from_his_side_and_the_list_names_the_first()
    {
        var (first, second) = (Guest(), Guest());
        Fight(first, second);
        Run(1, first, second);
        first.Report([new(UnitState.HpFlag | UnitState.MaxHpFlag, 2, Hp: 7, MaxHp: 9)], []);
        first.Battle.Send(MsgClientToRoom.IdGiveUpCombat);

        // The name holds the time in milliseconds before Fight waited its 3 seconds, while the
        // header and the list give 1,800,000,003, after them.
        var blocks = Unpack(Path.Combine(Folder, "SportCombat", "1800000000000-1.rec"));

        // 1,800,000,003 s, stage 3, won, his own name first, version 3.
        const string Names = "02" + "08506C617965722032" + "08506C617965722031";
        const string Header = "4B5A5245504C4159" + "03D2496B00000000" + "03000000" + "01" + Names + "0300";
        // Numbers stand low byte first: 0900 and 0700 are the 9 and 7 from the report above.
        const string Units = "1E00" + "01" + "00" + "0200" + "0900" + "0700" + "0000A0C0" + "00008041";
        Assert.Equal((Header, Header), (blocks[0], second.Battle.Take(15021)));
        // The two values change places in the other player's file, checked at the end, as each
        // file puts its own side first.
        Assert.Equal("0100" + "0300", blocks[2]);
        Assert.Equal(second.Battle.Take(15023), blocks[3]);
        Assert.StartsWith("0000" + "0A" + "A23A" + "1C" + "00" + "01000000", blocks[3]); // ten messages, the first a card of 28 bytes
        Assert.EndsWith("1E0000" + "240000", blocks[4]);
        Assert.Equal((Units, Units), (blocks[5], second.Battle.Take(15022)));
        Assert.Equal("1800000000000-1", second.Battle.Take(15024, body => body.ReadString()));

        const string Line = "196608_1800000003_3_2_0_1800000000000-0_Player1_Player2.rec";
        Assert.Equal(Line + "\r\n", File.ReadAllText(Path.Combine(Folder, "filelist_1.assets")));
        Assert.Equal("0300" + "0100", Unpack(Path.Combine(Folder, Line))[2]);
    }

    [Fact]
    public void The_last_report_of_a_battle_is_in_its_replay_however_soon_it_comes()
    {
        var player = Guest();
        Fight(player);
        // 181 times 30 frames is frame 5430, at 33 ms each. The 0.8 seconds below add 24 more,
        // which makes 5454.
        Run(181, player);
        player.Report([new(UnitState.HpFlag, 1, Hp: 900)], []);
        Wait(0.8);
        player.Report([new(UnitState.HpFlag, 1, Hp: 800)], [], frame: 5430); // was under way when the time was up
        player.Report([new(UnitState.HpFlag, 1, Hp: 700)], [], frame: 5454);

        const string Base = "01" + "00" + "0100" + "A00F"; // alone in its record, of at most 4,000 hit points
        // 4E15 is 0x154E = 5454 and BC02 is 0x02BC = 700, so the last report has replaced the
        // earlier ones in the record of the final frame.
        Assert.StartsWith("4E15" + Base + "BC02", player.Battle.Take(15022)); // a replay reads one record of a frame
    }

    [Fact]
    public void The_last_twenty_battles_are_kept_across_restarts()
    {
        for (var i = 0; i < 21; i++)
        {
            var player = Guest();
            Fight(player);
            player.Battle.Send(MsgClientToRoom.IdGiveUpCombat);
            // The restart falls in the middle, so the count of 20 must include battles that an
            // earlier server has listed.
            if (i == 10)
                Restart(options => options);
        }

        var lines = File.ReadAllLines(Path.Combine(Folder, "filelist_1.assets"));
        Assert.Equal(lines.Order(), Directory.GetFiles(Folder, "*.rec").Select(Path.GetFileName).Order());
        Assert.Equal((20, 20), (lines.Length, Directory.GetFiles(Path.Combine(Folder, "SportCombat")).Length));
        // Each battle moves the clock by 3 seconds. The first began at 1800000000000 and is gone,
        // so the oldest one left is the second, at 1800000003000.
        Assert.Contains("_1800000003000-0_", lines[0]);
    }

    [Fact]
    public void What_a_killed_server_could_not_list_goes_at_the_next_start()
    {
        var player = Guest();
        Fight(player);
        player.Battle.Send(MsgClientToRoom.IdGiveUpCombat);
        // A shared replay is in no list, yet it must survive the cleaning. Writing it also makes
        // the folder that one of the leftovers needs.
        AtomicFile.Write(Path.Combine(Folder, "CombatShared", "12345678.rec"), []);
        var files = FilesIn(Folder);
        string[] leftovers =
        [
            "65536_1800000009_2_1_0_1800000009000-0_Player1_.rec", "SportCombat/1800000009000-0.rec",
            "SportCombat/1800000009000-1.rec.part", "CombatShared/87654321.rec.part",
        ];
        Array.ForEach(leftovers, name => File.WriteAllText(Path.Combine(Folder, name), ""));

        Restart(options => options);
        Wait(0);

        // The four are the list, the listed replay, its twin in SportCombat and the shared one.
        Assert.Equal(4, files.Length);
        Assert.Equal(files, FilesIn(Folder));
    }

    [Fact]
    public void A_shared_replay_comes_in_slices_and_gets_a_code()
    {
        var player = Guest();
        // Noise does not shrink, so the packed file is longer than 16,000 bytes and needs the
        // second slice.
        var packed = Pack(ReplayOf(20_000));

        Assert.Equal(new UploadAnswer(UploadResult.GoOn, ""), Upload(player, packed.Length, 0, packed[..16_000]));
        var answer = Upload(player, packed.Length, 16_000, packed[16_000..]);

        Assert.Matches("^[0-9]{8}$", answer.Code);
        Assert.Equal(packed, File.ReadAllBytes(Path.Combine(Folder, "CombatShared", answer.Code + ".rec")));
    }

    [Fact]
    public void What_is_no_whole_replay_is_not_shared()
    {
        var player = Guest();
        var good = Pack(ReplayOf(10));
        // In turn: a packed file cut short, a replay that lacks its last byte, text that is no
        // replay, 700,000 zeros that pack into very little, and a single byte.
        byte[][] files = [good[..^12], Pack(ReplayOf(10)[..^1]), Pack(Encoding.ASCII.GetBytes("#!/bin/sh")), Pack(new byte[700_000]), [1]];

        foreach (var file in files)
            Assert.Equal(UploadResult.Refused, Upload(player, file.Length, 0, file).Result);

        // The announced size counts, before the bytes do: 256 << 10 is 262,144, and one more is
        // refused.
        Assert.Equal(UploadResult.Refused, Upload(player, (256 << 10) + 1, 0, good).Result);
        Assert.Equal(UploadResult.Refused, Upload(player, 5, 0, good).Result);
        Assert.Equal(UploadResult.GoOn, Upload(player, good.Length, 0, good[..5]).Result);
        // After five bytes the next slice must start at 5, so an offset of 6 leaves a gap and is
        // refused.
        Assert.Equal(UploadResult.Refused, Upload(player, good.Length, 6, good[6..]).Result);
        Assert.False(Directory.Exists(Path.Combine(Folder, "CombatShared")));
    }

    /// <summary>
    /// Sorted, because the file system promises no order and the lists are compared item by item.
    /// </summary>
    private static string[] FilesIn(string folder) => [.. Directory.GetFiles(folder, "*", SearchOption.AllDirectories).Order()];

    private static UploadAnswer Upload(ScriptedPlayer player, int size, int offset, byte[] bytes)
    {
        player.Lobby.Send(ReplaySlice.Id, new ReplaySlice(size, offset, bytes).Write);
        return player.Lobby.Take(UploadAnswer.Id, UploadAnswer.Read);
    }

    // With a last block that cannot be packed any smaller.
    private static byte[] ReplayOf(int length)
    {
        var noise = new byte[length];
        // The fixed seed gives the same noise in each run.
        new Random(1).NextBytes(noise);
        return ReplayFile.Join([new("KZREPLAY"u8.ToArray()), new([1]), new([2]), new(), new(), new(noise)]);
    }

    private static byte[] Pack(byte[] file)
    {
        var packed = new MemoryStream();
        LzmaCompression.Pack(new MemoryStream(file), packed, 1 << 16);
        return packed.ToArray();
    }

    private static string[] Unpack(string path)
    {
        var blocks = ReplayFile.NewBlocks();
        ReplayFile.Read(new MemoryStream(ReplayFile.Unpack(new MemoryStream(File.ReadAllBytes(path)), ReplayFile.Largest)), blocks);
        return Array.ConvertAll(blocks, block => Convert.ToHexString(block.Span));
    }
}
