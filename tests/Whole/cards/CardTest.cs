namespace Whole.Tests;

/// <summary>
/// A card plays its trick against dummies, and then once more with the very toy that has died in between. The card is
/// player 0's and faces -z.
/// </summary>
public abstract class CardTest : WholeGame
{
    protected const int Home = 0, Enemy = 1;
    protected const int Pikeman = 101, Archer = 102, Hound = 121, Palisade = 132;

    private const int DummyRow = 50, SmallDoll = 152;

    private readonly List<Agent> _toys = [];
    private Agent? _firstLife;

    protected CardTest()
    {
        Own.Row("npcdata", DummyRow, like: SmallDoll, ("HPmax", 20_000), ("IDNormalSkill1", -1), ("SearchRange", 0));
        Battle = TestBattle.Start();
    }

    private protected TestBattle Battle { get; }

    public override void Dispose()
    {
        Battle.Dispose();
        base.Dispose();
    }

    /// <summary>The numbers of cards are tuned now and then, so the tests ask for them.</summary>
    protected static int Attack(int unit) => TableTool.GetNpcData(unit)!.AtkValue;

    /// <summary>The number that the card's panel gives for this entry of "Game.UI.Texts"; 0 = it has none.</summary>
    protected float Told(int card, string value) => Lua($$"""
        for _, line in ipairs(include('Game.Data.Cards').Get({{card}}).values) do
          if line.name == include('Game.UI.Texts').{{value}} then
            return tonumber((string.match(line.text, '[%d.]+')))
          end
        end

        return 0
        """).Read<float>();

    protected static float Distance(Agent a, Agent b) => Vector3.Distance(a.Position, b.Position);

    protected void InBothLives(Action trick)
    {
        trick();
        foreach (var toy in _toys.Where(toy => toy.IsAlive))
            Kill(toy);

        _toys.Clear();
        Battle.Run(12); // until the longest spell has let its caster go
        trick();
    }

    /// <summary>The toy of the card. The second time it must come from the pool.</summary>
    protected Agent Play(int unit, float x, float z)
    {
        var toy = Spawn(Home, unit, x, z);
        Assert.Same(_firstLife ??= toy, toy);
        return toy;
    }

    protected Agent Spawn(int player, int unit, float x, float z)
    {
        _toys.Add(Battle.Spawn(player, unit, x, z));
        return _toys[^1];
    }

    /// <summary>A human with many hit points, who stands where he is put and never hits back.</summary>
    protected Agent Dummy(float x, float z, int player = Enemy)
    {
        var dummy = Spawn(player, DummyRow, x, z);
        dummy.BlackBoard.Destination = Vector3.Zero;
        Until(() => dummy.IsBorned, "the dummy's birth", 3);
        return dummy;
    }

    protected static void Kill(Agent toy) => toy.SetCurHP(Enemy, -1, 1, -toy.MaxHP - 1, false);

    /// <summary>What its next hits take, one by one.</summary>
    protected static int[] Losses(Agent victim, int count, float seconds = 20)
    {
        var losses = new int[count];
        for (var i = 0; i < count; i++)
        {
            var before = victim.HP;
            Until(() => victim.HP < before, $"hit {i + 1}", seconds);
            losses[i] = (int)MathF.Round(before - victim.HP);
        }

        return losses;
    }

    protected static int Lost(Agent victim) => (int)MathF.Round(victim.MaxHP - victim.HP);

    /// <summary>Metres that it gets on in a second.</summary>
    protected float Pace(Agent walker)
    {
        var from = walker.Position;
        Battle.Run(1);
        return Vector3.Distance(from, walker.Position);
    }
}
