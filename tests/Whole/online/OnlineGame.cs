using Meridel.Server;
using Meridel.Server.Scripted;

namespace Whole.Tests;

/// <summary>A test of battles through the real server. It asks as the panels do, and leaves no battle running.</summary>
public abstract class OnlineGame : WholeGame
{
    protected const int Won = 1, Lost = 2, Draw = 3;

    private readonly DateTimeOffset _start;
    private readonly List<ScriptedPlayer> _others = [];

    protected OnlineGame()
    {
        Until(() => Lua("return include('Game.Data.Session').HasData() and not G.session.isShaky").ToBoolean(), "the lobby");
        _start = DateTimeOffset.UtcNow; // the way here may have signed in, which is no part of the test
    }

    protected static Room Room => Room.Current!;

    protected static RoomPlayer Player => Room.LocalPlayer!;

    /// <summary>Energy in a second, as the game counts it.</summary>
    protected static float ComputersGain => Room.GetPlayer(1)!.EnergyIncreaseSpeed;

    /// <summary>0 until the battle has ended.</summary>
    protected int Outcome => (int)Ask("(Battle.Result() or {}).outcome or 0");

    protected double SecondsLeft => Ask("Battle.SecondsLeft()");

    public override void Dispose()
    {
        Server.Faults.Clear();
        _others.ForEach(other => other.Dispose());
        Do("Battle.GiveUp()");
        Frame(5);
        Do("Battle.Leave()");
        Headless.GoToCity();
        base.Dispose();
    }

    /// <summary>Script text that knows the modules Battle and Replays.</summary>
    protected Lua.LuaValue Do(string text) =>
        Lua($"local Battle, Replays = include('Game.Data.Battle'), include('Game.Data.Replays') {text}");

    protected double Ask(string expression) => Do($"return {expression}").Read<double>();

    protected void FightComputer()
    {
        Do("Battle.Fight(Battle.COMPUTER, 'Deck 1', { 809 })");
        Until(Room.HasCombat, "the fight");
    }

    /// <summary>The other one has come first, so the game is player 1.</summary>
    private protected ScriptedPlayer FightPlayer(string deck = "Deck 1")
    {
        var other = MeetPlayer(deck);
        other.Load();
        Until(Room.HasCombat, "the fight");
        return other;
    }

    /// <summary>Both are on their way to the stage.</summary>
    private protected ScriptedPlayer MeetPlayer(string deck = "Deck 1")
    {
        var other = new ScriptedPlayer(Server.LoginPort, Server.Settle);
        _others.Add(other);
        other.TellVersion(ResourceBundleManager.Instance.BattleFingerprint);
        other.Apply(StageType.PastimePVP);
        Do($"Battle.Fight(Battle.PLAYER, '{deck}', {{}})");
        Frame(2);
        other.Follow();
        Until(() => Room.Current is not null, "the room");
        return other;
    }

    protected void GoBackToCity()
    {
        Do("Battle.Leave()");
        Until(() => HeadlessGame.IsIn(SceneType.City), "the city");
    }

    /// <summary>Replays are unpacked on a worker, which takes real time.</summary>
    protected static void Settle(Func<bool> isDone, string what) =>
        Patience.Until(isDone, () => Frame(), what, mostSteps: 1800, pause: 5);

    /// <summary>The first card of troops that the player can pay, in front of his base.</summary>
    protected static bool PlayTroops()
    {
        var card = Hand().Find(card => card.CallGroupId > 0 && card.Cost <= Player.GetEnergy() && !card.IsUsingHandCard);
        if (card is not null)
            Player.UseHandCard(card.CardId, new Vector3(0, 0, Player.FrontLinePosition));

        return card is not null;
    }

    protected static List<RoomCard> Hand() =>
        [.. Enumerable.Range(0, Player.GetHandCardCount()).Select(i => Player.GetHandCardByIndex(i)!)];

    /// <summary>The ids of a player's living units.</summary>
    protected static int[] UnitsOf(int player) =>
        [.. Enumerable.Range(1, 500).Where(unit => Room.GetUnit(player, unit)?.Agent is { IsAlive: true })];

    /// <summary>Lines of the server's log since this test began.</summary>
    protected string[] Logged(string start = "") =>
        [.. Server.Log.Entries.Where(entry => entry.Time >= _start && entry.What.StartsWith(start)).Select(entry => entry.What)];

    protected static string OwnPath(string key) =>
        Path.Combine(Utility.GetUserRootPath(false), REC_RecordData.Instance.GetRecordFileName(key, false));

    protected static byte[] OwnCopyOf(string key) => File.ReadAllBytes(OwnPath(key));

    protected static byte[] ServersCopyOf(string key)
    {
        var packed = File.ReadAllBytes(Path.Combine(Server.Options.Data, "replays", "SportCombat", key + ".rec"));
        return ReplayFile.Unpack(new MemoryStream(packed), ReplayFile.Largest);
    }

    /// <summary>As if a server had sent these bytes.</summary>
    protected static void Receive(int id, string hex) =>
        NetworkManager.Instance.OnReceiveMessage(id, new ByteBuffer(Convert.FromHexString(hex)), 0);
}
