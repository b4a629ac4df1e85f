/*
 * Lets two games fight each other through a practice server and judges whether both saw the same
 * battle. Fight starts the battle, Pass moves the shared time _now from frame to frame, and Judge
 * compares the steps and outcomes. Cuts, halts, restarts and nudges strike only game 1, so game 0
 * serves as the measure. Judge sends both games back to the city, so one Arena can hold several
 * fights in a row.
 */
using System.Globalization;
using Meridel.Server;
using Whole.Tests;

namespace Duel;

/// <summary>What came of a battle.</summary>
internal sealed record Report(bool IsSound, double LongestStand);

/// <summary>The real server and two games, all on one thread and one clock. Each game has frames at its own pace.</summary>
internal sealed class Arena : IDisposable
{
    private const double LookAtResult = 2; // seconds
    private const double LongestWayBack = 60; // seconds
    private const double LongestAbsence = 55; // seconds until a game may give up
    private const double LongestWayIn = 10; // seconds until a game that was started anew is led to its battle
    private const double LongestBattle = 400; // seconds, with all that comes before
    private const double StepLength = Clock.StepLength;

    private readonly Options _options;
    private readonly string _folder = Directory.CreateTempSubdirectory("duel-").FullName;
    private readonly string _package;
    private readonly SteppedClock _time = new();
    private readonly PracticeServer _server;
    private readonly Contender[] _contenders;
    /// <summary>
    /// Negative infinity stands for no restart, so the check for a late restart in Fight is false
    /// until there is one.
    /// </summary>
    private double _now, _restart = double.NegativeInfinity; // seconds

    public Arena(Options options)
    {
        _options = options;
        var data = Path.Combine(_folder, "server");
        // The server comes before the package, because the copy of the package is given its web
        // port.
        _server = new PracticeServer(
            new ServerOptions(RealPackage.Folder) { Data = data, Ports = [0, 0, 0, 0], Seed = options.Seed, Seconds = (ushort)options.Seconds },
            _time);
        _package = Path.Combine(_folder, "package");
        RealPackage.CopyTo(_package, _server.WebPort);
        _contenders = [new Contender(options.Fps0, options.Lag0), new Contender(options.Fps1, options.Lag1)];
        if (options.Frugal)
        {
            // Written before Start(1), which hands this folder to the game.
            Directory.CreateDirectory(FolderOf(1));
            File.WriteAllText(Path.Combine(FolderOf(1), "settings.json"), "{ \"integers\": { \"DynamicUnloadResource\": 1 } }");
        }

        Start(0);
        Start(1);
        if (options.Before > 0)
            FightComputer(options.Before);
    }

    private Contender First => _contenders[0];

    private Contender Second => _contenders[1];

    private bool HasTraces => _options.Trace || _options.O.Length > 0;

    public Report Fight(int number)
    {
        // Seed 2 and battle 3 give 2003, so battles numbered below 1000 never share a seed with
        // those of another Seed. This one generator feeds the players, decks, hiccups and nudges;
        // another order of draws makes other battles.
        var seed = 1000 * _options.Seed + number;
        var random = new Random(seed);
        foreach (var contender in _contenders)
        {
            contender.Begin(_now, random.Next(), _options.Jitter);
            contender.Game.Watch(HasTraces);
            Do(contender, $"Battle.Fight(Battle.PLAYER, 'Deck {random.Next(1, 4)}', {{}})");
        }

        // One deadline for all the waits until game 0 has ended, not one for each.
        var end = _now + LongestBattle;
        if (_options.Late > 0)
        {
            // Waits until game 1 is preparing the fight, then puts off its next frame, which so
            // becomes one long frame.
            Pass(random, end, () => Do(Second, "return tostring(Room.Current and Room.Current:GetStatus() == RoomStatus.FightPrepare)") == "true");
            Second.NextFrame += _options.Late;
        }

        Pass(random, end, () => _contenders.All(contender => contender.Game.Place().IsFighting));
        // The troubles are timed from _now, so they are made only once both games are fighting.
        var troubles = Troubles();
        Pass(random, end, () => HasEnded(First));
        var ended = _now;
        // Game 1 may still be on its way back. Troubles that fall due meanwhile still happen.
        Pass(random, _now + LongestWayBack, () => HasEnded(Second));
        // A refusal may still stand if the battle ended during an absence; it must not reach the
        // replay or the next battle.
        _server.Faults.Clear();
        Pass(random, _now + LookAtResult, () => false); // meanwhile the rest of the replay comes
        // If game 0 ended at 200 s, a restart at 193 s is later than 190 s and excuses game 1; one
        // at 185 s does not. The excuse counts only if game 1 really has not seen the end.
        var mayMissEnd = _restart > ended - LongestWayIn || _options.Away >= LongestAbsence;
        return Judge(seed, mayMissEnd && !Second.Game.HasEnded());

        bool HasEnded(Contender contender)
        {
            // Pass asks this before each frame, so troubles strike between frames, at the first
            // frame time that reaches them.
            while (troubles.TryPeek(out var trouble, out var due) && due <= _now)
            {
                troubles.Dequeue();
                trouble();
            }

            return contender.Game.HasEnded();
        }
    }

