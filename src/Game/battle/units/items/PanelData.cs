namespace Meridel;

public enum ItemPanelType { ItemPanelPack, ItemPanelCount }

/// <summary>The slots of each kind of panel.</summary>
public static class ItemPanelSize
{
    public static int PanelWidth(ItemPanelType type) => type == ItemPanelType.ItemPanelPack ? 6 : 0;

    public static int PanelHeight(ItemPanelType type) => type == ItemPanelType.ItemPanelPack ? 5 : 0;

    public static int PanelSize(ItemPanelType type) => PanelWidth(type) * PanelHeight(type);
}

/// <summary>Where the player keeps items: so far, the bag.</summary>
public sealed class PanelData
{
    /// <summary>By ItemPanelType; the places are empty until the panels are made.</summary>
    public ItemPanel?[] ItemPanelArray { get; } = new ItemPanel?[(int)ItemPanelType.ItemPanelCount];

    /// <summary>A bag that is there already keeps its items.</summary>
    public void InitItemPanel()
    {
        ref var bag = ref ItemPanelArray[(int)ItemPanelType.ItemPanelPack];
        if (bag is not null)
            return;

        bag = new ItemPanel();
        bag.InitPanel(ItemPanelType.ItemPanelPack);
    }
}
