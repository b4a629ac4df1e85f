/*
 * Runs the lobby's Lua scripts against a real server on this machine and checks what signing in
 * leaves in the settings, in the player's folder and on the server. The constructor puts the
 * game's scripts and tables into state that the whole process shares, and Dispose puts the former
 * scripts back. A sign-in starts in BeginSignIn, which hands the login script a callback; Until
 * then moves the clock and the frames on until the callback has stored a result. Which server is
 * found depends on the patch list written last. FetchData has to follow a sign-in before cards or
 * decks are read.
 */
using System.Net.Sockets;
using System.Text;
using Lua;
using Meridel.Server;

namespace Game.Tests;

/// <summary>The scripts of the lobby and a real server: signing in, the player's data, a lost connection.</summary>
public sealed class LobbyTests : TestGame
{
    /// <summary>
    /// SignIn returns the number from the login script unchanged, so these have to equal the
    /// numbers the script uses.
    /// </summary>
    private const int Done = 0, Unreachable = 1, UnknownAccount = 2, FilesHeld = 4, NotSaved = 5; // how signing in can end

    /// <summary>
    /// Field initializers run before any constructor body, so this copy holds the modules as they
    /// were before the game's scripts came in. Dispose refills the table from it.
    /// </summary>
    private readonly List<KeyValuePair<string, byte[]>> _others = [.. LuaModules.All];
    private readonly TestServer _server = new();
    private readonly FileServer _lists = new(); // gives lists of servers that no server would
    /// <summary>
    /// Moved by hand: Until adds a millisecond per step, and the tests of time limits add seconds
    /// without waiting for them.
    /// </summary>
    private readonly TestClock _clock = new();
    private readonly List<string> _signs; // of trouble, as the player sees them

    /// <summary>
    /// The sources and the two tables go in before RunAll, so that the modules run with them.
    /// Startup of the scripts comes after that of the network manager.
    /// </summary>
    public LobbyTests()
    {
        foreach (var file in ContentFiles.Below("lua/game", "*.lua").Append(ContentFiles.At("lua/main.lua")))
            LuaModules.All[ModuleOf(file)] = File.ReadAllBytes(file);

        foreach (var table in (string[])["basecard", "experience"])
            DataTableManager.Instance.LoadTable(table, File.ReadAllBytes(ContentFiles.At($"exceldata/{table}.txt")));

        RunAll();
        NetworkManager.Instance.Startup();
        LuaScript.Acquire("Main")!.Action("Startup");
        _signs = Hear("Game.UI.NetWorkBroken", "DisplayNetStatus", "TimeOut", "TimeResume");
        WritePatchList(_server);
    }

    private static string PatchListFile => Path.Combine(App.PackageFolder, "PatchList.asset");

    /// <summary>
    /// Read from the client at each use and not kept, so a test that signs in twice looks at the
    /// client's present data.
    /// </summary>
    private static CardData Cards => Client.Instance.CardData;

    /// <summary>
    /// The order counts: SignOut needs the game's scripts, so it comes before the old modules
    /// return, and the servers stay up until no request for a list is under way.
    /// </summary>
    public override void Dispose()
    {
        SignOut();
        REC_RecordData.Instance.Refresh?.Stop(); // it would wake up in another test, at a full ten minutes of the day
        Patience.Until(() => !XNRMessageControl.IsAsking, () => Frame()); // else the next test hears that nobody has answered
        _server.Dispose();
        _lists.Dispose();
        _clock.Dispose();

        LuaModules.All.Clear();
        foreach (var (name, text) in _others)
            LuaModules.All[name] = text;

        RunAll();
        // The suffixes stand for three sets of the same settings: LoginToken, LoginToken2 and
        // LoginToken3 go, and likewise for the two other names.
        foreach (var place in (string[])["", "2", "3"])
        {
            foreach (var setting in (string[])[GameSetting.LOGIN_USER_NAME, "LoginToken", "LoginServer"])
                Settings.Delete(setting + place);
        }

        Settings.Delete("HomeServer");
        // One test replaces this wait with one that returns at once.
        StoredFile.Wait = Thread.Sleep;
        Client.Instance.GlobalId = -1;
        Client.Instance.Server = "";
        File.Delete(PatchListFile);
        base.Dispose();
    }

