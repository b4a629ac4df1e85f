/*
 * Follows a player from sign-in to the lobby and checks what the server keeps, refuses and forgets
 * about him. SignIn opens a connection of its own and returns account, secret, ticket and lobby
 * port. Enter spends that ticket on a second connection, which the caller must dispose of. Time
 * passes for the server through _test.Wait, so minutes of silence cost a test nothing. xUnit makes
 * a new instance for each case, and with it a fresh server and folder.
 */
namespace Server.Tests;

public sealed class PlayerTests : IDisposable
{
    private static readonly DeckData OtherDeck =
        new("Deck 2", [.. new[] { 101, 102, 103, 111, 112, 121, 122, 142 }.Select(card => new DeckData.Card(card, 1))]);

    private readonly TestServer _test = new();

    public void Dispose() => _test.Dispose();

    [Fact]
    public async Task A_guest_finds_his_deck_when_he_comes_back()
    {
        var player = await SignIn("", "");
        // The block closes the lobby connection before the restart, so that what is found
        // afterwards can only come from the stored accounts.
        using (var lobby = Enter(player))
        {
            lobby.Send(SaveDeck.Id, new SaveDeck(OtherDeck).Write);
            Assert.Equal(0, ChangeGroupCardResult.Read(lobby.Expect(ChangeGroupCardResult.Id)).Result);
        }

        _test.Restart();
        var again = await SignIn(player.Account, player.Secret);
        Assert.Equal(player.PlayerId, again.PlayerId);

        using var city = Enter(again);
        city.Send(MsgClientToLobby.IdRequestClinetData);
        // One request is answered by a run of messages between a begin and an end: the player, his
        // cards, his decks and the battle settings.
        city.Expect(MsgLobbyToClient.IdInitClientDataBegin);
        Assert.Equal(new InitRoleBaseData("Player 1", 1, 0), InitRoleBaseData.Read(city.Expect(InitRoleBaseData.Id)));
        Assert.Equal(_test.Server.Tables.OpenCards.Length, InitCardData.Read(city.Expect(InitCardData.Id)).Cards.Length);
        var decks = InitCardGroupData.Read(city.Expect(InitCardGroupData.Id)).Decks;
        Assert.Equal(["Deck 1", "Deck 2", "Deck 3"], decks.Select(deck => deck.Name));
        Assert.All(decks, deck => Assert.Equal(8, deck.Cards.Distinct().Count()));
        // Deck 2 is the second of the three, so the saved cards must stand at index 1, while the
        // names and their order stay as they were.
        Assert.Equal(OtherDeck.Cards, decks[1].Cards);
        city.Expect(NotifyCombatDataConfig.Id);
        city.Expect(MsgLobbyToClient.IdInitClientDataEnd);
    }

    [Fact]
    public async Task Only_the_right_secret_signs_in()
    {
        var player = await SignIn("", "");

        // Records compare by value, so this also demands that the refusal gives away no ticket,
        // port or player id.
        Assert.Equal(new SignInResult(1, 0, "", "", "", 0, "", 0), await SignIn(player.Account, player.Secret + "0"));
        Assert.Equal(1, (await SignIn("nobody", player.Secret)).Result);
        // The accounts file must not hold the secret in readable form.
        Assert.DoesNotContain(player.Secret, File.ReadAllText(Path.Combine(_test.Folder, "server", "accounts.json")));
    }

    /// <summary>
    /// After 59 seconds the two tries give 0 and then 1, since the first uses the ticket up. After
    /// 61 seconds both give 1. The refusal leaves the connection open, so both tries can share it.
    /// </summary>
    [Theory]
    [InlineData(59, 0)]
    [InlineData(61, 1)]
    public async Task A_ticket_holds_for_a_minute_and_for_one_use(double seconds, byte result)
    {
        var player = await SignIn("", "");
        _test.Wait(seconds);

        using var lobby = new TestClient(player.Port);
        foreach (var expected in (byte[])[result, 1])
        {
            lobby.Send(EnterLobby.Id, new EnterLobby(player.PlayerId, player.Ticket).Write);
            Assert.Equal(expected, EnterGameResult.Read(lobby.Expect(EnterGameResult.Id)).Result);
        }
    }

