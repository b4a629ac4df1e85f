namespace Meridel;

/// <summary>What a unit can be asked for. The first sixteen are pairs: a base value, then ("0") its bonus.</summary>
public enum AttributeType
{
    AttHpMax, AttHpMax0,
    AttPAtk, AttPAtk0,
    AttPDef, AttPDef0,
    AttRateDodge, AttRateDodge0,
    AttRateHit, AttRateHit0,
    AttLuck, AttLuck0,
    AttLuckAnt, AttLuckAnt0,
    AttLuckHurt, AttLuckHurt0,

    // These have a bonus only.
    AttSpeed,
    AttDamageAdd, AttDamageSub,
    AttDodgeAdd, AttHitAdd, AttLuckAdd,
    AttDamageAddActBuilding, AttDamageSubActBuilding,
    AttDamageAddActStockade, AttDamageSubActStockade,
    AttFrzTime, AttBloodAbsorb, AttFrzRate,
    AttDamageSubSkillNpc,
    AttDamageAddHuman, AttDamageSubHuman,
    AttDamageAddMonster, AttDamageSubMonster,
    AttDamageAddMachine, AttDamageSubMachine,
    AttFixedDamage, AttDamageBlood,

    AttEffectEnd,
    AttEffectBegin = 0,
}
