namespace Meridel;

/// <summary>A card that a player can own and play.</summary>
public sealed class SBaseCardData
{
    public int IDCard { get; private set; }
    public byte CardType { get; private set; } // see the class CardType
    public byte RareLevel { get; private set; }
    public int Cost { get; private set; }
    public float BornRange { get; private set; } // metres beyond the front line; 0 or less: up to the farthest line
    public int NpcId { get; private set; }
    public int GroupId { get; private set; }
    public int SkillId { get; private set; } // row of "subskill" that a skill card casts, -1 for units
    public int CompositeCost { get; private set; }
    public int DestroyCost { get; private set; }
    public float EffectRange { get; private set; } // metres, shown while the card is dragged
    public int EffectType { get; private set; } // what is marked within it
    public float AreaSizeX { get; private set; }
    public float AreaSizeZ { get; private set; } // free ground that the card needs
    public int TechnoIdLv1 { get; private set; } // rows of "technocard"
    public int TechnoIdLv2 { get; private set; }
    public int TechnoIdLv3 { get; private set; }
    public int TechnoIdLv4 { get; private set; }
    public int TechnoIdLv5 { get; private set; }
    public int TechnoIdLv6 { get; private set; }
    public int TechnoIdLv7 { get; private set; }
    public int TechnoIdLv8 { get; private set; }
    public int Order { get; private set; } // among cards of equal cost
    public int IsOpen { get; private set; } // 1: listed among its kind
    public int LowRank { get; private set; }

    /// <summary>The row of "technocard" for levels 1 to 8, -1 for any other.</summary>
    internal int TechnoId(int level) => level switch
    {
        1 => TechnoIdLv1,
        2 => TechnoIdLv2,
        3 => TechnoIdLv3,
        4 => TechnoIdLv4,
        5 => TechnoIdLv5,
        6 => TechnoIdLv6,
        7 => TechnoIdLv7,
        8 => TechnoIdLv8,
        _ => -1,
    };
}
