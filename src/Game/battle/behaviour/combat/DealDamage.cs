/*
 * Turns the hit of a projectile on a unit into its effects and, as a separate job, asks the server
 * for the units that a skill calls. DealHitUnit takes a Hit snapshot and leads it through Land,
 * IsBlocked, CalcDealDamage, Absorb and StealLife, then ends in Wound or ShowMiss. The order
 * matters: hooks and states come before the numbers are read, and temporary effects are dropped
 * only after them. The class keeps no state of its own; results go to the two agents.
 */
using static Meridel.AttributeType;

namespace Meridel;

/// <summary>What one hit does to one unit: hooks, states, shields, damage, life steal, and the report of a death.</summary>
public static class DealDamage
{
    // Column "CalcType" of table "stateeffect".
    internal const byte Summons = 3;
    private const byte StatesOnly = 2;
    private const byte Blockable = 0;

    // Column "ActObj".
    private const byte OnAttacker = 1;

    private const float NoDamage = 0.001f;
    private const float Absorbed = 0.1f;

    public static void DealHitUnit(AirBullet bullet, Agent aBeAttackerAgent)
    {
        if (bullet.Attacker is not { } attacker)
            return;

        // A missing row, or one that summons, ends the hit here, before a hook, state or shield is
        // touched.
        if (TableTool.GetSkillDataDamage(bullet.SkillDamageId) is not { CalcType: not Summons } row)
            return;

        // Read first: a hook may end the projectile.
        var hit = new Hit(attacker, aBeAttackerAgent, row, bullet.sBulletLib?.DeathType ?? DeathType.Default, bullet.GetPos());
        // The && keeps a hit that Land has ended from using up a blow of the shield.
        var isHarmful = Land(hit) && !IsBlocked(hit);
        var damage = isHarmful ? Absorb(hit.Target, CalcDealDamage(attacker, hit.Target)) : 0;
        if (damage > 0)
            StealLife(hit, damage);

        attacker.AttributeEffect.DelTempSingleEffect();
        if (hit.Target != attacker)
            hit.Target.AttributeEffect.DelTempSingleEffect();

        // A blocked hit has isHarmful false and shows nothing. CalcDealDamage gives at least 1, so
        // "Miss" is left for a hit that the damage shield took whole.
        if (damage >= NoDamage)
            Wound(hit, damage);
        else if (isHarmful)
            ShowMiss(hit.Target);
    }

    /// <summary>Asks the server for the units that a skill calls. Each client asks for those that it steers.</summary>
    internal static void CallUnitBySkill(Agent? aCaller, int nSubSkillID, int nDamageID, Vector3 vPos, Quaternion agentRotation)
    {
        if (Room.Current is null || aCaller is not { Unit: not null, Player: { } player })
            return;

        if (!player.IsComputer && !player.IsLocalPlayer)
            return;

        var forward = Vector3.Transform(Vector3.UnitZ, agentRotation);
        // Atan2 gives -180 to 180 degrees from the Z axis; adding 360 and taking the remainder
        // moves that to 0 up to 360. Facing -X is -90, sent as 270.
        var yaw = (float.RadiansToDegrees(SameMath.Atan2(forward.X, forward.Z)) + 360) % 360;
        new CallUnit(player.PlayerId, aCaller.UnitId, nSubSkillID, nDamageID, vPos.X, vPos.Z, yaw).Send();
    }

    /// <summary>Tells the scripts and brings the state. False: that is all the hit does.</summary>
    private static bool Land(in Hit hit)
    {
        var (attacker, target, row, _, _) = hit;
        if (!target.IsAlive)
            return true;

        attacker.OnHit(target, row);
        target.OnBeHit(attacker, row);
        var receiver = row.ActObj == OnAttacker ? attacker : target;
        // Runs before the last test, so the state is brought even by a row that does nothing else,
        // and to a target immune to damage.
        BuffState.AddBuffStateFromSkill(receiver, attacker, row.IDDamage, EffectFlag.AttIsInitSkill);
        return row.CalcType != StatesOnly && !target.IsHaveStatus(StatusType.GoodImmunityDamage);
    }

    /// <summary>Uses up one blow of a shield that counts blows.</summary>
    private static bool IsBlocked(in Hit hit)
    {
        // Goes in as one blow and comes back as what the shield left of it. CalcType is tested
        // first, so that other rows use up nothing.
        var blows = 1f;
        return hit.Row.CalcType == Blockable
            && hit.Target.CastStatusValue(StatusType.GoodStatusDamageCounteractCount, ref blows)
            && blows < Absorbed;
    }

    /// <summary>What a shield that takes damage lets through.</summary>
    private static float Absorb(Agent target, float damage)
    {
        // The shield writes the rest back into damage. Behind a shield, a rest of 0.05 counts as
        // 0, while one of 5 goes through.
        var wasShielded = target.CastStatusValue(StatusType.GoodStatusDamageCounteract, ref damage);
        return wasShielded && damage <= Absorbed ? 0 : damage;
    }

