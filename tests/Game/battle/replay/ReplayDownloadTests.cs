/*
 * Runs the replay store against a local web server and checks what it fetches, keeps, deletes and
 * reports. Offer puts a packed replay on the server, RunList publishes a list and drives frames
 * until the run calls back, and the tests then look at the files on disk, the requests the server
 * has counted and the results collected from OnDownEvent. The store is a single shared instance,
 * so the constructor points it at this server and Dispose undoes that after the last run has
 * ended.
 */
using System.Text;

namespace Game.Tests;

public sealed class ReplayDownloadTests : ReplayTest
{
    /// <summary>
    /// Differs from Whole in one byte, DD for CC in the end block, so the content of a file tells
    /// which of the two replays it holds.
    /// </summary>
    private const string Other = HeaderPair + RoomPair + "01000000" + "02" + "01000000" + "DD" + OtherPairs;
    /// <summary>
    /// The first number of a name holds a version, main * 65536 + sub: 65537 is 1.1 and 65539 is
    /// 1.3. The space and the # in the second name only reach the server if the store escapes them
    /// in the address.
    /// </summary>
    private const string First = "65537_1_b_c_d_e_f_g.rec", Second = "65539_2_b_c_d_e_f_h #.rec";

    private readonly TestServer _server = new();
    private readonly List<int> _results = [];

    public ReplayDownloadTests()
    {
        // The address ends in a backslash, yet requests must arrive under /replays/, where the
        // faults and counts of the tests look for them.
        Store.BaseServerUrl = $"http://127.0.0.1:{_server.Server.WebPort}/replays\\";
        (Store.MainVersion, Store.SubVersion) = (1, 3);
        Store.CombatFileSave = Store.IsFinished = true;
        Store.OnDownEvent = (_, _, result) => _results.Add(result);
    }

    private static string Common => Path.Combine(Utility.GetUserRootPath(true), "Rec");

    public override void Dispose()
    {
        FramesUntil(() => Store.IsFinished); // a run that goes on would end in the next test
        Store.BaseServerUrl = "";
        Store.CombatFileSave = false;
        _server.Dispose();
        base.Dispose();
    }

    [Fact]
    public void A_run_fetches_what_fits_and_deletes_what_has_left_the_list()
    {
        // With the store at version 1.3, only First passes: 65540 is 1.4, 131075 is 2.3, x is no
        // number and the last name has too few parts.
        Offer(First, Whole);
        Offer(Second, Other);
        RunList(First, "65540_3_b_c_d_e_f_g.rec", "131075_4_b_c_d_e_f_g.rec", "x_5_b_c_d_e_f_g.rec", "65536_6_short.rec");

        Assert.Equal(["65537_1_b_c_d_e_f_g"], Store.GetWatchBattleRecordlist());
        // The key f_g_1 reaches the same replay; its pieces are the last two parts of the long
        // name and the second one.
        Assert.True(Store.CompressFile("f_g_1", true) && Store.GetCompressFileSize("f_g_1") > 0);

        // First is no longer listed and must be deleted. The other name fits but the server does
        // not have it, which must not count as an error of the run.
        RunList(Second, "65536_7_is_not_on_the_server_now.rec");

        Assert.Equal([Second, "news.assets"], Directory.GetFiles(Path.Combine(Common, "news")).Select(Path.GetFileName).Order());
        Assert.Equal(Other, HexOf(Path.Combine(Common, "news", Second)));
        Assert.False(Store.HasError || Directory.Exists(Path.Combine(Utility.GetUserRootPath(true), "WatchBattle")));
    }

    [Fact]
    public void Of_a_long_list_only_the_newest_replays_are_taken()
    {
        RunList([.. Enumerable.Range(0, 150).Select(i => $"65536_{i}_b_c_d_e_f_g.rec")]);

        var keys = Store.GetWatchBattleRecordlist();
        Assert.Equal(("65536_50_b_c_d_e_f_g", "65536_149_b_c_d_e_f_g", 100), (keys[0], keys[^1], keys.Count));
        Assert.Equal(101, _server.Count("GET"));
    }

