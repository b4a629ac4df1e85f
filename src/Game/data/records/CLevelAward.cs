/*
 * Carries one row of level rewards as flat columns, with six groups of Type, ExcelId and Count.
 * Code that wants all rewards must name each group.
 */
namespace Meridel;

/// <summary>The rewards of a player's level.</summary>
public sealed class CLevelAward
{
    public int Level { get; private set; }
    /// <summary>
    /// A number and not a bool, so C# code has to compare it.
    /// </summary>
    public int IsShow { get; private set; }
    /// <summary>
    /// Groups count from 0, so Type5 belongs to the sixth reward.
    /// </summary>
    public int Type0 { get; private set; }
    public int ExcelId0 { get; private set; }
    public int Count0 { get; private set; }
    public int Type1 { get; private set; }
    public int ExcelId1 { get; private set; }
    public int Count1 { get; private set; }
    public int Type2 { get; private set; }
    public int ExcelId2 { get; private set; }
    public int Count2 { get; private set; }
    public int Type3 { get; private set; }
    public int ExcelId3 { get; private set; }
    public int Count3 { get; private set; }
    public int Type4 { get; private set; }
    public int ExcelId4 { get; private set; }
    public int Count4 { get; private set; }
    public int Type5 { get; private set; }
    public int ExcelId5 { get; private set; }
    public int Count5 { get; private set; }
}