    [Fact]
    public void A_guest_finds_his_cards_and_decks_again()
    {
        Assert.Equal(Done, SignIn());
        FetchData();

        Assert.Equal(("Player 1", 1), (Client.Instance.Name, Client.Instance.Level));
        Assert.Equal(["Deck 1", "Deck 2", "Deck 3"], Cards.CardGroupList.Select(deck => deck.CardGroupName));
        Assert.Equal(TableTool.GetAllBaseCardData().Count, Cards.BaseCardMap.Values.Sum(kind => kind.Count));

        // The swap makes the deck differ from the one a new guest gets, so that the comparison
        // after the second sign-in tells a stored deck from a fresh one.
        Cards.DeleteBaseCardGroupItemData("Deck 2", CardsOf("Deck 2")[0]);
        Cards.AddCardGroupItemData("Deck 2", 101, 1);
        var changed = CardsOf("Deck 2");
        LuaScript.Acquire("Game.Network.Lobby")!.Action("SaveDeck", Cards.GetCardGroup("Deck 2"));
        // Message 25017 is the server's answer to the deck. Signing out before it could cut the
        // connection with the change still on its way.
        Until(() => _server.Count("sent 25017") > 0);
        SignOut();

        Assert.Equal(Done, SignIn());
        FetchData();
        Assert.Equal("Player 1", Client.Instance.Name);
        Assert.Equal(changed, CardsOf("Deck 2"));
    }

    /// <summary>The friend's server may be a copy of that at home, from before the player's time.</summary>
    [Theory]
    [InlineData(true, false, Done)]
    [InlineData(false, false, UnknownAccount)]
    [InlineData(true, true, UnknownAccount)]
    public void A_visit_to_another_server_costs_no_account_and_no_file(bool knowsNames, bool isCopy, int first)
    {
        Assert.Equal(Done, SignIn());
        var home = Stored();
        Assert.Equal(Path.Combine(App.LiveFolder, "1"), home.Folder);
        if (!knowsNames)
        {
            Settings.Delete("LoginServer"); // as older games have left it
            Settings.Delete("HomeServer");
        }

        using var friend = new TestServer(options => isCopy ? CopyOf(options) : options);
        // The first visit succeeds at once only if the settings name the home server and the
        // friend's is no copy of it. In the two other cases the answer is UnknownAccount, and the
        // player has to ask for a guest account.
        Assert.Equal(first, SignInAt(friend));
        if (first == UnknownAccount)
            Assert.Equal(Done, SignIn(LandingType.Guest));

        var abroad = Stored();
        Assert.NotEqual(home.Secret, abroad.Secret);
        Assert.NotEqual(home.Folder, abroad.Folder);

        // The parts of a tuple are evaluated from left to right, so Stored reads the settings
        // after the sign-in has ended. The same holds for the next two checks.
        Assert.Equal((Done, home), (SignInAt(_server), Stored()));
        friend.Restart();
        Assert.Equal((Done, abroad), (SignInAt(friend), Stored()));
        Assert.Equal((Done, home), (SignInAt(_server), Stored()));

        ServerOptions CopyOf(ServerOptions options)
        {
            var accounts = File.ReadAllText(Path.Combine(_server.Folder, "server", "accounts.json"));
            Directory.CreateDirectory(options.Data);
            // Puts words in front of each stored hash, so the copy knows the same accounts but the
            // player's key fits none of them. The search text must match the file's spacing, with
            // one blank after the colon.
            File.WriteAllText(Path.Combine(options.Data, "accounts.json"), accounts.Replace("SecretHash\": \"", "SecretHash\": \"of another "));
            return options;
        }
    }

