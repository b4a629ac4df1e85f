namespace Meridel.Server;

internal sealed partial class Battle
{
    private static readonly TimeSpan LongestFarewell = TimeSpan.FromSeconds(60);

    /// <summary>He has said so, or has been waited for in vain.</summary>
    public void GiveUp(Seat seat)
    {
        if (Phase == RoomStatus.Connecting)
            CallOff(by: seat);
        else
            End(EndStatus.Beaten, hasLost: other => other == seat);
    }

    public void EndInDraw()
    {
        if (Phase == RoomStatus.Connecting)
            CallOff(by: null);
        else if (Phase != RoomStatus.FightEnd)
            End(EndStatus.Draw, hasLost: _ => false);
    }

    private void EndIfBaseFell()
    {
        if (!_board.HasBase(0) || !_board.HasBase(1))
            End(EndStatus.Beaten, hasLost: seat => !_board.HasBase(seat.Player));
    }

    private void EndOnTime() =>
        End(EndStatus.LostOnPoints, hasLost: seat => _board.PointsOf(seat.Player) < _board.PointsOf(OpponentOf(seat).Player));

    private void CallOff(Seat? by)
    {
        Close();
        foreach (var seat in Humans)
            _battles.CallOff(seat, seat == by ? CombatRefusal.LeftQueue : CombatRefusal.NoOpponent);
    }

    // It is a draw when neither has lost, or both.
    private void End(EndStatus loss, Predicate<Seat> hasLost)
    {
        var losers = Array.FindAll(_seats, hasLost);
        EndStatus StatusOf(Seat seat)
        {
            if (losers is not [var loser])
                return EndStatus.Draw;

            return seat == loser ? loss : EndStatus.Won;
        }

        var hasBegun = Phase == RoomStatus.Fighting;
        if (hasBegun)
            SendLastKeyFrames();

        Close();
        var replays = new List<Replay>();
        foreach (var seat in Humans)
        {
            var end = new EndCombat(StatusOf(seat), StatusOf(OpponentOf(seat)));
            seat.Peer?.Send(EndCombat.Id, end.Write);
            if (hasBegun && !Stage.IsTutorial)
                replays.Add(SendReplay(seat, end));

            _battles.End(seat, end.Outcome, hasBegun ? Stage.RewardFor(end.Outcome) : 0);
        }

        if (replays.Count > 0)
            _battles.Replays.Keep(replays);
    }

    // His game has kept the room, the key frames and the end by itself.
    private Replay SendReplay(Seat seat, EndCombat end)
    {
        void SendInParts(ushort id, ByteBuffer block)
        {
            foreach (var part in block.Data.Chunk(Recording.MostInMessage))
                seat.Tell(id, new ByteBuffer(part));
        }

        var time = _server.Timers.Date.ToUnixTimeSeconds();
        var header = new ReplayHeader(time, Stage.Id, end.Outcome, [seat.Entrant.Name, OpponentOf(seat).Entrant.Name]);
        var replay = new Replay(Number, seat.Player, header, BodyOf(RoomFor(seat).Write), BodyOf(end.Write), _recording);

        seat.Tell(ReplayHeader.Id, header.Write);
        SendInParts(MsgRoomToClient.IdReplayBattleData, _recording.Units);
        SendInParts(MsgRoomToClient.IdReplayOpponentData, _recording.Hands);
        seat.Tell(MsgRoomToClient.IdReplayEndData, body => body.WriteString(replay.Key));
        return replay;
    }

    // The games hang up when their players leave the result.
    private void Close()
    {
        Begin(RoomStatus.FightEnd, LongestFarewell);
        UpdateClock();
        foreach (var seat in Humans)
        {
            seat.Forfeit.Stop();
            seat.Refight.Stop();
        }

        if (Humans.All(seat => seat.Peer is null))
            _phaseEnd.Stop();
    }

    private void CloseConnections()
    {
        foreach (var seat in Humans)
            seat.Peer?.Close("the battle is over");
    }
}
