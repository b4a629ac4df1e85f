namespace Meridel;

public static class CreateCardData
{
    /// <summary>Every card there is.</summary>
    public static List<SBaseCardData> GetBaseCardData()
    {
        var cards = new List<SBaseCardData>();
        if (CTableDataMng.GetData(ENUM_TABLE_TYPE.ENUM_TABLE_BASE_CARD) is not { } rows)
            return cards;

        foreach (var row in rows.Values)
        {
            if (row.GetStructData() is SBaseCardData card)
                cards.Add(card);
        }

        return cards;
    }
}
