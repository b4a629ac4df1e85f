namespace Meridel.Server;

internal sealed partial class Battle
{
    public static readonly TimeSpan LongestFarewell = TimeSpan.FromSeconds(60);

    private static readonly TimeSpan LongestLastWord = TimeSpan.FromSeconds(1);

    private bool _isTimeUp;

    private bool HasBaseFallen => !_board.HasBase(0) || !_board.HasBase(1);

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
        else
            End(EndStatus.Draw, hasLost: _ => false);
    }

    // Not before all is read that has come with the word of it: the other base may have fallen on the same step.
    private void EndIfBaseFell()
    {
        if (HasBaseFallen)
            _phaseEnd.Set(TimeSpan.Zero);
    }

    // The time is up. The games go as far as the last key frame lets them, stand there, and report once more: what has
    // happened since their last report counts, too.
    private void EndTime()
    {
        SendLastKeyFrames();
        _isTimeUp = true;
        foreach (var seat in Humans)
            seat.Forfeit.Stop();

        UpdateClock();
    }

    // Who has won is seen in the games alone, so the battle waits for one that comes to the last step. Who is there does so
    // at once, unless he has the stage to load or a part to make up for. With all away nobody is kept waiting.
    private void AwaitFirstReport()
    {
        if (!_isTimeUp || Phase != RoomStatus.Fighting || HasBaseFallen || Array.Exists(Humans, human => human.HasReportedEnd))
            return;

        if (Array.Exists(Humans, human => human.Peer is not null))
            _phaseEnd.Set(LongestLoad);
        else
            _phaseEnd.Set(_server.IsLastCall ? LongestAbsence : LongestRest);
    }

    // Both see the same end, so the first one does not wait long for the other.
    private void TakeLastReport(Seat seat, int frame)
    {
        if (!_isTimeUp || seat.HasReportedEnd || frame < _lastKeyFrame + (IsForTwo ? Turn : 0))
            return;

        seat.HasReportedEnd = true;
        _phaseEnd.Set(Humans.All(human => human.HasReportedEnd || !human.IsLoaded) ? TimeSpan.Zero : LongestLastWord);
    }

    private void EndAsItStands()
    {
        if (HasBaseFallen)
        {
            End(EndStatus.Beaten, hasLost: seat => !_board.HasBase(seat.Player));
            return;
        }

        // Both have seen the same end. Whose game alone says that he has won has not.
        var witnesses = Array.FindAll(Humans, human => human.HasReportedEnd) is [_, ..] present ? present : Humans;
        End(EndStatus.LostOnPoints, hasLost: seat => Array.TrueForAll(witnesses, witness =>
            _board.PointsOf(seat.Player, witness.Player) < _board.PointsOf(OpponentOf(seat).Player, witness.Player)));
    }

    private void CallOff(Seat? by)
    {
        Close();
        foreach (var seat in Humans)
            _battles.CallOff(seat, seat == by ? CombatRefusal.LeftQueue : CombatRefusal.NoOpponent);
    }

    // It is a draw when neither has lost, or both.
    private void End(EndStatus loss, Predicate<Seat> hasLost)
    {
        if (Phase == RoomStatus.FightEnd)
            return;

        var losers = Array.FindAll(_seats, hasLost);
        EndStatus StatusOf(Seat seat)
        {
            if (losers is not [var loser])
                return EndStatus.Draw;

            return seat == loser ? loss : EndStatus.Won;
        }

        var hasBegun = Phase == RoomStatus.Fighting;
        if (hasBegun && !(IsForTwo && _isTimeUp)) // another one would let the games go on
            SendLastKeyFrames();

        Close();
        var replays = new List<Replay>();
        foreach (var seat in Humans)
        {
            var end = new EndCombat(StatusOf(seat), StatusOf(OpponentOf(seat)));
            var replay = hasBegun && !Stage.IsTutorial ? ReplayFor(seat, end) : null;
            if (replay is not null)
                replays.Add(replay);

            // Who is away hears of the end when he comes back. Between people he fights the rest before.
            void Tell() => TellEnd(seat, end, replay);
            seat.Farewell = hasBegun ? Tell : null;
            if (seat.Farewell is null || seat is { IsLoaded: true, Refight.IsSet: false })
                Tell();

            _battles.End(seat, end.Outcome, hasBegun ? Stage.RewardFor(end.Outcome) : 0);
        }

        if (replays.Count > 0)
            _battles.Replays.Keep(replays);
    }

    private Replay ReplayFor(Seat seat, EndCombat end)
    {
        var time = _server.Timers.Date.ToUnixTimeSeconds();
        var header = new ReplayHeader(time, Stage.Id, end.Outcome, [seat.Entrant.Name, OpponentOf(seat).Entrant.Name]);
        return new Replay(Number, seat.Player, header, BodyOf(RoomFor(seat).Write), BodyOf(end.Write), _recording);
    }

    // His game has kept the room, the key frames and the end by itself.
    private void TellEnd(Seat seat, EndCombat end, Replay? replay)
    {
        void SendInParts(ushort id, ByteBuffer block)
        {
            foreach (var part in block.Data.Chunk(Recording.MostInMessage))
                seat.Tell(id, new ByteBuffer(part));
        }

        seat.Peer?.Send(EndCombat.Id, end.Write);
        if (replay is null)
            return;

        seat.Tell(ReplayHeader.Id, replay.Header.Write);
        SendInParts(MsgRoomToClient.IdReplayBattleData, _recording.Units);
        SendInParts(MsgRoomToClient.IdReplayOpponentData, _recording.Hands);
        seat.Tell(MsgRoomToClient.IdReplayEndData, body => body.WriteString(replay.Key));
    }

    // The games hang up when their players leave the result.
    private void Close()
    {
        Begin(RoomStatus.FightEnd, LongestFarewell);
        UpdateClock();
        foreach (var seat in Humans)
            seat.Forfeit.Stop();

        if (Humans.All(seat => seat.Peer is null))
            _phaseEnd.Stop();
    }

    private void CloseConnections()
    {
        foreach (var seat in Humans)
            seat.Peer?.Close("the battle is over");
    }
}
