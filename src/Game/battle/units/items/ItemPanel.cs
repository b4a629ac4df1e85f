namespace Meridel;

/// <summary>A bag of slots, each for one stack of one kind. It counts the items and the slots in use, not which is where.</summary>
public sealed class ItemPanel
{
    /// <summary>How many slots it has.</summary>
    public int PanelSize;

    /// <summary>How many of them are in use.</summary>
    public int ItemPosTotal;

    private readonly Dictionary<int, SPDItemInfo> _itemArray = [];

    public void InitPanel(ItemPanelType type) => PanelSize = ItemPanelSize.PanelSize(type);

    public bool IsExistItem(int nExclId) => _itemArray.ContainsKey(nExclId);

    public int ItemCountById(int nExclId) => _itemArray.TryGetValue(nExclId, out var held) ? held.ItemNum : 0;

    /// <param name="nCurItemSize">Slots in use; grows by what the items need, also when that is too much.</param>
    public bool CheckIsSpaceEnough(int nExclId, int nNum, ref int nCurItemSize)
    {
        if (nExclId <= 0 || nNum <= 0)
            return false;

        var held = _itemArray.GetValueOrDefault(nExclId);
        if ((held?.ItemData ?? SPDItemInfo.RowOf(nExclId)) is not { } row)
            return false;

        long count = held?.ItemNum ?? 0;
        var isFull = held is null ? nCurItemSize >= PanelSize : ItemPosTotal >= PanelSize && count % StackLimit(row) == 0;
        if (isFull)
            return false;

        nCurItemSize = int.CreateSaturating(nCurItemSize + Slots(count + nNum, row) - Slots(count, row));
        return nCurItemSize <= PanelSize && count + nNum <= int.MaxValue;
    }

    public bool IsSpaceEnough(int nExclId, int nNum)
    {
        var inUse = ItemPosTotal;
        return CheckIsSpaceEnough(nExclId, nNum, ref inUse);
    }

    /// <summary>For several kinds together; each may be named once.</summary>
    public bool IsSpaceEnough(int[]? ids, int[]? nums)
    {
        if (ids is not { Length: > 0 } || ids.Length != nums?.Length)
            return false;

        var inUse = ItemPosTotal;
        for (var i = 0; i < ids.Length; i++)
        {
            if (Array.IndexOf(ids, ids[i]) != i || !CheckIsSpaceEnough(ids[i], nums[i], ref inUse))
                return false;
        }

        return true;
    }

    /// <summary>In a battle the items also count as its loot.</summary>
    public bool AddItem(int nExclId, int nNum)
    {
        if (!IsSpaceEnough(nExclId, nNum))
            return false;

        if (!_itemArray.TryGetValue(nExclId, out var held))
            _itemArray.Add(nExclId, held = new SPDItemInfo(nExclId, 0));

        Change(held, nNum);
        CountAsLoot(nExclId, nNum);
        return true;
    }

    /// <summary>All of them, or none.</summary>
    public bool AddGroupItem(int[]? ids, int[]? nums)
    {
        if (!IsSpaceEnough(ids, nums))
            return false;

        for (var i = 0; i < ids!.Length; i++)
        {
            if (AddItem(ids[i], nums![i]))
                continue;

            if (Repo.IsLog)
                Repo.LogFormat("给玩家道具出错了！[{0}], [{1}]", ids[i], nums[i]);

            while (--i >= 0)
            {
                RemoveItem(ids[i], nums[i]);
                CountAsLoot(ids[i], -nums[i]);
            }

            return false;
        }

        return true;
    }

    public bool RemoveItem(int nExclId, int nNum)
    {
        if (nNum <= 0 || !_itemArray.TryGetValue(nExclId, out var held) || held.ItemNum < nNum)
            return false;

        Change(held, -nNum);
        if (held.ItemNum == 0)
            _itemArray.Remove(nExclId);

        return true;
    }

    private void Change(SPDItemInfo held, int change)
    {
        var row = held.ItemData!;
        ItemPosTotal += (int)(Slots(held.ItemNum + change, row) - Slots(held.ItemNum, row));
        held.ItemNum += change;
    }

    private static void CountAsLoot(int id, int count) => Room.Current?.LocalPlayer?.Statistics.AddItem(id, count);

    private static int StackLimit(SPDItemData row) => Math.Max(row.PileNumMax, 1);

    private static long Slots(long count, SPDItemData row) => (count + StackLimit(row) - 1) / StackLimit(row);
}
