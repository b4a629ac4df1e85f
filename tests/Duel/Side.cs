/*
 * Drives one headless game for a caller through static methods whose state is static too, so one
 * loaded copy of this class holds one game at a time. Start comes first, since the other methods
 * that use _game would meet null before it; it brings the game to the city, then lays SlowWay and
 * adds the Witness. After that the caller steps the game with Frame, plays cards with Play, and
 * reads the outcome with Place, TakeSeen and TakeErrors. Play draws its choices from the Random it
 * is handed, and remembers between calls which card comes next and from which step on.
 */
using System.Text;
using Whole.Tests;

namespace Duel;

/// <summary>What the arena can ask of a game. It runs within the game's own load context.</summary>
public static class Side
{
    private static Client _game = null!;
    /// <summary>
    /// _texts numbers the script modules so that each gets a name of its own. _nextPlay is a step
    /// of the room before which no card is played, and _nextCard an index into the hand.
    /// </summary>
    private static int _texts, _nextPlay, _nextCard;
    private static bool _looksElsewhere;

    public static void Start(string package, string data, int seed, bool isRepeatable, Action serve)
    {
        _game = new Client(package, data, seed, isRepeatable, serve);
        _game.GoToCity();
        _game.Until(() => Run("return include('Game.Data.Session').HasData() and not G.session.isShaky") == "true", "the lobby");
        SlowWay.Lay();
        Game.Instance!.Node.Add<Witness>();
    }

    public static void End() => _game.Dispose();

    public static void Frame(float seconds) => _game.Frame(1, seconds);

    public static void GoToCity() => _game.GoToCity();

    /// <summary>The value that a script gives, as text.</summary>
    public static string Run(string script)
    {
        // The script is wrapped in a function so that it can use return. Its value lands in the
        // module's variable, which has to be read before the module is destroyed.
        var name = $"duel.{++_texts}";
        LuaModules.All[name] = Encoding.UTF8.GetBytes($"result = (function() {script} end)()");
        var module = LuaScript.Create(name)!;
        var result = module.module!["result"].ToString();
        LuaScript.Destroy(module);
        return result;
    }

    /// <summary>
    /// A paused room counts as not connected. Without a fight all three values are default: false,
    /// false and 0.
    /// </summary>
    public static (bool IsFighting, bool IsConnected, int Step) Place() =>
        Room.Current is { IsFighting: true } room ? (true, !room.IsPaused, room.mFrameCount) : default;

    public static bool HasEnded() => Room.Current is { IsEnd: true };

    public static void Cut() => SlowWay.Cut();

    public static void SetLag(float seconds, float jitter, int seed) => SlowWay.Set(seconds, jitter, seed);

    public static void MakeOdd()
    {
        _game.Front.ScreenSize = new Vector2(360, 640);
        _game.Front.Sound = null;
        GraphicsDetailsUtil.SetupGfxQualityToLow();
        _looksElsewhere = true;
    }

    public static void Nudge()
    {
        // Witness notes positions bit for bit, so even this tiny shift can show in what it has
        // seen. Without a room the loop runs over nothing.
        foreach (var unit in Room.Current?.Players.SelectMany(player => player.Units) ?? [])
        {
            if (unit.Unit.Agent is { MoveableObject: true } agent)
                agent.Node.Position += new Vector3(1e-5f, 0, 1e-5f);
        }
    }

    public static void Watch(bool traces) => Witness.Begin(traces);

    public static SortedList<int, (int[] Units, string Trace)> TakeSeen() => Witness.Take();

    public static string[] TakeErrors()
    {
        // Copied before the clearing, so that each call gives only the errors since the last one.
        var errors = _game.Errors.ToArray();
        _game.Errors.Clear();
        return errors;
    }

    /// <summary>Some card of the hand, as soon as it can be paid. So the dear ones come, too.</summary>
    public static void Play(Random random)
    {
        if (_looksElsewhere)
            LookElsewhere(random);

        if (Room.Current is not { IsFighting: true, IsPaused: false, LocalPlayer: { } player } room)
        {
            // A step left over from one fight could hold back the first cards of the next.
            _nextPlay = 0;
            return;
        }

        if (room.mFrameCount < _nextPlay || player.GetHandCardCount() == 0)
            return;

        // The hand may have shrunk since the index was drawn, and the remainder brings it back
        // into range. The check above keeps the count from being zero here.
        _nextCard %= player.GetHandCardCount();
        var card = player.GetHandCardByIndex(_nextCard)!;
        // A card that costs too much keeps its turn: _nextCard stays as it is, and later calls try
        // the same card until the energy suffices. TargetOf comes last, so it draws random numbers
        // only for a card that can be paid.
        if (card.Cost > player.GetEnergy() || card.IsUsingHandCard || TargetOf(card, player, random) is not { } place)
            return;

        // The upper bound is exclusive, so after a card at step 100 the next one comes at step 105
        // to 159 at the earliest.
        _nextPlay = room.mFrameCount + random.Next(5, 60);
        _nextCard = random.Next(player.GetHandCardCount());
        player.ChangeEnergy(-card.Cost);
        player.UseHandCard(card.CardId, place);
    }

    /// <summary>
    /// Null means that a skill has nobody to hit, and Play then tries again on a later call. The
    /// other player is found as 1 - PlayerId, which rests on the ids being 0 and 1.
    /// </summary>
    private static Vector3? TargetOf(RoomCard card, RoomPlayer player, Random random)
    {
        if (card.TableData!.CardType != CardType.Skill)
        {
            var z = float.Lerp(player.NearestPlayCardPosition, player.FrontLinePosition, random.NextSingle());
            return new Vector3(float.Lerp(-8, 8, random.NextSingle()), 0, z);
        }

        // At the beginning there are only towers.
        var living = player.Room.GetPlayer(1 - player.PlayerId)!.Units.Where(entry => entry.Unit.Agent is { IsAlive: true }).ToArray();
        // Units that can move are preferred. Only when none of them lives does a skill go to the
        // others.
        var soldiers = Array.FindAll(living, entry => entry.Unit.Agent!.MoveableObject);
        var foes = soldiers.Length > 0 ? soldiers : living;
        return foes.Length > 0 ? foes[random.Next(foes.Length)].Unit.Position with { Y = 0 } : null;
    }

    private static void LookElsewhere(Random random)
    {
        if (!Room.HasCombat() || Camera.Main is not { } camera)
            return;

        camera.Node.Position = new Vector3(300, 40, 300);
        // The ranges match the screen of 360 by 640 that MakeOdd sets, and the button is down in
        // about one call of four.
        _game.Front.Input.Mouse = new Vector2(random.Next(360), random.Next(640));
        _game.Front.Input.Buttons[0] = random.Next(4) == 0;
    }

    private sealed class Client : HeadlessClient
    {
        private readonly Action _serve;
        private readonly bool _isRepeatable;

        public Client(string package, string data, int seed, bool isRepeatable, Action serve)
        {
            // Both fields are set before Start, so that a call of Serve from within it would find
            // them.
            _serve = serve;
            _isRepeatable = isRepeatable;
            Start(new WorldOptions(Front, [typeof(Game).Assembly], package, data, seed) { IsRepeatable = isRepeatable });
        }

        protected override void Serve()
        {
            _serve();
            // Sleeps only while no scene stands ready: there is no manager yet, a scene is being
            // entered, or none is current. A repeatable game does not sleep here.
            if (!_isRepeatable && SceneManager.Instance is null or { EnteringScene: not null } or { CurrentScene: null })
                Thread.Sleep(2); // the other threads take real time
        }
    }
}
