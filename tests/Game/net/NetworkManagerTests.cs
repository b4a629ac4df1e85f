/*
 * Drives the one NetworkManager of the process against a TestPeer that plays the login, lobby or
 * room server. Functions put into the script modules note what the manager tells them: connections
 * and messages go to _heard, signs of a late answer to _trouble. A test connects, sends from one
 * side, and lets Until run frames and updates until the expected entries are there. As the manager
 * is shared, Dispose closes its three connections after each test.
 */
using Lua;

namespace Game.Tests;

public sealed class NetworkManagerTests : TestGame
{
    private static readonly NetworkManager Network = NetworkManager.Instance;

    private readonly TestPeer _peer = new();
    private readonly List<string> _heard; // what the network told the scripts
    private readonly List<string> _trouble;

    /// <summary>
    /// Gives the modules that the tests acquire an empty source. TryAdd leaves a module alone that
    /// is already there.
    /// </summary>
    static NetworkManagerTests()
    {
        foreach (var module in (string[])["game.network", "game.ui.data.networkwaitdata", "game.network.protocol.clienttolobby"])
            LuaModules.All.TryAdd(module, []);
    }

    public NetworkManagerTests()
    {
        Network.Startup();
        _heard = Hear("Game.Network",
            "OnConnectLoginServer", "OnConnectLoginServerFailed", "OnDisConnectLoginServer",
            "OnConnectLobbyServer", "OnConnectLobbyServerFailed", "OnDisConnectLobbyServer",
            "OnConnectRoomServer", "OnConnectRoomServerFailed", "OnDisConnectRoomServer");
        _trouble = Hear("Game.UI.NetWorkBroken", "DisplayNetStatus", "TimeOut", "TimeResume");
        // Notes a message as its id and its body in hex, such as "15004 0102". A body of a single
        // byte then makes the handler fail, so a peer should send one only where that is wanted.
        Set("Game.Network", "OnReceiveMessage", arguments =>
        {
            var body = (ByteBuffer)ScriptValue.ToObject(arguments[1], typeof(ByteBuffer))!;
            _heard.Add($"{arguments[0]} {Convert.ToHexString(body.ToArray)}");
            return body.Length == 1 ? throw new InvalidOperationException("no such handler") : LuaValue.Nil;
        });
        // Here 20014 is the one request that waits for an answer; the tests use 20050 for one that
        // does not.
        Set("Game.Network.Protocol.ClientToLobby", "IsNeedReply", arguments => arguments[0].Read<int>() == 20014);
    }

    public override void Dispose()
    {
        Network.DisconnectLoginServer();
        Network.DisconnectLobbyServer();
        Network.DisconnectRoomServer();
        // Lets the manager deal with the closed connections before the next test uses it.
        Network.Update();
        _peer.Dispose();
        base.Dispose();
    }

    [Fact]
    public void Messages_of_any_length_cross_both_ways_in_any_pieces()
    {
        ConnectRoom();
        var body = new byte[60_000];
        // The fixed seed gives the same bytes in each run.
        new Random(1).NextBytes(body);

        _peer.Send(15016, body, write: 1);
        _peer.Send(15004, []);
        Until(() => _heard.Count == 2);

        Assert.Equal(["15016 " + Convert.ToHexString(body), "15004 "], _heard);

        Network.RoomConnection.PacketManager.EncodeData = 2;
        Network.SendMsg(10012, new ByteBuffer(body));
        Frame();
        List<string> received = [];
        Patience.Until(() => received.Count > 0, () => received = _peer.Read());

        // Set back before the check, so that a failure does not leave the shared manager with the
        // other value.
        Network.RoomConnection.PacketManager.EncodeData = 1;
        Assert.Equal(["10012 " + Convert.ToHexString(body)], received);
    }

    [Fact]
    public void What_one_frame_sends_leaves_in_one_write()
    {
        ConnectRoom();

        for (byte i = 0; i < 100; i++)
            Network.SendMsg(10005, new ByteBuffer([i]));

        Frame();
        // Reads just once: after a single frame all hundred messages have to be there.
        Assert.Equal(100, _peer.Read().Count);
    }

    [Fact]
    public void The_last_word_before_hanging_up_arrives()
    {
        ConnectRoom();

        Network.SendMsg(10001);
        // No frame runs in between, so hanging up itself has to send what still waits.
        Network.DisconnectRoomServer();

        Assert.Equal(["10001 "], _peer.Read());
    }

