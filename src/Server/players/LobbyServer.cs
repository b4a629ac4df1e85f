/*
 * Serves signed-in players outside their battles. Enter trades a ticket for a place in _present,
 * and from then on Receive finds the player's account for each message and hands both to the
 * method for it. Results come back through the events of Battles, which may concern somebody who
 * is away, so those handlers look him up in _present first. Changes go into Accounts at once, but
 * a deck is confirmed, and the end of a battle told, only after a write has succeeded.
 */
namespace Meridel.Server;

/// <summary>Gives players their data, keeps their decks, and leads them to their battles.</summary>
internal sealed partial class LobbyServer : GameService
{
    private const byte Done = 0, Refused = 1;
    private const int ReplayPeriod = 600; // seconds

    private static readonly TimeSpan Farewell = TimeSpan.FromSeconds(1);
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(15); // who watches a replay says nothing

    private readonly Accounts _accounts;
    private readonly Tickets _tickets;
    private readonly Battles _battles;
    private readonly Uploads _uploads;
    /// <summary>
    /// A player stands here just as long as his peer's Player is set: Enter sets both and SignOut
    /// clears both. Queue relies on it when it sends to those who wait without asking whether they
    /// are here.
    /// </summary>
    private readonly Dictionary<int, Peer> _present = []; // by player

    public LobbyServer(PracticeServer server, Accounts accounts, Tickets tickets, Battles battles, ReplayShelf replays)
        : base(server, Service.Lobby)
    {
        _accounts = accounts;
        _tickets = tickets;
        _battles = battles;
        _uploads = new Uploads(replays);
        battles.CalledOff += OnCalledOff;
        battles.Ended += Reward;
    }

    public bool Has(int player) => _present.ContainsKey(player);

    public override void Receive(Peer peer, ushort id, ByteBuffer body)
    {
        if (id == EnterLobby.Id)
        {
            Enter(peer, Check.Read(body, EnterLobby.Read));
            return;
        }

        Check.That(peer.Player is not null, "not signed in");
        // This record is a snapshot. Put replaces it in Accounts, so whatever runs after a Put or
        // a write must find the account again.
        var account = _accounts.Find(peer.Player.Value)!;
        switch (id)
        {
            case MsgClientToLobby.IdRequestClinetData:
                Check.End(body);
                SendData(peer, account);
                LeadBack(peer, account);
                break;
            case GameVersion.Id:
                var version = Check.Read(body, GameVersion.Read).Fingerprint;
                Check.Text(version);
                // Apply copies it into the Entrant, so a version that comes later does not change
                // a place in the queue or a seat already taken.
                peer.Version = version;
                break;
            case SaveDeck.Id:
                Save(peer, account, Check.Read(body, SaveDeck.Read).Deck);
                break;
            case ApplyCombat.Id:
                Apply(peer, account, Check.Read(body, ApplyCombat.Read));
                break;
            case MsgClientToLobby.IdCancelApply:
                Check.End(body);
                Cancel(peer, account);
                break;
            case StageEndSeen.Id:
                // The room is compared with that of the unseen end, so a late answer about an
                // earlier battle does not erase a newer result.
                ForgetEnd(account, Check.Read(body, StageEndSeen.Read).Room);
                break;
            case ReplaySlice.Id:
                _uploads.Take(peer, Check.Read(body, ReplaySlice.Read));
                break;
            case MsgClientToLobby.IdClientPing:
                Check.Read(body, ping => ping.ReadUInt());
                break;
            default:
                throw new InvalidDataException("unknown");
        }
    }

    public override void OnLost(Peer peer) => SignOut(peer);

    private void Enter(Peer peer, EnterLobby request)
    {
        Check.Secret(request.Ticket);
        var player = request.PlayerId;
        // The order counts: a connection that is already signed in is refused before its ticket is
        // redeemed.
        var isIn = peer.Player is null && _tickets.Redeem(player, request.Ticket) && _accounts.Find(player) is not null;
        if (isIn)
        {
            if (_present.TryGetValue(player, out var older))
                SendAway(older);

            _present[player] = peer;
            peer.Player = player;
            peer.Trust(Patience);
        }

        peer.Send(EnterGameResult.Id, new EnterGameResult(isIn ? Done : Refused).Write);
        // TellEnd looks for the peer in _present, so this works only after the entry above is
        // made.
        if (isIn && _accounts.Find(player)!.UnseenEnd is not null)
            TellEnd(player);
    }

