/*
 * Drives one battle by the messages of its games and by one alarm for its phases. Receive checks
 * what a game says and passes it on to the board, the clock or a change of phase, while OnPhaseEnd
 * takes the battle on, or ends it, when that alarm rings. Once every human has loaded, Prepare
 * deals and sets up the board, and Fight starts the clock, from which the key frames follow.
 * Reports then keep the board in step with the games, until a fallen base, a seat given up or the
 * last reports lead to End.
 */
namespace Meridel.Server;

/// <summary>
/// A battle of two. The games simulate it, the computer player too; here is decided what is born, what dies and who wins.
/// It goes through the statuses of a game's room: Connecting until every human has come, Loading until all stand on the
/// stage, FightPrepare for three seconds, Fighting, FightEnd.
/// </summary>
internal sealed partial class Battle
{
    private const ushort TutorialSeconds = 600;

    private static readonly int[] TutorialCards = [101, 111, 102, 141];

    /// <summary>
    /// LongestLoad bounds three waits: the Loading phase, a returning player who loads the stage,
    /// and the first report after the time is up while somebody is connected.
    /// </summary>
    private static readonly TimeSpan
        LongestWay = TimeSpan.FromSeconds(30),
        LongestLoad = TimeSpan.FromSeconds(120),
        Preparation = TimeSpan.FromSeconds(3);

    private readonly PracticeServer _server;
    private readonly Battles _battles;
    private readonly Seat[] _seats; // by player
    private readonly BattleClock _clock;
    private readonly Board _board;
    private readonly Recording _recording = new();
    /// <summary>
    /// What its ring means depends on Phase at that moment. During the fight it is set only to
    /// bring about the end.
    /// </summary>
    private readonly Alarm _phaseEnd;
    /// <summary>
    /// LastFrame and the room sent to the games both use this, so server and games count to the
    /// same end.
    /// </summary>
    private readonly ushort _seconds;

    /// <param name="second">Null for the computer.</param>
    public Battle(PracticeServer server, Battles battles, long number, Stage stage, Entrant first, Entrant? second)
    {
        _server = server;
        _battles = battles;
        Number = number;
        Stage = stage;
        _seconds = stage.IsTutorial ? TutorialSeconds : server.Options.Seconds;
        _clock = new BattleClock(server.Timers);
        _board = new Board(stage, server.Tables, _clock);
        _phaseEnd = new Alarm(server.Timers, OnPhaseEnd);
        _nextKeyFrame = new Alarm(server.Timers, OnKeyFrameDue);
        // NewSeat reads _server and Stage, so both are set by now. The index is the player's
        // number, on which OpponentOf relies.
        _seats = [NewSeat(0, first), second is null ? NewComputer() : NewSeat(1, second)];
        Humans = Array.FindAll(_seats, seat => !seat.IsComputer);
        Begin(RoomStatus.Connecting, LongestWay);
    }

    public long Number { get; }
    public Stage Stage { get; }
    public Seat[] Humans { get; }
    public RoomStatus Phase { get; private set; }

    public bool IsForTwo => Humans.Length == 2;

    /// <summary>A message that is not what it should be raises <see cref="InvalidDataException"/>.</summary>
    public void Receive(Seat seat, ushort id, ByteBuffer body)
    {
        // The game went on for a moment before it heard of the end, or fights it again.
        if (Phase == RoomStatus.FightEnd && id != MsgClientToRoom.IdLoadCompleted)
            return;

        // Giving up is allowed in earlier phases too, and the word of loading is what sets
        // IsLoaded, so neither can stand behind the stage check in the default case.
        switch (id)
        {
            case MsgClientToRoom.IdGiveUpCombat:
                Check.End(body);
                GiveUp(seat);
                break;
            case MsgClientToRoom.IdLoadCompleted:
                Check.End(body);
                OnLoaded(seat);
                break;
            case PlayHandCard.Id:
                Play(seat, Check.Read(body, PlayHandCard.Read));
                break;
            default:
                Check.That(seat.IsLoaded && Phase >= RoomStatus.FightPrepare, "not on the stage");
                ReceiveOnStage(seat, id, body);
                break;
        }
    }

