namespace Meridel.Server;

/// <summary>Gives players their data and keeps their decks.</summary>
internal sealed class LobbyServer(PracticeServer server, ServerOptions options, GameTables tables, Accounts accounts, Tickets tickets)
    : GameService(server, options, "lobby", options.Ports[2], mostSilence: TimeSpan.FromMinutes(15)) // who watches a replay says nothing
{
    private const byte Done = 0, Refused = 1;
    private const int ReplayPeriod = 600; // seconds

    private static readonly TimeSpan Farewell = TimeSpan.FromSeconds(1);

    public override void Receive(Peer peer, ushort id, ByteBuffer body)
    {
        if (id == EnterLobby.Id)
        {
            Enter(peer, EnterLobby.Read(body), body);
            return;
        }

        if (peer.Account is not { } account)
            throw new InvalidDataException("not signed in");

        switch (id)
        {
            case MsgClientToLobby.IdRequestClinetData:
                SendData(peer, account);
                break;
            case SaveDeck.Id:
                Save(peer, account, SaveDeck.Read(body), body);
                break;
            case ApplyCombat.Id:
                Refuse(peer, WhyNot(account, ApplyCombat.Read(body), body));
                break;
            case MsgClientToLobby.IdCancelApply:
                Refuse(peer, CombatRefusal.LeftQueue);
                break;
            case MsgClientToLobby.IdClientPing:
                break;
            default:
                throw new InvalidDataException("unknown");
        }
    }

    private void Enter(Peer peer, EnterLobby request, ByteBuffer body)
    {
        Check.End(body);
        var isIn = peer.Account is null && tickets.Redeem(request.PlayerId, request.Ticket);
        if (isIn)
        {
            foreach (var older in Peers.Where(other => other.Account?.Id == request.PlayerId))
                SendAway(older);

            peer.Account = accounts.Find(request.PlayerId);
        }

        peer.Send(EnterGameResult.Id, new EnterGameResult(isIn ? Done : Refused).Write);
    }

    // His game must hear why before it sees the connection end, else it would come back.
    private void SendAway(Peer peer)
    {
        peer.Account = null;
        peer.Send(MsgLobbyToClient.IdForceLeaveGame);
        Host.Timers.After(Farewell, () => peer.Close("signed in elsewhere"));
    }

    private void SendData(Peer peer, Account account)
    {
        var (level, experience) = tables.LevelOf(account.Experience);
        var cards = Array.ConvertAll(tables.OpenCards, card => new InitCardData.Card(card, 1, 1));
        var decks = account.Decks.ConvertAll(Pack);
        var replays = $"http://{WebServer.HostOf(peer.Address, Host.WebPort)}/replays/";

        peer.Send(MsgLobbyToClient.IdInitClientDataBegin);
        peer.Send(InitRoleBaseData.Id, new InitRoleBaseData(account.Name, level, experience).Write);
        peer.Send(InitCardData.Id, new InitCardData(cards).Write);
        peer.Send(InitCardGroupData.Id, new InitCardGroupData([.. decks]).Write);
        peer.Send(NotifyCombatDataConfig.Id, new NotifyCombatDataConfig(replays, ReplayPeriod, 1, 0).Write);
        peer.Send(MsgLobbyToClient.IdInitClientDataEnd);
    }

    private void Save(Peer peer, Account account, SaveDeck request, ByteBuffer body)
    {
        Check.End(body);
        var place = account.Decks.FindIndex(deck => deck.Name == request.Deck.Name);
        var isValid = place >= 0 && tables.IsDeck(Unpack(request.Deck)) && request.Deck.Cards.All(card => card.Count == 1);
        if (isValid)
        {
            account.Decks[place] = new Deck(request.Deck.Name, Unpack(request.Deck));
            accounts.Save();
        }

        var now = place >= 0 ? Pack(account.Decks[place]) : new DeckData(request.Deck.Name, []);
        peer.Send(ChangeGroupCardResult.Id, new ChangeGroupCardResult(isValid ? Done : Refused, now).Write);
    }

    private CombatRefusal WhyNot(Account account, ApplyCombat request, ByteBuffer body)
    {
        Check.End(body);
        return !tables.StageTypes.Contains(request.StageType) ? CombatRefusal.NoSuchStage
            : !account.Decks.Exists(deck => deck.Name == request.Deck) ? CombatRefusal.DeckNotValid
            : CombatRefusal.NoOpponent;
    }

    private static void Refuse(Peer peer, CombatRefusal reason) => peer.Send(CanelCombatApply.Id, new CanelCombatApply(reason).Write);

    private static DeckData Pack(Deck deck) => new(deck.Name, Array.ConvertAll(deck.Cards, card => new DeckData.Card(card, 1)));

    private static int[] Unpack(DeckData deck) => Array.ConvertAll(deck.Cards, card => card.Id);
}
