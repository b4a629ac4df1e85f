namespace Meridel;

// The decks, known by their names. Two can share one after a renaming; the first of them answers to it.
public sealed partial class CardData
{
    public List<SLGCardGroup> CardGroupList { get; private set; } = [];

    public SLGCardGroup? GetCardGroup(string? groupName) => CardGroupList.Find(group => group.CardGroupName == groupName);

    /// <summary>An empty one takes the place of a deck of this name, at the end.</summary>
    public void AddCardGroupData(string name)
    {
        DeleteCardGroupData(name);
        CardGroupList.Add(new SLGCardGroup { CardGroupName = name });
    }

    public void DeleteCardGroupData(string name)
    {
        if (GetCardGroup(name) is { } group)
            CardGroupList.Remove(group);
    }

    public void ChangeCardGroupName(string newName, string oldName) => GetCardGroup(oldName)?.CardGroupName = newName;

    public void AddCardGroupItemData(string name, int baseCardId, byte baseCardCount)
    {
        if (GetCardGroup(name) is not { } group)
            return;

        if (group.GetCardGroupItem(baseCardId) is { } item)
            item.BaseCardCount += baseCardCount;
        else
            group.AddGroupList(new SLGCardGroupItem { BaseCardId = baseCardId, BaseCardCount = baseCardCount });
    }

    /// <summary>Takes out one copy.</summary>
    public void DeleteBaseCardGroupItemData(string name, int baseCardId)
    {
        if (GetCardGroup(name) is not { } group || group.GetCardGroupItem(baseCardId) is not { } item)
            return;

        if (item.BaseCardCount > 1)
            item.BaseCardCount--;
        else
            group.RemoveGroupList(item);
    }

    /// <summary>The most copies that any deck has of it.</summary>
    public int GetBaseCardUseCount(int cardID)
    {
        var most = 0;
        foreach (var group in CardGroupList)
            most = Math.Max(most, group.GetCardGroupItem(cardID)?.BaseCardCount ?? 0);

        return most;
    }

    /// <summary>How many cards of each cost the deck has.</summary>
    public Dictionary<int, int> GetCardGroupCardNum(string cardGroupName)
    {
        var counts = new Dictionary<int, int>();
        var group = GetCardGroup(cardGroupName);
        if (group?.GroupItemList is not { } items)
        {
            Repo.LogError(group is null ? "group is null" : "groupItemList");
            return counts;
        }

        foreach (var item in items)
        {
            if (TableTool.GetBaseCardData(item.BaseCardId) is { } record)
                counts[record.Cost] = counts.GetValueOrDefault(record.Cost) + item.BaseCardCount;
        }

        return counts;
    }
}
