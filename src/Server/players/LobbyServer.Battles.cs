namespace Meridel.Server;

// From the wish for a battle to its reward.
internal sealed partial class LobbyServer
{
    // The second to ask for a type of stage meets the first, so one at most waits for each. Both games simulate the whole
    // battle, so two of different versions would see two battles.
    private readonly Dictionary<(int StageType, string Version), (Stage Stage, Entrant Entrant)> _queue = [];

    private void Apply(Peer peer, Account account, ApplyCombat request)
    {
        Check.Text(request.Deck);
        Check.Text(request.Country);
        var seat = _battles.SeatOf(account.Id);
        if (seat is { HasLeft: false } || _queue.Values.Any(waiting => waiting.Entrant.Id == account.Id))
            return; // he has asked twice

        var (level, _) = Host.Tables.LevelOf(account.Experience);
        if (Host.Tables.FindStage(request.StageType, request.StageId, level) is not { } stage)
        {
            Refuse(peer, CombatRefusal.NoSuchStage);
            return;
        }

        if (Array.Find(account.Decks, deck => deck.Name == request.Deck) is not { } deck)
        {
            Refuse(peer, CombatRefusal.DeckNotValid);
            return;
        }

        _accounts.Put(account with { IsBlank = false, UnseenEnd = null });

        // Who asks for a new battle will not come back to his last one. Its reward changes the account, so this comes second.
        seat?.Battle.GiveUp(seat);

        var entrant = new Entrant(account.Id, account.Name, request.Country, deck.Cards) { Version = peer.Version };
        if (stage.IsAgainstComputer)
            Invite(_battles.Open(stage, entrant, null));
        else if (_queue.Remove((stage.Type, peer.Version), out var first))
            Invite(_battles.Open(first.Stage, first.Entrant, entrant));
        else
            Queue(stage, entrant);
    }

    // Who waits for a friend with another version learns why they don't meet. He stays, for others may come. Where two wait
    // they know it already.
    private void Queue(Stage stage, Entrant entrant)
    {
        int[] others = [.. _queue.Where(place => place.Key.StageType == stage.Type).Select(place => place.Value.Entrant.Id).Take(2)];
        _queue[(stage.Type, entrant.Version)] = (stage, entrant);
        if (others.Length > 0)
            _present[entrant.Id].Send(GameVersion.OtherId);

        if (others is [var other])
            _present[other].Send(GameVersion.OtherId);
    }

    // Once the battle is loading it is too late, and there is no answer.
    private void Cancel(Peer peer, Account account)
    {
        if (_battles.SeatOf(account.Id) is not { HasLeft: false } seat)
        {
            LeaveQueue(account.Id);
            Refuse(peer, CombatRefusal.LeftQueue);
        }
        else if (seat.Battle.Phase == RoomStatus.Connecting)
        {
            seat.Battle.GiveUp(seat);
        }
    }

    private void LeaveQueue(int player)
    {
        foreach (var (place, waiting) in _queue)
        {
            if (waiting.Entrant.Id == player)
                _queue.Remove(place);
        }
    }

    private void Invite(Battle battle)
    {
        foreach (var seat in battle.Humans)
        {
            if (_present.TryGetValue(seat.Entrant.Id, out var peer))
                ShowWay(peer, MsgLobbyToClient.IdEnterRoom, seat);
        }
    }

    // He is in the city while his battle runs: his game has been started anew. Nobody comes back to the tutorial.
    private void LeadBack(Peer peer, Account account)
    {
        if (_battles.SeatOf(account.Id) is not { } seat)
            return;

        if (seat.Battle.Stage.IsTutorial)
        {
            seat.Battle.GiveUp(seat);
            ForgetEnd(_accounts.Find(account.Id)!, seat.Battle.Number); // his connection to it may still stand
            return;
        }

        // He has installed an update meanwhile.
        if (seat.Battle.IsForTwo && seat.Entrant.Version != peer.Version)
        {
            peer.Send(GameVersion.OtherId);
            seat.Battle.GiveUp(seat);
            return;
        }

        seat.Battle.AwaitReturn(seat);
        ShowWay(peer, MsgLobbyToClient.IdReApplyCombat, seat);
    }

    private void ShowWay(Peer peer, ushort id, Seat seat) =>
        peer.Send(id, new WayToBattle(peer.Address.ToString(), Host.BattlePort, seat.Battle.Number, seat.Token).Write);

    private void OnCalledOff(Seat seat, CombatRefusal reason)
    {
        if (_present.TryGetValue(seat.Entrant.Id, out var peer))
            Refuse(peer, reason);
    }

    private void Reward(Seat seat, Outcome outcome, int gained)
    {
        var account = _accounts.Find(seat.Entrant.Id)!;
        var hasLeftTutorial = seat.Battle.Stage.IsTutorial && seat.HasLeft; // he knows, and nobody comes back to it
        var end = hasLeftTutorial ? null : new BattleEnd(seat.Battle.Number, outcome, gained);
        _accounts.Put(account with { Experience = account.Experience + gained, UnseenEnd = end });
        TellEnd(account.Id);
    }

    // What he has seen he must not lose, so it is stored first. He may be away, or his connection may be dead: then he is told
    // when he comes the next time.
    private void TellEnd(int player) => _accounts.SaveForGood(() =>
    {
        if (_accounts.Find(player) is not { UnseenEnd: { } end } account || !_present.TryGetValue(player, out var peer))
            return;

        var (level, experience) = Host.Tables.LevelOf(account.Experience);
        peer.Send(StageEnd.Id, new StageEnd(end.Outcome, end.Gained, level, experience, end.Room).Write);
    });

    private void ForgetEnd(Account account, long room)
    {
        if (account.UnseenEnd?.Room != room)
            return;

        _accounts.Put(account with { UnseenEnd = null });
        _accounts.Save();
    }

    private static void Refuse(Peer peer, CombatRefusal reason) => peer.Send(CanelCombatApply.Id, new CanelCombatApply(reason).Write);
}
