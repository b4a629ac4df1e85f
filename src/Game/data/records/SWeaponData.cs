/*
 * Carries one row of "weapondata" as plain values, among them the prefabs for two sides, the skill
 * ids and the names for five conditions.
 */
namespace Meridel;

/// <summary>A weapon.</summary>
public sealed class SWeaponData
{
    public int IDWeapon { get; set; }
    public string RightPrefab { get; set; }
    public string LeftPrefab { get; set; }
    public int IDName { get; set; }
    public string Icon1 { get; set; }
    /// <summary>
    /// Whole numbers only, from 0 to 65535.
    /// </summary>
    public ushort LockRange { get; set; }
    public int IDSkill1 { get; set; }
    public int IDSkill2 { get; set; }
    public int IDSkill3 { get; set; }
    public int IDSkill4 { get; set; }
    public int IDSkillSpecial { get; set; }
    public int UnLockLv { get; set; }
    /// <summary>
    /// Four pairs follow, each an item and its number, held together by the digit that ends both
    /// names.
    /// </summary>
    public int UnLockItem1 { get; set; }
    public int UnLockNum1 { get; set; }
    public int UnLockItem2 { get; set; }
    public int UnLockNum2 { get; set; }
    public int UnLockItem3 { get; set; }
    public int UnLockNum3 { get; set; }
    public int UnLockItem4 { get; set; }
    public int UnLockNum4 { get; set; }
    public string IdleName { get; set; }
    public string RunName { get; set; }
    public string BeHitName { get; set; }
    public string DeathName { get; set; }
    public string FrzName { get; set; }
    public string Icon2 { get; set; }
}