    [Fact]
    public void Each_user_of_a_machine_signs_in_at_his_own_server()
    {
        var (others, own) = Neighbours();
        using (others)
        using (own)
        {
            Assert.Equal(Done, SignInAt(others));
            // The patch list names the other user's server, yet message 32001 arrives at the one
            // on the next port.
            Assert.Equal((0, 1), (others.Count("got 32001"), own.Count("got 32001")));
        }

        // Two ports side by side may be hard to find.
        static (TestServer, TestServer) Neighbours()
        {
            // The second server needs the very port above the first one's. If that is taken, the
            // first server is given up and the search starts again from a new port.
            while (true)
            {
                var first = new TestServer(options => options with { EndsWithInput = true, User = "somebody else" });
                try
                {
                    return (first, new TestServer(options => options with { Ports = [first.Server.WebPort + 1, 0, 0] }));
                }
                catch (SocketException)
                {
                    first.Dispose();
                }
            }
        }
    }

    [Fact]
    public void Nobody_plays_before_the_key_to_his_new_account_is_on_the_disk()
    {
        // A directory under the name of the temporary file keeps the server from writing its
        // accounts. The same trick blocks the game's settings below.
        var inTheWay = Directory.CreateDirectory(Path.Combine(_server.Folder, "server", "accounts.json.part"));
        Assert.Equal(NotSaved, SignIn());
        inTheWay.Delete();

        var folder = Path.GetDirectoryName(App.LiveFolder)!;
        inTheWay = Directory.CreateDirectory(Path.Combine(folder, "settings.json.part"));
        Assert.Equal(NotSaved, SignIn());
        // A second try must fail too: an account that is known in memory but not on the disk does
        // not let the player in.
        Assert.Equal(NotSaved, SignIn());
        // How many errors the failed attempts have logged is left open, so the loop takes them
        // until none is left.
        while (HasError)
            ExpectError("Settings not saved");

        inTheWay.Delete();
        Assert.Equal(Done, SignIn());

        // The number also shows that the attempts after the first shared one account; a new one
        // for each try would have ended at a higher number.
        Assert.Equal("guest2", Stored().Account); // the one that the server could not store was the first
        Assert.Contains("guest2", File.ReadAllText(Path.Combine(folder, "settings.json")));
    }

    [Fact]
    public void Nobody_plays_without_his_options_while_another_program_holds_them()
    {
        Assert.Equal(Done, SignIn());
        UserPrefsData.SetInt("k", 1);
        SignOut();
        Frame();
        // Writes User.data now, as the test opens the file below and FileMode.Open fails if there
        // is none.
        RecordStore.SaveChanged(isLast: true);

        // Lets the attempts to open the held file follow each other without a pause.
        StoredFile.Wait = _ => { };
        using (File.Open(Path.Combine(Stored().Folder, "User.data"), FileMode.Open, FileAccess.Read, FileShare.None))
            Assert.Equal(FilesHeld, SignIn());

        ExpectError("User.data cannot be opened");
        Assert.Equal(Done, SignIn());
        // The failed sign-in in between has not replaced the file with an empty one.
        Assert.Equal(1, UserPrefsData.GetInt("k"));
    }

    [Fact]
    public void All_decks_that_were_changed_without_a_lobby_are_stored()
    {
        Assert.Equal(Done, SignIn());
        FetchData();
        NetworkManager.Instance.DisconnectLobbyServer();
        string[] decks = ["Deck 2", "Deck 3"];
        foreach (var deck in decks)
        {
            Cards.DeleteBaseCardGroupItemData(deck, CardsOf(deck)[0]);
            Cards.AddCardGroupItemData(deck, 101, 1);
            LuaScript.Acquire("Game.Network.Lobby")!.Action("SaveDeck", Cards.GetCardGroup(deck));
        }

        // The arrays are made here and keep the changed decks, while the later Select calls read
        // the client's decks anew at each check.
        var changed = decks.Select(CardsOf).ToArray();
        // Nothing in this test asks for a new connection. The flag falls and both decks go out
        // only once the game has reconnected by itself.
        UIPrefabLoad.WaitInitClientData = true;
        Until(() => !UIPrefabLoad.WaitInitClientData && _server.Count("sent 25017") >= 2);
        // The data that came with the new connection have not overwritten the changes made without
        // one.
        Assert.Equal(changed, decks.Select(CardsOf));
        SignOut();

        Assert.Equal(Done, SignIn());
        FetchData();
        Assert.Equal(changed, decks.Select(CardsOf));

        // What is not sent yet is nobody else's.
        NetworkManager.Instance.DisconnectLobbyServer();
        LuaScript.Acquire("Game.Network.Lobby")!.Action("SaveDeck", Cards.GetCardGroup("Deck 2"));
        using var friend = new TestServer();
        Assert.Equal(Done, SignInAt(friend));
        FetchData();
        // Gives a deck that was wrongly kept for the next server ten frames to go out before the
        // messages are counted.
        Frame(10);
        Assert.NotEqual(changed[0], CardsOf("Deck 2"));
        Assert.Equal(0, friend.Count("got 20014"));
    }

