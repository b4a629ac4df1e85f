namespace Meridel.Server;

// Players come, leave and come back. Who still has his room gets the key frames that he has missed. Who has started his
// game anew loads the stage. Against the computer he then gets all living units in a key frame 0 of his own; between people
// he gets every key frame, and fights the battle again from its start.
internal sealed partial class Battle
{
    private static readonly TimeSpan LongestAbsence = TimeSpan.FromSeconds(30);

    // Against the computer the battle rests meanwhile: while he is away, and while he pauses and his connection stands.
    private static readonly TimeSpan LongestRest = TimeSpan.FromMinutes(10), LongestPause = TimeSpan.FromDays(1);

    // Between people the battle goes on meanwhile, so nobody waits for a slow machine that starts its game anew.
    private static readonly TimeSpan LongestWayBack = TimeSpan.FromMinutes(1);

    // While the stage loads the other one does wait, and nothing is lost.
    private static readonly TimeSpan LongestWayToStage = TimeSpan.FromSeconds(10);

    private bool _isPaused;

    // A server that is about to end cannot wait so long.
    private TimeSpan LongestWait
    {
        get
        {
            if (IsForTwo && Phase == RoomStatus.Loading)
                return LongestWayToStage;

            return _server.IsLastCall ? LongestAbsence : IsForTwo ? LongestWayBack : LongestRest;
        }
    }

    public void Enter(Seat seat, Peer peer, EnterRoom request)
    {
        if (seat.Peer is { } older)
        {
            Leave(seat);
            older.Close("replaced");
        }

        seat.Peer = peer;
        seat.Forfeit.Stop();
        peer.Seat = seat;
        peer.Trust(PatienceWith(seat));
        if (IsForTwo)
            peer.WatchWay(); // the other one waits while he loads the stage

        if (Phase == RoomStatus.FightEnd)
            _phaseEnd.Set(LongestFarewell);

        if (Phase == RoomStatus.Connecting)
            Welcome(seat, request);
        else
            WelcomeBack(seat, request);
    }

    /// <summary>His connection is gone.</summary>
    public void Leave(Seat seat)
    {
        seat.Peer!.Seat = null;
        seat.Peer = null;
        seat.IsLoaded = false;
        seat.Refight.Stop();
        if (Phase == RoomStatus.FightEnd && Humans.All(human => human.Peer is null))
            _phaseEnd.Stop();

        if (Phase is RoomStatus.Connecting or RoomStatus.FightEnd)
            return;

        _isPaused = false;
        Await(seat, LongestWait);
    }

    /// <summary>The server ends as soon as it can: who is away has to come back now.</summary>
    public void OnLastCall()
    {
        foreach (var seat in Humans)
            AwaitReturn(seat);
    }

    /// <summary>Counts his absence anew: he may have started his game again, which takes a slow machine its time.</summary>
    public void AwaitReturn(Seat seat)
    {
        if (seat.HasLeft)
            Await(seat, LongestWait);
    }

    // Who stays away has lost. But when the time is up, that is decided by how it stands.
    private void Await(Seat seat, TimeSpan longest)
    {
        if (!_isTimeUp)
            seat.Forfeit.Set(longest);

        UpdateClock();
    }

    private void Welcome(Seat seat, EnterRoom request)
    {
        seat.Skins = request.Skins;
        seat.Peer!.Send(EnterRoomResult.Id, new EnterRoomResult(Admission.New).Write);
        if (Humans.Any(human => human.Peer is null))
            return;

        Begin(RoomStatus.Loading, LongestLoad);
        foreach (var human in Humans)
            SendToStage(human);
    }

    private void WelcomeBack(Seat seat, EnterRoom request)
    {
        seat.Peer!.Send(EnterRoomResult.Id, new EnterRoomResult(Admission.Rejoined).Write);
        if (!request.HasRoom)
            SendToStage(seat);

        if (Phase == RoomStatus.Loading)
            return;

        // Without a key frame he was still loading, and will say when he is done.
        if (!request.HasRoom || request.LastKeyFrame < 0)
        {
            Await(seat, LongestLoad);
            return;
        }

        seat.IsLoaded = true;
        TellHands(seat);
        TellMissed(seat, request.LastKeyFrame);
        if (seat.IsRefighting)
            seat.Refight.Set(Preparation); // he may have left before it began
        else
            LetGoOn(seat);

        UpdateClock();
    }

