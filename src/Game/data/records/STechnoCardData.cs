/*
 * Carries one row of "technocard". The row has no column for its level: that follows from which of
 * the eight TechnoIdLv columns of SBaseCardData names it, and SBaseCardData.TechnoId makes that
 * choice, giving -1 outside levels 1 to 8.
 */
namespace Meridel;

/// <summary>A card at one tech level.</summary>
public sealed class STechnoCardData
{
    public int IDTechno { get; private set; }
    /// <summary>
    /// Leads back to the card, the opposite way to SBaseCardData.TechnoId.
    /// </summary>
    public int IDCard { get; private set; }
    public byte RareLevel { get; private set; }
    public string Icon { get; private set; }
    public string IconGray { get; private set; }
    public int IDName { get; private set; }
    public int IDIntro { get; private set; }
    public int LvUpType { get; private set; }
    public int LvUpCost { get; private set; }
    public int CardCost { get; private set; }
    public int UnitNumberModify { get; private set; }
    public float AtkValueModify { get; private set; }
    public float MaxHPModify { get; private set; }
    public float AtkDistanceModify { get; private set; }
    public float AtkSpeedModify { get; private set; }
    public float RangeModify { get; private set; } // takes the place of the card's EffectRange
    public int SkillType1 { get; private set; }
    public string SkillModify1 { get; private set; }
    public int SkillType2 { get; private set; }
    public string SkillModify2 { get; private set; }
    public int IDIntroModify { get; private set; }
}
