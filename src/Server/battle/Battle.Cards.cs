namespace Meridel.Server;

// Hands and energy. They are told to their owner alone, the computer's to its opponent; a replay shows both.
internal sealed partial class Battle
{
    private const byte Tech = 1; // all cards are at their first level

    private int _lastCard;

    private IEnumerable<Seat> CardHolders => _seats.Where(seat => seat.Hand.Cards.Count > 0);

    private void Deal()
    {
        foreach (var seat in _seats)
            seat.Hand.Fill(() => ++_lastCard);

        foreach (var seat in CardHolders)
        {
            for (var place = 0; place < seat.Hand.Cards.Count; place++)
                Announce(seat, AddHandCard.Id, CardOf(seat, place).Write);

            Announce(seat, EnergyUpdate.Id, EnergyOf(seat).Write);
        }
    }

    private void TellHands(Seat listener)
    {
        foreach (var seat in CardHolders.Where(seat => GameOf(seat) == listener))
        {
            for (var place = 0; place < seat.Hand.Cards.Count; place++)
                listener.Tell(AddHandCard.Id, CardOf(seat, place).Write);

            listener.Tell(EnergyUpdate.Id, EnergyOf(seat).Write);
        }
    }

    private void Play(Seat sender, PlayHandCard request)
    {
        Check.That(MayActFor(sender, request.Player), "for another player");
        var seat = _seats[request.Player];
        var place = seat.Hand.Cards.FindIndex(card => card.Number == request.Card);
        var answer = new CardAnswer(seat.Player, request.Card);
        if (WhyNot(sender, seat.Hand, place, request) is { } reason)
        {
            // His game has paid already.
            sender.Peer!.Note($"refused card {request.Card}: {reason}");
            sender.Tell(MsgRoomToClient.IdUnLockCard, answer.Write);
            sender.Tell(EnergyUpdate.Id, EnergyOf(seat).Write);
            return;
        }

        var row = seat.Hand.Cards[place].Row;
        _board.Play(seat.Player, row, Allowed(seat, row, new Vector2(request.X, request.Z)));
        var newPlace = seat.Hand.Play(place, _clock.Frame, ++_lastCard);
        seat.Hand.IsToldFull = false;
        Announce(seat, MsgRoomToClient.IdPlayHandCard, answer.Write);
        Announce(seat, AddHandCard.Id, CardOf(seat, newPlace).Write);
        Announce(seat, EnergyUpdate.Id, EnergyOf(seat).Write);

        // Between people the card waits for the end of the turn.
        if (IsForTwo)
            return;

        SendKeyFrame();
        AwaitKeyFrame();
    }

    private string? WhyNot(Seat sender, Hand hand, int place, PlayHandCard request)
    {
        if (!_clock.IsRunning || !sender.IsLoaded)
            return "not now";

        if (place < 0)
            return "not in the hand";

        if (!float.IsFinite(request.X) || !float.IsFinite(request.Z))
            return "a place that is no number";

        return hand.CanPay(place, _clock.Frame) ? null : "too little energy";
    }

    // Honest games send points a little outside, so a point is moved and not refused. Between two humans the front line is
    // held as well, as far as the server can know it.
    private Vector2 Allowed(Seat seat, SBaseCardData card, Vector2 point)
    {
        var limit = card.CardType == CardType.Skill ? float.MaxValue : Stage.FarthestLine;
        if (IsForTwo && card.BornRange > 0)
            limit = Math.Min(limit, _board.ReachOf(seat.Player) + card.BornRange);

        return Stage.Behind(seat.Player, Stage.InPlayArea(point), limit);
    }

    // The game knows no upper limit.
    private void TellFullEnergy()
    {
        foreach (var seat in _seats)
        {
            if (seat.Hand is not { IsToldFull: false, Cards.Count: > 0 } hand || hand.EnergyAt(_clock.Frame) < Hand.MostEnergy)
                continue;

            hand.IsToldFull = true;
            Announce(seat, EnergyUpdate.Id, EnergyOf(seat).Write);
        }
    }

    private Seat GameOf(Seat seat) => seat.IsComputer ? OpponentOf(seat) : seat;

    private void Announce(Seat seat, ushort id, Action<ByteBuffer> write)
    {
        var body = BodyOf(write);
        GameOf(seat).Tell(id, body);
        _recording.AddHandMessage(_clock.Frame, id, body);
    }

    private static AddHandCard CardOf(Seat seat, int place)
    {
        var (number, row) = seat.Hand.Cards[place];
        var next = seat.Hand.Next?.IDCard ?? 0;
        return new AddHandCard(seat.Player, number, row.IDCard, Tech, row.Cost, row.GroupId, row.SkillId, (short)place, next);
    }

    // With frame 0 the game would count the preparation as gain.
    private EnergyUpdate EnergyOf(Seat seat)
    {
        var energy = seat.Hand.EnergyAt(_clock.Frame);
        var frame = energy < Hand.MostEnergy ? (ushort)Math.Max(_clock.Frame, 1) : EnergyUpdate.Never;
        return new EnergyUpdate(seat.Player, Math.Max(energy, 0), frame, seat.Hand.Gain);
    }
}
