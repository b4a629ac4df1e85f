using System.Collections;
using System.Reflection;

namespace Whole.Tests;

/// <summary>
/// A battle of dummies: pikemen of 1000 hit points and attack 100 that neither walk nor strike. The test shoots for them.
/// </summary>
public abstract class ShootingRange : WholeGame
{
    protected const int Dummy = 9001;
    protected const int PlainHit = 1; // the state of a blow without effects

    private TestBattle? _battle;
    private int _lastId = 9100;

    protected ShootingRange() => Own.Row(
        "npcdata", Dummy, like: 101, ("HPmax", 1000), ("AtkValue", 100), ("MoveSpeed", 0), ("IDNormalSkill1", -1));

    /// <summary>Begins at its first use.</summary>
    private protected TestBattle Battle
    {
        get => _battle ??= TestBattle.Start();
        set => _battle = value;
    }

    public override void Dispose()
    {
        _battle?.Dispose();
        base.Dispose();
    }

    /// <summary>A unit whose birth is over, facing +z.</summary>
    protected Agent Stand(int player, float x, float z, int npcId = Dummy)
    {
        var unit = Battle.Spawn(player, npcId, x, z);
        Until(() => unit.IsBorned && !unit.Invulnerable, $"the birth of {npcId}", 5);
        unit.Rotation = Quaternion.Identity;
        return unit;
    }

    /// <summary>A dummy with other values.</summary>
    protected int Npc(params (string, object)[] values) => Row("npcdata", Dummy, values);

    /// <summary>A real card, with an attack that its balancing does not change.</summary>
    protected int Card(int npcId, int attack)
    {
        Own.Row("npcdata", npcId, like: npcId, ("AtkValue", attack));
        return npcId;
    }

    /// <summary>A skill whose only level is a copy of this row of "subskill".</summary>
    protected int Skill(int like, params (string, object)[] values)
    {
        var id = Row("subskill", like, values);
        Own.Row("skill", id, like: 101, ("IDSkillSub0", id));
        return id;
    }

    /// <summary>A good state without damage. Each effect is an amount, or with "%" a share, of a kind: "10:50%".</summary>
    protected int State(string effects, float time = 60, params (string, object)[] values)
    {
        List<(string, object)> row = [("CalcType", 2), ("IsAvail", 1), ("EffectTime", time)];
        foreach (var (index, text) in effects.Split(' ', StringSplitOptions.RemoveEmptyEntries).Index())
        {
            var kindAndLevel = text.TrimEnd('%').Split(':');
            var effect = Row("effectdata", like: text.EndsWith('%') ? 102 : 101, ("EffectNo", kindAndLevel[0]));
            row.Add(($"IDEffect{index + 1}", effect));
            row.Add(($"EffectLevel{index + 1}", kindAndLevel[1]));
        }

        return Row("stateeffect", PlainHit, [.. row, .. values]);
    }

    /// <summary>A bullet record of this type with these further fields; gives its name.</summary>
    protected string Bullet(string type, string fields = "")
    {
        var name = $"shot{++_lastId}";
        Own.Bullet(name, $$"""{ "AttackType": "BULLET_ATTACK_TYPE_{{type}}"{{(fields == "" ? "" : ",")}} {{fields}} }""");
        return name;
    }

    /// <summary>Built and waiting.</summary>
    protected static AttackBullet Load(Agent attacker, Agent? target, string bullet, int state = PlainHit)
    {
        var shot = new AttackBullet { FireTime = 0 };
        AirBulletPool.CreateBullet(attacker, target, target?.UnitId ?? -1, bullet, state, 101, false, shot);
        Until(() => shot.IsValid || shot.FireTime < 0, $"the bullet {bullet}", 5);
        return shot;
    }

    protected static AirBullet Shoot(Agent attacker, Agent? target, string bullet, int state = PlainHit)
    {
        var shot = Load(attacker, target, bullet, state);
        var built = shot.BulletObj!;
        shot.Fire();
        return built;
    }

    /// <summary>One blow; gives what it took from the target.</summary>
    protected static float Strike(Agent attacker, Agent target, int state = PlainHit)
    {
        var before = target.HP;
        Shoot(attacker, target, "melee", state);
        Frame();
        return MathF.Round(before - target.HP, 2);
    }

    /// <summary>Steps until it has ended, and counts the steps.</summary>
    protected static int StepsOf(AirBullet bullet)
    {
        var steps = 0;
        Until(() => bullet.Released || steps++ < 0, "the end of the bullet", 20);
        return steps;
    }

    /// <summary>The next projectile of this shape comes some frames late.</summary>
    protected static void ForgetTemplate(string name)
    {
        var templates = typeof(NewSpawnPool).GetField("_PrefabsDict", BindingFlags.Instance | BindingFlags.NonPublic)!;
        ((IDictionary)templates.GetValue(NewPool.Bullet)!).Remove(name);
    }

    protected static void Kill(Agent unit) => unit.SetCurHP(255, -1, PlainHit, -1e6f, false);

    /// <summary>Kills the unit, and gives the unit that its object becomes next.</summary>
    protected Agent Recycle(Agent unit, int player, float x, float z)
    {
        var npcId = unit.ExcelId;
        Kill(unit);
        Until(() => unit.Unit is null, "the body to leave", 10);
        Assert.Same(unit, Stand(player, x, z, npcId));
        return unit;
    }

    /// <summary>The attributes advance by these, twice a second; here they do without the battle.</summary>
    protected static void Tick(Agent unit, int count = 1)
    {
        for (var i = 0; i < count; i++)
            unit.AttributeEffect.Logic(0.5f);
    }

    private int Row(string table, int like, params (string, object)[] values)
    {
        Own.Row(table, ++_lastId, like, values);
        return _lastId;
    }
}
