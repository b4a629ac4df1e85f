namespace Meridel;

/// <summary>A deck.</summary>
public sealed class SLGCardGroup
{
    public string? CardGroupName { get; set; }

    /// <summary>For scripts.</summary>
    public byte CardGroupIndex { get; set; }

    /// <summary>Each card once, the cheapest first.</summary>
    public List<SLGCardGroupItem> GroupItemList { get; set; } = [];

    public void AddGroupList(SLGCardGroupItem item)
    {
        GroupItemList.Add(item);

        // Cards that compare as equal keep their places, which the list's own sorting does not promise.
        for (var i = 1; i < GroupItemList.Count; i++)
        {
            for (var j = i; j > 0 && Compare(GroupItemList[j - 1], GroupItemList[j]) > 0; j--)
                (GroupItemList[j - 1], GroupItemList[j]) = (GroupItemList[j], GroupItemList[j - 1]);
        }
    }

    public void RemoveGroupList(SLGCardGroupItem item) => GroupItemList.Remove(item);

    public SLGCardGroupItem GetGroupList(int index) => GroupItemList[index];

    /// <summary>How many cards the deck has.</summary>
    public int GetGroupItemCount()
    {
        var count = 0;
        foreach (var item in GroupItemList)
            count += item.BaseCardCount;

        return count;
    }

    public SLGCardGroupItem? GetCardGroupItem(int cardID) => GroupItemList.Find(item => item.BaseCardId == cardID);

    private static int Compare(SLGCardGroupItem a, SLGCardGroupItem b) => SortKey(a).CompareTo(SortKey(b));

    // A card without a record comes last.
    private static (int Cost, int Order) SortKey(SLGCardGroupItem item) =>
        TableTool.GetBaseCardData(item.BaseCardId) is { } record ? (record.Cost, record.Order) : (int.MaxValue, int.MaxValue);
}

/// <summary>The copies of one card in a deck.</summary>
public sealed class SLGCardGroupItem
{
    public int BaseCardId { get; set; } = -1;
    public byte BaseCardCount { get; set; }
}