    /// <summary>Between people he fights from where he was, which may be the start, and to the end, which may have come.</summary>
    public void LetGoOn(Seat seat)
    {
        if (IsForTwo && Phase >= RoomStatus.Fighting)
            seat.Tell(MsgRoomToClient.IdStartCombat);

        TellState(seat);
        seat.Farewell?.Invoke();
    }

    private void SendToStage(Seat seat)
    {
        seat.Peer!.Send(CreateRoom.Id, RoomFor(seat).Write);
        seat.Peer.Send(MsgRoomToClient.IdLoadScene);
    }

    private void OnLoaded(Seat seat)
    {
        Check.That(Phase != RoomStatus.Connecting, "there is nothing to load yet");
        if (seat.IsLoaded)
            return;

        seat.IsLoaded = true;
        seat.Forfeit.Stop();
        if (Phase != RoomStatus.Loading)
            Restore(seat);
        else if (Humans.All(human => human.IsLoaded))
            Prepare();
    }

    private void Restore(Seat seat)
    {
        TellHands(seat);
        if (IsForTwo)
        {
            TellMissed(seat, after: -1);
            seat.Tell(MsgRoomToClient.IdPrepareCombat);
            seat.IsRefighting = true;
            seat.Refight.Set(Preparation);
        }
        else
        {
            var living = _board.Announced.Select(BattleEvent (piece) => piece.Restore(seat.Player));
            foreach (var births in living.Chunk(KeyFrame.MostEvents))
                seat.Tell(KeyFrame.Id, new KeyFrame(0, births).Write);

            seat.Tell(MsgRoomToClient.IdPrepareCombat);
            LetGoOn(seat);
        }

        UpdateClock();
    }

    private void TellMissed(Seat seat, int after)
    {
        foreach (var missed in _recording.KeyFramesAfter(after))
            seat.Tell(MsgRoomToClient.IdKeyFrameCumulateData, missed);
    }

    private void TellState(Seat seat)
    {
        BattleState.Army[] armies = [];
        if (!IsForTwo)
        {
            // His game takes this frame for its last key frame, so no later one may have that number.
            _lastKeyFrame = Math.Max(_lastKeyFrame, _clock.Frame);
            armies = Array.ConvertAll(_seats, owner => new BattleState.Army(owner.Player, _board.ListLiving(owner.Player)));
        }

        var status = Phase == RoomStatus.FightEnd ? RoomStatus.Fighting : Phase; // the end has a message of its own
        var state = new BattleState(status, _lastKeyFrame, (ushort)_clock.Elapsed.TotalSeconds, armies);
        seat.Tell(BattleState.Id, state.Write);
    }

    private void Pause(Seat seat, bool isPaused)
    {
        Check.That(!IsForTwo, "only the computer can wait");
        if (isPaused == _isPaused)
            return;

        _isPaused = isPaused;
        if (isPaused)
            seat.Forfeit.Set(LongestPause);
        else
            seat.Forfeit.Stop();

        // His game has counted frames meanwhile, and is set right by a key frame.
        if (!isPaused && _lastKeyFrame < _clock.Frame + KeyFramePeriod)
            SendKeyFrame();

        UpdateClock();
    }

    // Against the computer nobody else simulates, so the battle rests while its human does not.
    private void UpdateClock()
    {
        _clock.IsRunning = Phase == RoomStatus.Fighting && !_isTimeUp && (IsForTwo || Humans[0].IsLoaded && !_isPaused);
        AwaitKeyFrame();
        AwaitFirstReport();
        foreach (var seat in Humans)
            seat.Peer?.Trust(PatienceWith(seat));
    }

    // A fighting game reports every two seconds, but none while it fights the battle again. All other waits have an alarm of
    // their own, which rings first.
    private TimeSpan PatienceWith(Seat seat)
    {
        var reports = Phase == RoomStatus.Fighting && seat is { IsLoaded: true, IsRefighting: false } && !_isPaused;
        return reports ? LongestAbsence : LongestPause + LongestAbsence;
    }
}