    public void Dispose()
    {
        foreach (var contender in _contenders)
            contender.Game.End();

        _server.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    /// <summary>By the time at which they come.</summary>
    private PriorityQueue<Action, double> Troubles()
    {
        var troubles = new PriorityQueue<Action, double>();
        if (_options.Halt > 0)
            troubles.Enqueue(() => Second.NextFrame += _options.Halt, _now + 40);

        if (_options.Restart > 0)
            troubles.Enqueue(Restart, _now + _options.Restart);

        // With Cut 2 and Away 5 the connection is cut at 30 and 60 s and the server lets the game
        // in again at 35 and 65 s.
        for (var i = 1; i <= _options.Cut; i++)
        {
            troubles.Enqueue(Cut, _now + 30 * i);
            troubles.Enqueue(_server.Faults.Clear, _now + 30 * i + _options.Away);
        }

        return troubles;
    }

    private void Cut()
    {
        // The refusal must stand before the connection breaks, or the game could come back at
        // once.
        if (_options.Away > 0)
            _server.Faults.Add("refuse@battle*");

        Second.Game.Cut();
    }

    private string FolderOf(int game) => Path.Combine(_folder, $"game{game}");

    private void Start(int i)
    {
        var game = _contenders[i].Game;
        // With Seed 3 the games get 30 and 31, or both 30 with SameSeed.
        game.Start(_package, FolderOf(i), 10 * _options.Seed + (_options.SameSeed ? 0 : i), !_options.AsyncLoads, _server.Settle);
        if (_options.Odd && i == 1)
            game.MakeOdd();
    }

    // Nothing is left of the old game but its files.
    private void Restart()
    {
        _restart = _now;
        Second.Game.End();
        Second.Game = new LoadedGame();
        Start(1);
        // Begin sets LongestStand back to 0, so the report on game 1 covers only the time since
        // the restart. The new game has its own static state and must be told again to watch.
        Second.Begin(_now, _options.Seed, _options.Jitter);
        Second.Game.Watch(HasTraces);
    }

    private void FightComputer(int seconds)
    {
        Do(Second, "Battle.Fight(Battle.COMPUTER, 'Deck 2', {})");
        Pass(new Random(1), _now + 60, () => Second.Game.Place().IsFighting);
        // _now has moved on during the wait, so the seconds count from the start of the fight.
        Pass(new Random(1), _now + seconds, () => false);
        Second.Game.GoToCity();
    }

    /// <summary>The next frame is that of the game whose turn it is.</summary>
    private void Pass(Random random, double end, Func<bool> isDone)
    {
        // Running out of time raises nothing; the caller goes on with what there is.
        while (!isDone() && _now < end)
        {
            var next = First.NextFrame <= Second.NextFrame ? First : Second;
            // Both ends are floored, not the difference, so no fractions get lost: frames at 10.4,
            // 20.8 and 31.2 ms pass 10, 10 and 11 ms, together 31. If both games have a frame at
            // the same moment, the clock stands still for the second.
            if (next.NextFrame > _now)
            {
                // The server counts milliseconds.
                var passed = Math.Floor(next.NextFrame * 1000) - Math.Floor(_now * 1000);
                _now = next.NextFrame;
                _time.Pass((float)(passed / 1000));
                _server.Settle();
            }

            next.Frame(_now);
            // Hiccups are per minute: 6 at 30 frames a second give a chance of 1/300 per frame,
            // and there are 1800 frames in a minute. This must follow Frame, which sets NextFrame
            // itself.
            if (random.NextDouble() < _options.Hiccups / 60.0 / next.Fps)
                next.NextFrame = _now + 0.05 + 0.35 * random.NextDouble();

            if (_options.Nudge && next == Second && random.Next(60) == 0)
                Second.Game.Nudge();
        }
    }

    /// <param name="hasMissedEnd">Game 1 found the battle over, or has lost it by staying away. What it has seen is compared.</param>
    private Report Judge(int seed, bool hasMissedEnd)
    {
        // Taken before the replay, which game 0 records in the same way.
        var battle = First.Game.TakeSeen();
        var other = Second.Game.TakeSeen();
        if (_options.O.Length > 0)
        {
            Write(battle, $"{_options.O}-{seed}-0.txt");
            Write(other, $"{_options.O}-{seed}-1.txt");
        }

        var outcomes = Array.ConvertAll(_contenders, OutcomeOf);
        string? difference = null;
        // An empty battle already counts as a difference, so Values[^1] is read only when there is
        // a last step. If game 1 missed the end, only as many steps as it saw are compared: 700 of
        // 900, say. If it saw none of a battle that game 0 did see, nothing is compared.
        if (!hasMissedEnd)
            difference = Comparison.Differ(battle, other, _options.Trace) ?? Misjudged(battle.Values[^1].Units, outcomes);
        else if (battle.Count == 0 || other.Count > 0)
            difference = Comparison.Differ(new(battle.Take(other.Count).ToDictionary()), other, _options.Trace);

        var errors = _contenders.SelectMany(contender => contender.Game.TakeErrors()).Where(error => !IsOfLateEffect(error)).ToArray();
        foreach (var contender in _contenders)
        {
            // Leaving and the replay run without lag; Begin sets it again for the next battle.
            contender.Game.SetLag(0, 0, 0);
            contender.Game.GoToCity();
        }

        // The replay is played only if the games agree, since it is measured against the battle of
        // game 0.
        if (_options.Replay && difference is null && DifferReplay(battle) is { } strayed)
            difference = $"the replay differs {strayed}";

        var longest = _contenders.Max(contender => contender.LongestStand);
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"battle {seed}: {battle.Count} steps{(hasMissedEnd ? $", game 1 has seen {other.Count}" : "")}, outcomes {string.Join('/', outcomes)}, "
            + $"stood at most {First.LongestStand:0.00}/{Second.LongestStand:0.00} s"));
        if (difference is not null)
            Console.WriteLine($"  DIFFERENT {difference}");