    /// <summary>
    /// Each case breaks one rule: the number of cards, their being different, their existence, or
    /// the name of the deck.
    /// </summary>
    [Theory]
    [InlineData("Deck 1", 101, 102, 103, 111, 112, 121, 122)]      // too few
    [InlineData("Deck 1", 101, 102, 103, 111, 112, 121, 122, 122)] // one twice
    [InlineData("Deck 1", 101, 102, 103, 111, 112, 121, 122, 999)] // no such card
    [InlineData("Deck 9", 101, 102, 103, 111, 112, 121, 122, 123)] // no such deck
    public async Task A_deck_that_breaks_the_rules_is_refused(string name, params int[] cards)
    {
        using var lobby = Enter(await SignIn("", ""));

        lobby.Send(SaveDeck.Id, new SaveDeck(new DeckData(name, Array.ConvertAll(cards, card => new DeckData.Card(card, 1)))).Write);

        var answer = ChangeGroupCardResult.Read(lobby.Expect(ChangeGroupCardResult.Id));
        // A refusal carries the deck as the server has it: seven cards sent for Deck 1 bring back
        // its eight. For Deck 9 there is nothing to bring back, so the name returns with no cards.
        Assert.Equal((1, name, name == "Deck 1" ? 8 : 0), (answer.Result, answer.Deck.Name, answer.Deck.Cards.Length));
    }

    [Fact]
    public async Task A_deck_has_one_copy_of_each_card()
    {
        using var lobby = Enter(await SignIn("", ""));

        // The ids are still eight different ones, so only the count of 2 for card 142 can be the
        // reason for the refusal.
        lobby.Send(SaveDeck.Id, new SaveDeck(OtherDeck with { Cards = [.. OtherDeck.Cards[..7], new(142, 2)] }).Write);

        Assert.Equal(1, ChangeGroupCardResult.Read(lobby.Expect(ChangeGroupCardResult.Id)).Result);
    }

    [Fact]
    public async Task Broken_messages_are_dropped()
    {
        var player = await SignIn("", "");
        using var lobby = new TestClient(player.Port);
        lobby.Send(MsgClientToLobby.IdRequestClinetData); // before he is in
        // The ticket is missing from this body. The message must be dropped without using the
        // ticket up, or the complete one after it would fail.
        lobby.Send(EnterLobby.Id, body => body.WriteInt(player.PlayerId));
        lobby.Send(EnterLobby.Id, new EnterLobby(player.PlayerId, player.Ticket).Write);
        Assert.Equal(0, EnterGameResult.Read(lobby.Expect(EnterGameResult.Id)).Result);

        lobby.Send(SaveDeck.Id, body => body.WriteInt(-1));
        lobby.Send(24999);
        // A good message after the bad ones shows that the connection has survived, and its answer
        // that the server is past them, so the count is final.
        lobby.Send(MsgClientToLobby.IdCancelApply);
        Assert.Equal(CombatRefusal.LeftQueue, CanelCombatApply.Read(lobby.Expect(CanelCombatApply.Id)).Reason);
        Assert.Equal(4, _test.Count("dropped"));
    }

    /// <summary>
    /// The newcomer wins: the first connection is told to leave and is closed within 2 seconds, and
    /// the second goes on working.
    /// </summary>
    [Fact]
    public async Task A_player_is_in_the_lobby_once()
    {
        var player = await SignIn("", "");
        using var first = Enter(player);
        using var second = Enter(await SignIn(player.Account, player.Secret));

        first.Expect(MsgLobbyToClient.IdForceLeaveGame);
        _test.Wait(2);
        first.ExpectEnd();

        second.Send(MsgClientToLobby.IdRequestClinetData);
        second.Expect(MsgLobbyToClient.IdInitClientDataBegin);
    }

    [Fact]
    public async Task Who_is_silent_for_too_long_is_dropped()
    {
        using var lobby = Enter(await SignIn("", ""));

        // Two silences of 14 minutes add up to 28, so the connection lasts only if each message
        // starts the time anew. The last silence of 16 minutes is too long, which puts the limit
        // between 14 and 16.
        _test.Wait(14 * 60);
        lobby.Send(MsgClientToLobby.IdClientPing, body => body.WriteUInt(1));
        lobby.Send(MsgClientToLobby.IdCancelApply);
        lobby.Expect(CanelCombatApply.Id);
        _test.Wait(14 * 60);
        lobby.Send(MsgClientToLobby.IdCancelApply);
        lobby.Expect(CanelCombatApply.Id);

        _test.Wait(16 * 60);
        lobby.ExpectEnd();
    }

    private async Task<SignInResult> SignIn(string account, string secret)
    {
        using var login = new TestClient(await _test.LoginPort());
        // The namespace is needed because the plain name before a dot would mean this method and
        // not the message type.
        login.Send(Meridel.SignIn.Id, new SignIn(2, account, secret).Write);
        return SignInResult.Read(login.Expect(SignInResult.Id));
    }

    /// <summary>
    /// Works once per sign-in, since a ticket is used up by the entry. It fails the test at once if
    /// the server refuses.
    /// </summary>
    private static TestClient Enter(SignInResult player)
    {
        var lobby = new TestClient(player.Port);
        lobby.Send(EnterLobby.Id, new EnterLobby(player.PlayerId, player.Ticket).Write);
        Assert.Equal(0, EnterGameResult.Read(lobby.Expect(EnterGameResult.Id)).Result);
        return lobby;
    }
}
