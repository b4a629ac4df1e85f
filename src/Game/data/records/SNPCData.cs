namespace Meridel;

/// <summary>A kind of unit. Row 1 is the unit that casts skill cards; rows 800 to 999 are the players' bases.</summary>
public sealed class SNPCData
{
    public int IDNPC { get; set; }
    public int TechLevel { get; set; } // given to the unit when it is loaded
    public string PrefabName { get; set; } // its template, from the building pool when BigType is 3
    public int IDName { get; set; }
    public int IDIntro { get; set; }
    public string NpcIcon { get; set; }
    public string NpcIconGray { get; set; }
    public string WholeIcon { get; set; }
    public int SkillType1 { get; set; }
    public string SkillModify1 { get; set; }
    public int SkillType2 { get; set; }
    public string SkillModify2 { get; set; }
    public byte BigType { get; set; } // 0 human, 1 machine, 2 animal, 3 building
    public int AtkValue { get; set; } // at level 1
    public int HPmax { get; set; } // at level 1
    public float AtkDistance { get; set; }
    public float AtkSpeed { get; set; }
    public int UnitNumber { get; set; }
    public float MoveSpeed { get; set; } // metres per second

    // Skills with their levels, each there when its id is above 0.
    public int IDBornSkill { get; set; }
    public byte BornSkillLevel { get; set; }
    public int IDDeathSkill { get; set; }
    public byte DeathSkillLevel { get; set; }
    public int IDNormalSkill1 { get; set; }
    public byte NormalSkillLv1 { get; set; }
    public int IDNormalSkill2 { get; set; }
    public byte NormalSkillLv2 { get; set; }
    public int IDNormalSkill3 { get; set; }
    public byte NormalSkillLv3 { get; set; }
    public int IDSkill1 { get; set; }
    public byte SkillLv1 { get; set; }
    public int IDSkill2 { get; set; }
    public byte SkillLv2 { get; set; }
    public int IDSkill3 { get; set; }
    public byte SkillLv3 { get; set; }
    public int IDSkill4 { get; set; }
    public byte SkillLv4 { get; set; }
    public int IDSkill5 { get; set; }
    public byte SkillLv5 { get; set; }

    // Rows of "effectdata" with their levels, applied when the unit is set up.
    public int InitEffect1 { get; set; }
    public int InitEffectLevel1 { get; set; }
    public int InitEffect2 { get; set; }
    public int InitEffectLevel2 { get; set; }
    public int InitEffect3 { get; set; }
    public int InitEffectLevel3 { get; set; }
    public ushort SearchRange { get; set; } // metres in which a unit that moves looks for targets
    public string ScriptFile { get; set; } // Lua module below "Game.RoomUnit.", empty for none
    public int LifeCycle { get; set; } // seconds of battle time, 0 for no limit

    /// <summary>Slots 0 to 2 hold normal skills, 3 to 7 others, 9 the one at birth and 10 the one at death.</summary>
    internal (int Id, byte Level) Skill(int slot) => slot switch
    {
        0 => (IDNormalSkill1, NormalSkillLv1),
        1 => (IDNormalSkill2, NormalSkillLv2),
        2 => (IDNormalSkill3, NormalSkillLv3),
        3 => (IDSkill1, SkillLv1),
        4 => (IDSkill2, SkillLv2),
        5 => (IDSkill3, SkillLv3),
        6 => (IDSkill4, SkillLv4),
        7 => (IDSkill5, SkillLv5),
        9 => (IDBornSkill, BornSkillLevel),
        10 => (IDDeathSkill, DeathSkillLevel),
        _ => (-1, 0),
    };
}
