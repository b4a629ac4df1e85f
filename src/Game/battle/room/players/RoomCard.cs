namespace Meridel;

/// <summary>A card in a player's hand.</summary>
public sealed class RoomCard
{
    /// <summary>Its number in this battle; never -1.</summary>
    public int CardId { get; set; }
    /// <summary>Its row of "basecard" and "usecard".</summary>
    public int ExcelId { get; set; }
    public int TechLv { get; set; }
    public int Cost { get; set; }
    /// <summary>Above 0 when it summons units.</summary>
    public int CallGroupId { get; set; }
    /// <summary>Above 0 when it casts a sub-skill.</summary>
    public int BindSkillId { get; set; }
    public SBaseCardData? TableData { get; set; }
    /// <summary>It is played and waits for the server's answer.</summary>
    public bool IsUsingHandCard { get; set; }
    /// <summary>It goes unless the server deals it again.</summary>
    public bool IsCheck { get; set; }
    /// <summary>Battle time at which it was played.</summary>
    public float usingHandCardTime { get; set; }
    public int PlayerId { get; set; }

    /// <summary>The row of "technocard" for its level, or -1.</summary>
    public int TechId => TableData?.TechnoId(TechLv) ?? -1;

    public void Init() => Clear();

    public void Clear()
    {
        CardId = ExcelId = TechLv = Cost = CallGroupId = BindSkillId = PlayerId = 0;
        usingHandCardTime = 0;
        TableData = null;
        IsUsingHandCard = false;
    }

    public override string ToString() => $"{ExcelId}({CardId})";
}
