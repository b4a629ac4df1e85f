using Meridel.Server;

namespace Whole.Tests;

/// <summary>
/// A battle that never ends: two armies of every kind of troops, in which each who falls is replaced. Deaths and births
/// come in key frames, one a second, which the real scripts read.
/// </summary>
internal sealed class Melee : IDisposable
{
    private const int KeyFramePeriod = 30;
    private const float HalfWidth = 8, Front = 4, Rear = 16; // metres, where they are born

    private readonly Random _random = new(1);
    private readonly List<(short Id, int Row)>[] _armies = [[], []];
    private readonly Queue<int>[] _reserves = [new(), new()]; // rows of those who wait for their birth
    private readonly int _mostBirths; // of a side in a key frame: it is whole after six
    private short _lastUnit = 3; // base and guard towers
    private int _frame;

    /// <param name="units">Of both sides together.</param>
    public Melee(int units)
    {
        _mostBirths = units / 12 + 1;
        var troops = Game.Server.Tables.Cards.Values.Where(card => card.CardType < CardType.Building).ToArray();
        foreach (var reserve in _reserves)
        {
            for (var i = 0; i < units / 2; i++)
                reserve.Enqueue(troops[i % troops.Length].NpcId);
        }

        Battle = TestBattle.Start(buildings: true, cards: [.. troops.Select(card => card.IDCard)], seconds: 0);
        Battle.NotesSent = false;
    }

    public TestBattle Battle { get; }

    /// <summary>Deaths so far.</summary>
    public int Fallen { get; private set; }

    /// <summary>Units that are alive, buildings too.</summary>
    public int Living => Battle.Room.GetPlayer(0)!.UnitCount + Battle.Room.GetPlayer(1)!.UnitCount;

    private static HeadlessGame Game => HeadlessGame.Current;

    public void Run(float seconds)
    {
        for (var frames = seconds / Clock.StepLength; frames > 0; frames--)
        {
            Serve();
            Frame();
        }
    }

    /// <summary>The server's part. It comes before each frame, and is left out of what is measured.</summary>
    public void Serve()
    {
        Game.PassTime(Clock.StepLength);
        if (_frame++ % KeyFramePeriod != 0)
            return;

        var events = new List<BattleEvent>();
        for (byte player = 0; player < 2; player++)
        {
            Bury(player, events);
            Reinforce(player, events);
        }

        Battle.Receive(new KeyFrame((ushort)_frame, [.. events]));
    }

    /// <summary>The game's part: a frame with one step.</summary>
    public void Frame() => World.Running.Frame(Clock.StepLength);

    public void Dispose() => Battle.Dispose();

    private void Bury(byte player, List<BattleEvent> events)
    {
        foreach (var unit in _armies[player].FindAll(unit => Battle.Room.GetUnit(player, unit.Id) is null))
        {
            events.Add(new Death(player, unit.Id, DeathType.Default));
            _armies[player].Remove(unit);
            _reserves[player].Enqueue(unit.Row);
            Fallen++;
        }
    }

    private void Reinforce(byte player, List<BattleEvent> events)
    {
        for (var born = 0; born < _mostBirths && _reserves[player].TryDequeue(out var row); born++)
        {
            var x = float.Lerp(-HalfWidth, HalfWidth, _random.NextSingle());
            var z = float.Lerp(Front, Rear, _random.NextSingle()) * (player == 0 ? 1 : -1);
            events.Add(new Birth(player, ++_lastUnit, row, BirthFlags.None, new Vector2(x, z)) { Frame = (ushort)_frame });
            _armies[player].Add((_lastUnit, row));
        }
    }
}
