/*
 * Looks up the player's bag and adds items to it by id.
 */
namespace Meridel;

/// <summary>The signed-in player's items.</summary>
public static class ItemPanelMng
{
    private const int FirstItemId = 10000;

    /// <summary>
    /// Null for ItemPanelCount, an index past the array's end, and until InitItemPanel runs.
    /// </summary>
    public static ItemPanel? Panel(ItemPanelType type) =>
        type == ItemPanelType.ItemPanelPack ? Client.Instance.PanelData.ItemPanelArray[(int)type] : null;

    /// <summary>
    /// Without a bag, null == true gives false.
    /// </summary>
    public static bool PutItemInBag(int nExclId, int nNum, ItemPanelType type) =>
        nExclId >= FirstItemId && Panel(type)?.AddItem(nExclId, nNum) == true;
}
