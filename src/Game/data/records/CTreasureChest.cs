/*
 * Carries one chest's contents as flat columns: gold, medals and totals, then a set of columns for
 * each of four card colours. The class neither draws cards nor checks that a minimum lies below
 * its maximum.
 */
namespace Meridel;

/// <summary>What a treasure chest holds.</summary>
public sealed class CTreasureChest
{
    public int Id { get; private set; }
    public int Rank { get; private set; }
    /// <summary>
    /// A number, unlike IconName, which is a string.
    /// </summary>
    public int Name { get; private set; }
    public string IconName { get; private set; }
    public int BaseGold { get; private set; }
    public int ExtraGold { get; private set; }
    public int BaseMedal { get; private set; }
    public int ExtraMedal { get; private set; }
    public int CardTotalNum { get; private set; }
    public int CellTotalNum { get; private set; }
    public int OrangeCardNum { get; private set; }
    /// <summary>
    /// Orange, purple and blue each have a probability as a float beside their whole numbers.
    /// </summary>
    public float OrangeCardProbability { get; private set; }
    public int OrangeCardMinCellNum { get; private set; }
    public int OrangeCardMaxCellNum { get; private set; }
    public int PurpleCardNum { get; private set; }
    public float PurpleCardProbability { get; private set; }
    public int PurpleCardMinCellNum { get; private set; }
    public int PurpleCardMaxCellNum { get; private set; }
    public int BlueCardNum { get; private set; }
    public float BlueCardProbability { get; private set; }
    public int BlueCardMinCellNum { get; private set; }
    public int BlueCardMaxCellNum { get; private set; }
    /// <summary>
    /// White has a count and a cell range but no probability, so code that treats the colours alike
    /// must make an exception here.
    /// </summary>
    public int WhiteCardNum { get; private set; }
    public int WhiteCardMinCellNum { get; private set; }
    public int WhiteCardMaxCellNum { get; private set; }
}