    // His game must hear why before it sees the connection end, else it would come back.
    private void SendAway(Peer peer)
    {
        // This comes before Enter puts the new connection into _present, as it removes the entry
        // by player, whichever peer stands there.
        SignOut(peer);
        peer.Send(MsgLobbyToClient.IdForceLeaveGame);
        Host.Timers.After(Farewell, () => peer.Close("signed in elsewhere"));
    }

    private void SignOut(Peer peer)
    {
        // After SendAway the player is null here, so when the old connection is lost later, the
        // newer one keeps its entry and its place in the queue.
        if (peer.Player is not { } player)
            return;

        peer.Player = null;
        _present.Remove(player);
        _uploads.Forget(peer);
        // Only the wish for a battle goes. A seat in an open battle stays, and LeadBack finds it
        // when he returns.
        LeaveQueue(player);
    }

    private void SendData(Peer peer, Account account)
    {
        var (level, experience) = Host.Tables.LevelOf(account.Experience);
        // Everybody has each open card once, so an account stores no cards of its own, and Save
        // refuses any other count.
        var cards = Array.ConvertAll(Host.Tables.OpenCards, card => new InitCardData.Card(card, Count: 1, Tech: 1));
        var replays = $"http://{WebServer.HostOf(peer.Address, Host.WebPort)}/replays/";
        var config = new NotifyCombatDataConfig(replays, ReplayPeriod, ReplayShelf.MainVersion, ReplayShelf.SubVersion);

        peer.Send(MsgLobbyToClient.IdInitClientDataBegin);
        peer.Send(InitRoleBaseData.Id, new InitRoleBaseData(account.Name, level, experience).Write);
        peer.Send(InitCardData.Id, new InitCardData(cards).Write);
        peer.Send(InitCardGroupData.Id, new InitCardGroupData(Array.ConvertAll(account.Decks, Pack)).Write);
        peer.Send(NotifyCombatDataConfig.Id, config.Write);
        peer.Send(MsgLobbyToClient.IdInitClientDataEnd);
    }

    private void Save(Peer peer, Account account, DeckData request)
    {
        Check.Text(request.Name);
        var deck = new Deck(request.Name, Array.ConvertAll(request.Cards, card => card.Id));
        // The name is the key: a deck can get other cards, but a new name finds nothing and is
        // refused.
        var old = Array.Find(account.Decks, other => other.Name == deck.Name);
        if (old is null || !Host.Tables.IsDeck(deck.Cards) || request.Cards.Any(card => card.Count != 1))
        {
            peer.Note("refused: no valid deck");
            AnswerDeck(peer, Refused, old ?? deck with { Cards = [] });
            return;
        }

        // The new deck must be in the account before Save, for a write takes the accounts as they
        // are when it begins.
        Replace(account.Id, old, deck);
        peer.IsHeld = true;
        _accounts.Save(isStored =>
        {
            peer.IsHeld = false;
            // The write failed, so memory goes back to the old deck, which the answer then shows
            // to the game.
            if (!isStored)
                Replace(account.Id, deck, old);

            AnswerDeck(peer, isStored ? Done : Refused, isStored ? deck : old);
        });
    }

    private void Replace(int player, Deck old, Deck deck)
    {
        // Found anew, since a reward may have come during the write. Were 30 added to 100
        // meanwhile, putting back the earlier record would make it 100 again.
        var account = _accounts.Find(player)!;
        // Deck is a record, but its Cards compare by reference, so only the very deck that was
        // found or put here matches, not one with equal cards in another array.
        var decks = Array.ConvertAll(account.Decks, other => other == old ? deck : other);
        _accounts.Put(account with { Decks = decks, IsBlank = false });
    }

    private static void AnswerDeck(Peer peer, byte result, Deck deck) =>
        peer.Send(ChangeGroupCardResult.Id, new ChangeGroupCardResult(result, Pack(deck)).Write);

    private static DeckData Pack(Deck deck) => new(deck.Name, Array.ConvertAll(deck.Cards, card => new DeckData.Card(card, 1)));
}