    [Theory]
    [InlineData("0000")]
    [InlineData("0D00 0100 0900 0000 1527 FFFF 00")]
    [InlineData("BC02", 600)]                                                          // announces 700 bytes
    [InlineData("1B00 0100 1700 8000 1527 FFFF 0000 0300 0100 0100 0100 01000000 01")] // begins with the second slice
    [InlineData("0300")]                                                               // and closes
    public void A_hostile_server_costs_its_connection_alone(string bytes, int more = 0)
    {
        // The peer first sends a sound packet: 1000 is its length of 16 bytes, 9C3A the id 15004,
        // and 0102 the body. The bad bytes follow in the same write. One row announces 13 bytes,
        // less than the header of 14; others announce nothing, or more than they bring.
        ConnectRoom();

        _peer.Send("1000 0100 0C00 0000 9C3A FFFF 0000 0102" + bytes + new string('0', 2 * more));
        if (bytes == "0300")
            _peer.Socket.Close();

        Until(() => _heard.Count == 2);
        // Three more frames would bring to light a loss that is told twice.
        Frame(3);
        // Sorted, because the message and the loss may be told in either order.
        Assert.Equal(["15004 0102", "OnDisConnectRoomServer"], _heard.Order());

        ConnectRoom();
    }

    [Fact]
    public void A_script_that_updates_from_within_a_message_gets_none_twice()
    {
        ConnectRoom();
        Set("Game.Network", "OnReceiveMessage", arguments =>
        {
            _heard.Add(arguments[0].ToString());
            // Calls the manager again while it is still handing out messages. The second message
            // may come from this inner call, but the outer one must not repeat it.
            Network.Update();
            return LuaValue.Nil;
        });

        _peer.Send(15001, []);
        _peer.Send(15002, []);
        Until(() => _heard.Count >= 2);
        Frame();

        Assert.Equal(["15001", "15002"], _heard);
    }

    [Fact]
    public void A_script_that_fails_on_a_message_loses_no_other()
    {
        ConnectRoom();

        // The body of one byte makes the handler fail after it has noted the message.
        _peer.Send(15001, [1]);
        _peer.Send(15002, []);
        Until(() => _heard.Count == 2);

        Assert.Equal(["15001 01", "15002 "], _heard);
        ExpectError("Message 15001 failed");
    }

    [Theory]
    [InlineData(15016)]
    [InlineData(25001)] // the end of the lobby's data, and all after it
    public void A_message_costs_no_memory(ushort id)
    {
        const int count = 1000;
        // A real Lua function takes the messages, as the handler of the constructor makes strings
        // and would spoil the measurement.
        LuaModules.All["test.receiver"] = "function OnReceiveMessage(id, body) sum = id + body:ReadInt() end"u8.ToArray();
        LuaScript.Acquire("Game.Network")!.module!["OnReceiveMessage"] = LuaScript.Acquire("test.receiver")!.module!["OnReceiveMessage"];
        var connection = id < 20000 ? Network.RoomConnection : Network.LobbyConnection;
        if (connection == Network.RoomConnection)
            ConnectRoom();
        else
            ConnectLobby();

        var cost = 0L;
        for (var i = 0; i < 3; i++) // the first ones fill the pools
        {
            for (var sent = 0; sent < count; sent++)
                _peer.Send(id, [1, 0, 0, 0]);

            // Waits without an update until the messages have been received, so that a single
            // Update hands them all out and the count covers nothing else on this thread. Only the
            // last round's cost is checked.
            Patience.Until(() => connection.PacketManager.Received == count);
            var before = GC.GetAllocatedBytesForCurrentThread();
            Network.Update();
            cost = GC.GetAllocatedBytesForCurrentThread() - before;
        }

        Assert.Equal(0, cost);
        // Each body holds the number 1, so for 15016 the sum is 15017. This shows that the script
        // did run.
        Assert.Equal(id + 1, LuaScript.Acquire("test.receiver")!.module!["sum"].Read<int>());
    }

    [Fact]
    public void A_failed_attempt_is_told_once()
    {
        // The port is noted before the peer closes, so the attempt goes to a place where nobody
        // listens any more.
        var port = _peer.Port;
        _peer.Dispose();
        Network.ConnectLobbyServer("127.0.0.1", port);
        Assert.True(Network.IsLobbyConnecting);
        Assert.False(Network.IsCanReConnectLobbyServer);
        Until(() => _heard.Count == 1);

        // Ports end at 65,535. Such an address fails with an error in the log, but the scripts
        // hear of it as of any other failure.
        Network.ConnectRoomServer("127.0.0.1", 70_000);
        Until(() => _heard.Count == 2);
        ExpectError("Room=127.0.0.1 ip=127.0.0.1 port:70000");

        Assert.Equal(["OnConnectLobbyServerFailed", "OnConnectRoomServerFailed"], _heard);
        Assert.True(Network.IsCanReConnectLobbyServer);
    }

    [Fact]
    public void The_lobby_takes_the_place_of_the_login_server()
    {
        using var login = new TestPeer();
        Network.ConnectLoginServer("127.0.0.1", login.Port);
        Until(() => Network.IsLoginServerConnected());
        Network.ConnectLobbyServer("127.0.0.1", _peer.Port);
        Until(() => _heard.Count == 3);

        // The login server is left only once the lobby is there.
        Assert.Equal(["OnConnectLoginServer", "OnConnectLobbyServer", "OnDisConnectLoginServer"], _heard);
    }