    [Fact]
    public void No_line_and_no_name_leads_out_of_its_folder()
    {
        var outside = Path.Combine(Common, "x_.rec");
        const string Escape = "65536_1_b_c_d_e_f_g/../../x_.rec";
        Put(outside, "01");
        RunList();
        // The list on disk tells the next run which files to delete once they have left the new
        // list. Here it names a file outside the folder, once by a relative and once by an
        // absolute path.
        File.WriteAllText(Path.Combine(Common, "news", "news.assets"), $"../x_.rec\r\n{outside}\r\n");

        // From the news folder this name resolves to the outside file. The run must not fetch it,
        // and the empty run that follows must not delete it as a line that has gone.
        RunList(Escape);
        RunList();
        Store.SetDownLoadFolderName("..");
        Store.StartDownShareBattleReportFile(0, "../x_.rec");
        Store.WritePersistentFile(Path.Combine(Utility.GetUserRootPath(true), "..", "x_.rec"), [2]);

        Assert.Equal("01", HexOf(outside));
        Assert.False(File.Exists(Path.Combine(Utility.GetUserRootPath(true), "..", "x_.rec")));
        Assert.Equal("Rec/news/k.rec", Store.GetRecordFileName("k", true));
        Assert.Equal([2], _results);
        // Three runs make three requests for the list, so neither the escaping name nor the shared
        // one was ever asked for.
        Assert.Equal(3, _server.Count("GET"));
    }

    [Fact]
    public void A_list_that_does_not_come_ends_the_run_and_deletes_nothing()
    {
        Offer(First, Whole);
        RunList(First);

        // The end callback has to come for a failed run as well, or RunList would go on waiting.
        // Without a new list nothing counts as having left it, so First stays.
        _server.Server.Faults.Add("status=503@/replays/news.assets");
        RunList();
        Assert.True(Store.HasError && Store.IsFinished);
        Store.BaseServerUrl = "";
        RunList();

        Assert.True(Store.HasError && Store.IsFinished && File.Exists(Path.Combine(Common, "news", First)));
    }

    [Fact]
    public void A_run_that_is_called_off_keeps_its_folder_and_the_next_follows()
    {
        Offer(First, Whole);
        // The list is plain text; it is turned into hex only because Put expects hex.
        Put(Served("old.assets"), Convert.ToHexString(Encoding.UTF8.GetBytes(First)));
        _server.Server.Faults.Add($"stall@/replays/{First}");
        Store.StartDownLoadReport("old", null);
        // Waiting for the request makes sure the old run is in the middle of its download when the
        // next one starts.
        FramesUntil(() => _server.Count($"GET /replays/{First}") == 1);

        RunList(First);
        // The callback alone is not taken as proof that the replay is stored, so the file itself
        // is awaited.
        FramesUntil(() => File.Exists(Path.Combine(Common, "news", First)));

        Assert.Equal(["old.assets"], Directory.GetFiles(Path.Combine(Common, "old")).Select(Path.GetFileName));
        Assert.Equal(Whole, HexOf(Path.Combine(Common, "news", First)));
    }

