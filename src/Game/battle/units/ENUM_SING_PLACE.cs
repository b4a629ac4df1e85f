/*
 * Numbers the places on a unit where something can be attached, and the ways an effect then stays
 * with it. Only 500 and 600 are written out; the other values follow from the order of the lines,
 * so a name put in between shifts those after it, up to the next written number.
 */
namespace Meridel;

/// <summary>Where on a unit something is attached: up to 12 a bone, from 500 on a place around the body.</summary>
public enum ENUM_SING_PLACE
{
    [AliasName("Body centre")] SING_PLACE_BIP,
    [AliasName("Head")] SING_PLACE_HEAD,
    [AliasName("Left hand")] SING_PLACE_HAND_L,
    [AliasName("Right hand")] SING_PLACE_HAND_R,
    [AliasName("Left foot")] SING_PLACE_FOOT_L,
    [AliasName("Right foot")] SING_PLACE_FOOT_R,
    [AliasName("Hit point 1")] SING_PLACE_HIT_POS_1,
    [AliasName("Hit point 2, computed from the projectile's bounds")] SING_PLACE_HIT_POS_CALC,
    [AliasName("Turret 1")] SING_PLACE_BODY_GUN_1,
    [AliasName("Turret 2")] SING_PLACE_BODY_GUN_2,
    [AliasName("Muzzle 1")] SING_PLACE_MUZZLE_1,
    [AliasName("Muzzle 2")] SING_PLACE_MUZZLE_2,
    [AliasName("Thruster")] SING_PLACE_PROPELLER,
    /// <summary>
    /// Equals 13, since the bones before it run from 0 to 12; a bone added above raises it by one.
    /// </summary>
    [AliasName("Number of bones, do not choose this")] SING_PLACE_BODY_POS_MAX_NUM,
    [AliasName("Above the head")] SING_PLACE_OVERHEAD = 500,
    [AliasName("A little above the sole")] SING_PLACE_SOLE_CENTER_UP,
    [AliasName("Sole centre")] SING_PLACE_SOLE_CENTER,
    /// <summary>
    /// Places around the body end at 502, well below this mark.
    /// </summary>
    [AliasName("Marks a range, do not choose this")] SING_PLACE_ANY_BONE_INDEX_BEGIN = 600,
    [AliasName("Marks the end, do not choose this")] SING_PLACE_NUMBERS,
}

/// <summary>How an effect stays with the unit it is attached to.</summary>
public enum ENUM_ASS_OBJ_TYPE
{
    [AliasName("Takes the place at creation")] ASS_OBJ_TYPE_NONE,
    [AliasName("Takes place and heading at creation")] ASS_OBJ_TYPE_BIRTH,
    [AliasName("Keeps place and heading")] ASS_OBJ_TYPE_ALLWAY,
    [AliasName("Keeps the place")] ASS_OBJ_TYPE_NO_ALLWAY,
}
