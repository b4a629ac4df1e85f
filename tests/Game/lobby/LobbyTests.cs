using System.Text;
using Lua;

namespace Game.Tests;

/// <summary>The scripts of the lobby and a real server: signing in, the player's data, a lost connection.</summary>
public sealed class LobbyTests : TestGame
{
    private const int Done = 0, Unreachable = 1, UnknownAccount = 2; // how signing in can end

    private readonly List<KeyValuePair<string, byte[]>> _others = [.. LuaModules.All];
    private readonly TestServer _server = new();
    private readonly TestClock _clock = new();
    private readonly List<string> _signs; // of trouble, as the player sees them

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
        XNRMessageControl.ServerList = new ServerListData { LoginIp = "127.0.0.1", LoginPort = _server.Server.LoginPort };
    }

    private static string PatchListFile => Path.Combine(App.PackageFolder, "PatchList.asset");

    private static CardData Cards => Client.Instance.CardData;

    public override void Dispose()
    {
        SignOut();
        _server.Dispose();
        _clock.Dispose();

        LuaModules.All.Clear();
        foreach (var (name, text) in _others)
            LuaModules.All[name] = text;

        RunAll();
        Settings.Delete(GameSetting.LOGIN_USER_NAME);
        Settings.Delete("LoginToken");
        Settings.Delete("LoginServer");
        Client.Instance.GlobalId = -1;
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

        Cards.DeleteBaseCardGroupItemData("Deck 2", CardsOf("Deck 2")[0]);
        Cards.AddCardGroupItemData("Deck 2", 101, 1);
        var changed = CardsOf("Deck 2");
        LuaScript.Acquire("Game.Network.Lobby")!.Action("SaveDeck", Cards.GetCardGroup("Deck 2"));
        Until(() => _server.Count("sent 25017") > 0);
        SignOut();

        Assert.Equal(Done, SignIn());
        FetchData();
        Assert.Equal("Player 1", Client.Instance.Name);
        Assert.Equal(changed, CardsOf("Deck 2"));
    }

    [Fact]
    public void An_account_that_the_server_does_not_know_is_kept_until_the_player_begins_anew()
    {
        Settings.Set(GameSetting.LOGIN_USER_NAME, "guest7");
        Settings.Set("LoginToken", "secret");

        Assert.Equal(UnknownAccount, SignIn());
        Assert.Equal("guest7", Settings.Get(GameSetting.LOGIN_USER_NAME, ""));

        LuaScript.Acquire("Game.Data.Session")!.Action("Forget");
        Assert.Equal(Done, SignIn());
        Assert.Equal("guest1", Settings.Get(GameSetting.LOGIN_USER_NAME, ""));
    }

    [Fact]
    public void A_visit_to_another_server_costs_no_account()
    {
        Assert.Equal(Done, SignIn());
        var home = Stored();
        Assert.Equal("", Settings.Get("LoginServer", "")); // as a game has left it that knew no names of servers

        using var friend = new TestServer();
        Assert.Equal(UnknownAccount, SignInAt(friend));
        LuaScript.Acquire("Game.Data.Session")!.Action("Forget");
        Assert.Equal(Done, SignInAt(friend));
        var abroad = Stored();
        Assert.NotEqual(home, abroad);

        Assert.Equal((Done, home), (SignInAt(_server), Stored()));
        friend.Restart();
        Assert.Equal((Done, abroad), (SignInAt(friend), Stored()));
        Assert.Equal((Done, home), (SignInAt(_server), Stored()));
    }

    [Fact]
    public void A_lost_player_is_asked_and_comes_back_to_servers_that_have_moved()
    {
        Assert.Equal(Done, SignIn());
        FetchData();

        _server.Restart();
        Until(() => _signs.Contains("TimeOut"));
        Assert.Equal(["DisplayNetStatus", "TimeOut"], _signs);

        WritePatchList(_server);
        UIPrefabLoad.WaitInitClientData = true;
        LuaScript.Acquire("Game.Network.Lobby")!.Action("Reconnect");
        Until(() => !UIPrefabLoad.WaitInitClientData);

        Assert.Equal(["DisplayNetStatus", "TimeOut", "DisplayNetStatus", "TimeResume"], _signs);
        Assert.Equal("Player 1", Client.Instance.Name);
    }

    [Fact]
    public void A_silent_server_ends_the_attempt_after_ten_seconds()
    {
        using var silent = new TestPeer();
        XNRMessageControl.ServerList.LoginPort = silent.Port;
        var result = BeginSignIn();
        Until(NetworkManager.Instance.IsLoginServerConnected);
        _clock.Elapsed += TimeSpan.FromSeconds(9);
        Frame();
        Assert.Empty(result);

        _clock.Elapsed += TimeSpan.FromSeconds(1);
        Frame();

        Assert.Equal([Unreachable], result);
    }

    private int SignIn()
    {
        var result = BeginSignIn();
        Until(() => result.Count > 0);
        return Assert.Single(result);
    }

    private int SignInAt(TestServer server)
    {
        SignOut();
        WritePatchList(server);
        XNRMessageControl.ServerList.LoginPort = 0;
        return SignIn();
    }

    private static (string Account, string Secret) Stored() =>
        (Settings.Get(GameSetting.LOGIN_USER_NAME, ""), Settings.Get("LoginToken", ""));

    private static void SignOut()
    {
        LuaScript.Acquire("Main")!.Action("Startup"); // forgets the session
        NetworkManager.Instance.DisconnectLobbyServer();
        Frame(2);
    }

    private static List<int> BeginSignIn()
    {
        var result = new List<int>();
        LuaScript.Acquire("Game.Network.Login")!.Action("Begin", new LuaFunction("finished", (context, _) =>
        {
            result.Add(context.GetArgument<int>(0));
            return new(context.Return());
        }));
        return result;
    }

    private void FetchData()
    {
        UIPrefabLoad.WaitInitClientData = true;
        NetworkManager.Instance.SendMsg(MsgClientToLobby.IdRequestClinetData);
        Until(() => !UIPrefabLoad.WaitInitClientData);
    }

    private static int[] CardsOf(string deck) => [.. Cards.GetCardGroup(deck)!.GroupItemList.Select(item => item.BaseCardId)];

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

    private static string ModuleOf(string file) =>
        Path.ChangeExtension(Path.GetRelativePath(ContentFiles.At("lua"), file), null).Replace(Path.DirectorySeparatorChar, '.');

    // Tells where the server is.
    private static void WritePatchList(TestServer server)
    {
        const string Key = "sixteen bytes...";
        var url = $"http://127.0.0.1:{server.Server.WebPort}/servers?game=1";
        var list = $$"""{"AddressList":[{"Url":"{{url}}","Url_1":"{{url}}"}],"market":"","UrlIP":"","UrlPort":1,"ZoneID":1,"LobbyID":1}""";
        PatchList.EncryptKey = Key;
        File.WriteAllText(PatchListFile, Convert.ToBase64String(Xxtea.Encrypt(Encoding.UTF8.GetBytes(list), Encoding.UTF8.GetBytes(Key))));
    }
}
