using System.Globalization;
using System.Runtime.CompilerServices;

namespace Whole.Tests;

/// <summary>Is stepped among the units of a battle, and holds the board on each step against what the players were promised.</summary>
internal sealed class Witness : LGObject
{
    // Steps within which it must have happened.
    private const int Coming = 15, Start = 2, Birth = 90;
    private const int FirstDeed = 270; // friends who stand and strike may wall one in for 8 s
    private const float Edge = 0.4f; // metres: who runs gets so far into a burst before it is over

    /// <summary>What must burst where each of these lands, whatever has become of its target.</summary>
    private static readonly Dictionary<string, string> Bursts = new() { ["stone"] = "blast", ["slam"] = "slam_ring" };

    private readonly Dictionary<(int Player, int Unit), Toy> _toys = [];
    private readonly List<Promise> _promises = [];
    private readonly List<(string Burst, int Since)> _awaited = [];
    private TestContent _scripts = null!;
    private int _step;

    public List<string> Faults { get; } = [];

    /// <summary>By each player.</summary>
    public int[] CardsPlayed { get; } = [0, 0];

    /// <param name="scripts">Through them it hears of deaths and of shots that end.</param>
    public static Witness Join(TestContent scripts)
    {
        var witness = new Node("Witness").Add<Witness>();
        witness._scripts = scripts;
        foreach (var player in Room.Current!.Players)
            player.RemoveHandCardEvent += card => witness.NotePlayed(player.PlayerId, player.GetHandCardByCardId(card)!.ExcelId);

        LuaManager.SharedEnv["noteDeath"] = ScriptValue.From<Action<Agent>>(witness.NoteDeath);
        LuaManager.SharedEnv["noteShotEnd"] = ScriptValue.From<Action<AirBullet>>(witness.NoteShotEnd);
        scripts.Run("""
            local note, noteShotEnd = G.noteDeath, G.noteShotEnd
            ScriptOverrides.Set('LGC_Bullet.OnDiePre', function(shot) noteShotEnd(shot) end)
            ScriptOverrides.Set('RoomPlayer.OnAgentDeath', function(player, agent, ...)
              note(agent)
              ScriptOverrides.Original('RoomPlayer.OnAgentDeath', player, agent, ...)
            end)
            """);
        LGObjectManager.AddObject(witness);
        return witness;
    }

    public override void FrameMove(FPS_INTERVAL tier)
    {
        if (tier != FPS_INTERVAL.FPS_INTERVAL_30 || TsTime.IsPause || !Room.HasCombat())
            return;

        _step++;
        foreach (var player in Room.Current!.Players)
        {
            foreach (var entry in player.Units)
                Look(player.PlayerId, entry.Unit);
        }

        foreach (var promise in _promises)
        {
            if (promise.Step + Coming == _step && promise.Missing > 0)
                Faults.Add($"step {_step}: card {promise.Card} of player {promise.Player} brought {promise.Missing} too few");
        }

        foreach (var (burst, since) in _awaited)
        {
            if (since + Coming == _step)
                Faults.Add($"step {_step}: no {burst} where a shot has landed");
        }
    }

    public override string ToString() => $"{string.Join(" and ", CardsPlayed)} cards, {_toys.Count} toys";

    private void NotePlayed(int player, int card)
    {
        CardsPlayed[player]++;
        if (TableTool.GetBaseCardData(card)!.CardType == CardType.Skill)
            return;

        // Such as "3 × 249".
        var told = _scripts.Run($"return include('Game.Data.Cards').Get({card}).values[1].text").ToString().Split(" × ");
        var count = told.Length > 1 ? int.Parse(told[0], CultureInfo.InvariantCulture) : 1;
        _promises.Add(new Promise(player, card, _step, float.Parse(told[^1], CultureInfo.InvariantCulture)) { Missing = count });
    }

    private void NoteDeath(Agent unit)
    {
        // A blow, a spell and the end of its time all take its hit points first.
        if (Room.HasCombat() && _toys.GetValueOrDefault((unit.Player!.PlayerId, unit.UnitId)) is { } toy && unit.HP > 0)
            Blame(toy, $"falls with {unit.HP} hit points");
    }

    private void NoteShotEnd(AirBullet shot)
    {
        if (!IsFired(shot) || !Room.HasCombat())
            return;

        if (Bursts.TryGetValue(shot.BulletName, out var burst))
            _awaited.Add((burst, _step));
        else if (shot.sBulletLib is { AttackType: ENUM_BULLET_ATTACK_TYPE.BULLET_ATTACK_TYPE_TRAP, Duration: < 1 } area)
            NoteBurst(shot, area.Radius - Edge);
    }

    /// <summary>One that is over at once hits all for whom it is meant and who stand in it.</summary>
    private void NoteBurst(AirBullet shot, float radius)
    {
        _awaited.Remove(_awaited.Find(awaited => awaited.Burst == shot.BulletName));
        foreach (var unit in Room.Current!.Players.SelectMany(player => player.Units).Select(entry => entry.Unit.Agent))
        {
            // It can still be hit only when it was not.
            if (unit is { IsBorned: true } && Mathfx.Distance(unit.Position, shot.GetPos()) < radius && shot.IsCanAttack(unit))
                Faults.Add($"step {_step}: {shot.BulletName} at {shot.GetPos()} spares {unit.Node.Name} {unit.UnitId} at {unit.Position}");
        }
    }

    private void Look(int player, RoomUnit unit)
    {
        if (!_toys.TryGetValue((player, unit.UnitId), out var toy))
            _toys.Add((player, unit.UnitId), toy = Welcome(player, unit));

        var age = _step - toy.Since;
        if (unit.Agent is not { HasBegun: true } agent)
        {
            if (age == Start)
                Blame(toy, "does not start");

            return;
        }

        if (toy.Promise is { } promise && agent.MaxHP != promise.HitPoints)
            Blame(toy, $"has {agent.MaxHP} hit points for {promise.HitPoints}");

        if (!agent.IsBorned || !agent.IsVisible)
        {
            if (age >= Birth)
                Blame(toy, "is not to be seen");

            toy.BirthPlace = agent.Position;
        }
        else if (!toy.HasActed)
        {
            toy.HasActed = !agent.MoveableObject || agent.AnimFsm.CurrentState is AnimStateAttackTarget or AnimStateFrz
                || Mathfx.Distance(agent.Position, toy.BirthPlace) > 0.5f;
            if (!toy.HasActed && age == FirstDeed)
                Blame(toy, $"does nothing at {agent.Position} in {agent.AnimFsm.CurrentState}");
        }
    }

    private Toy Welcome(int player, RoomUnit unit)
    {
        var promise = _promises.Find(promise => promise.Missing > 0 && promise.Player == player
            && TableTool.GetBaseCardData(promise.Card)!.NpcId == unit.ExcelId);
        if (promise is not null)
            promise.Missing--;

        return new Toy($"{TableTool.GetNpcData(unit.ExcelId)!.PrefabName} {unit.UnitId} of player {player}", _step, promise);
    }

    private void Blame(Toy toy, string what) => Faults.Add($"step {_step}: {toy.Name} {what}");

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "_BulletEnable")]
    private static extern ref bool IsFired(AirBullet shot);

    private sealed record Promise(int Player, int Card, int Step, float HitPoints)
    {
        public int Missing { get; set; }
    }

    /// <param name="Promise">None for those of the stage and those that others have made.</param>
    private sealed record Toy(string Name, int Since, Promise? Promise)
    {
        public Vector3 BirthPlace { get; set; }
        public bool HasActed { get; set; }
    }
}
