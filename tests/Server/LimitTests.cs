/*
 * Holds a server to its limits: bursts of messages, clients that never read, more connections than
 * places, strangers, oversized packets, borrowed tickets and a disk that fails. Game traffic moves
 * on only when a test pumps, settles or waits, so the order of sends and waits decides what the
 * server has seen. Guest gives a signed-in player and Fight takes one or two of them into a
 * battle. Results are read from the answers and from the server's log, which Count searches by how
 * a line begins.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Meridel.Server.Scripted;

namespace Server.Tests;

/// <summary>What one client may cost the others, and a disk that fails.</summary>
public sealed class LimitTests : SteppedServer
{
    /// <summary>
    /// Eight different cards, one copy each, so the deck keeps the rules and a refusal must have
    /// another cause.
    /// </summary>
    private static readonly DeckData OtherDeck =
        new("Deck 1", [.. new[] { 101, 102, 103, 111, 112, 121, 122, 142 }.Select(card => new DeckData.Card(card, 1))]);

    [Fact]
    public void A_burst_of_one_player_does_not_hold_up_another()
    {
        var (greedy, honest) = (Guest(), Guest());
        var ping = ScriptedLink.Packets(MsgClientToLobby.IdClientPing, body => body.WriteUInt(1));

        // All pings go out in one write, so they wait at the server together before the other
        // player's message comes.
        greedy.Lobby.Socket.Send([.. Enumerable.Repeat(ping, 2000).SelectMany(bytes => bytes)]);
        honest.Lobby.Send(MsgClientToLobby.IdCancelApply);

        // The log up to the honest player's answer shows how long he waited: at most 16 of the
        // 2,000 pings may come before it. If that answer were never logged, TakeWhile would run to
        // the end, count all 2,000 and fail the range.
        var before = Server.Log.Entries.TakeWhile(entry => entry.What != "sent 25088");
        Assert.InRange(before.Count(entry => entry.What == "got 20050"), 0, 16);
        Assert.Equal(2000, Count("got 20050"));
    }

    [Fact]
    public void Who_takes_no_answers_is_not_listened_to()
    {
        var deaf = Guest();
        var request = ScriptedLink.Packets(MsgClientToLobby.IdRequestClinetData);
        var requests = Enumerable.Repeat(request, 1000).SelectMany(bytes => bytes).ToArray();
        // A blocking Send would hang once the buffers are full, because the server reads only when
        // this same thread calls Pump.
        deaf.Lobby.Socket.Blocking = false;

        // The system's buffers fill in both directions, and then he can send no more.
        var rounds = 0;
        // A short or failed send ends the loop, and the limit of 10,000 rounds ends it if the
        // server goes on reading. The range below therefore demands both: at least one whole batch
        // got through, and the sending did get stuck.
        for (; deaf.Lobby.Socket.Send(requests, SocketFlags.None, out _) == requests.Length && rounds < 10_000; rounds++)
            Server.Pump();

        Assert.InRange(rounds, 1, 9_999);
        // The server stops reading from him but does not close the connection.
        Assert.Equal(0, Count("closed"));
    }

    [Fact]
    public void A_full_server_makes_room_at_the_cost_of_strangers_from_the_most_crowded_address()
    {
        Restart(options => options with { Connections = 20 });
        var player = Guest();
        // The IPv6 loopback counts as another address than the one the crowd comes from. Without
        // IPv6 this socket stays unconnected, and the check on it below passes at once.
        using var far = new Socket(AddressFamily.InterNetworkV6, SocketType.Stream, ProtocolType.Tcp);
        if (Socket.OSSupportsIPv6)
            far.Connect(IPAddress.IPv6Loopback, Server.LobbyPort);

        Wait(1);
        var idle = Enumerable.Range(0, 100).Select(_ => ScriptedLink.Connect(Server.LoginPort)).ToList();
        Wait(0);
        // 100 idle links came for 20 places, so most must be lost again, but the server must not
        // throw out everybody either.
        Assert.InRange(Count("connected") - Count("lost"), 1, 20);

        using var newcomer = new ScriptedLink(Server.LoginPort, () => Wait(0.05));
        newcomer.Send(SignIn.Id, new SignIn(2, "", "").Write);

        Assert.Equal(0, newcomer.Take(SignInResult.Id, SignInResult.Read).Result);
        // Poll reports a socket as readable when data or a close has arrived, so false means that
        // the server has left this lone stranger alone.
        Assert.False(far.Connected && far.Poll(0, SelectMode.SelectRead));
        player.Lobby.Send(MsgClientToLobby.IdCancelApply);
        player.Lobby.Take(CanelCombatApply.Id);
        idle.ForEach(socket => socket.Dispose());
    }

    /// <summary>
    /// The visitors number 60, or 63 in the case of 7 times 9, for 40 places. Each player holds a
    /// lobby and a battle connection: 4 players have 8, against 9 from each crowded address in that
    /// case, and 12 players have 24 of the 40.
    /// </summary>
    [Theory]
    [InlineData(4, 1, 60)]
    [InlineData(4, 60, 1)]
    [InlineData(4, 20, 3)]
    [InlineData(4, 7, 9)] // about as many as the players have
    [InlineData(12, 60, 1)] // more than half of the connections are theirs
    [InlineData(4, 60, 1, true)]
    public void Players_behind_one_address_stay_whoever_fills_the_server(int count, int addresses, int fromEach, bool areSignedIn = false)
    {
        Restart(options => options with { Connections = 40 });
        var players = Enumerable.Range(0, count).Select(_ => Guest()).ToArray();
        foreach (var pair in players.Chunk(2))
            Fight(pair);

        var crowd = new List<IDisposable>();
        for (var i = 0; i < addresses * fromEach; i++)
        {
            var from = new IPAddress([127, 0, 1, (byte)(1 + i % addresses)]);
            crowd.Add(areSignedIn
                ? new ScriptedPlayer(Server.LoginPort, () => Wait(0.05), from: from)
                : ScriptedLink.Connect(Server.LobbyPort, from));
            Wait(0.25);
            // Eight visitors take at least 2 seconds, so the players speak up that often and are
            // not lost for their silence.
            if (i % 8 == 0)
                Array.ForEach(players, player => player.KeepAlive());
        }

        using var newcomer = new ScriptedPlayer(Server.LoginPort, () => Wait(0.05));

        // 60 visitors alone are 20 more than the places, hence the lower end.
        Assert.InRange(Count("closed: the server is full"), 20, 60);
        Assert.All(players, player => Assert.Equal((true, true), (IsConnected(player.Lobby), IsConnected(player.Battle))));
        crowd.ForEach(visitor => visitor.Dispose());

        static bool IsConnected(ScriptedLink link)
        {
            // Receive comes first, so that a close which has already arrived is seen by IsClosed.
            link.Receive();
            return !link.IsClosed;
        }
    }

    /// <summary>
    /// The guesses come at 0 and 8 seconds and the end is due by 16. If a message gave him new
    /// time, only 8 seconds would have passed since the last one.
    /// </summary>
    [Fact]
    public void Talk_does_not_keep_a_stranger_in()
    {
        using var stranger = new ScriptedLink(Server.LobbyPort, Server.Settle);

        for (var i = 0; i < 2; i++)
        {
            stranger.Send(EnterLobby.Id, new EnterLobby(1, "guess").Write);
            Wait(8);
        }

        stranger.AwaitEnd();
    }

    [Fact]
    public void A_packet_beyond_512_bytes_ends_the_connection_and_a_long_text_is_dropped()
    {
        var player = Guest();

        player.Lobby.Send(SaveDeck.Id, new SaveDeck(OtherDeck with { Name = new string('x', 65) }).Write);
        player.Apply(AgainstComputer, deck: new string('x', 65));
        // The length fields are written by hand, low byte first: 0x01, 0x02 is 0x0201 = 513, and
        // 0xFD, 0x01 is 0x01FD = 509. The 499 extra bytes bring the packet to 513, one beyond the
        // limit, and the raw socket sends it as it is.
        byte[] packet = [.. ScriptedLink.Packets(MsgClientToLobby.IdCancelApply), .. new byte[499]];
        (packet[0], packet[1], packet[4], packet[5]) = (0x01, 0x02, 0xFD, 0x01); // 513 and 509
        player.Lobby.Socket.Send(packet);

        player.Lobby.AwaitEnd();
        Assert.Empty(player.Lobby.Inbox);
        // The two long texts are the dropped ones. The oversized packet ends the connection
        // instead and adds nothing to this count.
        Assert.Equal(2, Count("dropped"));
    }

    [Fact]
    public void A_ticket_lets_in_nobody_but_its_owner()
    {
        var victim = Guest();
        using var login = new ScriptedLink(Server.LoginPort, Server.Settle);
        login.Send(SignIn.Id, new SignIn(2, "", "").Write);
        var own = login.Take(SignInResult.Id, SignInResult.Read);

        using var lobby = new ScriptedLink(Server.LobbyPort, Server.Settle);
        // The ticket is genuine but belongs to the second guest, while the id is the victim's.
        lobby.Send(EnterLobby.Id, new EnterLobby(victim.Account.PlayerId, own.Ticket).Write);

        Assert.Equal("01", lobby.Take(EnterGameResult.Id));
        // A second entry would have told the victim to leave, so his empty inbox shows that the
        // attempt did not touch him.
        Assert.Empty(victim.Lobby.Ids());
    }

    [Fact]
    public void What_cannot_be_stored_is_refused_and_taken_back_but_experience_is_tried_again()
    {
        var player = Guest();
        Fight(player);
        // A folder that stands where the accounts are first written makes each attempt to store
        // them fail, until it is deleted.
        var obstacle = Directory.CreateDirectory(Path.Combine(Data, "accounts.json.part"));

        player.Battle.Send(MsgClientToRoom.IdGiveUpCombat);
        player.Lobby.Send(SaveDeck.Id, new SaveDeck(OtherDeck).Write);
        var answer = player.Lobby.Take(ChangeGroupCardResult.Id, ChangeGroupCardResult.Read);
        // The decks are asked for again to show that the server's memory, and not just the
        // refusal, has gone back to the old cards.
        player.Lobby.Send(MsgClientToLobby.IdRequestClinetData);
        using var login = new ScriptedLink(Server.LoginPort, Server.Settle);
        login.Send(SignIn.Id, new SignIn(2, "", "").Write);

        Assert.Equal(1, answer.Result);
        Assert.NotEqual(OtherDeck.Cards, answer.Deck.Cards);
        Assert.Equal(answer.Deck.Cards, player.Lobby.Take(InitCardGroupData.Id, InitCardGroupData.Read).Decks[0].Cards);
        Assert.Equal(2, login.Take(SignInResult.Id, SignInResult.Read).Result); // not now: the disk is not full
        // The result of the battle is held back until the experience is stored, and comes after
        // the obstacle is gone.
        Assert.DoesNotContain(StageEnd.Id, player.Lobby.Ids());

        obstacle.Delete();
        Wait(5);
        Assert.Equal(10, player.Lobby.Take(StageEnd.Id, StageEnd.Read).Experience);
        var stored = File.ReadAllText(Path.Combine(Data, "accounts.json"));
        Assert.Contains("\"Experience\": 10", stored);
        // The refused sign-in must leave no account behind, even though a later store succeeds.
        Assert.DoesNotContain("guest2", stored);
    }

    [Fact]
    public void A_server_keeps_its_name_when_an_older_one_has_written_the_accounts()
    {
        var name = Server.Name;
        Guest();
        Guest();

        // Restart disposes of the old server before it calls this function, so the file is edited
        // while no server is using it.
        Restart(options =>
        {
            var file = Path.Combine(Data, "accounts.json");
            File.WriteAllText(file, File.ReadAllText(file).Replace($"\"Server\": \"{name}\",", ""));
            return options;
        });

        Assert.Equal(name, Server.Name);
    }

    /// <summary>
    /// The targets hold a null character, a step out of the folder, and a line break with an escape
    /// sequence. The list of replays is answered with 200 although no battle has been fought.
    /// </summary>
    [Theory]
    [InlineData("GET /replays/%00 HTTP/1.1", "404")]
    [InlineData("GET /replays/../accounts.json HTTP/1.1", "404")]
    [InlineData("GET /replays/filelist_1.assets HTTP/1.1", "200")]
    [InlineData("GET /x%0a12:00%20forged%1b[2J HTTP/1.1", "404")]
    [InlineData("POST /bug HTTP/1.1", "200")]
    public async Task Every_request_is_answered_and_leaves_short_plain_lines(string line, string status)
    {
        Guest();
        using var socket = ScriptedLink.Connect(Server.WebPort);
        Wait(0);

        // The body is as long as announced and consists of line breaks alone, which would tear the
        // log apart if they were written as they come.
        await socket.SendAsync(Encoding.ASCII.GetBytes($"{line}\r\nContent-Length: 500000\r\n\r\n{new string('\n', 500_000)}"));
        using var answer = new StreamReader(new NetworkStream(socket));

        // The second word of the status line is the code: "HTTP/1.1 404 ..." gives "404".
        Assert.Equal(status, (await answer.ReadToEndAsync()).Split(' ')[1]);
        Assert.All(Server.Log.Entries, entry => Assert.True(entry.What.Length <= 1000 && !entry.What.Any(char.IsControl)));
    }
}
