/*
 * Carries one row of the mission ladder: the mission's own columns, then three reward groups
 * numbered from 0, then two more columns of the mission.
 */
namespace Meridel;

/// <summary>A mission of the mission ladder.</summary>
public sealed class CMissionLevel
{
    public int MissionID { get; private set; }
    public int Level { get; private set; }
    /// <summary>
    /// Belongs to the mission itself, while Type0 to Type2 belong to the reward groups.
    /// </summary>
    public int Type { get; private set; }
    public int ContentId { get; private set; }
    public int AmountNeed { get; private set; }
    public int IsShowAmount { get; private set; }
    public int Type0 { get; private set; }
    public int ExcelId0 { get; private set; }
    public int Count0 { get; private set; }
    public int Type1 { get; private set; }
    public int ExcelId1 { get; private set; }
    public int Count1 { get; private set; }
    public int Type2 { get; private set; }
    public int ExcelId2 { get; private set; }
    public int Count2 { get; private set; }
    public int Link { get; private set; }
    public int TipsType { get; private set; }
}