    [Fact]
    public void A_lost_player_is_asked_and_comes_back_to_servers_that_have_moved()
    {
        Assert.Equal(Done, SignIn());
        FetchData();

        _server.Restart();
        Until(() => _signs.Contains("TimeOut"));
        Assert.Equal(["DisplayNetStatus", "TimeOut"], _signs);

        // The restarted server may listen on other ports, so the list has to be written before
        // Reconnect looks for it.
        WritePatchList(_server);
        UIPrefabLoad.WaitInitClientData = true;
        LuaScript.Acquire("Game.Network.Lobby")!.Action("Reconnect");
        Until(() => !UIPrefabLoad.WaitInitClientData);

        Assert.Equal(["DisplayNetStatus", "TimeOut", "DisplayNetStatus", "TimeResume"], _signs);
        Assert.Equal("Player 1", Client.Instance.Name);
    }

    [Fact]
    public void A_new_account_is_kept_under_the_name_of_the_server_that_gave_it()
    {
        WriteList(_server.Server.LoginPort); // as the last server left it
        // The wait below takes a port other than 0 as the sign that the list has been read, so a
        // list from an earlier attempt has to go first.
        XNRMessageControl.ServerList = new ServerListData();
        var result = BeginSignIn();
        Until(() => XNRMessageControl.ServerList.LoginPort != 0);
        // The list changes in the middle of the attempt: the first had the right port but another
        // name. The account must be kept under the name of the server that answered.
        WritePatchList(_server);
        Until(() => result.Count > 0);

        Assert.Equal((Done, _server.Server.Name), (result[0], Settings.Get("LoginServer", "")));
    }

    [Fact]
    public void Where_nobody_answers_the_player_hears_it_at_once()
    {
        WriteList(loginPort: null);
        var result = BeginSignIn();
        // Uses Patience directly, because the Until of this class would move the clock. The player
        // thus hears of the failure after a tenth of a second and not after the ten seconds of a
        // silent server.
        Patience.Until(() => !XNRMessageControl.IsAsking, () => Frame());
        _clock.Elapsed += TimeSpan.FromMilliseconds(100);
        Frame();

        Assert.Equal([Unreachable], result);
        ExpectError("No server list");
    }

    [Fact]
    public void A_silent_server_ends_the_attempt_after_ten_seconds()
    {
        using var silent = new TestPeer();
        WriteList(silent.Port);
        var result = BeginSignIn();
        Until(NetworkManager.Instance.IsLoginServerConnected);
        // Connecting has already cost a millisecond per step, so nine seconds stay below the limit
        // of ten, and one more second reaches it.
        _clock.Elapsed += TimeSpan.FromSeconds(9);
        Frame();
        Assert.Empty(result);

        _clock.Elapsed += TimeSpan.FromSeconds(1);
        Frame();

        Assert.Equal([Unreachable], result);
    }

    /// <summary>
    /// Runs an attempt to its end. Single also fails if the script has reported more than one
    /// result by then.
    /// </summary>
    private int SignIn(LandingType? way = null)
    {
        var result = BeginSignIn(way);
        Until(() => result.Count > 0);
        return Assert.Single(result);
    }

    /// <summary>
    /// The old session is dropped first, and the list is in place before the new attempt looks for
    /// a server.
    /// </summary>
    private int SignInAt(TestServer server)
    {
        SignOut();
        WritePatchList(server);
        return SignIn();
    }

