namespace Meridel;

/// <summary>The cards that the player owns. Its other half keeps the decks.</summary>
public sealed partial class CardData
{
    /// <summary>By kind of card, then by the card's id in the table.</summary>
    public Dictionary<byte, Dictionary<int, SLGBaseCardItem>> BaseCardMap { get; private set; } = [];

    public void Initialize()
    {
        CardGroupList = [];
        BaseCardMap = [];
    }

    public void ClearAllCardData()
    {
        CardGroupList.Clear();
        BaseCardMap.Clear();
    }

    /// <summary>The decks stay.</summary>
    public void ClearBaseCard()
    {
        foreach (var cards in BaseCardMap.Values)
            cards.Clear();
    }

    /// <summary>Takes the place of an owned card with this id.</summary>
    public void AddBaseCardData(int excelId, int count, byte techLv)
    {
        if (TableTool.GetBaseCardData(excelId) is not { } record)
        {
            Repo.LogError($"无效的基础卡，基础卡ID：{excelId}");
            return;
        }

        if (!BaseCardMap.TryGetValue(record.CardType, out var cards))
            BaseCardMap[record.CardType] = cards = [];

        cards[excelId] = new SLGBaseCardItem { ExcelId = excelId, Count = count, TechLevel = techLv };
    }

    /// <summary>Adds a card that is not owned yet.</summary>
    public void UpdateBaseCard(int cardId, int count, byte techlv)
    {
        if (GetBaseCard(cardId) is { } card)
            (card.Count, card.TechLevel) = (count, techlv);
        else if (TableTool.GetBaseCardData(cardId) is not null)
            AddBaseCardData(cardId, count, techlv);
    }

    public void UpdateBaseCardLevel(int cardId, byte techLv)
    {
        if (GetBaseCard(cardId) is { } card)
            card.TechLevel = techLv;
    }

    public void ResetTechLv()
    {
        foreach (var cards in BaseCardMap.Values)
        {
            foreach (var card in cards.Values)
                card.TechLevel = 0;
        }
    }

    /// <summary>Null when it is not owned, or no card at all.</summary>
    public SLGBaseCardItem? GetBaseCard(int cardId) =>
        TableTool.GetBaseCardData(cardId) is { } record && BaseCardMap.TryGetValue(record.CardType, out var cards)
            ? cards.GetValueOrDefault(cardId)
            : null;

    public int GetBaseCardCount(int cardId) => GetBaseCard(cardId)?.Count ?? 0;

    public bool IsExistBaseCard(int cardId) => GetBaseCardCount(cardId) > 0;
}

/// <summary>One owned card.</summary>
public sealed class SLGBaseCardItem
{
    public int ExcelId { get; set; } = -1;
    public int Count { get; set; }
    public byte TechLevel { get; set; }
}
