/*
 * Carries one row of duel rewards as flat columns: two that say when the row applies, then eleven
 * groups of Type, ExcelId and Count. The class has no list of the groups, so code that wants them
 * all must name each one.
 */
namespace Meridel;

/// <summary>The rewards of a duel series by its wins. Wins repeat for each kind of duel, so the table adds an index column.</summary>
public sealed class CDuelChest
{
    /// <summary>
    /// Does not pick out a row by itself. DuelType has to match as well.
    /// </summary>
    public int WinCount { get; private set; }
    public int DuelType { get; private set; }
    /// <summary>
    /// The first group bears no number, so the names run one behind the position: Type1 belongs to
    /// the second reward.
    /// </summary>
    public int Type { get; private set; }
    public int ExcelId { get; private set; }
    public int Count { get; private set; }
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
    public int Type6 { get; private set; }
    public int ExcelId6 { get; private set; }
    public int Count6 { get; private set; }
    public int Type7 { get; private set; }
    public int ExcelId7 { get; private set; }
    public int Count7 { get; private set; }
    public int Type8 { get; private set; }
    public int ExcelId8 { get; private set; }
    public int Count8 { get; private set; }
    public int Type9 { get; private set; }
    public int ExcelId9 { get; private set; }
    public int Count9 { get; private set; }
    /// <summary>
    /// The eleventh and last group, despite its number.
    /// </summary>
    public int Type10 { get; private set; }
    public int ExcelId10 { get; private set; }
    public int Count10 { get; private set; }
}
