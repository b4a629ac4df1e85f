/*
 * Checks how the game bears a lobby that answers wrongly, falls silent or hangs up, and a network
 * that changes beneath it. A test sets faults on the server by message number, or hands the game a
 * message or network state of its own, and then looks at the log, the stored account and the
 * panels on the screen. Several end in ReconnectByQuestion, which proves that the player can still
 * get back by answering the question about the lost connection.
 */
namespace Whole.Tests;

public sealed class BrokenLobbyTests : OnlineGame
{
    /// <summary>
    /// The first two answers are cut short and must be refused. The third can be read but holds
    /// nothing, so only the message after it is refused; in all three cases the stored name and
    /// token have to stay as they were.
    /// </summary>
    [Theory]
    [InlineData("", true)]
    [InlineData("00" + "01000000" + "06", true)]
    [InlineData("00" + "01000000" + "00" + "00000000" + "00" + "0000" + "00000000" + "0000", false)] // whole, and empty
    public void A_broken_answer_to_signing_in_costs_no_account(string answer, bool isShort)
    {
        var account = (Settings.Get(GameSetting.LOGIN_USER_NAME, ""), Settings.Get("LoginToken", ""));
        // The server's own answer is held back, so that the one passed to Receive below takes its
        // place.
        Server.Faults.Add("skip@33001");
        Lua("include('Game.Network.Lobby').Reconnect()");
        Until(() => Logged("got 32001").Length > 0, "the request");

        Receive(33001, answer);
        Receive(25027, "");

        if (isShort)
            ExpectError("SignInResult refused");

        ExpectError("EnterGameResult refused");
        Assert.Equal(account, (Settings.Get(GameSetting.LOGIN_USER_NAME, ""), Settings.Get("LoginToken", "")));
        ReconnectByQuestion();
    }

    [Fact]
    public void A_count_beyond_the_message_adds_nothing()
    {
        // The count announces far more entries than follow. The entry that is there must not be
        // kept either: card 101 still counts 1 after the refusal.
        Receive(MsgLobbyToClient.IdInitCardData, "FFFF" + "65000000" + "07000000" + "01");

        ExpectError("InitCardData refused");
        Assert.Equal(1, Client.Instance.CardData.GetBaseCardCount(101));
    }

    [Fact]
    public void A_lobby_that_sends_no_data_is_noticed()
    {
        Server.Faults.Add("silence@25000");

        NetworkManager.Instance.SendMsg(MsgClientToLobby.IdRequestClinetData);
        Run(2.1f);

        Assert.NotNull(Shown("NetWorkBroken/Waiting"));
        ReconnectByQuestion();
    }

    [Fact]
    public void A_search_ends_with_the_connection_that_carried_it()
    {
        Server.Faults.Add("silence@25000");
        NetworkManager.Instance.SendMsg(MsgClientToLobby.IdRequestClinetData);
        Run(0.5f);
        Do("Battle.Fight(Battle.PLAYER, 'Deck 1', {})");

        ReconnectByQuestion();

        Assert.False(Do("return Battle.IsSearching()").ToBoolean());
    }

    /// <summary>As when a laptop changes from cable to wireless: the other side never hears of it.</summary>
    [Fact]
    public void A_connection_whose_own_address_has_gone_is_replaced()
    {
        Run(0.1f);
        try
        {
            // This state lists no addresses at all, so the one that the connection uses is missing
            // from it. The game has to reconnect by itself, without a question.
            NetworkState.Take(new(2, []));
            Until(() => Logged("sent 25001").Length > 0, "the player's data", 5);
        }
        finally
        {
            // The network state is static, so the real one is put back even if the test fails;
            // otherwise later tests would start from the made-up one.
            NetworkState.Take(NetworkState.Look());
        }

        Run(1);
        // A second sign-in would mean that the same loss had been noticed twice.
        Assert.Single(Logged("got 32001"));
    }

