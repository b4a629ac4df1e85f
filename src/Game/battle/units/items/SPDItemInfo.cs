namespace Meridel;

/// <summary>All items of one kind in a panel.</summary>
public sealed class SPDItemInfo(int nExlId, int itemNum)
{
    public int NExlId = nExlId;
    public int ItemNum = itemNum;

    public SPDItemData? ItemData => field ??= RowOf(NExlId);

    internal static SPDItemData? RowOf(int id) => (SPDItemData?)CTableDataMng.GetDataByRow(ENUM_TABLE_TYPE.ENUM_TABLE_SPDITEM, id);
}