    private void ReceiveOnStage(Seat seat, ushort id, ByteBuffer body)
    {
        // During FightPrepare a game may ask for the state, and nothing else here.
        Check.That(Phase == RoomStatus.Fighting || id == MsgClientToRoom.IdSyncRoomData, "the fight has not begun");
        switch (id)
        {
            case MsgClientToRoom.IdSyncRoomData:
                Check.End(body);
                TellState(seat);
                break;
            case KillUnit.Id:
                // The death comes first, since EndIfBaseFell looks at what is left on the board.
                _board.Take(Check.Read(body, KillUnit.Read));
                EndIfBaseFell();
                break;
            case UnitReport.Id:
                TakeReport(seat, Check.Read(body, UnitReport.Read));
                break;
            case CallUnit.Id:
                var call = Check.Read(body, CallUnit.Read);
                Check.That(MayActFor(seat, call.Player), "for another player");
                // A game that fights the battle again calls units at steps long past, so its calls
                // are checked but not taken.
                if (!seat.IsRefighting)
                    _board.Take(call);

                break;
            case UnitTarget.Id: // the other game chooses alike
                Check.That(MayActFor(seat, Check.Read(body, UnitTarget.Read).Player), "for another player");
                break;
            case BuffReport.Id: // and freezes alike
                CheckStatuses(Check.Read(body, BuffReport.Read));
                break;
            case DamageReport.Id:
                Check.Read(body, DamageReport.Read);
                break;
            case MsgClientToRoom.IdSetPauseState:
                Pause(seat, Check.Read(body, state => state.ReadBoolean()));
                break;
            default:
                throw new InvalidDataException("unknown");
        }
    }

    private void TakeReport(Seat seat, UnitReport report)
    {
        // Raises before it changes any unit if the report is bad, and then nothing below happens
        // either.
        _board.Take(seat.Player, report);
        if (seat.IsRefighting)
        {
            // No report comes during a refight, so the first one ends it. Patience with the
            // connection then falls from a day and 30 seconds to 30 seconds.
            seat.IsRefighting = false;
            seat.Peer?.Trust(PatienceWith(seat));
        }

        // One game's view is enough for the recording: the first loaded human's. If player 0 drops
        // out, Leave clears his IsLoaded and player 1's reports are recorded instead.
        if (seat == Array.Find(Humans, human => human.IsLoaded))
            _recording.AddUnits(_clock.Frame, _board.Announced, seat.Player);

        // TakeLastReport may give the other game a second more; a fallen base must come after it,
        // to cut that to zero.
        TakeLastReport(seat, report.Frame);
        EndIfBaseFell();
    }

    // Games report only short freezes, and endless ones, whose time is below 0.
    private static void CheckStatuses(BuffReport report)
    {
        const float LongestStatus = 1.5f; // seconds

        Check.That(report.Entries.Length <= byte.MaxValue, "too many statuses");
        foreach (var entry in report.Entries)
        {
            // Times of -1 and 0.5 pass, 0 and 2 do not. Negative infinity fits the pattern too, so
            // IsFinite is still needed.
            var isKnownTime = entry.Seconds is < 0 or > 0 and <= LongestStatus;
            Check.That(isKnownTime && float.IsFinite(entry.Seconds) && float.IsFinite(entry.Value), "no such status");
        }
    }

    private Seat OpponentOf(Seat seat) => _seats[1 - seat.Player];

    // The computer lives in its opponent's game.
    private bool MayActFor(Seat sender, int player) => player == sender.Player || !IsForTwo && player == OpponentOf(sender).Player;

    private void Begin(RoomStatus phase, TimeSpan longest)
    {
        Phase = phase;
        _phaseEnd.Set(longest);
    }