    private static (string Account, string Secret, string Folder) Stored() =>
        (Settings.Get(GameSetting.LOGIN_USER_NAME, ""), Settings.Get("LoginToken", ""), Utility.GetUserRootPath(isGlobal: false));

    private static void SignOut()
    {
        LuaScript.Acquire("Main")!.Action("Startup"); // forgets the session
        NetworkManager.Instance.DisconnectLobbyServer();
        Frame(2);
    }

    /// <summary>
    /// Returns at once with an empty list, which the callback fills during later frames. A test can
    /// therefore act while the attempt is under way.
    /// </summary>
    private static List<int> BeginSignIn(LandingType? way = null)
    {
        var result = new List<int>();
        var finished = new LuaFunction("finished", (context, _) =>
        {
            result.Add(context.GetArgument<int>(0));
            return new(context.Return());
        });
        LuaScript.Acquire("Game.Network.Login")!.Action("Begin", finished, way);
        return result;
    }

    /// <summary>
    /// Needs a connected lobby. The flag is set before the request goes out, so that the wait can
    /// end only with data that came after it.
    /// </summary>
    private void FetchData()
    {
        UIPrefabLoad.WaitInitClientData = true;
        NetworkManager.Instance.SendMsg(MsgClientToLobby.IdRequestClinetData);
        Until(() => !UIPrefabLoad.WaitInitClientData);
    }

    private static int[] CardsOf(string deck) => [.. Cards.GetCardGroup(deck)!.GroupItemList.Select(item => item.BaseCardId)];

    /// <summary>
    /// At most 10,000 steps of a millisecond each, which is ten seconds on the game's clock however
    /// long the machine takes.
    /// </summary>
    private void Until(Func<bool> isSo) => Patience.Until(isSo, mostSteps: 10_000, step: () =>
    {
        _clock.Elapsed += TimeSpan.FromMilliseconds(1);
        Frame();
    });

    // Runs every module again, as the game does once its data are there.
    private static void RunAll()
    {
        var reload = Meridel.Game.Instance!.Run(LuaScript.LuaReloadAll());
        FramesUntil(() => reload.IsDone);
    }

    /// <summary>
    /// Turns lua/game/network/login.lua into game.network.login: the path below lua, without its
    /// extension, with dots for separators.
    /// </summary>
    private static string ModuleOf(string file) =>
        Path.ChangeExtension(Path.GetRelativePath(ContentFiles.At("lua"), file), null).Replace(Path.DirectorySeparatorChar, '.');

    // Tells where the server is.
    private static void WritePatchList(TestServer server) =>
        WritePatchList($"http://127.0.0.1:{server.Server.WebPort}/servers?game=1");

    // The same with a list of servers that gives another name, or with none.
    private void WriteList(int? loginPort)
    {
        // Without a port no file is stored, so the request for the list finds nothing.
        if (loginPort is not null)
        {
            _lists.Files["servers"] = Encoding.UTF8.GetBytes($$$"""
                {"Code":"0","name":"0123456789abcdef","Msg":"","Url":{"zones":[{"zIsChecking":false,"zServer":"127.0.0.1:{{{loginPort}}}"}]}}
                """);
        }

        WritePatchList($"{_lists.Address}/any/servers?game=1");
    }

    private static void WritePatchList(string url)
    {
        // XXTEA takes a key of 16 bytes. The game has to decrypt with the same one, so it is set
        // together with the file, which holds the encrypted JSON as Base64.
        const string Key = "sixteen bytes...";
        var list = $$"""{"AddressList":[{"Url":"{{url}}","Url_1":"{{url}}"}],"market":"","UrlIP":"","UrlPort":1,"ZoneID":1,"LobbyID":1}""";
        PatchList.EncryptKey = Key;
        File.WriteAllText(PatchListFile, Convert.ToBase64String(Xxtea.Encrypt(Encoding.UTF8.GetBytes(list), Encoding.UTF8.GetBytes(Key))));
    }
}