    [Theory]
    [InlineData(null, Other, false)]
    [InlineData("status=404", Whole, false)]
    [InlineData("status=503", Whole, true)]
    [InlineData("html", Whole, true)]
    public void Only_a_whole_copy_replaces_an_own_replay_and_only_not_found_ends_the_asking(
        string? fault, string replay, bool isStillWanted)
    {
        Offer("SportCombat/a.rec", Other);
        Offer("SportCombat/b.rec", Other);
        Put(Own("a"), Whole);
        // Two entries, a and b, each with the value 0701. An entry that is settled grows to
        // 070100, and one that is still wanted keeps its two bytes.
        Put(OwnList, "02000000" + "0161" + "02000000" + "0701" + "02000000" + "0162" + "02000000" + "0701");
        Store.LoadRecordList();
        if (fault is not null)
            _server.Server.Faults.Add($"{fault}@/replays/SportCombat/a.rec");

        Store.NotifyDownSelfSportRec();
        // No fault is set for b, so it gets settled in each case; it stands behind a in the list,
        // and its change is the sign that a has had its turn.
        FramesUntil(() => HexOf(OwnList).EndsWith("0162" + "03000000" + "070100"));

        Assert.Equal(replay, HexOf(Own("a")));
        Assert.Equal(fault is null, File.Exists(Own("a", "Zip")));
        Assert.StartsWith("02000000" + "0161" + (isStillWanted ? "02000000" + "0701" : "03000000" + "070100"), HexOf(OwnList));
        if (fault == "html")
            ExpectError("Copy and decompress file failed");
    }

    [Fact]
    public void A_shared_replay_tells_each_time_how_it_went()
    {
        var replay = Path.Combine(Common, "share", "7.rec");
        // The count is taken before the call, so a result that is reported inside the call is not
        // missed. The return value tells whether a download was begun.
        bool Fetch()
        {
            var count = _results.Count;
            var hasBegun = Store.StartDownShareBattleReportFile(0, "7.rec");
            FramesUntil(() => _results.Count > count);
            return hasBegun;
        }

        Assert.True(Fetch());
        Offer("CombatShared/7.rec", HeaderPair);
        Assert.True(Fetch());
        Offer("CombatShared/7.rec", Whole);
        Assert.True(Fetch());
        Assert.False(Fetch());
        File.Delete(replay);
        Assert.False(Fetch()); // from its copy

        // 2 is for a replay the server does not have, 3 for one that is not whole and 1 for
        // success. The last two calls are served from disk, which leaves three requests.
        Assert.Equal([2, 3, 1, 1, 1], _results);
        Assert.Equal((Whole, 3), (HexOf(replay), _server.Count("GET")));
    }

    [Fact]
    public void Several_requests_at_once_for_one_shared_replay_fetch_it_once_and_all_succeed()
    {
        Offer("CombatShared/7.rec", Whole);

        for (var i = 0; i < 5; i++)
            Store.StartDownShareBattleReportFile(i, "7.rec"); // a quick server has served the first before the last begins

        FramesUntil(() => _results.Count == 5);
        Assert.Equal([1, 1, 1, 1, 1], _results);
        Assert.Equal(1, _server.Count("GET"));
    }

    [Theory]
    [InlineData(10, 3, 20, 400)]
    [InlineData(10, 10, 0, 600)]
    public void Refreshes_fall_on_full_periods_of_the_day(int hour, int minute, int second, int wait)
    {
        Store.IntervalTime = 600;

        // 10:03:20 is 36200 seconds into the day, 200 past a full period of 600, so 400 remain.
        // Exactly on a boundary the wait is a whole period and not 0.
        Assert.Equal(wait, Store.SecondsToRefresh(new TimeSpan(hour, minute, second)));
    }

    private string Served(string name) => Path.Combine(_server.Folder, "server", "replays", name);

    private void Offer(string name, string hex)
    {
        // Replays lie packed on the server, while RunList writes its list unpacked.
        var packed = new MemoryStream();
        LzmaCompression.Pack(new MemoryStream(Convert.FromHexString(hex)), packed, 1 << 16);
        AtomicFile.Write(Served(name), packed.ToArray());
    }

    private void RunList(params string[] lines)
    {
        var hasEnded = false;
        AtomicFile.Write(Served("news.assets"), Encoding.UTF8.GetBytes(string.Join("\r\n", lines)));
        Store.StartDownLoadReport("news", () => hasEnded = true);
        FramesUntil(() => hasEnded);
    }
}
