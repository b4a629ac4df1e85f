namespace Meridel;

/// <summary>What a player has gained in a battle.</summary>
public sealed class PlayerStatistics
{
    private readonly Dictionary<int, int> _itemList = [];

    public int Gold { get; set; }
    public int Exp { get; set; }
    public int Diamond { get; set; }
    public int Honor { get; set; }

    public void AddItem(int itemId, int count) => _itemList[itemId] = _itemList.GetValueOrDefault(itemId) + count;

    /// <summary>Counts by item id.</summary>
    public Dictionary<int, int> GetItemList() => _itemList;
}
