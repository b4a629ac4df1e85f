/*
 * Carries one row of "missiondata" as plain values; the name and content are kept as ids, so the
 * record alone holds no text to show.
 */
namespace Meridel;

/// <summary>A daily mission.</summary>
public sealed class SMissionData
{
    public int MissionID { get; private set; }
    public byte Type { get; private set; }
    public int MutualExclusion { get; private set; }
    public int RandomWeight { get; private set; }
    public int Rank { get; private set; }
    public int NameId { get; private set; }
    public int ContentId { get; private set; }
    public int AmountNeed { get; private set; }
    public int RewardGold { get; private set; }
}
