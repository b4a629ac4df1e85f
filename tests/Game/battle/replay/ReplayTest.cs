/*
 * Gives the replay tests a known battle, as bytes and as recording calls, and a player whose files
 * they may create and destroy. The constructor lowers the limit to three replays and signs in
 * player 71; Fight and Save then fill and store the battle, and Own, OwnList, HexOf and Put reach
 * the files directly. Store is one shared instance, so Dispose has to clear files, list, folder
 * name and limit for the next test.
 */
namespace Game.Tests;

/// <summary>A test of the replay store, for a player of its own who keeps three replays.</summary>
public abstract class ReplayTest : TestGame
{
    protected const string Mark = "4B5A5245504C4159"; // "KZREPLAY"

    // Each block behind its type: a header with one more byte, a room, an end, no opponent, a key frame, no units.
    protected const string HeaderPair = "01000000" + "00" + "09000000" + Mark + "07";
    /// <summary>
    /// Lengths are four bytes, lowest first: 1 byte of type, 01, then 2 bytes of data.
    /// </summary>
    protected const string RoomPair = "01000000" + "01" + "02000000" + "AABB";
    protected const string EndPair = "01000000" + "02" + "01000000" + "CC";
    protected const string OtherPairs =
        "01000000" + "03" + "00000000" +
        "01000000" + "04" + "03000000" + "1E0000" +
        "01000000" + "05" + "00000000";
    protected const string Whole = HeaderPair + RoomPair + EndPair + OtherPairs;

    private readonly int _cap = GameParam.BattleReportMaxCount;

    protected ReplayTest()
    {
        GameParam.BattleReportMaxCount = 3;
        SignIn(71);
    }

    protected static REC_RecordData Store => REC_RecordData.Instance;

    protected static string OwnList => Path.Combine(Utility.GetUserRootPath(false), "Rec", "recordlist.bytes");

    public override void Dispose()
    {
        RecPlay.Instance.Stop();
        // Covers the players the tests sign in. The loop leaves the id at -1, so the list loaded
        // and cleared below is read under that id.
        foreach (var player in (int[])[71, 72, -1])
        {
            Client.Instance.GlobalId = player;
            Store.DeleteRecordFile(isGlobal: false);
        }

        Store.LoadRecordList();
        Store.ClearRecordList();
        Store.SetDownLoadFolderName("filelist_1");
        GameParam.BattleReportMaxCount = _cap;
        base.Dispose();
    }

    protected static void SignIn(int player)
    {
        // The id alone does not change the list in memory; it has to be loaded anew.
        Client.Instance.GlobalId = player;
        Store.LoadRecordList();
    }

    protected static ByteBuffer Bytes(string hex) => new(Convert.FromHexString(hex));

    /// <summary>Fills the blocks with the battle of <see cref="Whole"/>.</summary>
    protected static void Fight()
    {
        // Starts from empty blocks, since recording appends: AA and BB end up in one room block.
        // Opponent and units are not recorded and appear in the file as blocks of length 0.
        Store.InitRecord();
        Store.RecordReplayHeaderData(Bytes(Mark + "07"));
        Store.RecordCreateRoomData(Bytes("AA"));
        Store.RecordCreateRoomData(Bytes("BB"));
        Store.RecordCombatEndData(Bytes("CC"));
        Store.RecordKeyFrameData(Bytes("1E0000"));
    }

    protected static void Save(params string[] keys)
    {
        foreach (var key in keys)
        {
            // Needed for each key, because a successful save empties the blocks.
            Fight();
            Store.SaveCurRecord(key);
        }
    }

    protected static string Own(string key, string folder = "share") =>
        Path.Combine(Utility.GetUserRootPath(false), "Rec", folder, key + ".rec");

    protected static string HexOf(string path) => Convert.ToHexString(File.ReadAllBytes(path));

    protected static void Put(string path, string hex) => AtomicFile.Write(path, Convert.FromHexString(hex));
}
