using Meridel.Server.Scripted;

namespace Server.Tests;

/// <summary>A test of a server that has no thread and no time but the test's. A failure inside the server fails it.</summary>
public abstract class SteppedServer : IDisposable
{
    protected const int AgainstComputer = StageType.PastimePVE, ForTwo = StageType.PastimePVP;

    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;
    private readonly TestClock _clock = new();
    private readonly List<ScriptedPlayer> _players = [];

    protected SteppedServer()
    {
        TestPackage.Write(_folder);
        Start(options => options);
    }

    private protected PracticeServer Server { get; private set; } = null!;

    protected string Data => Path.Combine(_folder, "server");

    public void Dispose()
    {
        _players.ForEach(player => player.Dispose());
        Server.Dispose();
        Directory.Delete(_folder, recursive: true);
        Assert.DoesNotContain(Server.Log.Entries, entry => entry.What.Contains("Exception"));
    }

    private protected void Restart(Func<ServerOptions, ServerOptions> change)
    {
        Server.Dispose();
        Start(change);
    }

    private protected ScriptedPlayer Guest(SignInResult? again = null)
    {
        _players.Add(new ScriptedPlayer(Server.LoginPort, Server.Settle, again?.Account ?? "", again?.Secret ?? ""));
        return _players[^1];
    }

    /// <summary>One whose first deck has this card, and seven that leave nothing behind.</summary>
    private protected ScriptedPlayer GuestWith(int card)
    {
        var player = Guest();
        var cards = new[] { card, 101, 102, 103, 111, 112, 121, 122, 123 }.Distinct().Take(8).Select(id => new DeckData.Card(id, 1));
        player.Lobby.Send(SaveDeck.Id, new SaveDeck(new DeckData("Deck 1", [.. cards])).Write);
        player.Lobby.Take(ChangeGroupCardResult.Id);
        return player;
    }

    /// <summary>One against the computer, or two against each other, up to the preparation.</summary>
    private protected static void Prepare(params ScriptedPlayer[] players)
    {
        Array.ForEach(players, player => player.Apply(players.Length == 1 ? AgainstComputer : ForTwo));
        Array.ForEach(players, player => player.Follow());
        Array.ForEach(players, player => player.Load());
    }

    /// <summary>The same up to frame 0 of the fight. Of what they were sent, only the cards are left.</summary>
    private protected void Fight(params ScriptedPlayer[] players)
    {
        Prepare(players);
        Wait(3);
        foreach (var player in players)
        {
            player.Battle.Take(MsgRoomToClient.IdStartCombat);
            player.Battle.Inbox.RemoveAll(message => message.Id != AddHandCard.Id);
        }
    }

    /// <summary>Time passes in one leap, and nobody says a word.</summary>
    protected void Wait(double seconds)
    {
        Server.Settle();
        _clock.Now += TimeSpan.FromSeconds(seconds);
        Server.Settle();
    }

    /// <summary>So many times 30 frames, in which these players show that they are there.</summary>
    private protected void Run(int keyFrames, params ScriptedPlayer[] players)
    {
        for (var i = 0; i < keyFrames; i++)
        {
            Array.ForEach(players, player => player.KeepAlive());
            _clock.Now += TimeSpan.FromMilliseconds(990);
            Server.Settle();
        }
    }

    /// <summary>Plays his other cards until this one is in his hand, and waits until he can pay any.</summary>
    private protected AddHandCard Draw(ScriptedPlayer player, int row, params ScriptedPlayer[] others)
    {
        var hand = new List<AddHandCard>();
        while (true)
        {
            Run(12, [player, .. others]);
            hand.AddRange(player.Battle.TakeAll(AddHandCard.Id, AddHandCard.Read).Where(card => card.Player == player.Player));
            if (hand.Exists(card => card.Row == row))
                break;

            player.Play(hand[0], 0, player.Player == 0 ? 18 : -18);
            hand.RemoveAt(0);
        }

        player.Battle.Clear();
        return hand.Find(card => card.Row == row);
    }

    /// <summary>Of all key frames that have come by now.</summary>
    private protected static List<BattleEvent> EventsFor(ScriptedPlayer player) =>
        [.. player.Battle.TakeAll(KeyFrame.Id, KeyFrame.Read).SelectMany(keyFrame => keyFrame.Events)];

    protected int Count(string what) => Server.Log.Entries.Count(entry => entry.What.StartsWith(what));

    private void Start(Func<ServerOptions, ServerOptions> change) =>
        Server = new PracticeServer(change(new ServerOptions(_folder) { Data = Data, Ports = [], Seed = 1 }), _clock);

    private sealed class TestClock : TimeProvider
    {
        public TimeSpan Now;

        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public override long GetTimestamp() => Now.Ticks;

        public override DateTimeOffset GetUtcNow() => DateTimeOffset.FromUnixTimeSeconds(1_800_000_000) + Now;
    }
}