    private void OnPhaseEnd()
    {
        switch (Phase)
        {
            case RoomStatus.Connecting:
                CallOff(by: null);
                break;
            case RoomStatus.Loading:
                // If neither human has loaded, End finds two losers and makes it a draw. The
                // computer has nothing to load and is left out.
                End(EndStatus.Beaten, hasLost: seat => !seat.IsComputer && !seat.IsLoaded);
                break;
            case RoomStatus.FightPrepare:
                Fight();
                break;
            case RoomStatus.Fighting:
                EndAsItStands();
                break;
            case RoomStatus.FightEnd:
                CloseConnections();
                break;
        }
    }

    private void Prepare()
    {
        Begin(RoomStatus.FightPrepare, Preparation);
        Deal();
        _board.SetUp();
        // Follows SetUp, to carry the events it left. The number is given outright, because the
        // overload without one would start at 1, or at 6 between people.
        SendKeyFrame(0);
        TellAll(MsgRoomToClient.IdPrepareCombat);
    }

    private void Fight()
    {
        // Sets no alarm, unlike Begin: the key frames watch the time, and EndTime starts the wait
        // for the last reports. UpdateClock needs the new phase to let the clock run.
        Phase = RoomStatus.Fighting;
        foreach (var seat in Humans.Where(seat => !seat.IsRefighting))
            seat.Tell(MsgRoomToClient.IdStartCombat);

        UpdateClock();
    }

    private Seat NewSeat(byte player, Entrant entrant)
    {
        // A copy, because Shuffle works in place and would reorder the entrant's own deck.
        int[] cards = [.. entrant.Cards];
        if (!Stage.IsTutorial)
            _server.Random.Shuffle(cards);
        else if (entrant.Id != Entrant.Computer)
            cards = TutorialCards;

        var energy = Stage.IsTutorial ? Hand.MostEnergy : Hand.FirstEnergy;
        var isComputers = entrant.Id == Entrant.Computer;
        var hand = new Hand(cards.Select(card => _server.Tables.Cards[card]), energy, isComputers)
        {
            Gain = isComputers ? Stage.ComputersGain : Hand.EnergyPerSecond,
        };
        return new Seat(this, player, entrant with { Cards = cards }, hand, _server.Timers);
    }

    // It has no name: each game calls it in its own language. In the tutorial it only stands there.
    private Seat NewComputer()
    {
        var (tables, random) = (_server.Tables, _server.Random);
        var seat = NewSeat(1, new Entrant(Entrant.Computer, "", "", Stage.IsTutorial ? [] : tables.RandomDeck(random)));
        // A coin is tossed for each skin, and the first to pass is kept for each type, so a type
        // may have none. The query must run only once, as each run tosses anew.
        var skins = tables.Skins.Values.Where(_ => !Stage.IsTutorial && random.Next(2) == 0).DistinctBy(skin => skin.SkinType);
        seat.Skins = [.. skins.Select(skin => skin.SkinId)];
        return seat;
    }

    private CreateRoom RoomFor(Seat seat)
    {
        // DeckCards counts what is left after the first hand. The computer's empty tutorial deck
        // would give a negative number, hence the Max.
        var players = Array.ConvertAll(_seats, each => new CreateRoom.Player(
            each.Player, Team: each.Player, Stage.CampOf(each.Player), each.Entrant.Id, each.Entrant.Name,
            DeckCards: Math.Max(each.Entrant.Cards.Length - Hand.Size, 0), each.Entrant.Country, each.Skins));

        // In the order of their ids, which tells nothing of the order of the decks.
        var cards = _seats.SelectMany(each => each.Entrant.Cards).Distinct().Order()
            .Select(card => new CreateRoom.Card(card, _server.Tables.Cards[card].GroupId));
        // Only seat.Player differs between the rooms of two humans. Turn is 6 between people, and
        // 0 against the computer, where no turns are kept.
        return new CreateRoom(Number, Stage.Id, seat.Player, _seconds, players, [.. cards], Turn: (byte)(IsForTwo ? Turn : 0));
    }

    private void TellAll(ushort id)
    {
        foreach (var seat in Humans)
            seat.Tell(id);
    }

    private static ByteBuffer BodyOf(Action<ByteBuffer> write)
    {
        var body = new ByteBuffer();
        write(body);
        return body;
    }
}
