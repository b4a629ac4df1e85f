/*
 * Checks how the game gets its login server at the start: from the encrypted patch list, through
 * the addresses in it, to an answer with zones, and which dialog appears when a step fails. Ask
 * puts an answer into a file and has XNRMessageControl load it, while tests with WritePatchList
 * begin one step earlier, at PatchList.Initialize. Time passes only as the tests run frames of a
 * chosen length, so long waits cost nothing. XNRMessageControl and PatchList keep static state
 * beyond a single test, so the constructor sets parts of it anew.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Game.Tests;

public sealed class ServerListTests : ScreenTest
{
    /// <summary>
    /// The game is given the whole text, but WritePatchList encrypts with the first 16 characters,
    /// so a list can be read only if the game cuts the key in the same way.
    /// </summary>
    private const string Key = "a key of more than sixteen bytes";
    private const string Open = """
        {"Code":"0","Msg":"","Url":{"zones":[
            {"zIsChecking":true,"zServer":"10.0.0.1:1"},
            {"zIsChecking":false,"zServer":"127.0.0.1:9160"}]}
        """;

    private static string PatchListFile => Path.Combine(App.PackageFolder, "PatchList.asset");

    private readonly string _folder = Directory.CreateDirectory(Path.Combine(App.LiveFolder, "answers")).FullName;
    private readonly ResourceUpdateDialogBox _dialog;

    public ServerListTests()
    {
        _dialog = MakeDialog();
        PatchList.EncryptKey = Key;
        SetHasList(false);
        XNRMessageControl.FinishCheckInternal = false;
        XNRMessageControl.ServerList = new ServerListData();
    }

    /// <summary>Title, message and buttons; null while there is none.</summary>
    private string? Dialog =>
        !_dialog.Node.Active ? null
        : $"{_dialog.m_dialogBoxTittleMessage!.text}: {_dialog.m_dialogBoxMessage!.text} " + (_dialog.m_dialogBoxGroup1!.Active
            ? $"[{_dialog.m_dialogBoxGroup1CancelBtnText!.text}] [{_dialog.m_dialogBoxGroup1OkBtnTxt!.text}]"
            : $"[{_dialog.m_dialogBoxGroup2OkBtnTxt!.text}]");

    public override void Dispose()
    {
        SetHasList(true); // ends what still counts down
        // What counts down looks at the flag as frames run, so these must come before the files
        // and the screen go.
        Frame(2);
        File.Delete(PatchListFile);
        Directory.Delete(_folder, recursive: true);
        base.Dispose();
    }

    /// <summary>
    /// An update needs both versionStatus 4 and an ext address; either alone changes nothing. Code
    /// 1 or 2 stops the start with a notice. For maintenance the notice takes the "en" text and
    /// adds the hours, while the update offered only in "zh-cn" falls back to Msg.
    /// </summary>
    [Theory]
    [InlineData(Open + "}", true, false)]
    [InlineData(Open + ""","data":{"versionStatus":"5"},"ext":"http://x/"}""", true, false)]
    [InlineData(Open + ""","data":{"versionStatus":"4"},"ext":"http://x/"}""", true, true)]
    [InlineData(Open + ""","data":{"versionStatus":"4"}}""", true, false)]
    [InlineData("""{"Code":"1","Msg":"Later"}""", false, false, "text 10047: Later [text 10010]")]
    [InlineData("""
        {"Code":"1","Msg":"","globalMsg":{"maintenance":
            {"utcStartTime":"2030-01-01 01:00","utcEndTime":"2030-01-01 03:30","messages":{"en":"Later"}}}}
        """,
        false, false, "text 10047: Later(01:00~03:30) [text 10010]")]
    [InlineData("""{"Code":"2","Msg":"New","Url":"http://x/","globalMsg":{"marketUpdate":{"messages":{"zh-cn":"?"}}}}""",
        false, false, "text 10047: New [text 10010]")]
    public void The_answer_decides_how_the_start_goes_on(string answer, bool goesOn, bool updates, string? dialog = null)
    {
        Ask(answer);
        // A notice counts as an answer too, so this holds in each row; only CheckInternal tells
        // them apart.
        Assert.True(XNRMessageControl.GetServerList);
        XNRMessageControl.CheckInternal();

        // NeedUpdata is static and the constructor does not reset it, so it is looked at only
        // where the start goes on.
        Assert.Equal((goesOn, updates), (XNRMessageControl.FinishCheckInternal, goesOn && XNRMessageControl.NeedUpdata));
        // The rows give the hours in UTC but the dialog shows local ones: at UTC+2, 01:00~03:30
        // becomes 03:00~05:30.
        Assert.Equal(dialog?.Replace("01:00", Here(1, 0)).Replace("03:30", Here(3, 30)), Dialog);
        if (goesOn)
            Assert.Equal(("127.0.0.1", 9160), (XNRMessageControl.ServerList.LoginIp, XNRMessageControl.ServerList.LoginPort));
    }

    [Fact]
    public void The_way_to_the_new_version_stays_open()
    {
        Ask("""{"Code":"2","Msg":"New","Url":"http://x/new"}""");
        XNRMessageControl.CheckInternal();

        // Pressing the button opens the link, yet the dialog must remain, so that the player can
        // open it again.
        _dialog.m_dialogBoxGroup2OkBtn!.Clicked.Raise(_dialog.m_dialogBoxGroup2OkBtn);

        Assert.Equal("http://x/new", Front.LastLink!.OriginalString);
        Assert.Equal("text 10047: New [text 10010]", Dialog);
    }

    /// <summary>
    /// In none of these rows may GetServerList become true, for the start would then go on without
    /// a server. The third row is well formed, but its only zone has zIsChecking set, so there is
    /// nothing to choose.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("""{"Code":"-2"}""", null, "text 10047: text 10004 [text 10010]")]
    [InlineData("""{"Code":"0","Msg":"","Url":{"zones":[{"zIsChecking":true,"zServer":"10.0.0.1:1"}]}}""")]
    [InlineData("""{"Code":0,"Msg":"","Url":{"zones":[]}}""", "InvalidOperationException")]
    [InlineData("<html>", "JsonReaderException")]
    public void A_useless_answer_leaves_the_start_waiting(string answer, string? error = null, string? dialog = null)
    {
        Ask(answer);

        Assert.False(XNRMessageControl.GetServerList);
        Assert.Equal(dialog, Dialog);
        if (error is not null)
            ExpectError(error);
    }

    [Fact]
    public void The_choice_of_a_login_server_changes_no_battle()
    {
        Chance.Seed(5);
        // This is the first number after seed 5. The same seed must give it again after the choice
        // below, which it would not if the choice had drawn from Chance.
        var next = Chance.Range(0, 1f);
        Chance.Seed(5);

        // With both zones open there is a real choice to make.
        Ask(Open.Replace("true", "false") + "}");

        Assert.Equal(next, Chance.Range(0, 1f));
        Chance.Seed(0);
    }

    [Fact]
    public void The_other_address_helps_after_15_seconds_and_the_player_after_30()
    {
        // The first address is an empty file and the second has a scheme of its own, so neither
        // yields a list.
        var (first, second) = (Write("first", ""), "friend://meadow:9150/");
        WritePatchList($$"""
            {"AddressList":[{"Url":"{{first}}?","Url_1":"{{second}}?"}],
             "market":"m","UrlIP":"1.2.3.4","UrlPort":9161,"ZoneID":2,"LobbyID":3}
            """);
        var list = PatchList.Instance;
        list.Initialize();
        Assert.Equal(("1.2.3.4", 9161, 2, 3), (list.UrlIp, list.UrlPort, list.ZoneID, list.LobbyID));

        // The request must have failed before time is moved on, so that the wait alone decides
        // when the next address is tried.
        ExpectNoList(first);
        // One frame of 16 seconds passes the first wait of 15; the second such frame brings the
        // total to 32, past the 30 after which the player is asked.
        Frame(seconds: 16);
        Frame();
        Assert.Null(Dialog);
        ExpectNoList(second);
        Frame(seconds: 16);
        Frame();
        Assert.Equal("PROMPT: text 10013\nmeadow:9150 [text 10008] [text 10012]", Dialog);

        // A retry begins with the patch list, and there is none any more.
        File.Delete(PatchListFile);
        _dialog.m_dialogBoxGroup1OkBtn!.Clicked.Raise(_dialog.m_dialogBoxGroup1OkBtn);
        // The retry fails at the patch list, so the same prompt is back, still with the last
        // address.
        Assert.Equal("PROMPT: text 10013\nmeadow:9150 [text 10008] [text 10012]", Dialog);
        ExpectError("Patch list file is invalid.");
    }

    /// <summary>
    /// These lists are properly encrypted and fail by their content: an array instead of an object,
    /// an object instead of an array, and a port written as text.
    /// </summary>
    [Theory]
    [InlineData("[]", "Approval config file is invalid.")]
    [InlineData("""{"AddressList":{}}""", "Wrong patch list file format: AddressList!")]
    [InlineData("""{"AddressList":[],"UrlIP":"","UrlPort":"9161","ZoneID":2,"LobbyID":3}""", "PatchList.asset not read")]
    public void A_start_without_a_patch_list_offers_to_try_again(string list, string error)
    {
        WritePatchList(list);

        PatchList.Instance.Initialize();

        ExpectError(error);
        Assert.StartsWith("PROMPT: text 10013", Dialog);
    }

    [Theory]
    [InlineData("", "Patch list file is invalid.")]
    [InlineData("cut off", "PatchList.asset not read")]
    public void A_damaged_patch_list_of_an_update_gives_way_to_the_packaged_one(string installed, string error)
    {
        // The list in LiveFolder is tried before the one in PackageFolder. It is written as it
        // stands, without encryption, so it cannot be read; ZoneID 8 then shows that the packaged
        // list was used.
        File.WriteAllText(Path.Combine(App.LiveFolder, "PatchList.asset"), installed);
        WritePatchList("""{"AddressList":[],"UrlIP":"1.2.3.4","UrlPort":9161,"ZoneID":8,"LobbyID":3}""");

        PatchList.Instance.Initialize();

        ExpectError(error);
        Assert.Equal((8, null), (PatchList.Instance.ZoneID, Dialog));
    }

    [Fact]
    public void Without_a_server_the_game_starts_its_own_and_only_one()
    {
        // Nobody listens on this port, which is what makes the game start a server of its own.
        var port = FreePort();
        var address = $"http://127.0.0.1:{port}/servers?game=1";
        TestPackage.Write(App.PackageFolder);
        var home = Environment.GetEnvironmentVariable("XDG_DATA_HOME");
        // A child process inherits the environment, so this must be set before the start; it keeps
        // the server's data in the test's folder.
        Environment.SetEnvironmentVariable("XDG_DATA_HOME", _folder);
        // An earlier test may have left a process here, so the wait below looks for a different
        // one, not just for any.
        var server = ServerStarter.Process;
        try
        {
            // A whole process has to start. The frames are so short that the game's own 15 s do not run out meanwhile.
            XNRMessageControl.LoadServerList(address);
            // At 0.0002 seconds a frame, it takes 75,000 frames to use up 15 seconds of the game's
            // time.
            Patience.Until(() => ServerStarter.Process != server, () => Frame(seconds: 0.0002f));
            server = ServerStarter.Process;
            var again = ServerStarter.StartFor(address); // a player has lost patience
            Patience.Until(() => XNRMessageControl.GetServerList, () => Frame(seconds: 0.0002f));

            Assert.NotEqual(0, XNRMessageControl.ServerList.LoginPort);
            Assert.True(again.IsCompletedSuccessfully);
            Assert.Same(server, ServerStarter.Process);

            // Another user's has stood before it, and is gone. While this one runs, there can be no second.
            var login = XNRMessageControl.ServerList.LoginPort;
            // Without the package no further server could start, so a list that still arrives must
            // come from the one already running.
            TestPackage.Delete(App.PackageFolder);
            SetHasList(false);
            // A fresh list makes sure that the port compared below comes from the new answer.
            XNRMessageControl.ServerList = new ServerListData();
            XNRMessageControl.LoadServerList(address.Replace($":{port}", $":{port - 1}"));
            Patience.Until(() => XNRMessageControl.GetServerList, () => Frame(seconds: 0.0002f));
            Assert.Equal(login, XNRMessageControl.ServerList.LoginPort);
        }
        finally
        {
            TestPackage.Delete(App.PackageFolder);
            Environment.SetEnvironmentVariable("XDG_DATA_HOME", home);
            server?.Kill();
            // The server has its data home in _folder, which Dispose deletes next, so the process
            // must have ended by then.
            server?.WaitForExit();
        }
    }

    [Fact]
    public void Notices_are_pages_for_this_player()
    {
        var page = MakeRoot("Page");
        page.Tag = "UIWeb";
        page.Active = true;

        var (usual, view) = (OutsideServices.WebView, new Viewer());
        OutsideServices.WebView = view;

        XNRMessageControl.NoticeServer = "https://news.test";
        XNRMessageControl.NeedShowAnnouncement = true;
        XNRMessageControl.ShowAnnouncementLobby(null, null, null);
        // This is put back before the asserts, so that a failing one cannot leave the Viewer to
        // other tests.
        OutsideServices.WebView = usual;
        var shown = view.Address;

        // The fingerprint is the MD5 of "1024" "7" "-1" "1" "-1".
        Assert.StartsWith("https://news.test/lobbylist?ssn=1024&market=", shown);
        // The five numbers in the fingerprint are those of ssn, mrl_ptype, mrl_pusn, mrl_world and
        // mrl_gusn, in this order. The market is left unchecked between the two asserts.
        Assert.EndsWith("&mrl_ptype=7&mrl_pusn=-1&mrl_world=1&mrl_gusn=-1&mrl_deviceId=&mrl_fp=7f00bcc1e9e83c2654dbb3ff4bec75b2", shown);
        Assert.False(XNRMessageControl.NeedShowAnnouncement);
    }

    private void Ask(string answer)
    {
        var asked = Meridel.Game.Instance!.Run(XNRMessageControl.LoadServerListFromURL(Write("list", answer)));
        // Frames this short let the load finish while hardly any of the game's time passes.
        Patience.Until(() => asked.IsDone, () => Frame(seconds: 0.001f));
    }

    private void ExpectNoList(string address)
    {
        Patience.Until(() => HasError, () => Frame(seconds: 0.001f));
        ExpectError($"No server list: {address}?");
    }

    private string Write(string name, string text)
    {
        var file = Path.Combine(_folder, name);
        File.WriteAllText(file, text);
        // _folder is a full path, so on Unix it brings the third slash of the address.
        return "file://" + file;
    }

    // A time of that day in UTC, as a clock on this machine shows it.
    private static string Here(int hour, int minute) =>
        new DateTime(2030, 1, 1, hour, minute, 0, DateTimeKind.Utc).ToLocalTime().ToString("HH:mm");

    // The one before it is free, too.
    private static int FreePort()
    {
        while (true)
        {
            using var peer = new TestPeer();
            try
            {
                // The peer got its port from the system; this tries the port below it, and if that
                // is taken the loop starts over with a new pair. Both listeners close on return,
                // which leaves the two ports free for the caller.
                using var before = new TcpListener(IPAddress.Loopback, peer.Port - 1);
                before.Start();
                return peer.Port;
            }
            catch (SocketException)
            {
                // Somebody has it.
            }
        }
    }

    private static void WritePatchList(string list)
    {
        // The steps are UTF-8, XXTEA, then Base64, and the game must undo them in reverse. The key
        // is plain ASCII, so 16 characters are the 16 bytes that XXTEA takes.
        var encrypted = Xxtea.Encrypt(Encoding.UTF8.GetBytes(list), Encoding.UTF8.GetBytes(Key[..16]));
        File.WriteAllText(PatchListFile, Convert.ToBase64String(encrypted));
    }

    // A game gets its list once and for good; here each test is a start of its own.
    private static void SetHasList(bool hasList) =>
        typeof(XNRMessageControl).GetProperty(nameof(XNRMessageControl.GetServerList))!.SetValue(null, hasList);

    private sealed class Viewer : IWebView
    {
        public string Address { get; private set; } = "";

        public void Show(string address, UiRect? over, Action<int> finished) => Address = address;

        public void Close() { }
    }
}
