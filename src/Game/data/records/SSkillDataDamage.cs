namespace Meridel;

/// <summary>What a hit does, and the state (buff) that it leaves on a unit.</summary>
public sealed class SSkillDataDamage
{
    public int IDDamage { get; set; }
    public int IDDamageName { get; set; }
    public int IDDamageIcon { get; set; }
    public byte CalcType { get; set; } // 3 summons, 2 deals no damage, 0 deals damage that a shield can cancel, else plain damage
    public byte ActObj { get; set; } // 1: the state goes on the attacker
    public float EffectTime { get; set; } // seconds
    public byte IsAvail { get; set; } // 1: helps whoever has it
    public byte OverLayer { get; set; } // most layers, at least 1
    public string StatusEffectUIName { get; set; } // icon above the unit; 2 characters or fewer show none
    public string StatusEffectName { get; set; } // particles on the unit; 2 characters or fewer show none
    public int SingPlace { get; set; } // where on the unit

    // Rows of "effectdata" with their levels.
    public int IDEffect1 { get; set; }
    public int EffectLevel1 { get; set; }
    public int IDEffect2 { get; set; }
    public int EffectLevel2 { get; set; }
    public int IDEffect3 { get; set; }
    public int EffectLevel3 { get; set; }
    public int IDEffect4 { get; set; }
    public int EffectLevel4 { get; set; }
    public int IDEffect5 { get; set; }
    public int EffectLevel5 { get; set; }
    public int IDEffect6 { get; set; }
    public int EffectLevel6 { get; set; }
    public int IDEffect7 { get; set; }
    public int EffectLevel7 { get; set; }
    public int IDEffect8 { get; set; }
    public int EffectLevel8 { get; set; }

    /// <summary>Effects 1 to 8. An id below 1 ends the list.</summary>
    internal (int Id, int Level) Effect(int number) => number switch
    {
        1 => (IDEffect1, EffectLevel1),
        2 => (IDEffect2, EffectLevel2),
        3 => (IDEffect3, EffectLevel3),
        4 => (IDEffect4, EffectLevel4),
        5 => (IDEffect5, EffectLevel5),
        6 => (IDEffect6, EffectLevel6),
        7 => (IDEffect7, EffectLevel7),
        8 => (IDEffect8, EffectLevel8),
        _ => (0, 0),
    };
}