    /// <summary>
    /// The target's modifiers are added, so they must be negative to protect. Attack 100 with
    /// amount -10 and share -0.2 gives -10 + 100 * 0.8 = 70; the share does not scale the flat
    /// amount, and the result is at least 1.
    /// </summary>
    private static float CalcDealDamage(Agent aAttackerAgent, Agent aBeAttackerAgent)
    {
        var attack = AttackValue(aAttackerAgent.AttributeEffect, aBeAttackerAgent);
        var againstKind = aAttackerAgent.IsForUseSkill ? AttDamageSubSkillNpc : ByKind(aAttackerAgent).Defence;
        var (amount, share) = Modifier(aBeAttackerAgent.AttributeEffect, AttDamageSub, againstKind);
        return MathF.Max(1, amount + attack * (1 + share));
    }

    /// <summary>
    /// Here the share scales the flat bonus too: Patk 50, 10 by health and amount 5 with share 0.2
    /// give 65 * 1.2 = 78.
    /// </summary>
    private static float AttackValue(AttributeEffect attacker, Agent target)
    {
        var fixedDamage = attacker.CalcPropValue(AttFixedDamage, 0);
        // Fixed damage replaces attack and bonuses, but CalcDealDamage still applies the target's
        // modifiers to it.
        if (fixedDamage >= 0.0001f)
            return fixedDamage;

        var byHealth = attacker.CalcPropValue(AttDamageBlood, target.AttributeEffect.MaxHealth);
        var (amount, share) = Modifier(attacker, AttDamageAdd, ByKind(target).Attack);
        return (attacker.Patk + byHealth + amount) * (1 + share);
    }

    /// <summary>The attributes that count when hitting this kind of unit, and when being hit by it.</summary>
    private static (AttributeType? Attack, AttributeType? Defence) ByKind(Agent unit) => unit.GetObjectType() switch
    {
        TsObjType.CtMonster => (AttDamageAddMonster, AttDamageSubMonster),
        TsObjType.CtHuman => (AttDamageAddHuman, AttDamageSubHuman),
        TsObjType.CtBuilding => (AttDamageAddActBuilding, AttDamageSubActBuilding),
        TsObjType.CtMachine => (AttDamageAddMachine, AttDamageSubMachine),
        _ => (null, null),
    };

    private static (float Amount, float Share) Modifier(AttributeEffect unit, AttributeType always, AttributeType? byKind)
    {
        var amount = unit.EffectAddDataValue(always);
        var share = unit.EffectMultiDataValue(always);
        if (byKind is not { } kind)
            return (amount, share);

        return (amount + unit.EffectAddDataValue(kind), share + unit.EffectMultiDataValue(kind));
    }

    private static void StealLife(in Hit hit, float damage)
    {
        // The arrow of a fallen unit must not raise it again.
        var attacker = hit.Attacker;
        // Reckoned from the damage behind the shield, before Wound applies its floor to the
        // health, so overkill counts too.
        var stolen = attacker.AttributeEffect.CalcPropValue(AttBloodAbsorb, damage);
        if (stolen > 0.01f && attacker.IsAlive)
            attacker.SetCurHP(attacker.OwnerId, (short)attacker.UnitId, hit.Row.IDDamage, stolen, hit.Target.IsStockade());
    }

    private static void ShowMiss(Agent target)
    {
        if (target.HUD is not { } hud)
            return;

        hud.AddFloatText(UIHUDFloatType.BeHit, "Miss");
        hud.SetHp(target.HP / target.AttributeEffect.MaxHealth);
    }

    private static void Wound(in Hit hit, float damage)
    {
        var (attacker, target, row, deathType, position) = hit;
        if (target.IsLowBaseInReplay)
            damage = Agent.MostDamageToLowBase;

        var before = target.HP;
        var after = MathF.Max(Agent.LeastHp, before - damage);
        target.HP = after;

        var isSkill = attacker.IsForUseSkill;
        var attackerId = attacker.Unit is null && isSkill ? attacker.SkillUnitId : attacker.UnitId;
        var sign = GameParam.SyncUnitDamageData;
        // The change is reported with its sign: 100 HP less 30 damage gives -30.
        attacker.SetAttackInfo(row.IDDamage, target.OwnerId, target.UnitId, after - before, isSkill, sign);
        target.SetBeAttackInfo(row.IDDamage, attacker.OwnerId, attackerId, after - before, isSkill, sign);
        target.SetInjuryData();
        if (target.HUD is { } hud)
        {
            hud.Show();
            hud.AddFloatText(UIHUDFloatType.BeHit, damage);
            hud.SetHp(after / target.AttributeEffect.MaxHealth);
        }

        target.BlackBoard.DeathType = deathType;
        target.BlackBoard.DamageSourcePosition = position;
        if (after <= 0 && target.Unit is { } unit)
            target.Player?.RequestDestroyUnit(unit, attacker.OwnerId, attackerId, isSkill, deathType, row.IDDamage, damage);
    }

    private readonly record struct Hit(Agent Attacker, Agent Target, SSkillDataDamage Row, DeathType DeathType, Vector3 Position);
}
