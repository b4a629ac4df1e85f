namespace Meridel;

/// <summary>What a player's deck is made of. For the scripts.</summary>
public sealed class RoomCardGroup
{
    private readonly Dictionary<int, Card> mCards = [];

    public sealed class Card
    {
        public int ExcelId { get; set; }
        public int TechId { get; set; }
        public int Count { get; set; }
    }

    /// <summary>The first entry of a card stays.</summary>
    public void AddCard(int excelId, int techId, int count) =>
        mCards.TryAdd(excelId, new Card { ExcelId = excelId, TechId = techId, Count = count });

    public int GetCardCount(int excelId) => mCards.GetValueOrDefault(excelId)?.Count ?? 0;

    public void Release() => mCards.Clear();
}