    [Fact]
    public void Each_change_of_the_network_asks_once_for_the_lobby_unless_there_is_none_now()
    {
        Run(0.1f);
        // A counter stands in for the reconnecting, so the requests can be counted without a
        // connection being made.
        Lua("G.asked = 0 ScriptOverrides.Set('ApplicationStatus.ReconnentLobbyServer', function() G.asked = G.asked + 1 end)");
        try
        {
            int[] kinds = [2, 1, 0, 0, 2]; // the first is from cable to wireless
            // Kinds 2 and 1 each differ from the one before and ask, which gives 1 and 2. Both 0s
            // mean no network and add nothing, and the return to 2 makes 3. Assert.Equal draws the
            // values one by one, so each state is taken in turn while the counter is still in
            // place.
            Assert.Equal([1, 2, 2, 2, 3], kinds.Select(kind =>
            {
                NetworkState.Take(NetworkState.Look() with { Kind = kind });
                Frame(3);
                return Lua("return G.asked").Read<int>();
            }));
        }
        finally
        {
            Lua("ScriptOverrides.Set('ApplicationStatus.ReconnentLobbyServer', nil)");
            NetworkState.Take(NetworkState.Look());
        }

        ReconnectByQuestion();
    }

    [Theory]
    [InlineData(MsgLobbyToClient.IdInitRoleBaseData)]
    [InlineData(MsgLobbyToClient.IdInitCardData)]
    [InlineData(MsgLobbyToClient.IdInitCardGroupData)]
    public void Data_that_lack_a_part_change_no_open_panel_and_open_none(int part)
    {
        Click("CityPanelBottom/Cards");
        Server.Faults.Add($"skip@{part}");
        NetworkManager.Instance.SendMsg(MsgClientToLobby.IdRequestClinetData);
        Until(() => Logged("sent 25001").Length == 1, "the other parts");
        Click("CardPanel/Tabs/Deck2");
        // The open panel still works on the deck that was loaded before the incomplete answer.
        Assert.Equal(8, Client.Instance.CardData.CardGroupList[1].GroupItemList.Count);

        Lua("include('Game.Data.Session').Close()");
        Until(() => HeadlessGame.IsIn(SceneType.Login), "the login screen");
        // The first fault has been used up by now, so the same part is held back again for the new
        // sign-in.
        Server.Faults.Add($"skip@{part}");
        Click("LoginLobby/Play");
        Click("CityPanelBottom/Cards");
        Assert.Null(Shown("CardPanel"));

        Click("NetWorkBroken/Question/OK");
        Click("CityPanelBottom/Cards");
        Assert.NotNull(Shown("CardPanel"));
        Pointer.Tap(Key.Escape);
    }

    [Fact]
    public void A_lobby_that_lets_in_and_hangs_up_is_tried_once_before_the_player_is_asked()
    {
        Server.Faults.Add("drop@25000*");

        NetworkManager.Instance.SendMsg(MsgClientToLobby.IdRequestClinetData);
        Run(20);

        Assert.Single(Logged("got 32001"));
        Pointer.Tap(Key.Escape);
        Assert.Null(Shown("QuitGame")); // it would ask over this question

        Server.Faults.Clear();
        ReconnectByQuestion();
        // That the same key now opens the panel shows that it was the question which held it back
        // before.
        Pointer.Tap(Key.Escape);
        Click("QuitGame/No");
    }

    [Fact]
    public void Who_has_signed_out_is_not_asked_about_the_connection()
    {
        Server.Faults.Add("silence@33001*");
        Lua("include('Game.Network.Lobby').Reconnect()");
        Run(1);
        Assert.NotNull(Shown("NetWorkBroken/Waiting"));

        Lua("include('Game.Data.Session').Close()");
        Until(() => HeadlessGame.IsIn(SceneType.Login), "the login screen");
        Assert.Null(Shown("NetWorkBroken/Waiting"));
        Run(12); // longer than an attempt may take

        Assert.Null(Shown("NetWorkBroken/Question"));
    }

    private void ReconnectByQuestion()
    {
        // Nothing may have been asked for yet; otherwise the wait below could be met by an older
        // request and would not prove that the click had reconnected.
        Assert.Empty(Logged("sent 25001"));
        Click("NetWorkBroken/Question/OK");
        Until(() => Logged("sent 25001").Length > 0, "the player's data", 5);
        Frame(2);
        Assert.Null(Shown("NetWorkBroken/Waiting"));
    }
}
