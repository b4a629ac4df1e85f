namespace Meridel;

/// <summary>The kind of change that an effect makes: column "EffectNo" of table "effectdata".</summary>
public enum EffectType
{
    Invalid = -1,

    // Change an attribute.
    MaxHp1 = 1, PAtk2, PDef3, RateDoge4, RateHit5, Luck6, LuckAnt7, LuckHurt8,
    Speed9, DamageAdd10, DamageSub11, DodgeAdd12, HitAdd, LuckAdd,
    DamageAddBuilding15, DamageSubBuilding16, DamageAddStockade17, DamageSubStockade18,
    StatusFrzTime19, BloodAbsorb20, StatusFrzRate21, DamageSubSkill22,
    DamageAddHuman23, DamageSubHuman24, DamageAddMonster25, DamageSubMonster26, DamageAddMachine27, DamageSubMachine28,
    FixedDamage29, DamageBlood30,

    // Handed to the unit.
    LoseHp300 = 300, AddHp301, LoseMp302, AddMp303,
    HpAdd400 = 400, HpMulti401, RemoveCounteractStatus402,

    // Set a status.
    CannotHit500 = 500, StatusFrz501, StatusBaTi502, StatusDamageCounteract503, StatusDamageCounteractCount504,
    ImmunityDamage505, StatusImmunityBadStatus506, StatusInviolacy507, StatusCamouflage508, StatusNoAction509,
}
