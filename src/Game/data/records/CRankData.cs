/*
 * Carries one rank's numbers as plain data, readable outside the class.
 */
namespace Meridel;

/// <summary>A rank and its season reward.</summary>
public sealed class CRankData
{
    public int Rank { get; private set; }
    public int Score { get; private set; }
    public int ResetScore { get; private set; }
    /// <summary>
    /// A byte, so it holds 0 to 255 only.
    /// </summary>
    public byte AssistCardType { get; private set; }
    public int BoxID { get; private set; }
    public int PrizeGold { get; private set; }
}
