namespace Whole.Tests;

/// <summary>A test with a battle of its own, on an empty stage. Player 0 is the local one and marches towards -z.</summary>
public abstract class UnitsOnMeadow : WholeGame
{
    // Rows of "npcdata".
    protected const int Pikeman = 101, Archer = 102, Captain = 103, Lancer = 105, GooseGirl = 106, Tank = 113, Hound = 121, Bear = 123;
    protected const int Fox = 124, Goose = 151, Ram = 111, Watchtower = 131, Palisade = 132, Chest = 133, Base = 801;

    // Rows of "stateeffect".
    protected const int Blow = 1, Frost = 2, March = 12, Plating = 16, Varnish = 22;

    private TestBattle? _battle;

    /// <summary>Starts at its first use: after the test has made its own rows and records.</summary>
    private protected TestBattle Battle => _battle ??= TestBattle.Start();

    public override void Dispose()
    {
        LeaveBattle();
        base.Dispose();
    }

    protected void LeaveBattle()
    {
        _battle?.Dispose();
        _battle = null;
    }

    /// <summary>A unit that is born, and neither marches nor looks for foes.</summary>
    protected Agent Standing(int player, int npcId, float x, float z)
    {
        var unit = Battle.Spawn(player, npcId, x, z);
        unit.BlackBoard.Destination = Vector3.Zero;
        unit.AttributeBasic.SearchRange = 0;
        UntilBorn(unit);
        unit.Position = new Vector3(x, 0, z);
        return unit;
    }

    protected static void UntilBorn(Agent unit) => Until(() => unit.IsBorned, "the birth", 5);

    /// <summary>By a blow of the other player's unit 2.</summary>
    protected static void Hit(Agent unit, float damage) => unit.SetCurHP((byte)(1 - unit.Player!.PlayerId), 2, Blow, -damage, false);

    /// <summary>Kills it, and waits until its body is back in the pool.</summary>
    protected static void Bury(Agent unit)
    {
        Hit(unit, 100_000);
        Until(() => unit.Unit is null, "the release of the body", 10);
    }

    /// <summary>Along the ground, to a centimetre unless told otherwise.</summary>
    protected static void AssertAt(float x, float z, Vector3 position, float within = 0.01f) =>
        Assert.True(Mathfx.Distance(new Vector3(x, 0, z), position) <= within, $"{position} is not at ({x}, {z})");
}
