/*
 * Carries one row of "researchaward", built around three pairs of a card type and a number of
 * cards: two for what the plan takes, one for what it gives.
 */
namespace Meridel;

/// <summary>A research plan: the cards it takes and gives.</summary>
public sealed class SResearchAwardData
{
    public int PlanID { get; private set; }
    public byte SponsorCardType { get; private set; }
    public int SponsorCardNum { get; private set; }
    public byte AssistCardType { get; private set; }
    public int AssistCardNum { get; private set; }
    public byte AwardCardType { get; private set; }
    public int AwardCardNum { get; private set; }
    public int ElapsedTime { get; private set; }
    public int Weight { get; private set; }
}
