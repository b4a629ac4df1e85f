namespace Meridel;

/// <summary>A reward for the stars of a chapter.</summary>
public sealed class CCapterAwardInfo
{
    public int Id { get; private set; }
    public int Chapter { get; private set; }
    public int StartNum { get; private set; }
    public int PrizeType { get; private set; }
    public int PrizeId { get; private set; }
    public int PrizeNum { get; private set; }
}
