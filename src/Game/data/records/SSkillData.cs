namespace Meridel;

/// <summary>A skill: its row of table "subskill" for each level, -1 where it has no such level.</summary>
public sealed class SSkillData
{
    public int IDSkill { get; set; }
    public int IDSkillSub0 { get; set; }
    public int IDSkillSub1 { get; set; }
    public int IDSkillSub2 { get; set; }
    public int IDSkillSub3 { get; set; }
    public int IDSkillSub4 { get; set; }
    public int IDSkillSub5 { get; set; }
    public int IDSkillSub6 { get; set; }
    public int IDSkillSub7 { get; set; }
    public int IDSkillSub8 { get; set; }
    public int IDSkillSub9 { get; set; }

    /// <summary>The row of "subskill" for levels 1 to 10, -1 for any other.</summary>
    internal int SubSkill(int level) => level switch
    {
        1 => IDSkillSub0,
        2 => IDSkillSub1,
        3 => IDSkillSub2,
        4 => IDSkillSub3,
        5 => IDSkillSub4,
        6 => IDSkillSub5,
        7 => IDSkillSub6,
        8 => IDSkillSub7,
        9 => IDSkillSub8,
        10 => IDSkillSub9,
        _ => -1,
    };
}