    [Fact]
    public void A_request_without_an_answer_goes_out_again_on_the_next_connection()
    {
        ConnectLobby();
        _peer.Send(25001, []);
        Until(() => _heard.Contains("25001 "));
        Network.SendMsg(20014, new ByteBuffer([1]));
        Frame();
        Assert.Equal(["20014 01"], _peer.Read());
        // Message 25017 answers the first request, which must not go out again later.
        _peer.Send(25017, []);
        Until(() => _heard.Contains("25017 "));
        Network.SendMsg(20014, new ByteBuffer([2]));
        Frame();
        // The second request has left, but the connection ends before its answer.
        _peer.Socket.Close();
        Until(() => _heard.Contains("OnDisConnectLobbyServer"));

        ConnectLobby();
        _peer.Send(25027, []); // no answer to what the old connection lost
        _peer.Send(25001, []);
        Until(() => _heard.Contains("25001 "));
        Frame();
        // The repeated request goes out after 25001, and the one that was answered stays away. The
        // 25027 before it has not settled anything.
        Assert.Equal(["20014 02"], _peer.Read());

        _peer.Send(25017, []);
        _peer.Send(25001, []);
        // The first 25001 of this connection is still in the list, so the second makes two. Only
        // 20050 arrives afterwards, since the answer has settled the old request.
        Until(() => _heard.Count(call => call == "25001 ") == 2);
        Network.SendMsg(20050);
        Frame();
        Assert.Equal(["20050 "], _peer.Read());
    }

    [Fact]
    public void The_player_sees_that_an_answer_is_late()
    {
        ConnectLobby();

        // Needs no answer, so even three seconds bring no sign.
        Network.SendMsg(20050);
        Wait(3);
        Assert.Empty(_trouble);

        Network.SendMsg(20014);
        // The waits add up from the request on: nothing after 1.9 seconds, the first sign after
        // 2.1, and the time-out by 10.1.
        Wait(1.9f);
        Assert.Empty(_trouble);
        Wait(0.2f);
        Assert.Equal(["DisplayNetStatus"], _trouble);
        Wait(8);
        Assert.Equal(["DisplayNetStatus", "TimeOut"], _trouble);

        _peer.Send(25017, []);
        Until(() => _trouble.Count == 3);
        Assert.Equal("TimeResume", _trouble[2]);
    }

    [Theory]
    [InlineData(14999, false)]
    [InlineData(15000, true)]
    [InlineData(25000, true)]
    [InlineData(32999, false)]
    [InlineData(33000, true)]
    public void Ids_that_servers_use_are_not_sent(ushort id, bool isRefused)
    {
        // The rows lie at the edges of the ranges: 14999 passes and 15000 does not, 32999 passes
        // and 33000 does not.
        Network.SendMsg(id);

        if (isRefused)
            ExpectError($"Send invalid msgId, id={id}");
    }

    [Fact]
    public void Scripts_may_put_the_id_in_front()
    {
        ConnectRoom();

        // The first two bytes are the id, lowest byte first: 0x2715 is 10005. What is left, the 1,
        // is the body.
        Network.Send(new ByteBuffer([0x15, 0x27, 1]));

        Frame();
        Assert.Equal(["10005 01"], _peer.Read());
    }

    [Theory]
    [InlineData("64:ff9b::c0a8:101", "64:ff9b::0A00:0102")]
    [InlineData("64:ff9b::", "64:ff9b::0A00:0102")]
    [InlineData("192.168.1.1", "10.0.1.2")]
    [InlineData("::1", "10.0.1.2")]
    public void An_address_follows_the_network_of_the_login_server(string login, string expected)
    {
        Assert.True(Network.CheckIpv6Connect(login));

        Assert.Equal(expected, Network.HostIp("10.0.1.2"));
    }

    private void ConnectRoom() => Connect(Network.ConnectRoomServer, "OnConnectRoomServer");

    private void ConnectLobby() => Connect(Network.ConnectLobbyServer, "OnConnectLobbyServer");

    private void Connect(Action<string, int> connect, string told)
    {
        // Cleared before, so that an earlier connection cannot end the wait, and again after it,
        // so that tests count from nothing.
        _heard.Clear();
        connect("127.0.0.1", _peer.Port);
        Until(() => _heard.Contains(told));
        _heard.Clear();
    }

    // The game's own time, not that of the machine.
    private static void Wait(float seconds)
    {
        // One frame that lasts for the whole time, not many short ones.
        Frame(seconds: seconds);
        Network.Update();
    }

    /// <summary>
    /// Each step runs a frame and then an update, in which the manager hands its messages to the
    /// scripts.
    /// </summary>
    private static void Until(Func<bool> isSo) => Patience.Until(isSo, mostSteps: 10_000, step: () =>
    {
        Frame();
        Network.Update();
    });

    /// <summary>
    /// Replaces the function in the loaded module. The constructor sets its own handlers again for
    /// each test, so a test may put others in their place.
    /// </summary>
    private static void Set(string module, string function, Func<LuaValue[], LuaValue> answer) =>
        LuaScript.Acquire(module)!.module![function] =
            new LuaFunction(function, (context, _) => new(context.Return(answer(context.Arguments.ToArray()))));
}