        foreach (var error in errors.Take(3))
            Console.WriteLine($"  error: {error.Trim()}");

        // All remaining errors count here, though at most three are printed.
        return new Report(difference is null && errors.Length == 0, longest);
    }

    private string? Misjudged(int[] lastUnits, string[] outcomes)
    {
        // One must have won and the other lost, or both have drawn. Only then is the outcome of
        // game 0 checked against the units.
        if (outcomes is not (["1", "2"] or ["2", "1"] or ["3", "3"]))
            return $"the outcomes don't fit: {string.Join(" and ", outcomes)}";

        var player = int.Parse(Do(First, "return Room.Current.LocalPlayerId"));
        return OutcomeFor(player, lastUnits) == outcomes[0] ? null : $"what stands at the end does not fit the outcome {outcomes[0]}";
    }

    private string? DifferReplay(SortedList<int, (int[] Units, string Trace)> battle)
    {
        // Watching starts before the replay does, so that its first steps are not missed.
        First.Game.Watch(HasTraces);
        Do(First, "Replays.Play(Replays.Own()[1])");
        Pass(new Random(1), _now + 60, () => First.Game.Place().IsFighting);
        Pass(new Random(1), _now + LongestBattle, () => !First.Game.Place().IsFighting);
        var replay = First.Game.TakeSeen();
        First.Game.GoToCity();

        // It begins within a step.
        replay.Remove(0);
        if (replay.Count != battle.Count)
            return $"since it ends on step {replay.Count} of {battle.Count}";

        return Comparison.Differ(replay, battle, _options.Trace);
    }

    private static void Write(SortedList<int, (int[] Units, string Trace)> battle, string file) =>
        File.WriteAllLines(file, battle.Select(step => $"step {step.Key}, {step.Value.Trace}"));

    // By the last hit points of bases and towers.
    private static string OutcomeFor(int player, int[] units)
    {
        // The first field holds the owner in its upper 16 bits and the number below: 0x10002 is
        // unit 2 of player 1. Without points on unit 1 the sum is 0, whatever units 2 and 3 have
        // left.
        int PointsOf(int owner)
        {
            var points = units.Chunk(Witness.Fields).Where(unit => unit[0] >> 16 == owner && (unit[0] & 0xffff) is >= 1 and <= 3)
                .ToDictionary(unit => unit[0] & 0xffff, unit => Math.Max(0, (int)BitConverter.Int32BitsToSingle(unit[3])));
            return points.GetValueOrDefault(1) > 0 ? points.Values.Sum() : 0;
        }

        // 5000 against 4200 points gives "1", the reverse "2" and equal sums "3".
        return PointsOf(player).CompareTo(PointsOf(1 - player)) switch { > 0 => "1", < 0 => "2", _ => "3" };
    }

    // A game that saves memory loads an effect again when it is needed, and the arrow may be gone by then.
    private bool IsOfLateEffect(string error) => _options.Frugal && error.Contains("子弹对象已被销毁");

    /// <summary>
    /// Without a result the empty table yields nil, where indexing nil would be an error.
    /// </summary>
    private static string OutcomeOf(Contender contender) => Do(contender, "return (Battle.Result() or {}).outcome");

    /// <summary>
    /// The script follows on the same line as these locals, so each script can use Battle and
    /// Replays without including them.
    /// </summary>
    private static string Do(Contender contender, string script) => contender.Game.Run(
        $"local Battle, Replays = include('Game.Data.Battle'), include('Game.Data.Replays') {script}");
}
